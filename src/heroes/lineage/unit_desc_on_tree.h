// Tells of a hero of a lineage, and offers what leads to having it.
#pragma once

#include "engine/objects/callback.h"
#include "heroes/lineage/lineage_node.h"

class UnitDescOnTree : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    int nodeID() const { return m_nodeID; }
    void SetNodeID(int nodeID);  // 0 hides it
    void UpdateUI() const;

    engine::Callback<void(int nodeId, LineageNode::Way way)> OnChoose;

private:
    void OnClickFirst() { Choose(0); }
    void OnClickSecond() { Choose(1); }
    void Choose(std::size_t way) const;
    void OnClickInfo();  // the player's own hero, or how it would begin

    int m_nodeID = 0;
};
