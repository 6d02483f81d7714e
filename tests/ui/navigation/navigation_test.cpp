/*
 * Checks the ways that lead the player through the game and the marks that hold buttons back.
 * Shortcuts are followed through scene loads, on the world map and out of its hall, and each test
 * waits for the state that the next step relies on. The marks come from table rows tied to a saved
 * flag: the tests build widgets with the names in those rows, change the flag as the server would,
 * and refresh. Navigation supplies the player and the UI root, and TutorialMarks adds the table
 * and the scene.
 */
#include <gtest/gtest.h>

#include "core/resource_manager.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/tutorials.h"
#include "engine/objects/stage.h"
#include "engine/objects/template.h"
#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "modes/raids/raid_lobby.h"
#include "script/event_scenario.h"
#include "support/known_player.h"
#include "ui/construction.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/navigation/tutorial_ui_controller.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "world/entered_world_map.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_controller.h"

using EnumData::ShortCutType;

namespace {

struct Navigation : testing::Test {
    KnownPlayer player;
    TestApplication& app = player.app;

    // The tables go to the player first, because they must be there before anything reads them.
    explicit Navigation(std::initializer_list<SampleData::Tables::value_type> tables = {}) : player(tables) {
        ResourceManager::instance();
        app.MakeUIRoot();
        Util::InstantiateOn(app.templates().Load("Prefabs/GUIPrefabs/Overlay"), nullptr);
        player.Take(R"({"user":{"user_id":7}})");
        app.Step();
    }
    // An empty text means that no toast is on show.
    std::string Toast() {
        const auto* const toast = app.stage().FindComponent<PanelPopupCenterText>();
        return toast ? toast->object().Find("BG/Text")->Get<engine::Label>()->text() : "";
    }
    // SetFlag(9, 1) sends flag_id 9 with save_value 1, as an answer of the server does. Widgets
    // already on the screen change only after RefreshUI.
    void SetFlag(int id, int value) {
        player.Take("{\"saveFlags\":{\"upserted\":[{\"flag_id\":" + std::to_string(id) +
                    ",\"save_value\":" + std::to_string(value) + "}]}}");
    }
};

struct TutorialMarks : Navigation {
    // All rows watch flag 9. Row 4 has useFlag 0 and row 6 names another scene, so neither may
    // mark its widget.
    TutorialMarks()
        : Navigation{{"TutorialUIs",
                      "id:int\tscene:texts\thead:text\ttail:text\taction:int\tsaveflagId:int\tcompare:"
                      "int\tvalue:int\t"
                      "useFlag:int\tunableMsg:text\n"
                      "1\tField\tDimmed\t\t5\t9\t1\t1\t1\t첫 땅을 되찾은 뒤에 열립니다.\n"
                      "2\tField\tHidden\t\t0\t9\t1\t1\t1\t\n"
                      "3\tField\tPanel\tInner\t0\t9\t1\t1\t1\t\n"
                      "4\tField\tUnused\t\t0\t9\t1\t1\t0\t\n"
                      "5\tField\tLit\t\t4\t9\t0\t1\t1\t\n"
                      "6\tElsewhere\tFree\t\t0\t9\t1\t1\t1\t\n"}} {
        // The table says "Field" and the scene name here is "field": the two are matched without
        // regard to case.
        ZorvikLoadIndicator::ActiveSceneName = "field";
        app.LoadScene("Field");
        app.Step();
        // The root from Navigation was made before the scene changed, so the new scene gets its
        // own.
        app.MakeUIRoot();
    }
    // The name is static and would otherwise make later tests believe they are in this scene.
    ~TutorialMarks() override { ZorvikLoadIndicator::ActiveSceneName.clear(); }

    // The name is given at creation because a button is checked against the table as soon as it is
    // made.
    engine::Object& Make(const char* name, engine::Vec2 place) {
        engine::Object* const button =
            Util::InstantiateOnUIRoot(app.templates().Load("Prefabs/UI/ButtonMain"), {.targetName = name});
        button->SetLocalPosition({place.x, place.y});
        Util::SetUILabel(button->Find("Label"), "길드");
        return *button;
    }
    const engine::LogCapture log;  // keeps the missing scene out of the test's output
};

}  // namespace

TEST_F(Navigation, ShortcutsGoThroughScenes) {
    const engine::LogCapture log;
    bool isOnTheWay = false;
    EXPECT_TRUE(CommonMissionShortCut::ShortCut(ShortCutType::SCENE_WORLDMAP));
    // Success is reported at once, when the way is found, and not when the scene has arrived: the
    // loading begins only in the steps after it.
    EXPECT_TRUE(CommonMissionShortCut::ShortCut(ShortCutType::SHOW_TECH, 1,
                                                {.onSuccess = [&] { isOnTheWay = true; }}));
    EXPECT_TRUE(isOnTheWay);
    ASSERT_TRUE(app.StepUntil([] { return ZorvikLoadIndicator::instance().isLoading(); }, 5));
    ASSERT_TRUE(app.StepUntil([] { return ZorvikLoadIndicator::instance().isSceneShown(); }, 2000));
    app.Step(3);
    // A technology that doesn't exist is told like everything that isn't there.
    const auto* const popup = app.stage().FindComponent<PanelPopup2Buttons>();
    ASSERT_TRUE(popup);
    EXPECT_EQ(popup->title(), "바로 가기 확인");
    // The popup is already there while the loading still finishes, so the tap on its button has to
    // wait.
    ASSERT_TRUE(app.StepUntil([] { return !ZorvikLoadIndicator::instance().isLoading(); }));
    app.Tap(*popup->Part("2btn/btn_cancel"));
    CommonMissionShortCut::ShortCut(ShortCutType::SCENE_WORLDMAP);
    app.Step(3);
    EXPECT_FALSE(ZorvikLoadIndicator::instance().isLoading()) << "the scene is open already";

    // Reads the place through the instance on each call, so it follows the camera of the map that
    // is open.
    const auto cameraPlace = [] { return WorldMapCameraController::instance()->object().position().xy(); };
    const engine::Vec2 before = cameraPlace();
    CommonMissionShortCut::ShortCut(ShortCutType::FOCUS_CLOUD, 6);
    app.Step(60);
    EXPECT_FALSE(cameraPlace() == before);
}

TEST_F(Navigation, ShortcutsTellWhatIsInTheWay) {
    CommonMissionShortCut::ShortCut(ShortCutType::SCENE_RAID, 1);
    app.Step(2);
    // The way to the raid is closed for this player, who is told in a toast what to explore first.
    EXPECT_EQ(Toast(), "[일일]도전! 사신전 임무는 익주(중) 지역을 탐색하신 후 임무 수행이 가능합니다.");
}

TEST_F(EnteredWorldMap, GoodsOfRaidsLeadToTheirHall) {
    constexpr int toRaids = 5900004;
    Enter();
    CommonMissionShortCut::ShortCut(*Rows<Shortcut>()[toRaids]);
    // Passing through scenes takes time, so the test waits for the lobby itself rather than for a
    // number of steps.
    EXPECT_TRUE(app.WaitUntil([&] { return app.stage().FindComponent<RaidLobby2>() != nullptr; }));
    app.Step(30);
    app.SavePicture("shortcut_to_raids");
}

TEST_F(EnteredWorldMap, ShortcutsToPlacesOnTheMapLeaveTheHall) {
    Enter();
    WorldMapController& map = *WorldMapController::instance();
    // Opens the hall, which hides the map; the shortcut has to leave it before the town can be
    // shown.
    map.SwitchMode();
    ASSERT_TRUE(app.WaitUntil([&] { return map.isLobbyOn(); }));
    CommonMissionShortCut::ShortCut(ShortCutType::FOCUS_TOWN, 4500001);
    const auto isTownOpen = [] { return UIComponents::instance().IsActiveInHierarchy("Tooltip_AreaInfo"); };
    EXPECT_TRUE(app.WaitUntil(isTownOpen));
    // Checks again later, since the tooltip could open and then be closed by the change of mode.
    app.Step(100);
    EXPECT_TRUE(isTownOpen() && !map.isLobbyOn());
    app.SavePicture("shortcut_to_town");

    // The same from another scene, when the map was last left from the hall.
    map.SwitchMode();
    // Waits for the input as well, so that the switch to the hall is wholly over before the scene
    // is left.
    ASSERT_TRUE(app.WaitUntil([&] { return map.isLobbyOn() && Util::GetInputState(); }));
    const auto arrive = [this](const char* scene) {
        return app.WaitUntil(
            [&] { return app.activeScene() == scene && !ZorvikLoadIndicator::instance().isLoading(); });
    };
    ZorvikLoadIndicator::instance().LoadScene("Arena", false);
    ASSERT_TRUE(arrive("Arena"));
    CommonMissionShortCut::ShortCut(ShortCutType::SCENE_WORLDMAP);
    // Called while the Arena is still the active scene. The focus on the town has to be kept until
    // the map has loaded, and the hall must not come back with it.
    CommonMissionShortCut::ShortCut(ShortCutType::FOCUS_TOWN, 4500001);
    ASSERT_TRUE(arrive("WorldMap"));
    EXPECT_TRUE(app.WaitUntil(isTownOpen));
    app.Step(100);
    // The reference taken above belongs to the map before the Arena, so the present one is fetched
    // anew.
    EXPECT_TRUE(isTownOpen() && !Map()->isLobbyOn());
}

TEST_F(Navigation, RowsOfShortcutsSucceedAsAWhole) {
    // Row 1 holds two shortcuts that work, and row 2 has -1 as its second.
    const SampleData rows = {
        {"Shortcuts", "id:int\tquick:ints\tquickDetail:ints\n1\t22,20\t0,0\n2\t22,-1\t0,0\n"}};
    const engine::LogCapture log;
    int count = 0;
    // The callback comes once for row 1, not once for each of its parts, and never for row 2,
    // although its first part works.
    for (const int id : {1, 2}) CommonMissionShortCut::ShortCut(*Rows<Shortcut>()[id], [&] { ++count; });
    EXPECT_EQ(count, 1);
}

TEST_F(TutorialMarks, HoldUntilTheFlagChanges) {
    engine::Object& dimmed = Make("Dimmed", {-300, 60});
    engine::Object& hidden = Make("Hidden", {0, 60});
    engine::Object& unused = Make("Unused", {300, 60});
    engine::Object& lit = Make("Lit", {-300, -60});
    engine::Object& free = Make("Free", {0, -60});
    int clicks = 0;
    dimmed.Get<engine::Button>()->clicked.Add([&] { ++clicks; });
    TutorialUIController::CheckUITutorial(dimmed);  // a second check adds no second mark
    // Free has no mark, so its colour is the measure of an untouched label.
    const engine::Color before = free.Find("Label")->Get<engine::Label>()->color();
    app.Step(20);
    EXPECT_FALSE(hidden.IsActive());
    EXPECT_TRUE(unused.IsActive() && free.IsActive());
    EXPECT_TRUE(lit.Find("ButtonEffect")->IsActive());
    EXPECT_NE(dimmed.Find("Label")->Get<engine::Label>()->color(), before);
    // The mark takes the tap: the button's own handler stays silent and the unableMsg of row 1
    // appears.
    app.Tap(dimmed);
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(Toast(), "첫 땅을 되찾은 뒤에 열립니다.");
    app.SavePicture("tutorial_marks");

    SetFlag(9, 1);
    // Hidden returns, Lit loses its glow and Dimmed gets its colour back; from then on its taps
    // count.
    TutorialUIController::RefreshUI();
    EXPECT_TRUE(hidden.IsActive());
    EXPECT_FALSE(lit.Find("ButtonEffect")->IsActive());
    EXPECT_EQ(dimmed.Find("Label")->Get<engine::Label>()->color(), before);
    app.Step(150);
    app.Tap(dimmed);
    EXPECT_EQ(clicks, 1);
}

TEST_F(TutorialMarks, KeepPopupsFromOpening) {
    const SampleData rows = {{"TutorialUIs",
                              "id:int\tscene:texts\thead:text\taction:int\tsaveflagId:int\tcompare:int\t"
                              "value:int\tuseFlag:int\n1\tField\tPopup\t0\t9\t1\t1\t1\n"}};
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    popup->object().SetName("Popup");
    // The popup gets its name only after it was created, so it has to be checked by hand to find
    // its row.
    TutorialUIController::CheckUITutorial(popup->object());
    popup->ShowPanel();
    EXPECT_FALSE(popup->object().IsActive());
    SetFlag(9, 1);
    TutorialUIController::RefreshUI();
    // This differs from the hidden button above, which does return when the flag changes.
    EXPECT_FALSE(popup->object().IsActive()) << "a popup doesn't appear long after its tap";
}
