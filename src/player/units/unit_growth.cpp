/*
 * Works out whether a hero can be promoted or reinforced, and what still stands in the way. A
 * promotion row holds parallel columns: entry i of type picks the kind of condition i, and entry i
 * of that kind's own columns gives its numbers. GetPromotionCondition turns one such entry into a
 * text, a count and a target, on which canPromote, FindObstacle and GetReinforceLevelToPromote
 * build. Reinforcement rests on GetNextItem, which finds the next tier's gear from the hero's
 * class and reinforcement level. Facts about the account and the player's other heroes come from
 * Mine().
 */
#include "player/units/unit_growth.h"

#include "data/level_util.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_trees.h"
#include "player/units/user_units.h"

using EnumData::ItemSlotType;

namespace UnitGrowth {

// ---- Promotion

const UnitJobLv* GetUnitJobLevel(const UserUnit& unit) {
    return Util::GetUnitJobLevel(unit.id, unit.jobLevel() + 1);
}

namespace {

// These numbers are compared with the type column of the game data, so their order has to stay as
// it is: level is 4 and jobLevel 5.
enum Kind { accountLevel = 1, recruits, reinforcement, level, jobLevel };
// One numbering serves the scope columns of several kinds: typeTree, typeUp, typeLv and typejobLv.
enum Scope { oneHero = 1, lineage, everybody };

Text NameOfTree(int treeId) {
    const UnitTree* const tree = Rows<UnitTree>()[treeId];
    return tree ? tree->name : Text();
}
Text NameOfUnit(int unitId) {
    const Unit* const unit = Rows<Unit>()[unitId];
    return unit ? unit->name : Text();
}

// The level that the player's hero with this id has reached; below any requirement when the player hasn't the
// hero.
int ReachedBy(int unitId, int (UserUnit::*reached)() const) {
    // The -1 lies below 0, so a hero whom the player lacks fails even a requirement of level 0.
    const auto& unit = Mine().units->GetUserUnitFromID(unitId);
    return unit ? (unit.get()->*reached)() : -1;
}

// A kind of promotion condition that asks heroes for a level or a class.
struct Attainment {
    int kind;
    // Pointers to the row's columns for this kind. They let one piece of code in
    // GetPromotionCondition read both the level and the class conditions.
    Ints UnitJobLv::*scope, UnitJobLv::*unit, UnitJobLv::*tree, UnitJobLv::*least, UnitJobLv::*count;
    // The same getter serves for a single hero in ReachedBy and for many in CountHeroes.
    int (UserUnit::*reached)() const;
    const char *ofHero, *ofAll, *ofLineage;
    bool tellsLeastFirst;  // the text names the level before the number of heroes
};
constexpr Attainment attainments[] = {
    {level, &UnitJobLv::typeLv, &UnitJobLv::unitId3, &UnitJobLv::treeId3, &UnitJobLv::lv, &UnitJobLv::num3,
     &UserUnit::level, "{0}(특정 장수)의 Lv.{1} 달성", "모든 계보 내 {0}명의 Lv.{1} 달성",
     "{0} 계보 내 {1}명의 Lv.{2} 달성", false},
    {jobLevel, &UnitJobLv::typejobLv, &UnitJobLv::unitId4, &UnitJobLv::treeId4, &UnitJobLv::jobLv4,
     &UnitJobLv::num4, &UserUnit::jobLevel, "{0}(특정 장수)의 {1}차 승급 달성",
     "모든 계보 내 {0}차 승급 장수가 {1}명 이상", "{0} 계보 내 {1}차 승급 장수가 {2}명 이상", true}};

}  // namespace

// Builds the text and the numbers together, so that what the player reads and what isMet() tests
// come from the same entry. A kind or scope without a branch of its own gets the empty condition
// at the end, whose count 0 and target 1 leave it unmet.
PromotionCondition GetPromotionCondition(const UnitJobLv& row, std::size_t i) {
    const MyUserData& mine = Mine();
    const UserUnitTreeNodes& nodes = *mine.unitTreeNodes;
    // Throws when a column that the condition counts with is empty. It has to run before that
    // column is indexed.
    const auto need = [](std::initializer_list<const Ints*> columns) {
        for (const Ints* const column : columns)
            if (column->empty()) throw std::runtime_error("Table Data 오류");
    };
    const int kind = row.type[i];
    if (kind == accountLevel) {
        need({&row.num5});
        return {{"군주Rank {0}이상 달성", row.num5[i]}, mine.info->level(), row.num5[i]};
    }
    if (kind == recruits) {
        need({&row.num1});
        const int count = row.num1[i], tree = row.treeId1[i];
        // Tree 0 stands for all lineages, here and in CountHeroes.
        if (row.typeTree[i] == everybody)
            return {{"모든 계보에서 {0}명의 장수 등용", count}, nodes.GetUnitCountOnSpecific(0), count};
        if (row.typeTree[i] == lineage)
            return {{"{0} 계보 내 {1}명의 장수 등용", NameOfTree(tree), count},
                    nodes.GetUnitCountOnSpecific(tree),
                    count};
        return {{}, 0, count};
    }
    if (kind == reinforcement) {
        need({&row.equipLv, &row.num2});
        // equipLv counts from 0, as reinforceLevel does; players read both from 1 on.
        const int least = row.equipLv[i], count = row.num2[i], tree = row.treeId2[i];
        if (row.typeUp[i] == oneHero) {
            // With a least of 3, a hero at 1 gives count 1 and target 3, and the text names level
            // 4. A least of 0 would make the target 0, by which progress() divides; there the
            // count is instead 1 for owning the hero and 0 for lacking it, with target 1. The
            // std::max keeps the -1 of a missing hero out of the progress.
            const int reached = ReachedBy(row.unitId2[i], &UserUnit::reinforceLevel);
            return {{"{0}(특정 장수)의 강화도 {1} 달성", NameOfUnit(row.unitId2[i]), least + 1},
                    least > 0 ? std::max(0, reached) : reached >= least,
                    std::max(1, least)};
        }
        if (row.typeUp[i] == everybody)
            return {{"모든 계보 내 {0}명의 강화도 {1} 달성", count, least + 1},
                    mine.units->Count([=](const UserUnit& unit) { return unit.reinforceLevel() >= least; }),
                    count};
        if (row.typeUp[i] == lineage)
            return {{"{0} 계보 내 {1}명의 강화도 {2} 달성", NameOfTree(tree), count, least + 1},
                    nodes.CountHeroes(tree, &UserUnit::reinforceLevel, least),
                    count};
    }
    for (const Attainment& each : attainments) {
        if (kind != each.kind) continue;
        need({&(row.*each.least), &(row.*each.count)});
        const int least = (row.*each.least)[i], count = (row.*each.count)[i], tree = (row.*each.tree)[i];
        const int unitId = (row.*each.unit)[i];
        // The placeholders are filled by position, and the two kinds word their texts in opposite
        // orders. For 5 heroes at 30 the level text takes 5, then 30; for 5 heroes of class 2 the
        // class text takes 2, then 5.
        const int first = each.tellsLeastFirst ? least : count, second = each.tellsLeastFirst ? count : least;
        switch ((row.*each.scope)[i]) {
            case oneHero:
                // The comparison becomes a count of 0 or 1 against the default target of 1, so
                // progress for a single hero jumps from nothing to full.
                return {{each.ofHero, NameOfUnit(unitId), least}, ReachedBy(unitId, each.reached) >= least};
            case everybody:
                return {{each.ofAll, first, second}, nodes.CountHeroes(0, each.reached, least), count};
            case lineage:
                return {{each.ofLineage, NameOfTree(tree), first, second},
                        nodes.CountHeroes(tree, each.reached, least),
                        count};
        }
    }
    return {};
}
bool IsVaildPromotionCondition(const UnitJobLv& row, std::size_t index) {
    return GetPromotionCondition(row, index).isMet();
}

// Whether growth of this hero alone can meet the condition: it asks for this hero, or counts this hero and
// lacks only one.
static bool IsMetByGrowing(const UserUnit& unit, const UnitJobLv& row, std::size_t i, int missing) {
    const auto asks = [&](int scope, int unitId, int treeId, int least, int reached) {
        // A hero who has reached the level is counted already, so more growth wouldn't add to the
        // number. Say 5 heroes need level 30 and 4 have it: a hero at 20 can close the gap, but
        // one at 35 can't, and some other hero has to.
        if (reached >= least) return false;
        return scope == oneHero
                   ? unitId == unit.id
                   : missing == 1 && (scope == everybody || Util::GetUnitTreeId(unit.id) == treeId);
    };
    // Only reinforcement and level count as growth. A class condition is an obstacle even when it
    // names this very hero.
    if (row.type[i] == reinforcement)
        return asks(row.typeUp[i], row.unitId2[i], row.treeId2[i], row.equipLv[i], unit.reinforceLevel());
    return row.type[i] == level &&
           asks(row.typeLv[i], row.unitId3[i], row.treeId3[i], row.lv[i], unit.level());
}
LocalizedText FindObstacle(const UserUnit& unit, const UnitJobLv& row) {
    for (std::size_t i = 0; i < static_cast<std::size_t>(row.type.size()); ++i) {
        const PromotionCondition condition = GetPromotionCondition(row, i);
        // The first obstacle in the order of the row wins. The difference is the number of heroes
        // still missing when the condition counts heroes; for a single hero IsMetByGrowing doesn't
        // look at it.
        if (!condition.isMet() && !IsMetByGrowing(unit, row, i, condition.target - condition.count))
            return condition.text;
    }
    return {};
}
// Gives the highest level among the unmet reinforcement conditions, counted from 0, or the hero's
// present level when all are met. A hero at 3 with unmet conditions for 4 and 5 gets 5. It doesn't
// check whom a condition asks for, so the result fits a hero for whom FindObstacle found nothing.
int GetReinforceLevelToPromote(const UserUnit& unit, const UnitJobLv& row) {
    int needed = unit.reinforceLevel();
    for (std::size_t i = 0; i < static_cast<std::size_t>(row.type.size()); ++i)
        if (row.type[i] == reinforcement && !GetPromotionCondition(row, i).isMet())
            needed = std::max(needed, row.equipLv[i]);
    return needed;
}

// Needs a further promotion, every condition of its row met and the hero at its maximum level.
// Since the conditions are built on the way, this throws as GetPromotionCondition does.
bool canPromote(const UserUnit& unit) {
    const UnitJobLv* const row = GetUnitJobLevel(unit);
    if (!row || !unit.persist || unit.useCustomLevelMode()) return false;
    for (std::size_t i = 0; i < static_cast<std::size_t>(row->type.size()); ++i)
        if (!IsVaildPromotionCondition(*row, i)) return false;
    return unit.isMaxLevel();
}
// Looks at the level alone, not at the conditions of the promotion. The bound on next makes it
// false for a hero in the last class of its line.
bool isAvailableUpgradeClass(const UserUnit& unit) {
    const JobType& line = *unit.jobDesc();
    const int next = unit.jobLevel() + 1;
    return next < line.job.size() && unit.level() >= line.lv[static_cast<std::size_t>(next)];
}

// ---- Reinforcement

bool canReinforce(const UserUnit& unit) {
    return unit.persist && !unit.useCustomLevelMode() && !IsMaxReinforceLevel(unit) &&
           unit.level() >= GetMinLevelToReinforce(unit) && AreAllItemUpgraded(unit);
}
bool IsMaxReinforceLevel(const UserUnit& unit) {
    return unit.reinforceLevel() >= LevelUtil::GetMaxReinforceLevel(unit.jobType());
}
// The hero must be able to wear all the next items, so the highest of their levels decides: 10, 12
// and 15 give 15. Slots without a next item are passed over, and 0 remains if none has one.
int GetMinLevelToReinforce(const UserUnit& unit) {
    int least = 0;
    for (const ItemSlotType slot : EnumData::gearSlots)
        if (const Item* const next = GetNextItem(unit, slot)) least = std::max(least, next->unitLv);
    return least;
}
// A slot without a next item counts as not upgraded, so it rules out reinforcement even where
// GetMinLevelToReinforce passes it over.
bool AreAllItemUpgraded(const UserUnit& unit) {
    return std::ranges::all_of(EnumData::gearSlots,
                               [&](ItemSlotType slot) { return DidUpgradeItem(unit, slot); });
}

const Item* GetNextItem(const UserUnit& unit, ItemSlotType slot) {
    // Slots count from 1 and the class's itemType from 0. A slot numbered 0 wraps round to a huge
    // value here, which the range check below turns away along with slots beyond the gear.
    const auto place = static_cast<std::size_t>(ToInt(slot)) - 1;
    const Ints& itemTypes = unit.job()->itemType;
    if (place >= std::size(EnumData::gearSlots) || place >= static_cast<std::size_t>(itemTypes.size()))
        return nullptr;
    // Reinforcement levels count from 0 and their gear is one tier ahead, so a hero at level 0
    // looks for tier 2 and one at level 3 for tier 5.
    return PermanentDataUtil::GetItemWithTier(unit.reinforceLevel() + 2, itemTypes[place]);
}
bool DidUpgradeItem(const UserUnit& unit, ItemSlotType slot) {
    const Item* const next = GetNextItem(unit, slot);
    const auto& worn = unit.GetEquipment(slot);
    // Only the very item that GetNextItem names will do; the tier of another worn item isn't
    // compared.
    return next && worn && worn->id == next->id;
}
bool IsNextItemReady(const UserUnit& unit, ItemSlotType slot) {
    const Item* const next = GetNextItem(unit, slot);
    return next && Mine().items->GetItemNotEquipped(next->id);
}
int GetNextItemMinLevel(const UserUnit& unit, ItemSlotType slot) {
    const Item* const next = GetNextItem(unit, slot);
    // The largest int is a level out of reach, so CanEquipNextItem says no when there is no next
    // item.
    return next ? next->unitLv : INT32_MAX;
}
bool CanEquipNextItem(const UserUnit& unit, ItemSlotType slot) {
    return unit.level() >= GetNextItemMinLevel(unit, slot);
}
bool IsEquipMaxLevel(const UserUnit& unit, ItemSlotType slot) {
    const auto& worn = unit.GetEquipment(slot);
    return worn && worn->isMaxLevel();
}

// Only the primary stat is compared. An empty slot makes any item better, while an equal stat
// doesn't.
bool IsBetterEquip(const UserUnit& unit, const UserItem& item) {
    const auto& worn = unit.GetEquipment(static_cast<ItemSlotType>(item.itemInfo->slot));
    return !worn || worn->stat().GetPrimaryStat() < item.stat().GetPrimaryStat();
}

}  // namespace UnitGrowth
