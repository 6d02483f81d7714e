/*
 * Checks who decides whether the player's input counts. Wishes wait in a queue by priority, the
 * most urgent one wins, and removing it brings back the next. Cameras and tutorials have switches
 * of their own, which the last two tests cover.
 */
#include "ui/input_state.h"

#include <gtest/gtest.h>

#include "core/battle/running_script.h"
#include "core/game_input.h"
#include "engine/device/pointers.h"
#include "engine/drawing/camera.h"
#include "support/test_application.h"

using namespace Util;

TEST(InputState, FollowsTheMostUrgentWish) {
    TestApplication app;
    const auto isOn = [&] {
        // Widgets and the game itself read two separate switches; wishes from the queue have to
        // move both together.
        EXPECT_EQ(app.pointers().enabled, Wendrake::GameInput::enabled());
        return app.pointers().enabled;
    };
    AddInputQueue(InputPriority::LoadingProcess, false);
    EXPECT_FALSE(isOn());
    AddInputQueue(InputPriority::UrgentPopup, true);
    EXPECT_TRUE(isOn()) << "a question can be answered while scenes change";
    AddInputQueue(InputPriority::NetworkIndicator, false);
    EXPECT_FALSE(isOn());
    RemoveInputQueue(InputPriority::NetworkIndicator);
    RemoveInputQueue(InputPriority::UrgentPopup);
    EXPECT_FALSE(isOn());
    RemoveInputQueue(InputPriority::LoadingProcess);
    EXPECT_TRUE(isOn());
}

TEST(InputState, OpensAgainWhenWhoeverHeldItIsGone) {
    TestApplication app;
    engine::Object* const effect = app.stage().Create("effect");
    // The wish is tied to the object, so it ends with the object and needs no RemoveInputQueue.
    AddInputQueue(InputPriority::Normal, false, *effect);
    app.Step(3);
    EXPECT_FALSE(app.pointers().enabled);
    effect->Destroy();
    app.Step(3);
    EXPECT_TRUE(app.pointers().enabled);
}

TEST(InputState, IsGivenBackToTheCameraThatWasTheMainOne) {
    TestApplication app;
    const auto* const first = app.stage().Create("first")->Add<engine::Camera>();
    UseCameraInput(false);
    EXPECT_FALSE(first->takesInput);
    engine::Object* const next = app.stage().Create("next");
    next->tag = "MainCamera";
    next->Add<engine::Camera>();
    // A new main camera has appeared in between. The input must still go back to the one it was
    // taken from, or that one would stay deaf.
    UseCameraInput(true);
    EXPECT_TRUE(first->takesInput);
}

TEST(InputState, TutorialsCanAllowWidgetsOnly) {
    TestApplication app;
    ClearInputState();
    UseUIInputOnTutorial(false);
    EXPECT_TRUE(GetInputState()) << "no tutorial runs";
    runningScript.isTutorial = true;
    UseUIInputOnTutorial(true);
    EXPECT_TRUE(app.pointers().enabled);
    EXPECT_FALSE(Wendrake::GameInput::enabled());
    UseInputOnTutorial(true);
    EXPECT_TRUE(Wendrake::GameInput::enabled());
    // Has no effect while a tutorial runs, just as the call for tutorials had none before.
    UseInputOnNotTutorial(false);
    EXPECT_TRUE(GetInputState());
    // The script state is global, so it is reset for the tests that follow.
    runningScript = {};
}
