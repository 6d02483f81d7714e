/*
 * Holds what a battle is begun with and answers questions about it by the current mode.
 * InitBattleInfo notes the mode and level and resets the outcome when a battle begins, while
 * ClearInfo tidies up between battles. The lookups lean on the tables in PermanentData and on the
 * player's and the opponent's data, so those have to be loaded before they are asked.
 */
#include "core/scene_data_pipe.h"

#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/running_battle.h"
#include "data/permanent_data.h"
#include "data/tables/arena.h"
#include "data/tables/battle_maps.h"
#include "data/tables/instances.h"
#include "data/tables/relations.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "data/tables/tutorials.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/opponent_user_data.h"
#include "player/reward_info.h"
#include "player/user_arena_units.h"
#include "player/user_storybooks.h"
#include "player/user_towns.h"
#include "player/user_units.h"
#include "world/world_map_control_flow.h"

using EnumData::BattleMode;

void SceneDataPipe::SetBattleMode(BattleMode mode) {
    // The new mode is stored before the event is raised, so listeners already read it from
    // battleMode(). Setting the same mode again raises nothing.
    if (std::exchange(m_battleMode, mode) != mode) OnBattleModeChanged.Raise();
}

// ---- Where it is, and about what

void SceneDataPipe::GetScriptData(int& battleMapId, std::string& eventScript, std::string& placeName) const {
    // The arguments are written only when a row is found, and placeName only for scenarios. A
    // caller has to give them values beforehand, since a missing row or another mode leaves them
    // as they were.
    const PermanentData& data = PermanentData::instance();
    const auto tell = [&](int mapId, std::string_view script) {
        battleMapId = mapId;
        eventScript = script;
    };
    switch (m_battleMode) {
        case BattleMode::Scenario:
            if (const Scenario* const row = data.scenarios[scenarioId]) {
                tell(row->BattlemapId, row->eventScript);
                placeName = row->placeName;
            }
            break;
        case BattleMode::Siege:
        case BattleMode::Sham:
            if (const Town* const row = data.towns[WorldMapControlFlow::instance().controlTownId])
                tell(row->battleMap, row->eventScript);
            break;
        case BattleMode::Instance:
            if (const Instance* const row = data.instances[WorldMapControlFlow::instance().controlInstanceId])
                tell(row->battlemap, row->eventScript);
            break;
        case BattleMode::Tutorial:
            if (const TutorialFlow* const row = data.tutorialFlows[tutorialId]) {
                constexpr int battle = 1;
                eventScript = row->EventScript;
                // The step itself gives only the script; the map comes from the step after it, and
                // only if that one is a battle. Otherwise battleMapId stays untouched.
                const TutorialFlow* const next = data.tutorialFlows[row->nextId];
                if (next && next->type == battle) battleMapId = next->battleMap;
            }
            break;
        case BattleMode::Relation:
            if (const RelationList* const row = data.relationLists[relationId])
                tell(row->battleMapId, row->eventScript);
            break;
        case BattleMode::Arena:
            if (const ArenaStage* const row = data.arenaStages[arenaStageId])
                tell(row->battleMap, row->eventScript);
            break;
        default:
            break;
    }
}

int SceneDataPipe::GetBattleLimitTurn() const {
    if (LoadedSceneCheckUtil::isBattleMap()) return runningBattle.turnLimitation();
    // Outside a battle map the table's row for battlemapID gives the limit, and 0 means that there
    // is no such row.
    const BattleMap* const row = PermanentData::instance().battleMaps[battlemapID];
    return row ? row->turn : 0;
}

// ---- From battle to battle

void SceneDataPipe::ClearInfo(bool restart) {
    isLoadedBattle = false;
    highestDamage = 0;
    // A restart keeps the picked units, so that the same ones go into the battle again.
    if (!restart) pickedUnitSrls.Clear();
}

void SceneDataPipe::InitBattleInfo() {
    lastBattleMode = m_battleMode;
    lastScenarioModeLevel = scenarioModeLevel;
    lastBattleResult = EnumData::BattleResult::NONE;
    battleStartDateTime = ServerTime::Now();
    scenarioBlock.clear();
    lockScenarioIds.clear();
    // Reads storybookId and the mode, so both must be set before InitBattleInfo is called.
    InitStoryBookFirstEnding();
}

void SceneDataPipe::InitStoryBookFirstEnding() {
    using enum EnumData::ScenarioModeLevel;
    const auto& storybook = (*MyUserData::instance().storybooks)[storybookId];
    if (!isScenarioMode() || !storybook) return;
    // The first ending is open once the storybook is cleared on Normal and as long as Hard has not
    // been played: cleared with 0 plays on Hard gives its id, with 1 play it gives 0. Outside
    // scenario mode, or without the storybook, the earlier id stays.
    const bool isReachable = storybook->IsCleared(Normal) && storybook->GetPlayCount(Hard) < 1;
    storybookFirstEndingId = isReachable ? storybookId : 0;
}

// ---- Whom the player sends

UserUnit* SceneDataPipe::GetUserUnit(std::uint64_t srl) const {
    const MyUserData& mine = MyUserData::instance();
    // In the arena srl is a serial of the arena's own list and is translated to the unit's serial
    // first. The caller doesn't own the unit.
    return (*mine.units)[isArenaMode() ? mine.userArenaUnits->Srl2UnitSrl(srl) : srl].get();
}

// ---- What the server lets the player find

const RewardInfo* SceneDataPipe::GetBattleItem(int rewardId) {
    // Hands out each reward once. With two rewards of set 7, the first call takes the first, the
    // second call takes the other, and a third gets null until one is given back.
    const auto found = std::ranges::find_if(battleRewardItems, [=](const BattleReward& reward) {
        return !reward.applyed && reward.setId == rewardId;
    });
    if (found == battleRewardItems.end()) return nullptr;
    // The reward counts as used even when it turns out to hold no item and the answer is null.
    found->applyed = true;
    const auto item = std::ranges::find(*found->rewardInfo, RewardInfo::Type::Item, &RewardInfo::type);
    return item == found->rewardInfo->end() ? nullptr : &*item;
}

void SceneDataPipe::GiveBackBattleItem(int rewardId, const RewardInfo& rewardInfo) {
    // Compares addresses, not contents, to tell apart rewards with the same set id. The caller
    // must therefore pass the very object that GetBattleItem returned; a copy matches nothing and
    // changes nothing.
    const auto found = std::ranges::find_if(battleRewardItems, [&](const BattleReward& reward) {
        return reward.applyed && reward.setId == rewardId &&
               std::ranges::any_of(*reward.rewardInfo,
                                   [&](const RewardInfo& each) { return &each == &rewardInfo; });
    });
    if (found != battleRewardItems.end()) found->applyed = false;
}

// A JSON array of serials, such as [12,15]; without picks it is [].
std::string SceneDataPipe::GetPickedUnitSrlsString() const {
    json::array srls;
    for (const auto& [place, pick] : pickedUnitSrls) srls.emplace_back(pick.srl);
    return json::serialize(srls);
}

// Searches by value, since the dictionary is keyed by place. None is kept apart from place 0,
// which a plain number could not do.
std::optional<int> SceneDataPipe::GetBFIndex(std::uint64_t unitSrl) const {
    for (const auto& [place, pick] : pickedUnitSrls)
        if (pick.srl == unitSrl) return place;
    return std::nullopt;
}
int SceneDataPipe::GetMaxUnit() const {
    if (m_battleMode == BattleMode::GuildWar) return ClientConst::GuildWarMaxUnitCount;
    return NOT_BUILT("the places of a battle map for the player's heroes");
}

// The restrictions count only in the classic scenario, so sets that are still filled do no harm in
// other modes.
bool SceneDataPipe::CanUseTech(int techId) const {
    return !isScenarioClassicMode() || !techIDsToRestrict.contains(techId);
}
bool SceneDataPipe::CanUseTreasure(EnumData::TreasureType treasureType, Zorvik::UnitSide unitSide) const {
    // A treasure is shut off only when both its side and its type are listed; one of the two alone
    // leaves it usable.
    return !isScenarioClassicMode() || !treasureFilterUnitSideRestriction.contains(unitSide) ||
           !treasureFilterTypeRestriction.contains(treasureType);
}
bool SceneDataPipe::CanUseRune(Zorvik::UnitSide unitSide) const {
    return !isScenarioClassicMode() || !runeFilterUnitSideRestriction.contains(unitSide);
}

void SceneDataPipe::SetOpponentTown() {
    const int townId = WorldMapControlFlow::instance().controlTownId;
    const OpponentUserData& opponent = OpponentUserData::instance();
    const UserTowns& towns = *opponent.towns;
    const std::uint64_t uid = opponent.info->uid;
    const auto isOpponents = [uid](const UserTown& town) { return town.owner() == uid; };
    // Tries four answers in turn: the town the world map is about if the opponent owns it, the
    // capital, the first town that is the opponent's, and at last whatever town comes first. It
    // stays null only when there are no towns at all.
    opponentTown = towns[townId];
    if (!opponentTown || !isOpponents(*opponentTown)) opponentTown = towns.GetCapital();
    if (!opponentTown) opponentTown = towns.First(isOpponents);
    if (!opponentTown && !towns.empty()) opponentTown = *towns.begin();

    const auto& known = (*MyUserData::instance().towns)[townId];
    // In a siege the player's own record of the town, if there is one, takes over the mayor from
    // the opponent's data.
    if (m_battleMode == BattleMode::Siege && known && opponentTown)
        known->mayorUnitId = opponentTown->mayorUnitId;
}
