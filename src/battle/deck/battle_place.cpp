// Where the coming battle is fought, and about what: SceneDataPipe asks the game data and the player's
// records.
#include "core/battle/scene_data_pipe.h"
#include "data/tables/arena.h"
#include "data/tables/battle_maps.h"
#include "data/tables/instances.h"
#include "data/tables/relations.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "data/tables/tutorials.h"
#include "net/server_time.h"
#include "player/contests/opponent_user_data.h"
#include "player/land/user_towns.h"
#include "player/missions/user_storybooks.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;

// Fills the three results from the game data's row for the current mode. A result is written just
// when a row provides it, so the caller must set all three beforehand: in other modes, or when the
// id has no row, they come back unchanged. Scenario is the one mode that tells a place name.
void SceneDataPipe::GetScriptData(int& battleMapId, std::string& eventScript, std::string& placeName) const {
    const auto tell = [&](int mapId, std::string_view script) {
        battleMapId = mapId;
        eventScript = script;
    };
    switch (mode) {
        case BattleMode::Scenario:
            if (const Scenario* const row = Rows<Scenario>()[scenarioId]) {
                tell(row->BattlemapId, row->eventScript);
                placeName = row->placeName;
            }
            break;
        case BattleMode::Siege:
        case BattleMode::Sham:
            if (const Town* const row = Rows<Town>()[ActingTownId()]) tell(row->battleMap, row->eventScript);
            break;
        case BattleMode::Instance:
            if (const Instance* const row =
                    Rows<Instance>()[WorldMapControlFlow::instance().controlInstanceId])
                tell(row->battlemap, row->eventScript);
            break;
        case BattleMode::Tutorial:
            if (const TutorialFlow* const row = Rows<TutorialFlow>()[tutorialId]) {
                constexpr int battle = 1;
                eventScript = row->EventScript;
                // The script belongs to the current step of the tutorial, but the map belongs to
                // the step after it, and only if that one is a battle. Otherwise battleMapId stays
                // as the caller set it, though the script has been written.
                const TutorialFlow* const next = Rows<TutorialFlow>()[row->nextId];
                if (next && next->type == battle) battleMapId = next->battleMap;
            }
            break;
        case BattleMode::Relation:
            if (const RelationList* const row = Rows<RelationList>()[relationId])
                tell(row->battleMapId, row->eventScript);
            break;
        case BattleMode::Arena:
            if (const ArenaStage* const row = Rows<ArenaStage>()[arenaStageId])
                tell(row->battleMap, row->eventScript);
            break;
        default:
            break;
    }
}

// Clears what the previous battle left behind and keeps the mode and level under names of their
// own. It reads mode, scenarioModeLevel and storybookId, so these must be set for the coming
// battle before the call.
void SceneDataPipe::InitBattleInfo() {
    lastBattleMode = mode;
    lastScenarioModeLevel = scenarioModeLevel;
    lastBattleResult = EnumData::BattleResult::NONE;
    highestDamage = 0;
    battleStartDateTime = ServerTime::Now();
    scenarioBlock.clear();
    lockScenarioIds.clear();
    InitStoryBookFirstEnding();
}

void SceneDataPipe::InitStoryBookFirstEnding() {
    using enum EnumData::ScenarioModeLevel;
    const auto& storybook = (*Mine().storybooks)[storybookId];
    if (!isScenarioMode() || !storybook) return;
    // The id is kept only while the storybook is cleared on Normal and not yet played on Hard; one
    // play on Hard turns it to 0. Outside scenario mode the return above leaves the earlier value.
    const bool isReachable = storybook->IsCleared(Normal) && storybook->GetPlayCount(Hard) < 1;
    storybookFirstEndingId = isReachable ? storybookId : 0;
}

void SceneDataPipe::SetOpponentTown() {
    const int townId = ActingTownId();
    const OpponentUserData& opponent = OpponentUserData::instance();
    const UserTowns& towns = *opponent.towns;
    const std::uint64_t uid = opponent.info->uid;
    const auto isOpponents = [uid](const UserTown& town) { return town.owner() == uid; };
    // The choice goes from the most to the least fitting town: the acting one if the opponent owns
    // it, the capital, the first town the opponent owns, and at last whichever comes first. With
    // no towns at all the result is null, which the code below checks for.
    opponentTown = towns[townId];
    if (!opponentTown || !isOpponents(*opponentTown)) opponentTown = towns.GetCapital();
    if (!opponentTown) opponentTown = towns.First(isOpponents);
    if (!opponentTown && !towns.empty()) opponentTown = *towns.begin();

    const auto& known = (*Mine().towns)[townId];
    // Only the player's own record of a town held by somebody else takes over the mayor; in the
    // player's own territory the mayor remains the one the player appointed.
    if (isSiegeMode() && known && !known->IsOwnTerritory() && opponentTown)
        known->mayorUnitId = opponentTown->mayorUnitId;
}
