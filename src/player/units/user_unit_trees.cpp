/*
 * Reads the player's lineages and their nodes from replies and answers questions about them. Both
 * kinds of record share one reader, which differs in the key of the id. The counts walk the node
 * records and join them to their rows in the UnitTreeNode table to learn lineage and hero. The
 * free unlock check goes the other way: it starts from a lineage's table row and compares it with
 * the player's states and save flags.
 */
#include "player/units/user_unit_trees.h"

#include "core/build.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "player/land/user_states.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_data.h"

PLAYER_PART(UserUnitTreeNodes)
PLAYER_PART(UserUnitTrees)

void UserUnitTree::Read(const JsonObject& json, const char* idKey) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read(idKey, id);
    const std::string name = json.Get("status", "");
    // A record without a status keeps the one it had, while an unknown name throws.
    if (name.empty()) return;
    const auto known = ParseEnum<UnitTreeStatus>(text::ToLower(name));
    if (!known) throw JsonError("status: " + name);
    status = *known;
}

namespace {

template <class Counts>
int CountPurchased(const UserUnitTreeNodes& nodes, int treeId, Counts counts) {
    return static_cast<int>(std::ranges::count_if(nodes, [&](const auto& node) {
        const UnitTreeNode* const row = Rows<UnitTreeNode>()[node->id];
        // With treeId 0 a purchased node counts even when its table row is missing, so `counts`
        // must cope with null.
        return node->status == UnitTreeNodeStatus::purchased &&
               (treeId == 0 || (row && row->setId == treeId)) && counts(row);
    }));
}

}  // namespace

int UserUnitTreeNodes::GetUnitCountOnSpecific(int treeId) const {
    return CountPurchased(*this, treeId, [](const UnitTreeNode*) { return true; });
}
int UserUnitTreeNodes::CountHeroes(int treeId, int (UserUnit::*reached)() const, int least) const {
    const UserUnits& units = *Mine().units;
    return CountPurchased(*this, treeId, [&](const UnitTreeNode* row) {
        // A purchased node whose hero isn't among the player's units doesn't count.
        const auto& unit = units.GetUserUnitFromID(row ? row->getId : 0);
        return unit && (unit.get()->*reached)() >= least;
    });
}

bool Util::IsUnitTreeCanFreeUnlock(const UnitTree& unitTree) {
    const MyUserData& mine = Mine();
    // A state id without a table row sets no condition.
    if (Rows<State>()[unitTree.state]) {
        const auto& state = (*mine.states)[unitTree.state];
        if (!state || !state->everConquered) return false;
    }
    // The two lists run in parallel, and each value must match exactly. A save flag without a
    // record fails even if the wanted value is 0; an empty list passes.
    for (std::size_t i = 0; i < static_cast<std::size_t>(unitTree.flag.size()); ++i) {
        const auto& flag = (*mine.saveflags)[unitTree.flag[i]];
        if (!flag || flag->saveValue != unitTree.value[i]) return false;
    }
    return true;
}
int Util::GetFreeUnlockUnitTreeCount() {
    return static_cast<int>(std::ranges::count_if(Rows<UnitTree>(), [](const UnitTree& row) {
        const auto& known = (*Mine().unitTrees)[row.id];
        // A lineage the player has no record of counts as still closed.
        return (!known || known->status == UnitTreeStatus::locked) &&
               OpenedContentByCountryCode(row.country) && IsUnitTreeCanFreeUnlock(row);
    }));
}
