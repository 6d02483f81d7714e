// A hero's place in a lineage, how far the player has come there, and what leads on.
#pragma once

#include "player/units/user_unit_trees.h"
#include "ui/price.h"

struct Unit;
struct UnitTreeNode;

struct LineageNode {
    explicit LineageNode(int nodeId);

    const UnitTreeNode* row;  // none: there is no such place
    const Unit* unit = nullptr;
    std::shared_ptr<UserUnit> hero;  // as the player has it; none as long as it wasn't recruited
    UnitTreeNodeStatus status = UnitTreeNodeStatus::locked;
    bool isOpen = false;  // its lineage is, and enough of those before it

    // Most heroes are unlocked first, and recruited then. Gold and tickets pay for both at once.
    CLASS_ENUM(Way, unlock, unlockByStele, bypass, purchase, purchaseBySoul, bypassByTicket)
    std::vector<Way> ways() const;  // that are open to the player now, the usual one first
    struct Cost {
        EnumData::GoodsType goods = {};
        int itemId = 0;  // in place of goods
        int amount = 0;
    };
    Cost CostOf(Way way) const;
    Price PriceOf(Way way) const;
};
