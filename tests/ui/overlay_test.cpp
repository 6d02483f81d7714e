/*
 * Checks how the overlay fades, when it hides its decoration, and which bars appear at different
 * screen shapes. The first test drives fades by fixed steps of time, the second raises the load
 * indicator's transition events by hand, and the third resizes the screen under the real prefab.
 */
#include "ui/overlay.h"

#include <gtest/gtest.h>

#include "core/zorvik_load_indicator.h"
#include "engine/objects/template.h"
#include "support/test_application.h"
#include "ui/construction.h"

TEST(Overlay, FadesFromWhereItIs) {
    TestApplication app;
    Overlay* const overlay = app.stage().Create("overlay")->Add<Overlay>();
    // With the time scale at zero the fades below still advance, so they must run on unscaled
    // time.
    app.time().scale = 0;
    overlay->FadeOut(1);
    app.Step(2, 0.25);
    EXPECT_FLOAT_EQ(overlay->fadeAlpha(), 0.5f);
    overlay->FadeIn(0.5f);
    // The new fade starts at 0.5 and spreads that distance over its full half second, so 0.25 s
    // later half of it is left: 0.25.
    app.Step(1, 0.25);
    EXPECT_FLOAT_EQ(overlay->fadeAlpha(), 0.25f);
    const auto wait = overlay->StartRoutine(overlay->WaitFadeFinish());
    app.Step(1, 0.25);
    EXPECT_EQ(overlay->fadeAlpha(), 0);
    EXPECT_FALSE(wait.IsRunning());
    overlay->FadeOut(0);
    EXPECT_EQ(overlay->fadeAlpha(), 1);
}

TEST(Overlay, FramesTheScreenBetweenLoads) {
    TestApplication app;
    const auto overlay = app.templates().Read(
        R"(<object name="overlay"><Overlay screenDeco="bars"/><object name="bars"/></object>)", "test");
    app.stage().Instantiate(*overlay);
    const engine::Object& bars = app.Get("overlay(Clone)/bars");
    ZorvikLoadIndicator::instance().OnTransitionStart.Raise();
    EXPECT_FALSE(bars.IsActive());
    ZorvikLoadIndicator::instance().OnTransitionEnded.Raise();
    EXPECT_TRUE(bars.IsActive());
}

TEST(Overlay, HasBarsWhereTheScreenIsWiderOrHigher) {
    const struct {
        engine::Vec2 size;
        const char* bars;
    } screens[] = {{{1280, 720}, ""}, {{1680, 720}, "Left Right "}, {{1280, 960}, "Top Bottom "}};
    TestApplication app;
    Util::InstantiateOn(app.templates().Load("Prefabs/GUIPrefabs/Overlay"), nullptr);
    for (const auto& [size, expected] : screens) {
        app.graphics().SetResolution(static_cast<int>(size.x), static_cast<int>(size.y), false);
        app.Step(2);
        std::string shown;
        for (const char* const bar : {"Left", "Right", "Top", "Bottom"})
            if (app.Get("Overlay/Deco").Find(bar)->IsActive()) shown += std::string(bar) + ' ';
        EXPECT_EQ(shown, expected);
        app.Step(2);
        app.SavePicture("overlay_" + std::to_string(static_cast<int>(size.x + size.y)));
    }
}
