/*
 * Checks the patch screen that gives players pages to leaf through while files come in. The first
 * test goes once round the four pages while they are being fetched, then finishes the patch and
 * closes the screen by its start button. The second names a list of pages that can't be loaded;
 * there the screen stays hidden and the patch closes without a tap.
 */
#include "patch/fullscreen_patcher.h"

#include <gtest/gtest.h>

#include "core/resource_manager.h"
#include "engine/objects/template.h"
#include "support/test_application.h"
#include "ui/construction.h"

TEST(FullscreenPatcher, GivesPlayersSomethingToRead) {
    TestApplication app;
    engine::Object* const root = &app.MakeUIRoot();
    auto& processor = ResourceManager::instance().patchProcessor();
    processor.SetAssetBundleList(ParseJson(R"({"path":"list","password":"x"})"));
    engine::Object& object =
        *Util::InstantiateOn(app.templates().Load("Prefabs/GUIPrefabs/FullscreenPatcher"), root);
    FullscreenPatcher& patcher = *object.Get<FullscreenPatcher>();
    // Tells what a player sees of a part: nothing when it is inactive, a label's text, or else
    // that something is there. The path has to exist, as the result of Find isn't checked.
    const auto shown = [&](std::string_view path) {
        const engine::Object* const part = object.Find(path);
        if (!part->IsActive()) return std::string("nothing");
        const auto* const label = part->Get<engine::Label>();
        return label ? label->text() : "something";
    };

    patcher.SetActive(true);
    patcher.ProgressTitle("패치 파일을 다운로드 중입니다.");
    // These are 59 and 100 times 1,048,576 bytes.
    patcher.ProgressBytes(61'865'984, 104'857'600);
    ASSERT_TRUE(app.WaitUntil([&] { return shown("Screen/Right") == "something"; }));
    app.Step(40);
    app.SavePicture("fullscreen_patcher");
    EXPECT_EQ(shown("Screen/Progress/Count"), "( 59 MB / 100 MB )");
    EXPECT_EQ(shown("Screen/Number"), "( 1 / 4 )");
    EXPECT_EQ(shown("Screen/Left"), "nothing") << "the last page hasn't been downloaded yet";
    // Right shows up once the next page has arrived, so each turn waits for it before tapping. The
    // fourth tap goes from the last page round to the first.
    for (const char* const page : {"( 2 / 4 )", "( 3 / 4 )", "( 4 / 4 )", "( 1 / 4 )"}) {
        ASSERT_TRUE(app.WaitUntil([&] { return shown("Screen/Right") == "something"; }));
        app.Tap(*object.Find("Screen/Right"));
        ASSERT_TRUE(app.WaitUntil([&] { return shown("Screen/Number") == page; }));
    }
    // The last page is there by now, so Left leads from the first to it.
    app.Tap(*object.Find("Screen/Left"));
    EXPECT_EQ(shown("Screen/Number"), "( 4 / 4 )");

    patcher.Finish();
    app.Step();
    app.SavePicture("fullscreen_patcher_done");
    // Finishing alone leaves the screen open for the reader until Start is tapped.
    EXPECT_FALSE(patcher.IsClosed());
    app.Tap(*object.Find("Screen/Start"));
    EXPECT_TRUE(patcher.IsClosed());
    patcher.SetActive(false);
    EXPECT_EQ(shown("Screen"), "nothing");
}

TEST(FullscreenPatcher, LetsPlayersGoOnWithoutPages) {
    TestApplication app;
    engine::LogCapture log;  // the server has no such list of pages
    ResourceManager::instance().patchProcessor().SetAssetBundleList(
        ParseJson(R"({"path":"list","password":"x","comicBookNameList":"None.txt"})"));
    engine::Object& object =
        *Util::InstantiateOn(app.templates().Load("Prefabs/GUIPrefabs/FullscreenPatcher"), &app.MakeUIRoot());
    FullscreenPatcher& patcher = *object.Get<FullscreenPatcher>();
    patcher.SetActive(true);
    ASSERT_TRUE(app.WaitUntil([&] { return log.Has("None.txt"); }));
    // The list has failed by now; these steps give a screen that turns up late the time to do so.
    app.Step(10);
    EXPECT_FALSE(object.Find("Screen")->IsActive());
    patcher.Finish();
    EXPECT_TRUE(patcher.IsClosed());
}
