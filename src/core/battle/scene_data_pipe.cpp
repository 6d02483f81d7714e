#include "core/battle/scene_data_pipe.h"

#include "core/battle/running_battle.h"
#include "core/loaded_scene_check_util.h"
#include "core/restart.h"
#include "core/zorvik_load_indicator.h"
#include "data/permanent_data.h"
#include "data/tables/arena.h"
#include "data/tables/battle_maps.h"
#include "data/tables/instances.h"
#include "data/tables/relations.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "data/tables/tutorials.h"
#include "net/server_time.h"
#include "player/contests/opponent_user_data.h"
#include "player/contests/user_arena_units.h"
#include "player/goods/reward_info.h"
#include "player/land/user_towns.h"
#include "player/missions/user_storybooks.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;

static const bool leavesWithTheScene = Steps<SceneStep>::Fill(SceneStep::leaveClassicMode, [] {
    const std::string& to = ZorvikLoadIndicator::ActiveSceneName;
    if (to != "BattleMap" && to != "ScenarioMap" && to != "Duel") TheBattle().ResetScenarioClassicMode(true);
});
static const bool leavesWithARestart = Steps<RestartStep>::Fill(
    RestartStep::leaveClassicMode, [] { TheBattle().ResetScenarioClassicMode(false); });

void SceneDataPipe::SetBattleMode(BattleMode mode) {
    if (std::exchange(m_battleMode, mode) != mode) OnBattleModeChanged.Raise();
}

// ---- Where it is, and about what

void SceneDataPipe::GetScriptData(int& battleMapId, std::string& eventScript, std::string& placeName) const {
    const PermanentData& data = Tables();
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
            if (const Town* const row = data.towns[ActingTownId()]) tell(row->battleMap, row->eventScript);
            break;
        case BattleMode::Instance:
            if (const Instance* const row = data.instances[WorldMapControlFlow::instance().controlInstanceId])
                tell(row->battlemap, row->eventScript);
            break;
        case BattleMode::Tutorial:
            if (const TutorialFlow* const row = data.tutorialFlows[tutorialId]) {
                constexpr int battle = 1;
                eventScript = row->EventScript;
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
    const BattleMap* const row = Tables().battleMaps[battlemapID];
    return row ? row->turn : 0;
}

// ---- From battle to battle

void SceneDataPipe::ClearInfo(bool restart) {
    isLoadedBattle = false;
    highestDamage = 0;
    if (restart) return;
    pickedUnitSrls.Clear();
    spawnInfos.clear();
    for (auto* const units : {&pickedByScenarioEventUnits, &bannedByScenarioEventUnits, &deadUnits})
        units->clear();
}

void SceneDataPipe::InitBattleInfo() {
    lastBattleMode = m_battleMode;
    lastScenarioModeLevel = scenarioModeLevel;
    lastBattleResult = EnumData::BattleResult::NONE;
    battleStartDateTime = ServerTime::Now();
    scenarioBlock.clear();
    lockScenarioIds.clear();
    InitStoryBookFirstEnding();
}

void SceneDataPipe::InitStoryBookFirstEnding() {
    using enum EnumData::ScenarioModeLevel;
    const auto& storybook = (*Mine().storybooks)[storybookId];
    if (!isScenarioMode() || !storybook) return;
    const bool isReachable = storybook->IsCleared(Normal) && storybook->GetPlayCount(Hard) < 1;
    storybookFirstEndingId = isReachable ? storybookId : 0;
}

// ---- What the server lets the player find

const RewardInfo* SceneDataPipe::GetBattleItem(int rewardId) {
    const auto found = std::ranges::find_if(battleRewardItems, [=](const BattleReward& reward) {
        return !reward.applyed && reward.setId == rewardId;
    });
    if (found == battleRewardItems.end()) return nullptr;
    found->applyed = true;
    const auto item = std::ranges::find(*found->rewardInfo, RewardInfo::Type::Item, &RewardInfo::type);
    return item == found->rewardInfo->end() ? nullptr : &*item;
}

void SceneDataPipe::GiveBackBattleItem(int rewardId, const RewardInfo& rewardInfo) {
    const auto found = std::ranges::find_if(battleRewardItems, [&](const BattleReward& reward) {
        return reward.applyed && reward.setId == rewardId &&
               std::ranges::any_of(*reward.rewardInfo,
                                   [&](const RewardInfo& each) { return &each == &rewardInfo; });
    });
    if (found != battleRewardItems.end()) found->applyed = false;
}

void SceneDataPipe::DeserializeBattleRewards(const json::value& rewards) {
    if (!rewards.is_array()) return;
    battleRewardItems.clear();
    for (const json::value& each : rewards.get_array()) {
        const JsonObject reward(each);
        const auto entries = std::make_shared<const std::vector<RewardInfo>>(
            RewardInfo::Deserialize(reward.Object("rewardItems")));
        constexpr int most = 1000;  // whatever a reply claims
        for (int left = std::min(reward.Get("count", 0), most); left > 0; --left)
            battleRewardItems.push_back({reward.Get("setId", 0), entries});
    }
}

// ---- The classic scenario

void SceneDataPipe::SetScenarioClassicMode() {
    using enum EnumData::TreasureType;
    if (!isScenarioClassicMode()) return;
    treasureFilterTypeRestriction = {NA, MULTIPLAY1, MULTIPLAY2, HERO_OWNED};
    treasureFilterUnitSideRestriction = runeFilterUnitSideRestriction = {Zorvik::UnitSide::OWN};
    for (int id = 2500004; id <= 2500031; ++id) techIDsToRestrict.insert(id);
    techIDsToRestrict.erase(2500021);
    techIDsToRestrict.erase(2500022);

    const PermanentData& data = Tables();
    const Scenario* const scenario = data.scenarios[scenarioId];
    const BattleMap* const map = scenario ? data.battleMaps[scenario->BattlemapId] : nullptr;
    if (!map) return;
    defaultUnitCustomLevel = std::clamp(map->lvClassicMy, 1, 99);
    for (const auto& unit : *Mine().units) {
        unit->SetCustomLevelMode(defaultUnitCustomLevel);
        unit->SetCustomTreasureFilterMode();
        unit->SetCustomRuneFilterMode();
    }
}

void SceneDataPipe::ResetScenarioClassicMode(bool resetUnits) {
    treasureFilterTypeRestriction.clear();
    treasureFilterUnitSideRestriction.clear();
    runeFilterUnitSideRestriction.clear();
    techIDsToRestrict.clear();
    defaultUnitCustomLevel = 0;
    if (!resetUnits) return;
    for (const auto& unit : *Mine().units) {
        unit->ResetCustomLevelMode();
        unit->SetCustomTreasureFilterMode(false);
        unit->SetCustomRuneFilterMode(false);
    }
}

bool SceneDataPipe::CanUseTech(int techId) const {
    return !isScenarioClassicMode() || !techIDsToRestrict.contains(techId);
}
bool SceneDataPipe::CanUseTreasure(EnumData::TreasureType treasureType, Zorvik::UnitSide unitSide) const {
    return !isScenarioClassicMode() || !treasureFilterUnitSideRestriction.contains(unitSide) ||
           !treasureFilterTypeRestriction.contains(treasureType);
}
bool SceneDataPipe::CanUseRune(Zorvik::UnitSide unitSide) const {
    return !isScenarioClassicMode() || !runeFilterUnitSideRestriction.contains(unitSide);
}

void SceneDataPipe::SetOpponentTown() {
    const int townId = ActingTownId();
    const OpponentUserData& opponent = OpponentUserData::instance();
    const UserTowns& towns = *opponent.towns;
    const std::uint64_t uid = opponent.info->uid;
    const auto isOpponents = [uid](const UserTown& town) { return town.owner() == uid; };
    opponentTown = towns[townId];
    if (!opponentTown || !isOpponents(*opponentTown)) opponentTown = towns.GetCapital();
    if (!opponentTown) opponentTown = towns.First(isOpponents);
    if (!opponentTown && !towns.empty()) opponentTown = *towns.begin();

    const auto& known = (*Mine().towns)[townId];
    if (isSiegeMode() && known && opponentTown) known->mayorUnitId = opponentTown->mayorUnitId;
}
