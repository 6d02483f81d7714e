/*
 * Checks dials that turn in jumps, by frames or by elapsed time, and tweeners that start again
 * whenever their menu is shown.
 */
#include "core/looks/spinners.h"

#include <gtest/gtest.h>

#include "support/test_application.h"

using namespace engine;

TEST(Spinners, TurnByFramesAndByTime) {
    TestApplication app;
    Object& dial = *app.stage().Create("dial");
    auto& ticks = *dial.Add<DigitalFrameSpin>();
    ticks.angleStep = 30;
    std::vector<float> angles;
    for (int i = 0; i < 5; ++i) {
        app.Step();
        angles.push_back(dial.localRotation());
    }
    // The dial turns on every second frame, beginning with the second one.
    EXPECT_EQ(angles, (std::vector<float>{0, 30, 30, 60, 60}));
    // Both spinners turn the same object, so the first has to stop before the other is measured.
    ticks.SetEnabled(false);

    auto& clock = *dial.Add<DigitalSpin>();
    app.Step(1, 0.05);
    app.Step(1, 0.3);
    // A step is 0.1 seconds and 25 degrees by default, so three steps add 75. The rest of 0.05
    // seconds is kept.
    EXPECT_EQ(dial.localRotation(), 60 + 75) << "0.35 seconds are three steps and a rest";
    app.time().scale = 0;
    app.Step(1, 0.3);
    EXPECT_EQ(dial.localRotation(), 135);
    clock.ignoreTimeScale = true;
    app.Step(1, 0.1);
    // With 0.1 seconds more the kept rest makes 0.15, which is one step: 135 + 25 = 160.
    EXPECT_EQ(dial.localRotation(), 160);
    // A step of no length turns nothing, however much time passes.
    clock.timeStep = 0;
    app.Step(1, 1);
    EXPECT_EQ(dial.localRotation(), 160);
}

TEST(Spinners, TweenersStartAnewWithTheirTree) {
    TestApplication app;
    Object& menu = *app.stage().Create("menu");
    menu.SetActive(false);
    Object& child = *menu.CreateChild("child");
    auto& late = *child.Add<TweenPosition>();
    late.delay = 1;
    late.from = {50, 0};
    auto& soon = *child.Add<TweenPosition>();
    soon.from = {10, 0};
    soon.duration = 0.1f;
    menu.Add<UITweenReset>();
    for (int time = 0; time < 2; ++time) {
        menu.SetActive(true);
        // Both tweens move the same child. The delayed one must not put it at 50 before its turn,
        // and the start has to show before the first step.
        EXPECT_EQ(child.localPosition().x, 10);
        app.Step(8);
        // Eight steps are 0.16 seconds, so the tween of 0.1 seconds has ended and switched itself
        // off. The second round passes only if UITweenReset wakes it again.
        EXPECT_FALSE(soon.IsEnabled());
        menu.SetActive(false);
    }
}
