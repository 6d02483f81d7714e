/*
 * Checks the patch panel: the counts and percentages it shows, and a whole update from the
 * question to the new content. The first test hands progress straight to the panel. The second
 * starts the patch as a routine whose result arrives in isUpToDate, so it waits for the question,
 * agrees, and waits again.
 */
#include "patch/patcher.h"

#include <gtest/gtest.h>

#include "core/resource_manager.h"
#include "data/tables/texts.h"
#include "engine/objects/template.h"
#include "sample_data.h"
#include "support/content_folder.h"
#include "support/test_application.h"
#include "ui/popups/panel_popup_2buttons.h"

namespace {

struct PatcherTest : testing::Test {
    const ContentFolder content{{"bundles/texts/rules/Text/Rules.txt", "downloaded"}};
    TestApplication app{{SOURCE_FOLDER "/sample", content.path()}};
    engine::Object* const root = &app.MakeUIRoot();
    engine::Object* const object =
        Util::InstantiateOn(app.templates().Load("Prefabs/GUIPrefabs/Patcher"), root);
    Patcher& patcher = *object->Get<Patcher>();
};

engine::Routine Patch(Patcher* patcher, bool* isUpToDate) {
    *isUpToDate = co_await patcher->RequestPatchResourceInfo();
}

}  // namespace

TEST_F(PatcherTest, ShowsHowFarItIs) {
    object->Find("Panel")->SetActive(true);
    patcher.ProgressTitle("패치 파일을 다운로드 중입니다.");
    const auto shown = [&] {
        const auto text = [&](std::string_view path) {
            return object->Find(path)->Get<engine::Label>()->text();
        };
        return text("Panel/Count") + " " + text("Panel/Percent");
    };
    // A total of 0 has to give 0% without a division by zero.
    patcher.ProgressBytes(0, 0);
    EXPECT_EQ(shown(), "( 0 MB / 0 MB ) 0%");
    // Bytes beyond the total are shown as the total: 5.7 MB of 5 becomes 5 MB and 100%.
    patcher.ProgressBytes(6'000'000, 5'242'880);
    EXPECT_EQ(shown(), "( 5 MB / 5 MB ) 100%");
    // Percentages are cut off, not rounded: 2 of 3 is 66.7 and shows as 66.
    patcher.DecompressCount(2, 3);
    EXPECT_EQ(shown(), "( 2 / 3 ) 66%");
    patcher.ProgressBytes(1'572'864, 10'485'760);
    EXPECT_EQ(shown(), "( 1.5 MB / 10 MB ) 15%");
    app.Step();
    app.SavePicture("patcher");
}

TEST_F(PatcherTest, BringsTheClientUpToDate) {
    const SampleData before;  // the sample data is there again afterwards
    bool isUpToDate = false;
    patcher.StartRoutine(Patch(&patcher, &isUpToDate));
    // Nothing has been stepped yet, so StartRoutine itself has to run the routine far enough to
    // show the panel.
    EXPECT_TRUE(object->Find("Panel")->IsActive());
    const auto findQuestion = [&] { return app.stage().FindComponent<PanelPopup2Buttons>(); };
    ASSERT_TRUE(app.WaitUntil([&] { return findQuestion() != nullptr; }));
    app.Step(10);
    app.SavePicture("patch_question");
    app.Tap(*findQuestion()->Part("2btn/btn_yes"));
    ASSERT_TRUE(app.WaitUntil([&] { return isUpToDate; }));
    EXPECT_FALSE(object->Find("Panel")->IsActive());
    EXPECT_EQ(ResourceManager::instance().LoadResource<std::string>("Text/Rules.txt"), "downloaded");
    // The patch has to refresh the data tables too, not just the files that LoadResource reads.
    EXPECT_TRUE(Rows<Loading>()[9100008]) << "the winter's tip, from the sample bundles";
}
