// The lineages along which a player recruits heroes, and how far each node of them is.
#pragma once

#include "player/records.h"
#include "player/units/user_unit.h"

ENUM(UnitTreeStatus, none, locked, unlocked, purchased, num)
using UnitTreeNodeStatus = UnitTreeStatus;

struct UserUnitTree {
    std::uint64_t srl = 0, uid = 0;
    int id = 0;  // UnitTrees id
    UnitTreeStatus status = UnitTreeStatus::none;

    void Read(const JsonObject& json) { Read(json, "tree_id"); }

protected:
    void Read(const JsonObject& json, const char* idKey);
};
class UserUnitTrees : public Records<UserUnitTree, int> {
public:
    UserUnitTrees() : Records("unitTrees", "tree_id") {}
};

struct UserUnitTreeNode : UserUnitTree {  // its id is one of UnitTreeNodes
    void Read(const JsonObject& json) { UserUnitTree::Read(json, "node_id"); }
};
class UserUnitTreeNodes : public Records<UserUnitTreeNode, int> {
public:
    UserUnitTreeNodes() : Records("unitTreeNodes", "node_id") {}

    // How many heroes of a lineage the player has recruited, and how many of them have reached so much, such
    // as &UserUnit::level; of all lineages for 0.
    int GetUnitCountOnSpecific(int treeId) const;
    int CountHeroes(int treeId, int (UserUnit::*reached)() const, int least) const;
};

struct UnitTree;

namespace Util {

// Of the player here: whether a lineage opens without being paid for, and how many wait for that.
bool IsUnitTreeCanFreeUnlock(const UnitTree& unitTree);
int GetFreeUnlockUnitTreeCount();

}  // namespace Util
