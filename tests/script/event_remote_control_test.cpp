/*
 * Plays stories inside a loaded scene and works their controls by taps and keys. The outcome is
 * read from the shared runningScript state, from the preferences and from which stage objects are
 * active. Player data and SceneDataPipe are filled before LoadScene, and input comes only once the
 * awaited window is up. One test follows a battle's own script through its menu; the other
 * replaces a scene's script with single waiting commands, each followed by a mark that shows
 * whether the script got past it.
 */
#include <gtest/gtest.h>

#include "core/back_button.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "engine/device/preferences.h"
#include "script/story.h"
#include "support/known_player.h"
#include "support/logged_in_player.h"

// The first battle's script, from its first line on.
TEST(EventRemoteControl, HurriesThroughStoriesOrLetsThemGoOn) {
    KnownPlayer player;
    player.Take(R"({"user":{"user_id":7},"units":{"upserted":[{"srl":1,"user_id":7,"unit_id":1100001}]}})");
    SceneDataPipe::instance().PickUnit(1, 1100001, true, 0);
    SceneDataPipe::instance().battlemapID = 4000001;
    player.app.LoadScene("BattleMap");
    const std::string remote = "UI Root/EventRemoteControl_new";
    // An object that is absent from the stage counts as not shown, just like an inactive one.
    const auto isShown = [&](const char* part) {
        const engine::Object* const object = player.app.stage().Find(remote + part);
        return object && object->IsActive();
    };
    ASSERT_TRUE(player.app.StepUntil(
        [&] { return player.app.stage().Find("UI Root/PopUpDialogWindowRight") && isShown("/Menu"); }));
    player.app.Step(30);
    player.app.SavePicture("story_remote");

    // The switch turns over whatever it finds, so both checks are relative to this value: from
    // false the flag becomes true and the stored preference 1. The default of -1 tells a
    // preference that was never written from both results.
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

// Whatever waits for the player in a story can be closed with a finger, with the keys and by the switches.
TEST(EventRemoteControl, NothingInAStoryStaysForGood) {
    LoggedInPlayer player;
    player.replies["/item/giveItemInScenario"] = R"({"success":true,"itemID":3010011})";
    SceneDataPipe::instance().scenarioId = 4110002;
    player.app.LoadScene("ScenarioMap");
    player.app.stage().Create("Keys")->Add<BackButtonManager>();
    // The scene starts a script of its own. Waiting for it makes sure that the scripts below
    // replace it and are not replaced by it.
    ASSERT_TRUE(player.app.WaitUntil([] { return runningScript.isRunning; }));
    EventScenario& script = EventScenario::instance();
    const std::string root = "UI Root/", remote = root + "EventRemoteControl_new/Menu/";
    // Each window is paired with the command that has to bring it up. The name is looked up below
    // UI Root.
    const std::pair<std::string, std::string> commands[] = {
        {"GetItem", Cmd(804, "<RewardId>6500007</RewardId>")},
        {"UnitExplain", Cmd(324, "<UnitInfo><UnitID>1100001</UnitID></UnitInfo>")},
        {"UnderDescript", Cmd(319, "<Description>들판에 아침이 온다.</Description><Option3>true</Option3>")},
        {"DescriptInformation", Cmd(301, "<Strings>들판에 아침이 온다.</Strings><Waiting>true</Waiting>")},
        {"Popup_Likeability/Close", Cmd(336, "<SaveFlagId>3014</SaveFlagId><Dialog>고맙소.</Dialog>")},
        {"PopUpDialogWindowRight",
         Cmd(510,
             "<TargetUnitInfo><TargetRange>9</TargetRange><UnitID>1100001</UnitID></TargetUnitInfo>"
             "<Waiting>true</Waiting><Dialog>문은 두드려 본다.</Dialog><Direct>1</Direct>")}};
    for (const auto& [window, command] : commands) {
        // Built anew for each command, because the first way taps that command's own window.
        const std::function<void()> ways[] = {
            [&] { player.app.Tap(root + window); }, [&] { player.app.PressKey(engine::Key::Escape); },
            [&] { player.app.PressKey(engine::Key::Return); }, [&] { player.app.Tap(remote + "AutoPass"); },
            [&] { player.app.Tap(remote + "SkipThrough"); }};
        for (std::size_t way = 0; way < std::size(ways); ++way) {
            SCOPED_TRACE(window + ", way " + std::to_string(way));
            // The way before has left variable 1 at 1, and the check for waiting below needs it at
            // 0 again.
            script.ResetMain();
            script.SetMenuOn(true);  // the scene stays when the script is over
            // Begins with off, so that the tap on AutoPass switches it on and nothing moves the
            // story along during the wait.
            runningScript.isAutoProcess = false;
            // The mark stands behind the command in the same scene, so variable 1 turns to 1 only
            // when the command has let go.
            script.main.scenes = XmlImporter::Read("<Event>" + Cmd(1, command + Mark(1)) + "</Event>");
            script.Run();
            ASSERT_TRUE(player.app.WaitUntil([&] {
                const engine::Object* const shown = player.app.stage().Find(root + window);
                return shown && shown->IsActive();
            }));
            // Without input the command has to hold for all of these steps; otherwise the way
            // tried next would prove nothing.
            player.app.Step(300);
            ASSERT_EQ(script.GetVariable(1), 0) << "it waits for the player";
            ways[way]();
            EXPECT_TRUE(player.app.StepUntil([&] { return script.GetVariable(1) == 1; }, 300));
        }
    }
}
