#include "core/battle/scene_data_pipe.h"
#include "player/missions/user_interactives.h"
#include "player/missions/user_scenarios.h"
#include "support/lord_at_home.h"

using EnumData::ScenarioModeLevel;
using EnumData::ScenarioModeUI;

namespace {

constexpr int riverside = 6100003, night = 4110021, ending = 4110022;

const Serves test({{"/test/loseStorybook", [](Call& call) {
                        call.player["storybooks"].Remove(riverside);
                        for (const int stage : {night, ending}) call.player["scenarios"].Remove(stage);
                    }}});

}  // namespace

TEST_F(LordAtHome, FollowsABoughtStorybookAndLeadsItBack) {
    TheBattle().storybookId = riverside;
    const auto stateOf = [this](int stage) {
        return mine.scenarios->GetUIState(ScenarioModeLevel::Normal, stage);
    };
    const auto win = [this] {
        EXPECT_TRUE(Ask("/battle/scenarioBattleStart", {{"scenarioId", night}, {"modeLevel", 0}}).success());
        EXPECT_TRUE(Ask("/battle/scenarioBattleEnd",
                        {{"scenarioId", night}, {"modeLevel", 0}, {"isWin", true}, {"victoryGrade", 1}})
                        .success());
    };
    Ask("/test/loseStorybook", {});
    EXPECT_NE(stateOf(night), ScenarioModeUI::Playable);
    EXPECT_TRUE(Ask("/storybook/purchaseStorybook", {{"storybookId", riverside}}).success());
    EXPECT_EQ(stateOf(night), ScenarioModeUI::Playable) << "a storybook comes with its first stage";
    for (int times = 0; times < 2; ++times) {
        win();
        EXPECT_EQ(stateOf(ending), ScenarioModeUI::Playable);
        EXPECT_EQ(mine.interactives->GetCurScenarioId(riverside, ScenarioModeLevel::Normal), ending);
        Ask("/interactive/rollback", {{"storybookId", riverside}, {"modeLevel", 0}, {"scenarioId", night}});
        EXPECT_EQ(stateOf(ending), ScenarioModeUI::Lock);
    }
}
