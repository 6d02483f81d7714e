#include "ui/overlay.h"

#include <gtest/gtest.h>

#include "support/test_application.h"

TEST(Overlay, FadesFromWhereItIs) {
    TestApplication app;
    Overlay* const overlay = app.stage().Create("overlay")->Add<Overlay>();
    app.time().scale = 0;
    overlay->FadeOut(1);
    app.Step(2, 0.25);
    EXPECT_FLOAT_EQ(overlay->fadeAlpha(), 0.5f);
    overlay->FadeIn(0.5f);
    app.Step(1, 0.25);
    EXPECT_FLOAT_EQ(overlay->fadeAlpha(), 0.25f);
    const auto wait = overlay->StartRoutine(overlay->WaitFadeFinish());
    app.Step(1, 0.25);
    EXPECT_EQ(overlay->fadeAlpha(), 0);
    EXPECT_FALSE(wait.IsRunning());
    overlay->FadeOut(0);
    EXPECT_EQ(overlay->fadeAlpha(), 1);
}
