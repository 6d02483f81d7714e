/*
 * Checks which scenarios of a storybook can be played, how they are shown, and what their
 * victories add up to in storybooks and rewards. The tables draw the chart, and the fixture's
 * first reply sets the state from which each test starts: scenario 1 won with three grades, 2 to 4
 * known but not won. Tests then take further replies that win, lock or close scenarios. Being
 * playable and being shown as playable are two separate answers, which only CanPlayScenarioNew
 * joins.
 */
#include "player/missions/user_scenarios.h"

#include <gmock/gmock.h>

#include "core/battle/scene_data_pipe.h"
#include "player/missions/user_interactives.h"
#include "player/missions/user_storybook_reward_histories.h"
#include "player/missions/user_storybooks.h"
#include "support/known_player.h"

using enum EnumData::ScenarioModeLevel;
using EnumData::ScenarioModeUI;
using testing::ElementsAre;

namespace {

// Storybook 6: scenario 1 leads to 2 and 3, these to 4, and that to the ending 5. Storybook 8 follows the
// player's decisions.
struct UserScenariosTest : testing::Test, KnownPlayer {
    UserScenariosTest()
        : KnownPlayer{
              {"Storybooks",
               "id:int\tclassicModeFlag:int\tcountry:int\tclassicCountry:int\trollBack:int\tpreStorybook:"
               "int\n"
               "6\t1\t11111\t11111\t0\t0\n8\t0\t11111\t0\t1\t6"},
              {"Scenarios",
               "id:int\tStorybookId:int\tscenarioKind:int\tchartRow:int\tnextScenario:ints\t"
               "checkSaveFlag:ints\topenDate:text\n"
               "1\t6\t0\t1\t2,3\n2\t6\t0\t2\t4\n3\t6\t0\t2\t4\t30\n4\t6\t1\t3\t5\t\t2020-03-01 00:00:00\n"
               "5\t6\t2\t4\n11\t8\t0\t1\t12\n12\t8\t0\t2"},
              {"StoryMissions",
               "id:int\tstoryID:int\tstoryType:int\tmissionCount:ints\n1\t6\t0\t3,6,9\n2\t6\t1\t3"}} {
        // Scenario 5 gets no record, so it stands for one that the chart knows but the player has
        // not reached.
        Take(R"({"scenarios":{"upserted":[{"scenario_id":1,"victorycnt":1,"victorygrade":3},{"scenario_id":2},
            {"scenario_id":3,"islock":2},{"scenario_id":4}]}})");
    }
    UserScenarios& scenarios = *mine.scenarios;
};

}  // namespace

// The clock is set after scenario 4's openDate of 1 March, so at first the date holds nothing
// back. Id 9 is in no table, which is why it is hidden rather than locked.
TEST_F(UserScenariosTest, OpenAlongTheChart) {
    SetTime("2020-03-02 00:00:00");
    const struct {
        int id;
        bool canPlay;
        ScenarioModeUI shown;
    } cases[] = {{1, true, ScenarioModeUI::Playable},  {2, true, ScenarioModeUI::Playable},
                 {3, false, ScenarioModeUI::Playable},  // out of reach, as its lock is neither 0 nor 1
                 {4, true, ScenarioModeUI::Lock},       // reached, but nothing before it was won
                 {5, false, ScenarioModeUI::Lock},     {9, false, ScenarioModeUI::Hide}};
    for (const auto& [id, canPlay, shown] : cases) {
        EXPECT_EQ(scenarios.CanPlayScenario(id, Normal), canPlay) << id;
        EXPECT_EQ(scenarios.GetUIState(Normal, id), shown) << id;
        // The stricter question wants both answers at once: 3 fails it for its lock and 4 for how
        // it is shown, which leaves 1 and 2.
        EXPECT_EQ(scenarios.CanPlayScenarioNew(id, Normal), canPlay && shown == ScenarioModeUI::Playable)
            << id;
    }
    SetTime("2020-02-01 00:00:00");
    EXPECT_FALSE(scenarios.CanPlayScenario(4, Normal)) << "the scenario's day has not come";

    // Swaps the two ways into scenario 4: 2 is now locked and 3 is open. As both name 4 in
    // nextScenario, one open way is enough.
    Take(R"({"scenarios":{"upserted":[{"scenario_id":3,"islock":0},{"scenario_id":2,"islock":1}]}})");
    EXPECT_TRUE(scenarios.CanPlayScenario(3, Normal));
    EXPECT_TRUE(scenarios.IsAvailableRoot(4, Normal)) << "the other way leads to the scenario";
    // Scenario 3 lists flag 30 in checkSaveFlag. A value of 1 shuts it even though its islock is
    // 0.
    Take(R"({"saveFlags":{"upserted":[{"flag_id":30,"save_value":1}]}})");
    EXPECT_FALSE(scenarios.CanPlayScenario(3, Normal)) << "a decision has closed the scenario";
}

TEST_F(UserScenariosTest, OpenTheirOtherModesOnceTheStorybookIsFinished) {
    EXPECT_FALSE(scenarios[1]->GetEnterState(Hard));
    EXPECT_TRUE(scenarios[2]->GetEnterState(Hard));
    // Winning 4, the last scenario before the ending, finishes storybook 6 and so opens the other
    // modes of scenario 1.
    Take(
        R"({"scenarios":{"upserted":[{"scenario_id":4,"victorycnt":1,"victorygrade":2,"victorycnt_c":5,"clear_c":1}]}})");
    EXPECT_TRUE(scenarios[1]->GetEnterState(Hard));
    EXPECT_TRUE(scenarios[1]->GetEnterState(Classic));
    // The count for Classic follows clear_c, which is 1, and not victorycnt_c, which is 5.
    EXPECT_EQ(scenarios[4]->GetVictoryCount(Classic), 1);
    EXPECT_FALSE(scenarios[3]->GetEnterState(Num));

    Take(R"({"scenarios":{"upserted":[{"scenario_id":3,"islock":0}]}})");
    // Has to hold first, since otherwise the refusal below could come from the lock and would
    // prove nothing about the decision.
    ASSERT_TRUE(scenarios[3]->GetEnterState(Hard));
    Take(R"({"saveFlags":{"upserted":[{"flag_id":30,"save_value":1}]}})");
    EXPECT_FALSE(scenarios[3]->GetEnterState(Hard)) << "a decision counts at once";
}

TEST_F(UserScenariosTest, EndWhereTheDecisionsOfTheirStorybookHaveLed) {
    // Without an interactive record the chart alone decides: 11 is won, so 12 is open.
    Take(R"({"scenarios":{"upserted":[{"scenario_id":11,"victorycnt":1},{"scenario_id":12}]}})");
    EXPECT_EQ(scenarios.GetUIState(Normal, 12), ScenarioModeUI::Playable);
    // From here on cur_scenario_id decides. The player's decisions have led to 11 only, so 12 is
    // locked in spite of the victory.
    Take(R"({"interactives":{"upserted":[{"srl":1,"storybook_id":8,"mode_level":0,"cur_scenario_id":11}]}})");
    // The mode last played sits in a shared instance. It must not sway the answer, because the
    // question names its own mode.
    for (const auto played : {Normal, Hard}) {
        SceneDataPipe::instance().scenarioModeLevel = played;
        EXPECT_EQ(scenarios.GetUIState(Normal, 12), ScenarioModeUI::Lock);
    }
}

TEST_F(UserScenariosTest, AddUpInTheirStorybook) {
    SetTime("2020-03-02 00:00:00");
    Take(R"({"storybooks":{"upserted":[{"storybook_id":6}]}})");
    const UserStorybooks& storybooks = *mine.storybooks;
    const UserStorybook& storybook = *storybooks[6];
    EXPECT_EQ(storybook.GetTotalMissionCount(), 12);
    // Scenario 1 brought 3 grades out of 12, and 3 * 100 / 12 is 25. Victories in Normal do not
    // count for Hard.
    EXPECT_EQ(storybook.GetAchievementRate(Normal), 25);
    EXPECT_EQ(storybook.GetAchievementRate(Hard), 0);
    EXPECT_EQ(storybook.GetLastNotClearedScenarioId(Normal), 2) << "the next one waits until it is won";
    // No victorygrade is sent, so 2 counts as won but not as complete. The two questions now part:
    // the first scenario lacking a seal is still 2, the last one open and not won is 4.
    Take(R"({"scenarios":{"upserted":[{"scenario_id":2,"victorycnt":1}]}})");
    EXPECT_EQ(storybook.GetFirstNotClearedScenarioId(Normal), 2) << "it was won without a seal";
    EXPECT_EQ(storybook.GetLastNotClearedScenarioId(Normal), 4);
    EXPECT_EQ(UserStorybooks::GetFirstScenarioIdInStorybook(6), 1);
    // The ending 5 is left out, so the last scenario is the one that leads to it.
    EXPECT_THAT(UserStorybooks::GetLastScenarioIdInStorybook(6), ElementsAre(4));

    EXPECT_FALSE(storybook.IsCleared(Normal));
    EXPECT_FALSE(storybooks.CanPassPreStorybookClrearCondition(8));
    // Storybook 8 names 6 as its preStorybook, so finishing 6 meets that condition; entering 8
    // also takes a record of its own.
    Take(R"({"scenarios":{"upserted":[{"scenario_id":4,"victorycnt":1}]}})");
    EXPECT_TRUE(storybook.IsCleared(Normal)) << "no seal is needed";
    EXPECT_TRUE(storybooks.CanPassPreStorybookClrearCondition(8));
    EXPECT_FALSE(storybooks.CanEnter(8)) << "the storybook was not bought";
}

TEST_F(UserScenariosTest, AreRewardedStepByStep) {
    const UserStorybookRewardHistories& rewards = *mine.storybookRewardHistories;
    // The steps for Normal are 3, 6 and 9 grades, and scenario 1 has brought exactly 3.
    EXPECT_TRUE(rewards.CanRequestStorybookReward(6, 3, Normal));
    EXPECT_FALSE(rewards.CanRequestStorybookReward(6, 6, Normal)) << "6 grades are more than were won";
    EXPECT_FALSE(rewards.CanRequestStorybookReward(6, 0, Hard)) << "0 grades bring no reward";
    // Steps 3 and 6 are now taken in Normal, which leaves 9. Hard has a single step, 3, and
    // is_hard marks it as taken, so nothing follows.
    Take(R"({"storybookRewardHistories":{"upserted":[{"srl":1,"storybook_id":6,"grade_count":3},
        {"srl":2,"storybook_id":6,"grade_count":6},{"srl":3,"storybook_id":6,"grade_count":3,"is_hard":1}]}})");
    EXPECT_FALSE(rewards.CanRequestStorybookReward(6, 3, Normal));
    EXPECT_EQ(rewards.GetNextGradeReward(6, Normal)->gradeCount, 9);
    EXPECT_FALSE(rewards.GetNextGradeReward(6, Hard));
}

TEST_F(UserScenariosTest, TellWhichStorybooksAreNew) {
    UserStorybooks& storybooks = *mine.storybooks;
    // A storybook is new while the player neither owns it nor has seen it. Both start so; owning 6
    // leaves 8, and SetIsNewAll marks that as seen.
    EXPECT_EQ(storybooks.NewCount(), 2);
    Take(R"({"storybooks":{"upserted":[{"storybook_id":6}]}})");
    EXPECT_EQ(storybooks.NewCount(), 1);
    storybooks.SetIsNewAll();
    EXPECT_EQ(storybooks.NewCount(), 0);
    // What was seen is remembered by user_id, so 8 is new again for player 9, while 6 stays owned.
    Take(R"({"user":{"user_id":9}})");
    EXPECT_EQ(storybooks.NewCount(), 1) << "another player has not seen the storybook";
}
