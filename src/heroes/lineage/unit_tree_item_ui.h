// A hero on the board of a lineage: how far the player has come with it, and what comes next.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class UnitTreeItemUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    int nodeID() const { return m_nodeID; }
    void SetNode(int nodeId);  // a row of UnitTreeNodes
    void UpdateTech() const;   // the player has come further

    void SetIsSelected(bool isSelected) const;
    engine::Callback<void(int nodeId)> OnClickHandler;

private:
    void OnClick() { OnClickHandler(m_nodeID); }

    int m_nodeID = 0;
};
