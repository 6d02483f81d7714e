#include "core/zorvik_load_indicator.h"

#include <gtest/gtest.h>

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/memory_manager.h"
#include "engine/objects/template.h"
#include "sample_data.h"
#include "support/content_folder.h"
#include "support/step_stand_in.h"
#include "support/test_application.h"
#include "ui/input_state.h"
#include "ui/loading_ui.h"
#include "ui/overlay.h"

using namespace engine;

namespace {

// What the steps and events have reported so far, in order, each word followed by a space.
std::string heard;
// What the preload step still has to report; it counts down by one with each call.
int preloads;

class SceneChangeTest : public testing::Test {
protected:
    // Both globals outlive a test, so they are reset before the handlers are added.
    SceneChangeTest() {
        heard.clear();
        preloads = 3;
        app.stage().Instantiate(*app.templates().Load("Prefabs/GUIPrefabs/Overlay"));
        app.stage().Create("memory")->Add<MemoryManager>();
        loader.OnTransitionStart.Add([] { heard += "start "; });
        loader.OnTransitionEnded.Add([] { heard += "end "; });
    }
    // A change is over only when all of this holds; the loader alone may be idle while the fade or
    // the screen is still there.
    bool IsDone() {
        return !loader.isLoading() && Util::GetInputState() && app.pointers().enabled &&
               Overlay::instance()->fadeAlpha() == 0 && !app.stage().Find("LoadingHierarchy");
    }

    const StepStandIn<SceneStep> clock{SceneStep::resetBattleClock, [] { heard += "clock "; }};
    const StepStandIn<SceneStep> pause{SceneStep::closeGamePause, [] { heard += "pause "; }};
    // Returns 3, 2, 1 and then 0, so a complete preload leaves four entries in heard.
    const StepStandIn<SceneStep> preload{SceneStep::preload, [] {
                                             heard += "preload ";
                                             return preloads > 0 ? preloads-- : 0;
                                         }};
    SampleData data;
    const ContentFolder own = {{"Scenes/Quiet.xml", "<scene/>"}};  // leaves the loading screen alone
    // Must stay below own, whose path it takes, and above loader, which is fetched once the
    // application exists.
    TestApplication app{{own.path(), SOURCE_FOLDER "/sample"}};
    ZorvikLoadIndicator& loader = ZorvikLoadIndicator::instance();
};

}  // namespace

TEST_F(SceneChangeTest, GoesToTheNextSceneBehindTheLoadingScreen) {
    loader.LoadScene("WorldMap");
    EXPECT_FALSE(app.pointers().enabled);
    // No frame has run yet: the clock is reset and input is off within the call itself.
    EXPECT_EQ(heard, "clock ");
    loader.LoadScene("BattleMap");  // scenes are loaded one at a time

    ASSERT_TRUE(app.StepUntil([] { return LoadingUI::IsExistInstance(); }));
    EXPECT_TRUE(MemoryManager::instance()->pause);
    app.Step(2);
    Object* const screen = app.stage().Find("LoadingHierarchy/Root UI/loading");
    EXPECT_TRUE(screen->Find("picture")->Get<TextureView>()->texture());
    EXPECT_NE(screen->Find("tip")->Get<Label>()->text(), "");

    ASSERT_TRUE(app.StepUntil([&] { return IsDone(); }));
    EXPECT_EQ(app.activeScene(), "WorldMap");
    EXPECT_EQ(heard, "clock start pause preload preload preload preload end ");
    EXPECT_FALSE(MemoryManager::instance()->pause);
}

TEST_F(SceneChangeTest, HoldsTheLoadingScreenUntilTheSceneIsReady) {
    // With false the loading screen stays until DestroyLoadingUI is called; the 100 steps below
    // show that it doesn't leave by itself.
    loader.LoadScene("Quiet", false);
    app.StepUntil([&] { return app.activeScene() == "Quiet" && LoadingUI::instance()->IsFull(); });
    app.Step(100);
    EXPECT_TRUE(LoadingUI::IsExistInstance());
    loader.DestroyLoadingUI([] { heard += "first "; });
    ASSERT_TRUE(app.StepUntil([] { return heard.ends_with("first end "); }));
    EXPECT_TRUE(loader.isLoading()) << "the loading screen still fades in";
    // The transition has already ended, so this callback runs within the call, with no step in
    // between.
    loader.DestroyLoadingUI([] { heard += "second "; });
    EXPECT_TRUE(heard.ends_with("second "));
    EXPECT_TRUE(app.StepUntil([&] { return IsDone(); }));
}

TEST_F(SceneChangeTest, PopupsAreSeenWheneverTheyCome) {
    loader.LoadScene("Quiet", false);
    app.StepUntil([&] { return app.activeScene() == "Quiet" && LoadingUI::instance()->IsFull(); });
    Object& root = app.MakeUIRoot();
    Object &early = *app.stage().Create("early", &root), &late = *app.stage().Create("late", &root);
    // While the loading screen is up, a popup is moved to its layer to be seen, and must be back
    // on its parent's layer afterwards.
    Util::CheckLoadingUIPopup(early);
    EXPECT_EQ(early.layer(), LoadingUI::layer());
    // The second popup comes while the screen is being taken away, and must not be left on the
    // loading layer.
    loader.DestroyLoadingUI([&] { Util::CheckLoadingUIPopup(late); });
    ASSERT_TRUE(app.StepUntil([&] { return IsDone(); }));
    EXPECT_EQ(early.layer(), root.layer());
    EXPECT_EQ(late.layer(), root.layer());
}

TEST_F(SceneChangeTest, WaitsForABattleThatIsTakenUpAgain) {
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Competition_Annihilation);
    runningMatch.isContinuedBattle = true;
    loader.LoadScene("WorldMap");
    // The count reaches 0 in the third call, which still returns 1; the 100 steps leave time for
    // the one that returns 0.
    app.StepUntil([&] { return heard.ends_with("preload ") && preloads == 0; });
    app.Step(100);
    EXPECT_FALSE(LoadingUI::instance()->IsFull());
    LoadingUI::instance()->SetLoadingPercentage(1, false);  // as a replayed battle does
    EXPECT_TRUE(app.StepUntil([&] { return IsDone(); }));
    // The match is global, and the next test would otherwise start with a continued battle.
    runningMatch = {};
}

TEST_F(SceneChangeTest, ComesToAnEndWhateverGoesWrong) {
    LogCapture log;
    // The table has a heading but no rows, so there is no tip to show.
    const SampleData noTips = {{"Loadings", "id:int"}};
    app.stage().Find("memory")->DestroyNow();
    loader.LoadScene("Nowhere", false);
    EXPECT_TRUE(app.StepUntil([&] { return IsDone(); }));
    EXPECT_TRUE(log.Has("no scene Nowhere"));

    loader.LoadScene("WorldMap");
    app.Step(20);
    ZorvikLoadIndicator::DestroyInstance();  // as a restart does
    // IsDone would go through loader, whose instance has just been destroyed, so the wait asks the
    // application alone.
    EXPECT_TRUE(app.WaitUntil([&] { return app.pointers().enabled; }));
}
