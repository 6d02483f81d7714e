// The lineages along which a player recruits heroes, and the progress of each node.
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

struct UserUnitTreeNode : UserUnitTree {  // id is a UnitTreeNodes id here
    void Read(const JsonObject& json) { UserUnitTree::Read(json, "node_id"); }
};
class UserUnitTreeNodes : public Records<UserUnitTreeNode, int> {
public:
    UserUnitTreeNodes() : Records("unitTreeNodes", "node_id") {}

    // How many heroes of a lineage the player has recruited, and how many of them have reached a value, such
    // as a &UserUnit::level of 10. The tree id 0 stands for all lineages.
    int GetUnitCountOnSpecific(int treeId) const;
    int CountHeroes(int treeId, int (UserUnit::*reached)() const, int least) const;
};

struct UnitTree;

namespace Util {

// Whether the player can open a lineage without paying, and how many such lineages are still closed.
bool IsUnitTreeCanFreeUnlock(const UnitTree& unitTree);
int GetFreeUnlockUnitTreeCount();

}  // namespace Util
