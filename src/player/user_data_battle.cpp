/*
 * Answers what applies to the battle that is on or being prepared: the player's deck, hero group
 * and formation, the cost limit, the multi-battle allowance and the mission ids. The deck comes
 * first, since the group and the formation are found through its groupSrl and formationSrl.
 * Nothing is kept between calls, so each answer follows the battle mode and ids that TheBattle(),
 * Competition() and the war manager hold at that moment. Those have to be set before anything here
 * is asked.
 */
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/arena.h"
#include "data/tables/battle_maps.h"
#include "data/tables/instances.h"
#include "data/tables/jobs.h"
#include "data/tables/story.h"
#include "data/tables/tutorials.h"
#include "player/contests/user_battle_formations.h"
#include "player/contests/user_pvp_decks.h"
#include "player/land/tech_effect_judgment.h"
#include "player/units/user_unit_groups.h"
#include "player/user_data.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/competition/competition_manager.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;

// The war's own deck goes first and the deck stored under war 0 is the fallback. In war 7 without
// a deck for 7, the deck for 0 is returned, which can be null as well. Outside of both modes warId
// stays 0, and the second lookup just repeats the first.
std::shared_ptr<UserPvpDeck> UserData::currentUserPvpDeck() const {
    const SceneDataPipe& battle = TheBattle();
    int warId = 0;
    if (battle.isMultiplayMode())
        warId = Competition().competitionId();
    else if (battle.isAnnihilationWarMode())
        warId = WarOfAnnihilation().selectedAnnihilationWarId;
    const auto& deck = pvpDecks->GetUserPvpDeckByWarId(warId);
    return deck ? deck : pvpDecks->GetUserPvpDeckByWarId(0);
}
std::shared_ptr<UserUnitGroup> UserData::currentUserUnitGroup() const {
    const auto deck = currentUserPvpDeck();
    // A player without any deck has no group either, so callers have to expect null.
    return deck ? (*unitGroups)[deck->groupSrl] : nullptr;
}
std::shared_ptr<UserBattleFormation> UserData::currentUserBattleFormation() const {
    const auto deck = currentUserPvpDeck();
    return deck ? (*battleFormations)[deck->formationSrl] : nullptr;
}
std::shared_ptr<UserPvpDeck> UserData::currentUserCompetitionDeck() const {
    const int competitionId = Competition().competitionId();
    // Id 0 means that no competition is on. Without this check the lookup would hand out the deck
    // for any war. Unlike currentUserPvpDeck, this doesn't fall back to that deck when the
    // competition has none of its own.
    return competitionId != 0 ? pvpDecks->GetUserPvpDeckByWarId(competitionId) : nullptr;
}
std::shared_ptr<UserUnitGroup> UserData::currentUserCompetitionUnitGroup() const {
    // This comes before the deck lookup, so a friendly match gets its group even when no
    // competition deck exists.
    if (runningMatch.isFriendlyBattle) return Competition().friendlyMatchUnitGroup;
    const auto deck = currentUserCompetitionDeck();
    return deck ? (*unitGroups)[deck->groupSrl] : nullptr;
}
std::shared_ptr<UserBattleFormation> UserData::currentUserCompetitionBattleFormation() const {
    const auto deck = currentUserCompetitionDeck();
    return deck ? (*battleFormations)[deck->formationSrl] : nullptr;
}

bool UserData::CheckMultiBattleCount() const {
    const UserOptions& options = UserOptions::instance();
    // The limit counts only while multi-battles are switched on. With a limit of 10, a count of 9
    // still passes and 10 doesn't.
    return !options.multiBattleEnabled || info->multiPlayDailyCnt() < options.multiBattleTryLimit;
}

int UserData::MaxBattleModeUnitCost(BattleMode battleMode) const {
    const GameModeRule* const rule = Rows<GameModeRule>()[ToInt(battleMode)];
    // A maxCost of -1 leaves the limit to the player's level and techs below. Other values are
    // final, so techs don't change them, and a mode without a rule gets 0.
    if (!rule || rule->maxCost != -1) return rule ? rule->maxCost : 0;
    const LevelExp* const level = Rows<LevelExp>()[info->level()];
    // A level without a row enters the tech calculation with a base of 0.
    return TechEffectJudgment::GetValue_2500002(info->uid, level ? level->maxCost : 0);
}
int UserData::maxUnitCost() const { return MaxBattleModeUnitCost(TheBattle().battleMode()); }

std::vector<int> UserData::GetMissionIds() {
    const SceneDataPipe& battle = TheBattle();
    // Each mode reads its ids from a table of its own. An empty list means that the row is missing
    // or that the mode has no missions here.
    switch (battle.battleMode()) {
        case BattleMode::Scenario: {
            const Scenario* const row = Rows<Scenario>()[battle.scenarioId];
            if (!row) return {};
            switch (battle.scenarioModeLevel) {
                case EnumData::ScenarioModeLevel::Hard:
                    return {row->missionsId01Hard, row->missionsId02Hard, row->missionsId03Hard};
                case EnumData::ScenarioModeLevel::Classic:
                    return {row->missionsId01Classic, row->missionsId02Classic, row->missionsId03Classic};
                // Levels other than Hard and Classic use the plain columns.
                default:
                    return {row->missionsId01, row->missionsId02, row->missionsId03};
            }
        }
        case BattleMode::Instance: {
            // The instance id comes from the world map's flow and not from TheBattle();
            // GetMissionGrade uses the same id, so both speak of the same instance.
            const Instance* const row = Rows<Instance>()[WorldMapControlFlow::instance().controlInstanceId];
            return row ? std::vector{row->mission1, row->mission2, row->mission3} : std::vector<int>();
        }
        case BattleMode::Tutorial: {
            const TutorialFlow* const row = Rows<TutorialFlow>()[battle.tutorialId];
            std::vector<int> missions;
            if (row) missions = {row->mission1, row->mission2, row->mission3};
            // Only this mode drops empty places: {5, 0, 7} becomes {5, 7}. An index into the list
            // is therefore not the number of the mission's column.
            std::erase_if(missions, [](int mission) { return mission <= 0; });
            return missions;
        }
        case BattleMode::Arena: {
            const ArenaStage* const row = Rows<ArenaStage>()[battle.arenaStageId];
            return row ? std::vector(row->mission.begin(), row->mission.end()) : std::vector<int>();
        }
        default:
            return {};
    }
}
