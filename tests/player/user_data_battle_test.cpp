/*
 * Checks what the player's data says about the battle at hand: its missions, the cost a deck may
 * have, and the deck, formation and unit group of a war or competition. The answers depend on
 * shared objects such as SceneDataPipe and the war and competition managers, so each case first
 * sets the mode and ids there and then asks.
 */
#include <gmock/gmock.h>

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "player/contests/user_battle_formations.h"
#include "player/contests/user_pvp_decks.h"
#include "player/units/user_unit_groups.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/competition/competition_manager.h"
#include "support/known_player.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;
using EnumData::ScenarioModeLevel;

TEST(UserData, KnowsTheMissionsOfTheBattle) {
    KnownPlayer player{
        {"Scenarios", "id:int\tmissionsId01:int\tmissionsId02:int\tmissionsId01Hard:int\n3\t1\t2\t4\n"},
        {"Instances", "id:int\tmission1:int\tmission2:int\tmission3:int\n3\t5\t6\t7\n"},
        {"TutorialFlows", "id:int\tmission1:int\tmission3:int\n3\t8\t9\n"},
        {"ArenaStages", "id:int\tmission:ints\n3\t10,11\n"}};
    SceneDataPipe& battle = SceneDataPipe::instance();
    // Each kind of battle gets the same id 3, so the mode alone decides which table the missions
    // come from.
    battle.scenarioId = battle.tutorialId = battle.arenaStageId = 3;
    WorldMapControlFlow::instance().controlInstanceId = 3;
    const struct {
        BattleMode mode;
        ScenarioModeLevel level;
        // A scenario has three places, and those without a mission hold 0. At the hard level only
        // the hard columns are read: the normal mission 2 doesn't fill the gap after 4. A mode
        // without missions gives an empty list.
        std::vector<int> missions;
    } cases[] = {{BattleMode::Scenario, ScenarioModeLevel::Normal, {1, 2, 0}},
                 {BattleMode::Scenario, ScenarioModeLevel::Hard, {4, 0, 0}},
                 {BattleMode::Instance, ScenarioModeLevel::Normal, {5, 6, 7}},
                 {BattleMode::Tutorial, ScenarioModeLevel::Normal, {8, 9}},
                 {BattleMode::Arena, ScenarioModeLevel::Normal, {10, 11}},
                 {BattleMode::Raid, ScenarioModeLevel::Normal, {}}};
    for (const auto& each : cases) {
        battle.SetBattleMode(each.mode);
        battle.scenarioModeLevel = each.level;
        EXPECT_EQ(UserData::GetMissionIds(), each.missions) << EnumName(each.mode);
    }
}

TEST(UserData, KnowsWhatADeckMayCost) {
    KnownPlayer player{{"GameModeRules", "id:int\tmaxCost:int\n2\t90\n4\t-1\n"},
                       {"LevelExps", "id:int\tmaxCost:int\n0\t70\n1\t70\n"}};
    EXPECT_EQ(player.mine.MaxBattleModeUnitCost(BattleMode::Instance), 90);
    // A rule of -1 hands the question to the level table, where both rows say 70, so the player's
    // level makes no difference here. A mode without any rule gives 0.
    EXPECT_EQ(player.mine.MaxBattleModeUnitCost(BattleMode::DefenseDeck), 70);
    EXPECT_EQ(player.mine.MaxBattleModeUnitCost(BattleMode::Raid), 0);
}

TEST(UserData, KnowsTheDeckOfTheWar) {
    KnownPlayer player;
    player.Take(
        R"({"battleFormations":{"upserted":[{"srl":8}]},"unitGroups":{"upserted":[{"srl":9}]},"pvpDecks":{
        "upserted":[{"srl":1},{"srl":2,"war_id":30},{"srl":3,"war_id":40,"formation_srl":8,"group_srl":9}]}})");
    CompetitionManager& competition = CompetitionManager::instance();
    int& war = AnnihilationWarManager::instance().selectedAnnihilationWarId;
    const struct {
        BattleMode mode;
        int war, competition;
        // The deck comes from the war or competition only in a matching mode. War 30 finds deck 2,
        // while 31 has none and falls back to deck 1, the one without a war. In an instance both
        // ids are set and deck 1 is still used.
        std::uint64_t deck;
    } cases[] = {{BattleMode::AnnihilationWar, 30, 40, 2},
                 {BattleMode::AnnihilationWar, 31, 40, 1},
                 {BattleMode::Competition_Brawl, 30, 40, 3},
                 {BattleMode::Competition_Brawl, 30, 0, 1},
                 {BattleMode::Instance, 30, 40, 1}};
    for (const auto& each : cases) {
        SceneDataPipe::instance().SetBattleMode(each.mode);
        war = each.war;
        competition.SetCompetitionId(each.competition);
        EXPECT_EQ(player.mine.currentUserPvpDeck()->srl, each.deck) << EnumName(each.mode);
        // Formation and group depend on the competition id alone and not on the mode: they are
        // found in the annihilation war as well, as long as the id is 40.
        EXPECT_EQ(player.mine.currentUserCompetitionBattleFormation() != nullptr, each.competition == 40);
        EXPECT_EQ(player.mine.currentUserCompetitionUnitGroup() != nullptr, each.competition == 40);
    }
    // The competition is still 40 from the last case, so the group would be found without this
    // flag. A friendly battle takes its heroes from the match and not from the deck.
    runningMatch.isFriendlyBattle = true;
    EXPECT_EQ(player.mine.currentUserCompetitionUnitGroup(), nullptr)
        << "no heroes were picked for the match";
    // These objects outlive the test, so their values are put back for the tests that follow.
    runningMatch.isFriendlyBattle = false;
    war = 0;
    competition.SetCompetitionId(0);
}
