// The road of the story: from its chart into a battle, and what comes of that.
#include <gtest/gtest.h>

#include "battle/hud/popup_finish.h"
#include "battle/record/battle_save.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/battle_maps.h"
#include "engine/device/preferences.h"
#include "engine/files/files.h"
#include "engine/widgets/label.h"
#include "modes/pedlar_state_manager.h"
#include "net/http_request.h"
#include "player/missions/user_scenarios.h"
#include "player/units/user_units.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "server/game_server.h"
#include "server/land/open_battles.h"
#include "server/world.h"
#include "support/content_folder.h"
#include "support/known_player.h"
#include "ui/input_state.h"
#include "ui/ui_components.h"

namespace {

// Drives the client against the game server inside the test application. The constructor logs in,
// waits for a session and chooses the story mode, so a test can start with Fight, which leads to
// the player's first turn, and go on with End, which closes the battle as won or lost. Both follow
// battleSrl: it becomes non-zero once the server has opened the battle and 0 again once the server
// knows of the end.
struct StoryRoad : testing::Test {
    StoryRoad() {
        HttpRequest::Send("/user/login", {{"authID", std::string("30001")}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        battle.storybookId = 6100001;
        battle.SetBattleMode(EnumData::BattleMode::Scenario);
    }
    // The list of draws is static and outlives the fixture, so it is emptied here lest the next
    // test draw from it.
    ~StoryRoad() override { RandomGenerater::ClearList(); }

    // Brings the player into the given battle. The map's script is read and its spawn places
    // extracted before the player's units are picked, and then the scene is loaded. The ASSERT
    // macros return from the function they stand in, which is why this helper has to return void.
    void Fight(int scenarioId, int battlemapID = 4000001) {
        battle.scenarioId = scenarioId;
        battle.battlemapID = battlemapID;
        battle.ClearInfo(false);
        EventScenes script;
        EXPECT_TRUE(XmlImporter::Import(Rows<BattleMap>()[battlemapID]->eventScript, script));
        EventScenario::ExtractSpawInfo(script, 0);
        for (const auto& hero : *mine.units) battle.PickUnit(hero->srl, hero->id, true);
        app.LoadScene("BattleMap");
        ASSERT_TRUE(app.WaitUntil([this] { return battle.battleSrl != 0; }))
            << "the server knows of the battle";
        // Three things must hold together: it is the player's turn, nothing is being controlled,
        // and no script runs. During the opening talk the last one fails.
        const auto isReady = [] {
            return runningBattle.isUserMode() && runningBattle.controlStatus == ControlStatus::IDLE &&
                   !runningScript.isRunning;
        };
        // The loop ends after 100 rounds, so an opening that never finishes fails at the assertion
        // below instead of hanging the test.
        for (int i = 0; i < 100 && !isReady(); ++i) {  // until everybody has spoken
            app.Step(30);
            app.Tap(engine::Vec2{640, 300});
        }
        ASSERT_TRUE(isReady());
    }
    // The battle isn't fought out. The finish panel is opened directly, and isWin alone decides
    // the outcome that is reported. The steps after the wait carry the panel on before a caller
    // reads or touches it.
    void End(bool isWin) {
        UIComponents::instance().Item("VictoryPanel")->Get<PopupFinish>()->ShowFinishPanel(isWin);
        ASSERT_TRUE(app.WaitUntil([this] { return battle.battleSrl == 0; })) << "the server knows of its end";
        app.Step(150);
    }
    // A touch is sent only after the input state allows it, because the panel blocks touches for a
    // while. The button is named by its last path part, such as BtnReplay.
    void Tap(const std::string& button) {
        EXPECT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Tap("UI Root/VictoryPanel/Finish_Scenario/BottomMenu/" + button);
    }
    std::string Text(const std::string& path) { return app.Get(path).Get<engine::Label>()->text(); }

    const SampleData data;
    // These members are initialised in the order they stand in: scriptText needs script, the
    // folder needs both, and the application needs the folder's path. On the way out the
    // application goes before the folder it reads from.
    const std::string script = "Events/Battle_0101.xml",
                      scriptText = *engine::ReadFile(SOURCE_FOLDER "/sample/" + script);
    // Holds a second copy of the script, so that a test can rewrite it while the sample folder
    // stays as it is.
    const ContentFolder update{{script, scriptText}};  // stands before the sample
    TestApplication app{{SOURCE_FOLDER "/sample", update.path()}};
    SceneDataPipe& battle = SceneDataPipe::instance();
    MyUserData& mine = MyUserData::instance();
};

}  // namespace

TEST_F(StoryRoad, AVictoryBringsRewardsAndLeadsOn) {
    const std::string story = Util::GetScenarioSaveKey();
    // The mark of an unfinished story is set by hand, so that its absence at the end shows that
    // the victory removed it.
    engine::Stored().SetText(story, "4110001_1");
    Fight(4110001);
    const int exp = mine.info->exp();
    // Asks the server's own world rather than the client. The number is captured by value at this
    // point, because battle.battleSrl falls to 0 when the battle ends and could no longer name it.
    const auto isOpen = [this, srl = battle.battleSrl] {
        bool isOpen = false;
        app.server().Visit([&](World& world) { isOpen = IsBattleOpen(*world.Find(mine.info->uid), srl); });
        return isOpen;
    };
    EXPECT_TRUE(isOpen());
    // End isn't used here, since the test must look between the opening of the panel and the
    // server's answer. At that moment the saved battle has to exist still, or a lost connection
    // would lose the victory.
    UIComponents::instance().Item("VictoryPanel")->Get<PopupFinish>()->ShowFinishPanel(true);
    EXPECT_TRUE(app.files().Exists("zvonhead")) << "the server doesn't know of the victory yet";
    ASSERT_TRUE(app.WaitUntil([this] { return battle.battleSrl == 0; }));
    app.Step(150);
    // Both must be gone by now, the saved battle on the device and the open battle on the server;
    // either one left makes the condition true and fails the test.
    EXPECT_FALSE(app.files().Exists("zvonhead") || isOpen())
        << "a victory that the server knows can't be won again";
    app.SavePicture("finish_won");
    EXPECT_GT(mine.info->exp(), exp);
    EXPECT_EQ((*mine.scenarios)[4110001]->GetVictoryCount(EnumData::ScenarioModeLevel::Normal), 1);
    EXPECT_TRUE((*mine.scenarios)[4110002]) << "the next battle is open";
    EXPECT_NE(Text("UI Root/VictoryPanel/Finish_Scenario/Reward/UserExp"), "0");

    const auto isThere = [this] { return app.stage().Find("UI Root/Stage_Select2") != nullptr; };
    const char* const toChart = "UI Root/VictoryPanel/Finish_Scenario/BottomMenu/BtnFlowChart";
    // The wait ends for either of two reasons, so the chart is looked for again before the touch.
    // Without that second look a touch could go to a button that is no longer there.
    for (int i = 0; i < 5 && !isThere(); ++i) {  // the first touch closes what celebrates the new level
        app.WaitUntil([&] { return isThere() || (Util::GetInputState() && app.stage().Find(toChart)); });
        if (!isThere()) app.Tap(toChart);
        app.Step(30);
    }
    ASSERT_TRUE(app.WaitUntil(isThere));
    app.Step(100);
    app.SavePicture("stage_select");
    EXPECT_EQ(battle.scenarioId, 4110002) << "the chart opens with the next battle";
    EXPECT_EQ(engine::Stored().GetText(story, ""), "") << "nothing is left to go on with";
}

// The counterpart of the victory: the count of victories stays 0, the next scenario gets no entry,
// and the panel shows no experience. The replay button still has to answer afterwards.
TEST_F(StoryRoad, ADefeatGivesNothingAndCanBeFoughtAgain) {
    Fight(4110001);
    End(false);
    app.SavePicture("finish_lost");
    EXPECT_EQ((*mine.scenarios)[4110001]->GetVictoryCount(EnumData::ScenarioModeLevel::Normal), 0);
    EXPECT_FALSE((*mine.scenarios)[4110002]);
    EXPECT_EQ(Text("UI Root/VictoryPanel/Finish_Scenario/Reward/UserExp"), "0");
    Tap("BtnReplay");
    app.Step(20);
    app.SavePicture("finish_replay");
}

TEST_F(StoryRoad, APedlarWhoHasAppearedIsToldOfAfterTheNextBattle) {
    Fight(4110001);
    // Gives the client a new, active pedlar instance as if the server had sent it.
    mine.Deserialize(
        ParseJson(R"({"instances":{"upserted":[{"instance_id":4700014,"active":1,"is_new":1}]}})"));
    // Replaces the server's answer, and raises the client's static flag while doing so. The flag
    // has to survive the whole replayed battle, because the popup is expected only on the way to
    // the world map.
    app.server().Answer("/pedlar/checkPedlarInstance", [](const JsonObject&) {
        PedlarStateManager::newPedlarInstanceOpened = true;
        return json::object{{"success", true}, {"packet", json::object()}};
    });
    End(true);
    const auto isThere = [this](const char* name) {
        return app.stage().Find(std::string("UI Root/") + name) != nullptr;
    };
    for (int i = 0; i < 5 && !isThere("Common_popup_btn2"); ++i) {  // the first touch ends a celebration
        Tap("BtnReplay");
        app.Step(30);
    }
    // Agreeing to the replay opens a new battle, so battleSrl turns non-zero again. End had waited
    // for it to become 0, so the wait below can't be satisfied by the first battle.
    app.Tap("UI Root/Common_popup_btn2/Bg/2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([this] { return battle.battleSrl != 0; }));
    EXPECT_FALSE(isThere("Popup_Packman"));
    ASSERT_TRUE(app.WaitUntil([] { return runningBattle.isUserMode(); }));
    End(false);
    Tap("BtnGoWorld");
    app.Step(30);
    EXPECT_TRUE(isThere("Popup_Packman"));
}

TEST_F(StoryRoad, AResultThatCantBeReadHoldsNobodyBack) {
    Fight(4110001);
    // The answer claims success but carries words where a number and a list of items belong. The
    // return type is spelled out because a lambda can't deduce one from a braced list.
    app.server().Answer("/battle/scenarioBattleEnd", [](const JsonObject&) -> json::value {
        return {{"success", true}, {"addUserExp", "much"}, {"packet", {{"gainedItemsInBattle", "sword"}}}};
    });
    const engine::LogCapture faults;
    End(false);
    // Although the answer can't be read, the battle counts as finished: its save is gone and the
    // way to the world map is open.
    EXPECT_FALSE(app.files().Exists("zvonhead"));
    Tap("BtnGoWorld");
    EXPECT_TRUE(app.WaitUntil([this] { return app.activeScene() == "WorldMap"; }));
}

// A saved battle names commands of its script by their places.
TEST_F(StoryRoad, ABattleWhoseScriptHasChangedBeginsAnew) {
    Fight(4110001);
    // Both files are read while the battle is still running and written back after the script has
    // changed. The save is therefore complete in itself but belongs to the older script.
    const std::string header = *app.files().Read("zvonhead"), history = *app.files().Read("zvonhist");
    app.LoadScene("StageSelect");
    app.Step(30);
    // Adding an XML comment alters no command, yet it is enough for the script to count as
    // changed.
    ASSERT_TRUE(engine::WriteFile(update.path() / script, scriptText + "<!-- newer -->"));
    ASSERT_TRUE(app.files().Write("zvonhead", header) && app.files().Write("zvonhist", history));
    // The save passes these checks in spite of the new script; the difference comes to light only
    // when the battle scene is loaded.
    ASSERT_TRUE(BattleRecorder::Manager::ValidateSaveFile() && BattleRecorder::Manager::LoadBattleSetting());
    ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
    // The popup has a single button, so the player is told of the fresh start and not asked. No
    // units may stand on the map before it is touched.
    const char* const answer = "UI Root/Common_popup_btn2/Bg/1btn/btn";
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find(answer); }));
    app.Step(30);
    app.SavePicture("battle_changed");
    EXPECT_TRUE(TroopMan::instance().allUnitData().empty()) << "nothing has happened yet";
    app.Tap(answer);
    ASSERT_TRUE(app.WaitUntil([] { return !TroopMan::instance().allUnitData().empty(); }));
    EXPECT_FALSE(battle.isLoadedBattle);
}

// The script of each battle must find room for all units on its map.
TEST_F(StoryRoad, EveryBattleOfTheFirstBookBegins) {
    // The first battle is missing from the list because the tests above already begin it. Scenario
    // and map share their last digit: 3 stands for scenario 4110003 on map 4000003.
    for (const int place : {2, 3, 4, 5}) {
        // The scenario is opened twice, in the server's world and in the client's data, so that
        // both sides agree that it may be fought.
        app.server().Visit([&](World& world) {
            world.Find(mine.info->uid)
                ->
                operator[]("scenarios")
                .ChangeOrAdd(4110000u + static_cast<unsigned>(place));
        });
        mine.Deserialize(ParseJson(R"({"scenarios":{"upserted":[{"scenario_id":)" +
                                   std::to_string(4110000 + place) + "}]}}"));
        // Fight waits for a battleSrl other than 0. The number of the previous round would end
        // that wait at once, before the new battle is known.
        battle.battleSrl = 0;
        Fight(4110000 + place, 4000000 + place);
        app.SavePicture("story_battle_" + std::to_string(place));
        EXPECT_GT(TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::ENEMY).size(), 3u) << place;
    }
}
