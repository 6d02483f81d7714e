/*
 * Opens the help panel, saves a picture of it, and checks that a tap on the panel removes it from
 * the stage.
 */
#include "ui/popups/help_panel.h"

#include <gtest/gtest.h>

#include "core/texts/localization.h"
#include "sample_data.h"
#include "support/test_application.h"

TEST(HelpPanelTest, IsReadAndTappedAway) {
    const SampleData data;
    TestApplication app;
    Localization::Load();
    app.MakeUIRoot();
    HelpPanel::Show();
    app.Step(30);
    app.SavePicture("help_panel");
    app.Tap("UI Root/HelpPanel");
    app.Step(30);
    EXPECT_FALSE(app.stage().Find("UI Root/HelpPanel"));
}
