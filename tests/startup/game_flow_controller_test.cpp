#include "startup/game_flow_controller.h"

#include <gtest/gtest.h>

#include "core/scene_data_pipe.h"
#include "data/permanent_data.h"
#include "engine/preferences.h"
#include "player/my_user_data.h"
#include "sample_data.h"
#include "startup/entrance.h"
#include "support/test_application.h"

using namespace engine;
using enum GameFlow::NodeType;

TEST(GameFlowController, AStepThatRunsAgainWaitsAnew) {
    TestApplication app;
    MyUserData::instance().info->nationName = "River";
    GameFlowController& flow = GameFlowController::instance();
    EXPECT_EQ(flow.lastGameFlow, GFApplicationQuit);
    flow.DoLogic(GFCheckNetworkState);
    app.Step(100);
    flow.DoLogic(GFCheckNetworkState);
    app.Step(100);
    EXPECT_EQ(flow.lastGameFlow, GFCheckNetworkState);
    app.Step(52);
    EXPECT_EQ(flow.lastGameFlow, GFReadyToShowNotice) << "all that need not wait follow at once";
    EXPECT_THROW(flow.DoLogic(NONE), std::logic_error);
}

TEST(GameFlowController, TheTutorialGoesOnAfterTheLastFinishedStep) {
    const SampleData data;
    TestApplication app;
    MyUserData::instance().info->uid = 7;
    const std::pair<int, int> cases[] = {{0, 4110101}, {4110101, 4110102}, {4110102, 0}};
    for (const auto& [finished, next] : cases) {
        app.preferences().SetInt("tutorial_7", finished);
        SceneDataPipe::instance().tutorialId = 0;
        GameFlowController::instance().DoLogic(GFTutorialRun);
        EXPECT_EQ(SceneDataPipe::instance().tutorialId, next);
        EXPECT_EQ(SceneDataPipe::instance().battleMode(),
                  next == 0 ? EnumData::BattleMode::Scenario : EnumData::BattleMode::Tutorial);
    }
    EXPECT_EQ(GameFlowController::instance().lastGameFlow, GFReadyToShowNotice);
}

TEST(Entrance, DrawsInTheShapeThatFitsTheScreen) {
    const std::pair<Vec2, Vec2> cases[] = {{{2400, 1080}, {1680, 720}}, {{1920, 1080}, {1280, 720}},
                                           {{2160, 1080}, {1440, 720}}, {{2560, 1600}, {1280, 800}},
                                           {{2048, 1536}, {1280, 960}}, {{1080, 2400}, {1280, 960}}};
    for (const auto& [screen, size] : cases) EXPECT_EQ(Entrance::ChooseResolution(screen), size);
}
