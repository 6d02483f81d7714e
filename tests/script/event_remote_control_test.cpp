#include <gtest/gtest.h>

#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "engine/device/preferences.h"
#include "support/known_player.h"

// The first battle's script, from its first line on.
TEST(EventRemoteControl, HurriesThroughStoriesOrLetsThemGoOn) {
    KnownPlayer player;
    player.Take(R"({"user":{"user_id":7},"units":{"upserted":[{"srl":1,"user_id":7,"unit_id":1100001}]}})");
    SceneDataPipe::instance().PickUnit(1, 1100001, true, 0);
    SceneDataPipe::instance().battlemapID = 4000001;
    player.app.LoadScene("BattleMap");
    const std::string remote = "UI Root/EventRemoteControl_new";
    const auto isShown = [&](const char* part) {
        const engine::Object* const object = player.app.stage().Find(remote + part);
        return object && object->IsActive();
    };
    ASSERT_TRUE(player.app.StepUntil(
        [&] { return player.app.stage().Find("UI Root/PopUpDialogWindowRight") && isShown("/Menu"); }));
    player.app.Step(30);
    player.app.SavePicture("story_remote");

    const bool wasAuto = runningScript.isAutoProcess;
    player.app.Tap(remote + "/Menu/AutoPass");
    EXPECT_EQ(runningScript.isAutoProcess, !wasAuto);
    EXPECT_EQ(player.app.preferences().GetInt("event/isAutoProcess", -1), wasAuto ? 0 : 1);
    player.app.Tap(remote + "/Menu/BtnClose");
    EXPECT_FALSE(isShown("/Menu"));
    player.app.Tap(remote + "/BtnOpen");
    EXPECT_TRUE(isShown("/Menu"));

    player.app.Tap(remote + "/Menu/SkipThrough");
    EXPECT_TRUE(player.app.StepUntil([] { return !runningScript.isRunningMain; }, 600))
        << "the story goes on by itself";
    EXPECT_FALSE(isShown("/Menu"));
    EXPECT_FALSE(runningScript.isFastForwardProcess) << "the next story is told again";
}
