/*
 * Runs single steps of the client's start and checks which step the flow comes to. A test sets
 * what the steps will ask about, such as the player's name, stored settings, the platform or the
 * market, starts one step with DoLogic and reads lastGameFlow, because steps lead on to others by
 * themselves. The controller, the player and the scene data are shared instances, so values left
 * by one run can reach the next. The last test is apart from the flow and checks the choice of the
 * resolution.
 */
#include "startup/game_flow_controller.h"

#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/resource_manager.h"
#include "engine/device/preferences.h"
#include "net/platform.h"
#include "player/my_user_data.h"
#include "sample_data.h"
#include "script/show/movie_player.h"
#include "server/game_server.h"
#include "startup/entrance.h"
#include "support/test_application.h"
#include "ui/popups/panel_popup_2buttons.h"

using namespace engine;
using enum GameFlow::NodeType;

// The second start comes after 100 steps and has to begin the wait afresh. If the first wait
// counted on, the flow would have moved during the next 100 steps. It moves within the 52 after
// them, so the wait takes more than 100 and at most 152 steps.
TEST(GameFlowController, AStepThatRunsAgainWaitsAnew) {
    TestApplication app;
    MyUserData::instance().info->nationName = "River";
    app.preferences().SetBool("skipTutorialBattle", true);
    GameFlowController& flow = GameFlowController::instance();
    EXPECT_EQ(flow.lastGameFlow, GFApplicationQuit);
    flow.DoLogic(GFCheckNetworkState);
    app.Step(100);
    flow.DoLogic(GFCheckNetworkState);
    app.Step(100);
    EXPECT_EQ(flow.lastGameFlow, GFCheckNetworkState);
    app.Step(52);
    EXPECT_EQ(flow.lastGameFlow, GFCheckBillingPurchases);
    EXPECT_TRUE(app.StepUntil([&] { return flow.lastGameFlow == GFCheckRaidAwakenInfoApplied; }))
        << "a store that can't be reached stops nobody";
    EXPECT_THROW(flow.DoLogic(NONE), std::logic_error);
}

TEST(GameFlowController, WithoutANetworkTheClientQuits) {
    // Differs from the desktop platform in one answer: there is no network.
    struct Offline : DesktopPlatform {
        bool HasNetwork() const override { return false; }
    };
    TestApplication app;
    ResourceManager::instance();
    app.MakeUIRoot();
    Platform::SetInstance(std::make_unique<Offline>());
    GameFlowController::instance().DoLogic(GFShowCI);
    app.Step(10);
    const auto* const popup = app.stage().FindComponent<PanelPopup2Buttons>();
    ASSERT_TRUE(popup);
    // The popup alone doesn't end the client; that happens when its button is tapped.
    EXPECT_FALSE(app.IsQuitting());
    app.Tap(*popup->Part("1btn/btn"));
    EXPECT_TRUE(app.IsQuitting());
    EXPECT_EQ(GameFlowController::instance().lastGameFlow, GFProcessPatch);
    // Drops the platform without a network, so that later tests don't meet it.
    Platform::SetInstance(nullptr);
}

TEST(GameFlowController, InJapanMinorsNeedConsent) {
    TestApplication app;
    ResourceManager::instance();
    app.MakeUIRoot();
    MyUserData::instance().info->nationName = "River";
    app.preferences().SetBool("skipTutorialBattle", true);
    std::atomic<int> agreed = 0;
    app.server().Answer("/user/minorAgreed", [&](const JsonObject&) {
        return ++agreed, json::value{{"success", true}};
    });
    // Checks that the consent popup is open and presses one of its buttons. A missing popup fails
    // the comparison of titles and is not tapped, so the test can report it and go on.
    const auto answer = [&](std::string_view button) {
        app.Step(10);
        const auto* const popup = app.stage().FindComponent<PanelPopup2Buttons>();
        EXPECT_EQ(popup ? popup->title() : "no popup", "미성년자 확인");
        if (popup) app.Tap(*popup->Part(button));
    };
    // Keeps the former market, which is put back at the end because the value is static.
    const auto country = std::exchange(CurrentBundleVersion::targetMarket, EnumData::CountryCode::JPN);
    GameFlowController& flow = GameFlowController::instance();
    flow.userCreated = true;
    flow.DoLogic(GFOnLogin);
    // Refusing doesn't lead past the question: after each cancel a popup with the same title is
    // there again, and the flow stays at GFCheckIsMinor until the answer is yes.
    answer("2btn/btn_cancel");
    answer("2btn/btn_cancel");
    EXPECT_EQ(flow.lastGameFlow, GFCheckIsMinor);
    answer("2btn/btn_yes");
    EXPECT_TRUE(app.StepUntil([&] { return flow.lastGameFlow == GFCheckRaidAwakenInfoApplied; }));

    // A player who already exists and has agreed is not asked again, and the flow reaches the
    // network check within the call.
    flow.userCreated = false;
    flow.minorAgreed = true;
    flow.DoLogic(GFOnLogin);
    EXPECT_EQ(flow.lastGameFlow, GFCheckNetworkState);
    CurrentBundleVersion::targetMarket = country;
}

TEST(GameFlowController, TheTutorialGoesOnAfterTheLastFinishedStep) {
    const SampleData data;
    TestApplication app;
    MyUserData::instance().info->uid = 7;
    // Pairs of the last finished step and the one that has to follow. With nothing finished the
    // first lesson starts, after 4110102 comes 4110103, and after that no lesson is left, so the
    // id stays 0 and the battle mode is Scenario.
    const std::pair<int, int> cases[] = {{0, 4110101}, {4110102, 4110103}, {4110103, 0}};
    for (const auto& [finished, next] : cases) {
        // The key ends with the uid set above.
        app.preferences().SetInt("tutorial_7", finished);
        // Cleared in each round, so that the id found by the case before can't pass for a result.
        SceneDataPipe::instance().tutorialId = 0;
        GameFlowController::instance().DoLogic(GFTutorialRun);
        EXPECT_EQ(SceneDataPipe::instance().tutorialId, next);
        EXPECT_EQ(SceneDataPipe::instance().battleMode(),
                  next == 0 ? EnumData::BattleMode::Scenario : EnumData::BattleMode::Tutorial);
    }
    EXPECT_EQ(GameFlowController::instance().lastGameFlow, GFReadyToShowNotice);
}

TEST(GameFlowController, TheFilmThatWasLeftComesBeforeTheNextLesson) {
    const SampleData data;
    TestApplication app;
    MyUserData::instance().info->uid = 7;
    app.preferences().SetInt("tutorial_7", 4110101);
    // A film's name in this setting marks one that was left before its end. It is played first,
    // and tutorialId stays 0 although a finished first lesson would otherwise lead to the next.
    app.preferences().SetText("movie", "Fall.mp4");
    MoviePlayer::movieName.clear();
    SceneDataPipe::instance().tutorialId = 0;
    GameFlowController::instance().DoLogic(GFTutorialRun);
    EXPECT_TRUE(app.WaitUntil([&] { return app.activeScene() == "Movie"; }));
    EXPECT_EQ(SceneDataPipe::instance().tutorialId, 0);
}

// The result is one of a few fixed shapes and needn't match the screen exactly: 2400 by 1080 is
// 2.22 to 1, yet it gets 1680 by 720, which is 2.33 to 1. A screen that is higher than wide gets
// the 4 to 3 size.
TEST(Entrance, DrawsInTheShapeThatFitsTheScreen) {
    const std::pair<Vec2, Vec2> cases[] = {{{2400, 1080}, {1680, 720}}, {{1920, 1080}, {1280, 720}},
                                           {{2160, 1080}, {1440, 720}}, {{2560, 1600}, {1280, 800}},
                                           {{2048, 1536}, {1280, 960}}, {{1080, 2400}, {1280, 960}}};
    for (const auto& [screen, size] : cases) EXPECT_EQ(Entrance::ChooseResolution(screen), size);
}
