// The description of a hero in a lineage, with buttons for unlocking and recruiting.
#pragma once

#include "engine/objects/callback.h"
#include "heroes/lineage/lineage_node.h"

class UnitDescOnTree : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    int nodeID() const { return m_nodeID; }
    void SetNodeID(int nodeID);  // 0 hides the description
    void UpdateUI() const;

    engine::Callback<void(int nodeId, LineageNode::Way way)> OnChoose;

private:
    void OnClickFirst() { Choose(0); }
    void OnClickSecond() { Choose(1); }
    void Choose(std::size_t way) const;
    void OnClickInfo();  // shows the player's own hero, or the hero at level 1

    int m_nodeID = 0;
};
