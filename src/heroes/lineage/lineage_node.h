// A hero's place in a lineage: the player's progress there, and the ways to get the hero.
#pragma once

#include "player/units/user_unit_trees.h"
#include "ui/price.h"

struct Unit;
struct UnitTreeNode;

struct LineageNode {
    explicit LineageNode(int nodeId);

    const UnitTreeNode* row;  // null for an unknown id
    const Unit* unit = nullptr;
    std::shared_ptr<UserUnit> hero;  // the player's hero; null before it is recruited
    UnitTreeNodeStatus status = UnitTreeNodeStatus::locked;
    bool isOpen = false;  // the lineage is open, and enough of the heroes before this one are unlocked

    // Most heroes are first unlocked and then recruited. Gold and tickets do both at once.
    CLASS_ENUM(Way, unlock, unlockByStele, bypass, purchase, purchaseBySoul, bypassByTicket)
    std::vector<Way> ways() const;  // the ways that are open to the player now, the usual one first
    struct Cost {
        EnumData::GoodsType goods = {};
        int itemId = 0;  // set when the price is an item; 0: goods
        int amount = 0;
    };
    Cost CostOf(Way way) const;
    Price PriceOf(Way way) const;
};
