/*
 * Drives the stage select screen on the sample content: the popups for rewards and needed units,
 * the question about a saved story, the change of modes, the way into a story as far as the deck,
 * and a story that is downloaded on its day. The fixture logs in, puts the storybook and the mode
 * into SceneDataPipe and then loads the scene. That pipe is a shared instance, from which the
 * tests also read what the screen has chosen. Taps go through helpers that wait for the server and
 * then let some frames pass.
 */
#include "social/stages/panel_stage_select.h"

#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "core/texts/format.h"
#include "core/texts/localization.h"
#include "engine/device/preferences.h"
#include "engine/widgets/label.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "server/game_server.h"
#include "support/content_folder.h"
#include "support/known_player.h"
#include "ui/input_state.h"
#include "ui/ui_components.h"
#include "ui/zorvik_ui_modal_popup.h"
#include "world/storybook/popup_stage_need_unit.h"

namespace {

struct StageSelect : testing::Test {
    StageSelect() { Enter(); }
    // Doesn't enter the screen, because the test with additional content goes through the login
    // scene first and calls Enter itself.
    explicit StageSelect(const ContentFolder& more) : app({SOURCE_FOLDER "/sample", more.path()}) {}

    // The order matters: the session comes first, then the storybook and the mode, and the scene
    // is loaded when both are in place. The steps at the end give the screen time to build up.
    void Enter() {
        HttpRequest::Send("/user/login", {{"authID", std::string("30002")}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        scene.storybookId = 6100001;
        scene.scenarioModeLevel = EnumData::ScenarioModeLevel::Normal;
        app.LoadScene("StageSelect");
        app.Step(60);
    }
    // The path starts below the stage select panel. Popups lie beside that panel under the UI
    // root, so they are tapped through app with their full path.
    void Tap(const std::string& path) {
        EXPECT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));  // the server has answered
        app.Tap("UI Root/Stage_Select2/" + path);
        app.Step(5);
    }
    // An object that doesn't exist counts as not shown, so this can be asked while a screen is
    // still being built.
    bool IsShown(const std::string& path) {
        const engine::Object* const object = app.stage().Find("UI Root/Stage_Select2/" + path);
        return object && object->IsActive();
    }
    // Members are built in this order and destroyed in reverse, so the sample data is there before
    // the application starts and outlasts it.
    const SampleData data;
    TestApplication app;
    SceneDataPipe& scene = SceneDataPipe::instance();
};

// The first stage is an episode that comes in two days.
struct ComingEpisode : ContentFolder {
    // The changed table names a script called Episode, and the script lies in a bundle folder
    // named after the day on which it comes. Both use Day(), since the date in the table and the
    // folder have to agree.
    ComingEpisode()
        : ContentFolder({{"PermanentData/Scenarios.asset", Scenarios()},
                         {"bundles/" + Day() + "/story/Events/Episode.xml", Script()}}) {}

    static std::string Day() { return (DateTime::UtcNow() + TimeSpan::FromDays(2)).ToString("yyyy-MM-dd"); }
    static std::string Script() {
        return engine::ReadFile(SOURCE_FOLDER "/sample/Events/Scenario_0101.xml").value();
    }
    // Works on the text of the sample table. The first mention of the script gets the new name,
    // and the date goes between the two tabs at the start of noDate, which fills a column that was
    // empty.
    static std::string Scenarios() {
        std::string table = engine::ReadFile(SOURCE_FOLDER "/sample/PermanentData/Scenarios.asset").value();
        constexpr std::string_view script = "Scenario_0101", noDate = "\t\t1\t1\t1\n";
        table.replace(table.find(script), script.size(), "Episode");
        return table.insert(table.find(noDate) + 1, Day());
    }
};
// The order of the bases matters: the folder is written before the application is given its path,
// and it is removed after the application has ended. The cast is needed because *this is a
// StageSelect as well, so the copy constructor would compete with the one that takes a folder.
struct EpisodeSelect : ComingEpisode, StageSelect {
    EpisodeSelect() : StageSelect(static_cast<const ContentFolder&>(*this)) {}
};

}  // namespace

TEST_F(EpisodeSelect, DownloadsAStoryOnItsDay) {
    // The popup may come at a moment the test can't foresee, so this is called in each round of a
    // wait and does nothing while there is no popup.
    const auto agree = [this] {
        if (app.stage().Find("UI Root/Common_popup_btn2/Bg/2btn/btn_yes")) app.Tap("2btn/btn_yes");
    };
    Localization::Load();
    app.LoadScene("Login");
    ASSERT_TRUE(app.WaitUntil([&] {
        agree();
        return app.stage().Find("Title_KR/LoginUI/BtnLogin") != nullptr;
    }));
    Enter();
    EXPECT_TRUE(IsShown("Info/Buttons/Right_Btn_Lock"));
    app.SavePicture("episode_to_come");

    // Both clocks have to move: the one of the server's world and the client's idea of the
    // server's time. Otherwise the two would disagree about whether the day has come.
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromDays(2)); });
    ServerTime::Set(ServerTime::Now() + TimeSpan::FromDays(2));
    // Choosing another stage and coming back makes the panel show the first stage anew, now by the
    // later time.
    Tap("Chart/Scroll View/Grid/4110002");
    Tap("Chart/Scroll View/Grid/4110001");
    app.SavePicture("episode_today");
    Tap("Info/Buttons/Right_Btn_DownLoad");
    ASSERT_TRUE(app.WaitUntil([&] {
        agree();
        return IsShown("Info/Buttons/Right_1Btn_first");
    }));
    app.Step(60);
    app.SavePicture("episode_downloaded");
    Tap("Info/Buttons/Right_1Btn_first");
    ASSERT_TRUE(app.WaitUntil([this] { return app.stage().Find("UI Root/ScenarioMap") != nullptr; }));
}

TEST_F(StageSelect, TellsWhatSealsBringAndWhoIsNeeded) {
    // Gives the popup time to open, keeps a picture of it and counts the entries of its grid.
    const auto rows = [&](const std::string& popup) {
        app.Step(30);
        app.SavePicture("stage_select_" + popup);
        return app.Get("UI Root/" + popup + "/List/Scroll View/Grid").childCount();
    };
    Tap("GradeRewards/Bar");
    EXPECT_EQ(rows("PopupStampRewardList"), 3);
    app.Tap("UI Root/PopupStampRewardList/Close");
    // The popup is opened directly with two units, so two rows are expected.
    PopupStageNeedUnit::Show({1100007, 1100008});
    EXPECT_EQ(rows("PopupStageNeedUnit"), 2);
}

TEST_F(StageSelect, AsksWhetherToGoOnWithAStory) {
    // The saved place in a story is kept for each player, under a key that ends with the uid.
    const std::string key = Format("ScenarioSave_{0}", MyUserData::instance().info->uid);
    engine::Stored().SetText(key, "4110001_1");
    // Brings up the question again each time it is called. The return type is written out because
    // a lambda would otherwise return the object by value.
    const auto ask = [&]() -> const engine::Object& {
        Tap("Info/Buttons/Right_1Btn_first");
        app.Step(30);
        return app.Get("UI Root/Common_popup_btn2");
    };
    // The back key closes the question without an answer: the scene stays and the saved place is
    // untouched. The cancel button is an answer, which starts the story and resets the saved place
    // from 4110001_1 to 4110001_0.
    ask().Get<ZorvikUIModalPopup>()->OnBackKey();
    app.Step(30);
    EXPECT_EQ(app.activeScene(), "StageSelect");
    EXPECT_EQ(engine::Stored().GetText(key), "4110001_1");
    app.Tap(*ask().Find("Bg/2btn/btn_cancel"));
    ASSERT_TRUE(app.WaitUntil([this] { return app.activeScene() == "ScenarioMap"; }));
    EXPECT_EQ(engine::Stored().GetText(key), "4110001_0") << "the story begins anew";
}

TEST_F(StageSelect, LeadsIntoTheStory) {
    EXPECT_TRUE(IsShown("Info/Buttons/Right_1Btn_first"));  // the first stage is open
    Tap("Chart/Scroll View/Grid/4110002");                  // the tapped stage is locked
    EXPECT_TRUE(IsShown("Info/Buttons/Right_Btn_Lock"));
    app.SavePicture("stage_select_locked");
    // The button's name tells the mode that is being left: Btn_normal is tapped in the normal mode
    // and leads to the hard one.
    Tap("Modes/Btn_normal");
    EXPECT_EQ(scene.scenarioModeLevel, EnumData::ScenarioModeLevel::Hard);
    app.Step(40);
    app.SavePicture("stage_select_hard");
    Tap("Modes/Btn_hard");
    Tap("GradeRewards/Seal");
    EXPECT_TRUE(IsShown("Information"));
    app.SavePicture("stage_select_classic");
    Tap("Modes/Btn_classic");
    Tap("Chart/Scroll View/Grid/4110001");
    Tap("Info/Buttons/Right_1Btn_first");
    ASSERT_TRUE(app.WaitUntil([this] { return app.stage().Find("UI Root/ScenarioMap") != nullptr; }));
    // The story that starts is the one tapped last in the chart, not the locked one that was
    // tapped before.
    EXPECT_EQ(scene.scenarioId, 4110001);

    // Once everybody has spoken, the player picks who fights.
    const auto isReady = [] { return UIComponents::instance().IsActiveInHierarchy("ScenarioButtons"); };
    // Taps the middle of the screen to move the talk on. The limit of 100 rounds ends the loop if
    // the buttons don't appear, and the check below then reports it.
    for (int i = 0; i < 100 && !isReady(); ++i) {
        app.Step(30);
        app.Tap(engine::Vec2{640, 300});
    }
    EXPECT_TRUE(isReady());
    app.Step(30);
    app.SavePicture("scenario_lobby");
    app.Tap("UI Root/ScenarioButtons/BtnManagement");
    app.Step(30);
    app.SavePicture("scenario_management");
    // The management screen has to be closed, and some frames have to pass, before the buttons of
    // the scenario can be tapped again. The same holds for the two popups that follow.
    app.Tap("WorldMapMenuNavigator/Close");
    app.Step(20);
    app.Tap("UI Root/ScenarioButtons/BtnScenario");
    app.Step(20);
    app.SavePicture("scenario_info");
    app.Tap("UI Root/ScenarioInfo/Close");
    app.Step(20);
    app.Tap("UI Root/ScenarioButtons/BtnMissionInfo");
    app.Step(30);
    app.SavePicture("scenario_missions");
    EXPECT_NE(app.Get("UI Root/MissionInfo/Win").Get<engine::Label>()->text(), "");
    app.Tap("UI Root/MissionInfo/Close");
    app.Step(20);
    app.Tap("UI Root/ScenarioButtons/BtnDeck");
    app.Step(60);
    app.SavePicture("scenario_deck");
    EXPECT_TRUE(UIComponents::instance().IsActiveInHierarchy("Battle_Deck"));
}
