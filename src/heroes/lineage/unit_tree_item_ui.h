// A hero on the board of a lineage, with the player's progress and the price of the next step.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class UnitTreeItemUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    int nodeID() const { return m_nodeID; }
    void SetNode(int nodeId);  // a UnitTreeNodes id
    void UpdateTech() const;   // call it when the player's progress has changed

    void SetIsSelected(bool isSelected) const;
    engine::Callback<void(int nodeId)> OnClickHandler;

private:
    void OnClick() { OnClickHandler(m_nodeID); }

    int m_nodeID = 0;
};
