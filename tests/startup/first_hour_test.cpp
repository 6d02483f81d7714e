// The way of a newcomer, from the title on: the lesson, the map, and the first battle of the story.
#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/restart.h"
#include "core/zorvik_load_indicator.h"
#include "engine/widgets/label.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "pvp/history/panel_history.h"
#include "sample_data.h"
#include "script/story_battles.h"
#include "support/battle_player.h"
#include "world/map/world_map_controller.h"
#include "world/storybook/storybook_select_popup.h"

namespace {

struct FirstHour : testing::Test {
    // The scene's name alone is not enough, since the load indicator can still be running when the
    // scene is already active.
    bool IsAt(std::string_view scene) const {
        return app.activeScene() == scene && !ZorvikLoadIndicator::instance().isLoading();
    }
    // False both for an object that is missing and for one that is hidden, so it can be asked in
    // any scene.
    bool IsSeen(const std::string& path) {
        const engine::Object* const object = app.stage().Find(path);
        return object && object->IsActive();
    }

    // Taps the button until the condition holds: a tap is lost while the server is being asked.
    void TapUntil(const std::function<const engine::Object*()>& button, const std::function<bool()>& isDone) {
        // Each round looks the button up anew, because the object may have gone since the last
        // one. Nothing is tapped when the condition already holds, while input is blocked, or when
        // the button is missing or inactive. The 30 steps give a tap time to work before it is
        // repeated.
        ASSERT_TRUE(app.WaitUntil([&] {
            const engine::Object* const shown = isDone() || !Util::GetInputState() ? nullptr : button();
            if (shown && shown->IsActive()) app.Tap(*shown);
            app.Step(30);
            return isDone();
        }));
    }
    // The path is looked up in each round, so the button needn't exist yet when this is called.
    void TapUntil(const char* button, const std::function<bool()>& isDone) {
        TapUntil([&] { return app.stage().Find(button); }, isDone);
    }
    // Waits for the scene, the end of loading and the input together, then lets the screen settle.
    // A tap right after this can be received.
    void Arrive(const char* scene) {
        ASSERT_TRUE(app.WaitUntil([&] { return IsAt(scene) && Util::GetInputState(); })) << scene;
        app.Step(20);
    }
    // Leads from a restart to the player's first turn in the lesson battle: the download question,
    // the login, the name of the nation, the opening talk and the film. The tests that call it
    // rely on this end, since they go on with the notes and buttons of the battle.
    void ReachTheLesson(BattlePlayer& player) {
        Util::Restart();
        ASSERT_TRUE(app.WaitUntil([&] {
            // The question is about the download.
            if (IsSeen("Common_popup_btn2/Bg/2btn/btn_yes")) app.Tap("2btn/btn_yes");
            return IsSeen("Title_KR/LoginUI/BtnLogin");
        }));
        app.Step(30);
        app.Tap("Title_KR/LoginUI/BtnLogin");
        ASSERT_TRUE(app.WaitUntil([&] { return IsSeen("NationName/TextBox/text"); }));
        app.Step(10);
        app.Tap("NationName/TextBox/text");
        app.Type("Danha");
        app.Step(100);
        app.Tap("1btn/btn");

        ASSERT_TRUE(app.WaitUntil([&] { return IsAt("ScenarioMap"); }));
        ASSERT_TRUE(player.ReadUntil([&] { return IsAt("Movie"); }, 400));
        app.Step(150);
        app.SavePicture("hour_film");
        // The scene is not enough here, because the callers act as the player and need his turn.
        ASSERT_TRUE(player.ReadUntil([&] { return IsAt("BattleMap") && player.IsTurn(); }, 400));
    }
    const engine::Object* Storybook() {  // the first storybook that can be entered
        for (const auto* const cell : app.stage().FindComponents<StorybookSelectListItem>())
            if (cell->object().Find("Enter")->IsActive()) return cell->object().Find("Enter");
        // Null means that no storybook can be entered yet. TapUntil takes that as nothing to tap
        // and tries again.
        return nullptr;
    }

    const SampleData data;
    TestApplication app;
};

}  // namespace

TEST_F(FirstHour, LeadsThroughTheLessonIntoTheStory) {
    BattlePlayer player(app);
    ReachTheLesson(player);
    // Nothing is done for 600 steps, so a note that vanished by itself would be noticed.
    app.Step(600);
    EXPECT_TRUE(IsSeen("LessonNote")) << "what is to be done stays there until it is done";
    app.SavePicture("hour_lesson");
    ASSERT_TRUE(player.PlayUntil([&] { return app.activeScene() != "BattleMap"; }));
    ASSERT_TRUE(player.ReadUntil([&] { return IsAt("WorldMap"); }, 400));
    EXPECT_EQ(MyUserData::instance().saveflags->GetSaveFlagValue(ClientConst::ProloguBattleDoneFlag), 1);

    // The first day's gifts come before the lobby, through which every player enters the world map.
    const auto map = [] { return WorldMapController::instance(); };
    // The popups come one after another in this order, so each is awaited before it is closed.
    // Waiting for it to vanish keeps the next round from starting while the old one still covers
    // the screen.
    for (const char* const closes : {"PopupDailyGift/Confirm", "PopupSpecialDailyGift/Confirm",
                                     "DailyGift/Close", "PopupEventDailyGift/Confirm", "EventGift/Close"}) {
        ASSERT_TRUE(app.WaitUntil([&] { return IsSeen(closes); })) << closes;
        TapUntil(closes, [&] { return !IsSeen(closes); });
    }
    // The controller doesn't exist before the world map does, so the pointer is tested before the
    // lobby is asked about.
    ASSERT_TRUE(app.WaitUntil([&] { return map() && map()->isLobbyOn(); }));
    using Step = WorldMapController::WorldMapStep;
    TapUntil("Btn_Map", [&] { return map()->worldMapStep() == Step::StandBy; });
    // The close button of the reports about what waits for the player, which open once in a run of the
    // client.
    const auto closeReports = [&]() -> const engine::Object* {
        // Gives null when the panel is missing or hidden, so the same function names the button to
        // tap and tells when the work is done.
        const auto* const shown = app.stage().FindComponent<PanelHistory>();
        return shown && shown->object().IsActive() ? shown->object().Find("Close") : nullptr;
    };
    // The reports need time to open. Without these steps the condition below could hold at once,
    // and a report could cover the map later.
    app.Step(60);
    TapUntil(closeReports, [&] { return !closeReports(); });
    EXPECT_TRUE(IsSeen("Btn_Battle/ButtonEffect")) << "a light leads to the story";
    app.SavePicture("hour_map");
    TapUntil("Btn_Battle", [&] { return IsSeen("BtnScenario"); });
    TapUntil("BtnScenario", [&] { return Storybook() != nullptr; });
    TapUntil([&] { return Storybook(); }, [&] { return app.activeScene() == "StageSelect"; });
    Arrive("StageSelect");
    app.SavePicture("hour_chart");
    TapUntil("Stage_Select2/Info/Buttons/Right_1Btn_first",
             [&] { return app.activeScene() == "ScenarioMap"; });
    // The buttons of the scenario appear after the talk, so the talk is read until the deck button
    // is there.
    ASSERT_TRUE(
        player.ReadUntil([&] { return IsAt("ScenarioMap") && IsSeen("ScenarioButtons/BtnDeck"); }, 400));
    app.Tap("ScenarioButtons/BtnDeck");
    app.Step(30);
    app.Tap("Battle_Deck/BottomButtons/BtnAutoAssign");
    app.Step(20);
    app.SavePicture("hour_deck");
    app.Tap("Battle_Deck/BtnGoBattle");
    app.Step(20);
    // The question before the battle doesn't have to come, so it is answered if it is seen and
    // otherwise passed over.
    if (IsSeen("Common_popup_btn2/Bg/2btn/btn_yes")) app.Tap("Common_popup_btn2/Bg/2btn/btn_yes");
    Arrive("BattleMap");
    ASSERT_TRUE(player.PlayUntil([] { return runningBattle.isEndBattle; }));
    // The end of the fight is not yet the end of the battle for the client: battleSrl has to
    // return to 0 before the result is pictured.
    ASSERT_TRUE(app.WaitUntil([&] { return SceneDataPipe::instance().battleSrl == 0; }));
    app.Step(200);
    app.SavePicture("hour_result");
    TapUntil("BtnFlowChart", [&] { return app.activeScene() == "StageSelect"; });
    Arrive("StageSelect");
    app.SavePicture("hour_next");
}

TEST_F(FirstHour, TheLessonKnowsWhatThePlayerHasDone) {
    BattlePlayer player(app);
    ReachTheLesson(player);
    EndTurn();
    // The turn is ended by a direct call rather than through the lesson's button. The battle has
    // to come back to the player in turn 1, without a note that waits for a tap on that button.
    ASSERT_TRUE(app.StepUntil([&] { return runningBattle.currentTurn == 1 && player.IsTurn(); }))
        << "nobody is shown the button that he has just used";
    const auto note = [&] { return app.Get("LessonNote/Text").Get<engine::Label>()->text(); };
    const UnitData& lord = *TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::OWN).at(0);
    // A copy, so that the lord's later position can be compared with the one he started from.
    const IntVector2 place = lord.gridPos();
    player.TapTile(place);
    app.Step(60);
    const std::string walk = note();
    // The note lies over the map. If the tap went through it, the tile below would take it and the
    // lord could be sent there, so both the status and his place are checked.
    app.Tap("LessonNote");
    app.Step(60);
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::SELECT_UNIT) << "the note covers the tiles below";
    EXPECT_EQ(lord.gridPos(), place);
    app.SavePicture("hour_walk");
    // Confirms without having moved, which ends the lord's action where he stands. The lesson has
    // to go on to another note all the same.
    app.Tap("BtnConfirm");
    ASSERT_TRUE(app.StepUntil([&] { return lord.isCompleteAction() && player.IsTurn(); }));
    EXPECT_NE(note(), walk) << "who only waits hears of grey heroes, too";
    app.Step(30);
    app.SavePicture("hour_grey");
}

// Retreating sets the same flag as finishing the battle, and the player arrives on the world map.
TEST_F(FirstHour, ALessonThatWasLeftDoesNotComeBack) {
    BattlePlayer player(app);
    ReachTheLesson(player);
    app.Tap("BtnRetreat");
    app.Step(20);
    app.Tap("2btn/btn_yes");
    ASSERT_TRUE(player.ReadUntil([&] { return IsAt("WorldMap"); }, 400));
    EXPECT_EQ(MyUserData::instance().saveflags->GetSaveFlagValue(ClientConst::ProloguBattleDoneFlag), 1);
}
