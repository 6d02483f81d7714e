/*
 * Plays tweens that are written as components in a template. They start as soon as their object is
 * shown, run in real time, and switch themselves off at the end unless they loop. A finished one
 * can be played again in either direction.
 */
#include "engine/objects/tweener.h"

#include <gtest/gtest.h>

#include "engine/objects/template.h"
#include "support/test_application.h"

using namespace engine;

TEST(Tweener, PlaysWhenItsObjectIsShownAndSwitchesItselfOff) {
    TestApplication app;
    const auto original = app.templates().Read(R"(
        <object name="menu" position="0,100">
            <TweenPosition from="0,0" to="0,100" duration="0.1" easeType="linear"/>
            <TweenScale from="1,1" to="3,3" delay="0.1" duration="0.02" loopType="pingPong"/>
        </object>)",
                                               "test");
    app.time().scale = 0;
    Object* const menu = app.stage().Instantiate(*original);
    TweenPosition* const slide = menu->Get<TweenPosition>();
    int ends = 0;
    slide->finished.Add({slide, [&] { ++ends; }});
    // The template puts the menu at 100, but the first value of the slide is applied while the
    // copy is made, so no frame shows it in the wrong place.
    EXPECT_EQ(menu->position().y, 0) << "the slide begins before the first picture";
    // Three steps of 0.02 seconds are 60 percent of the duration.
    app.Step(3);
    EXPECT_NEAR(menu->position().y, 60, 1e-3);
    EXPECT_TRUE(slide->IsEnabled());
    app.Step(3);
    EXPECT_EQ(menu->position().y, 100);
    EXPECT_FALSE(slide->IsEnabled());
    EXPECT_EQ(ends, 1);
    app.Step(1);
    // A leg lasts exactly one step, so neighbouring frames are a full leg apart and their scales
    // add up to 1 + 3.
    const float scale = menu->localScale().x;
    app.Step(1);
    EXPECT_EQ(scale + menu->localScale().x, 4) << "the tween goes there and back without end";

    slide->PlayReverse();
    app.Step(10);
    EXPECT_EQ(menu->position().y, 0);
    slide->PlayForward();
    // Restarts from the first value, so three steps lead to 60 again.
    slide->ResetToBeginning();
    app.Step(3);
    EXPECT_NEAR(menu->position().y, 60, 1e-3);
}
