/*
 * Decides which instances a player may see and looks instances up by state, category or battle
 * map. CanAppear reads the player solely through InstanceSeeker, whose numbers and functions the
 * caller fills in beforehand. The lookups by state and category group the table by event type and
 * keep the groups in statics; they apply no player conditions, so their results still have to go
 * through CanAppear.
 */
#include "data/tables/instances.h"

#include "core/build.h"
#include "core/enums/shops.h"
#include "core/game_time.h"
#include "data/derived.h"
#include "data/tables/missions.h"

namespace {

// The member pointer names the column that becomes the key, so one filter serves both states and
// special categories.
RowGroups<Instance> InstancesOf(EnumData::EventType eventType, int Instance::*column) {
    RowGroups<Instance> groups;
    for (const Instance& instance : Rows<Instance>())
        if (instance.eventType == ToInt(eventType)) groups.Add(instance.*column, instance);
    return groups;
}

bool IsFlagSet(const Instance& instance, const InstanceSeeker& player,
               std::span<const Instance* const> endingCoolTimes) {
    // A flag without a saved value counts as 0, so getVal 0 is met by a flag that was never set.
    return player.saveFlag(instance.getFlag).value_or(0) == instance.getVal ||
           std::ranges::any_of(endingCoolTimes, [&](const Instance* ending) {
               return ending->coolTimeFlag == instance.getFlag && ending->coolTimeFlagVal == instance.getVal;
           });
}

// Above 0: so many towns of the state are the player's; below 0: so many are not; 0: all are.
bool IsInScope(int stateScope, const InstanceSeeker::StateTowns& towns) {
    if (stateScope == 0) return towns.isConquered;
    // With stateScope -2, two or more towns must belong to others. Widening to 64 bits before
    // negating keeps the lowest int from overflowing.
    return stateScope > 0 ? towns.own >= stateScope : towns.others >= -std::int64_t{stateScope};
}

}  // namespace

std::span<const Instance* const> PermanentDataUtil::GetNormalInstancesByStateId(int stateId) {
    static Derived byState([] {
        auto groups = InstancesOf(EnumData::EventType::Normal, &Instance::state);
        // Puts each state's instances in idxAuto order; the special ones get no such step.
        groups.SortBy(&Instance::idxAuto);
        return groups;
    });
    return (*byState)[stateId];
}

std::span<const Instance* const> PermanentDataUtil::GetSpecialIntancesByType(int type) {
    static Derived byCategory(
        [] { return InstancesOf(EnumData::EventType::Special, &Instance::specialType); });
    return (*byCategory)[type];
}

bool PermanentDataUtil::CheckInstanceWeekday(const Instance& inst, DayOfWeek dayOfWeek) {
    return Util::IsValidWeekDay(dayOfWeek, inst.weekday);
}

bool PermanentDataUtil::CanAppear(const Instance& instance, const InstanceSeeker& player,
                                  std::span<const Instance* const> endingCoolTimes) {
    if (!Util::OpenedContentByCountryCode(instance.country)) return false;
    // A mission that is found decides alone: level, state, weekday and the other conditions below
    // are skipped. An objectiveId without a row falls through to them.
    if (instance.objectiveId > 0)
        if (const auto* mission = Rows<CommonMission>()[instance.objectiveId]) {
            const auto flag = player.saveFlag(mission->checkFlag);
            // Unlike in IsFlagSet, a flag without a value fails here instead of counting as 0.
            return flag && CheckCondition(*mission, *flag);
        }

    const auto reaches = [](std::int64_t value, int needed) { return needed <= 0 || value >= needed; };
    // The chain stops at the first failure, and townsOfState and ownsCloud are called just when
    // their column is above 0. An empty std::function throws when called, so the caller must
    // supply those that the row needs. Empty unit and item lists pass.
    return reaches(player.level, instance.minRank) &&
           (instance.maxRank <= 0 || player.level <= instance.maxRank) &&
           (instance.getFlag <= 0 || IsFlagSet(instance, player, endingCoolTimes)) &&
           (instance.state <= 0 || IsInScope(instance.stateScope, player.townsOfState(instance.state))) &&
           reaches(player.unitCount, instance.unitCount) &&
           reaches(player.openTreeCount, instance.treeCount) &&
           std::ranges::all_of(instance.unit, player.ownsUnit) &&
           std::ranges::all_of(instance.item, player.hasItem) &&
           (instance.weekday < 0 || CheckInstanceWeekday(instance, player.today)) &&
           reaches(player.vipLevel, instance.vipLv) && reaches(player.food, instance.foodCnt) &&
           reaches(player.silver, instance.silverCnt) && reaches(player.gold, instance.goldCnt) &&
           reaches(player.stamps, instance.honorCnt) &&
           (instance.cloud <= 0 || player.ownsCloud(instance.cloud));
}

const Instance* Util::GetInscanceFromBattleMapId(int battleMapId) {
    return Rows<Instance>().First(&Instance::battlemap, battleMapId);
}
bool Util::IsDailyDungeon(const Instance& instance) {
    return instance.prefab.find("Week") != Text::npos && instance.canRepeat == 0;
}
bool Util::IsSilverDungeon(const Instance& instance) { return instance.prefab == "Silver"; }
