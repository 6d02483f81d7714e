/*
 * Lists the battles that can yield an item and marks those that the player can enter now. For a
 * treasure the search runs backwards: from the item to the sets that hold it, to the rewards that
 * use those sets, and then over scenarios, towns, instances and map events to see which of them
 * pay such a reward. For other items the instance table names the item itself, so that search
 * needs no rewards. Places that can't be played stay in both lists with canPlay false.
 */
#include "player/goods/drop_places.h"

#include "core/game_time.h"
#include "data/tables/instances.h"
#include "data/tables/rewards.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "net/server_time.h"
#include "player/land/user_states.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/missions/user_save_flags.h"
#include "player/missions/user_scenarios.h"
#include "player/missions/user_storybooks.h"
#include "player/my_user_data.h"

using EnumData::BattleMode;
using EnumData::RewardType;
using EnumData::ScenarioModeLevel;
using Places = std::vector<BattleMapInfo>;

namespace {

// The Rewards ids that give an item.
std::unordered_set<int> RewardsWith(int itemId) {
    // Two passes, because a reward names sets and not items: first the sets that hold the item,
    // then the rewards with at least one of those sets.
    std::unordered_set<int> sets, rewards;
    for (const SetItem& set : Rows<SetItem>())
        if (set.item.Contains(itemId)) sets.insert(set.id);
    for (const Reward& reward : Rows<Reward>())
        if (std::ranges::any_of(reward.setItem, [&](int set) { return sets.contains(set); }))
            rewards.insert(reward.id);
    return rewards;
}

// Whether a place of the game data can give one of some rewards to the player.
class Giving {
public:
    explicit Giving(std::unordered_set<int> rewards) : m_rewards(std::move(rewards)) {}

    // The type decides what the id means: for AvgUnitLev it is a RewardLv row, for other types
    // GetRewardID resolves it with the player's levels. A missing RewardLv row gives nothing.
    bool operator()(int type, int id) const {
        const auto isOne = [this](int reward) { return m_rewards.contains(reward); };
        // AvgUnitLev rewards go by the level of the heroes sent: any of them counts.
        if (RewardType{type} == RewardType::AvgUnitLev) {
            const RewardLv* const byLevel = Rows<RewardLv>()[id];
            return byLevel && std::ranges::any_of(byLevel->reward, isOne);
        }
        return std::ranges::any_of(Util::GetRewardID(RewardType{type}, id, m_levels), isOne);
    }

private:
    static RewardLevels LevelsOfPlayer() {
        // Read once, when the object is built, so a whole search judges rewards by the same lord
        // and VIP level.
        const UserInfo& player = *Mine().info;
        return {.lord = player.level(), .vip = player.vipLevel()};
    }
    std::unordered_set<int> m_rewards;
    RewardLevels m_levels = LevelsOfPlayer();
};

// The place is added even if it can't be played; canPlay needs both the storybook and the scenario
// in this mode to be open.
void AddScenario(Places& places, const Scenario& scenario, ScenarioModeLevel mode) {
    places.push_back({.battleMode = BattleMode::Scenario,
                      .id = scenario.id,
                      .battleMapID = scenario.BattlemapId,
                      .canPlay = Mine().storybooks->CanEnter(scenario.StorybookId) &&
                                 Mine().scenarios->CanPlayScenarioNew(scenario.id, mode),
                      .scenarioMode = mode});
}

// Adds a town's siege and its drill. A town that the player doesn't know adds nothing.
void AddTown(Places& places, const Town& town) {
    const UserTowns& towns = *Mine().towns;
    const auto& known = towns[town.id];
    if (!known) return;
    const bool isMine = known->IsOwnTerritory();
    // One object serves for both entries: push_back copies it, so changing the mode and canPlay
    // afterwards leaves the siege entry as it was.
    BattleMapInfo place{.id = town.id, .battleMapID = town.battleMap, .isMyTown = isMine};
    place.battleMode = BattleMode::Siege;
    // A siege needs a town outside the player's territory that lies on the border, while the drill
    // below needs an own castle that isn't cooling down.
    place.canPlay = !isMine && towns.IsBorder(town.id) && Util::IsValidCloud(town.cloud);
    places.push_back(place);
    place.battleMode = BattleMode::Sham;
    place.canPlay = known->IsOwnCastle() && !known->isOnCoolTime();
    places.push_back(place);
}

// Leaves canPlay false and minLevel 0; a caller that knows better fills them in on the entry just
// added.
BattleMapInfo PlaceOf(const Instance& instance) {
    return {.battleMode = BattleMode::Instance, .id = instance.id, .battleMapID = instance.battlemap};
}

void AddPlacesThatGive(Places& places, const Giving& gives) {
    for (const Scenario& scenario : Rows<Scenario>()) {
        // Each mode has its own reward, so one scenario can add up to three places.
        if (gives(scenario.type0, scenario.reward0)) AddScenario(places, scenario, ScenarioModeLevel::Normal);
        if (gives(scenario.typeH, scenario.rewardH)) AddScenario(places, scenario, ScenarioModeLevel::Hard);
        if (gives(scenario.typeC, scenario.rewardC))
            AddScenario(places, scenario, ScenarioModeLevel::Classic);
    }
    // Either of the two rewards is enough, and the town is added once even if both fit.
    for (const Town& town : Rows<Town>())
        if (gives(town.type0, town.reward0) || gives(town.type1, town.reward1)) AddTown(places, town);
    for (const Instance& instance : Rows<Instance>()) {
        if (!gives(instance.type0, instance.reward0)) continue;
        places.push_back(PlaceOf(instance));
        // An instance that the player has no record of can't be played.
        const auto& known = (*Mine().instances)[instance.id];
        places.back().canPlay = known && known->active();
    }
}

void AddPlacesOfMap(Places& places, int mapId) {
    // The id of an event may be that of a scenario or of its battle map, so both are compared, and
    // a match adds all three modes. Towns are matched by their battle map alone, instances again
    // by both.
    for (const Scenario& scenario : Rows<Scenario>())
        if (scenario.id == mapId || scenario.BattlemapId == mapId)
            for (const auto mode :
                 {ScenarioModeLevel::Normal, ScenarioModeLevel::Hard, ScenarioModeLevel::Classic})
                AddScenario(places, scenario, mode);
    for (const Town& town : Rows<Town>())
        if (town.battleMap == mapId) AddTown(places, town);
    for (const Instance& instance : Rows<Instance>())
        if (instance.id == mapId || instance.battlemap == mapId) places.push_back(PlaceOf(instance));
}

}  // namespace

Places Util::GetBattleMapInfoWithTreasureID(int itemID) {
    const Giving gives(RewardsWith(itemID));
    Places all, places;
    // Must run before the events are added. When a place turns up twice, the first entry is kept,
    // and for instances only this call works out canPlay.
    AddPlacesThatGive(all, gives);
    // An event counts while its count is above 0 and its save flag is below 1.
    for (const EventReward& event : Rows<EventReward>())
        if (event.count > 0 && gives(event.rewardType, event.rewardId) &&
            Mine().saveflags->GetSaveFlagValue(event.saveFlag) < 1)
            AddPlacesOfMap(all, event.mapId);
    // Places without a battle map are dropped here. IsSamePlace ignores canPlay, so an entry that
    // differs only in that is a duplicate.
    for (const BattleMapInfo& place : all)
        if (place.battleMapID > 0 && std::ranges::none_of(places, [&](const BattleMapInfo& other) {
                return place.IsSamePlace(other);
            }))
            places.push_back(place);
    return places;
}

Places Util::GetBattleMapInfoWithItemID(int itemID) {
    const MyUserData& mine = Mine();
    // Taken once, so that all instances are judged by the same weekday.
    const DayOfWeek today = Util::CalcDayOfWeek(ServerTime::Now());
    Places places;
    for (const Instance& instance : Rows<Instance>()) {
        if (instance.majorReward != itemID) continue;
        places.push_back(PlaceOf(instance));
        // Filled in for each instance, though the level decides about canPlay only for those of
        // state 0.
        places.back().minLevel = instance.minRank;
        const auto& state = (*mine.states)[instance.state];
        const auto& known = (*mine.instances)[instance.id];
        // The trials belong to no state: they open on their days.
        const bool isOpen = instance.state == 0 ? PermanentDataUtil::CheckInstanceWeekday(instance, today) &&
                                                      mine.info->level() >= instance.minRank
                                                : state && state->isConquered;
        // dayCnt of the table is the limit, that of the player's record the count so far: with a
        // limit of 3, a count of 2 still allows an entry and 3 doesn't. Without a record nothing
        // is used up.
        places.back().canPlay = isOpen && (!known || known->dayCnt < instance.dayCnt);
    }
    return places;
}
