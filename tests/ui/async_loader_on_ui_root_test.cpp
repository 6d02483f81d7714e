/*
 * Loads a scene whose UI root names screens to load along with it, and checks that they stand when
 * the transition ends. Sample data and a temporary content folder supply the templates.
 */
#include "ui/async_loader_on_ui_root.h"

#include <gtest/gtest.h>

#include "core/zorvik_load_indicator.h"
#include "sample_data.h"
#include "support/content_folder.h"
#include "support/test_application.h"

TEST(AsyncLoaderOnUIRoot, ScreensStandBeforeTheSceneIsShown) {
    const SampleData data;
    // Entries are separated by "|" and read as path=template, so "Side/Chat" lands under Side.
    // Lost has no template: it must be logged without holding up the others.
    const ContentFolder content = {
        {"Scenes/Hall.xml", R"(<scene><use template="Prefabs/UI/Root">
            <AsyncLoaderOnUIRoot asyncLoadInfos="Menu=Prefabs/Hall/Menu|Lost=Prefabs/Hall/Lost|Side/Chat=Prefabs/Hall/Menu"/>
            <object name="Side"/>
         </use></scene>)"},
        {"Prefabs/Hall/Menu.xml",
         R"(<object name="Panel" active="false" position="30,40"><Panel/></object>)"}};
    TestApplication app({SOURCE_FOLDER "/sample", content.path()});
    ZorvikLoadIndicator& loader = ZorvikLoadIndicator::instance();
    const engine::LogCapture log;
    bool isThere = false;
    // The check runs inside the callback, because looking after loading would not prove that the
    // screens were there in time.
    loader.OnTransitionEnded.Add(
        [&] { isThere = app.stage().Find("UI Root/Menu") && app.stage().Find("UI Root/Side/Chat"); });
    loader.LoadScene("Hall");
    ASSERT_TRUE(app.StepUntil([&] { return !loader.isLoading(); }));
    EXPECT_TRUE(isThere);
    // The template is inactive and named Panel; the loaded screen is active, takes the name Menu
    // and keeps its position.
    EXPECT_TRUE(app.Get("UI Root/Menu").IsActive());
    EXPECT_EQ(app.Get("UI Root/Menu").localPosition(), (engine::Vec3{30, 40, 0}));
    EXPECT_TRUE(log.Has("Prefabs/Hall/Lost"));
}
