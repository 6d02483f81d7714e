/*
 * Checks the panel that opens for a place on the world map, and the menu of the acting town, in a
 * complete game with a server. A test enters the map as a newcomer or as the advanced "lord",
 * chooses a place by tapping it, by ClickTown or by one of PanelAreaInfo's own calls, and then
 * looks at which buttons and texts the panel offers. Other screens, such as the battle deck, take
 * the panel's place and give it back on Escape. Because requests and transitions take frames, the
 * tests wait for a condition or a number of steps before they look or tap again.
 */
#include "world/areainfo/panel_area_info.h"

#include <gmock/gmock.h>

#include "engine/widgets/label.h"
#include "net/server_time.h"
#include "player/land/user_battle_fields.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/user_daily_counts.h"
#include "server/game_server.h"
#include "ui/ui_components.h"
#include "world/entered_world_map.h"
#include "world/map/world_map_control_flow.h"
#include "world/town/popup_town_info_list.h"

namespace {

constexpr int capital = 4500001, gate = 4500003, field = 5500005;

struct PanelAreaInfoTest : EnteredWorldMap {
    // The 40 steps do more than prepare the picture: the checks after a call rely on them to let
    // the panel settle. Taking out a Picture call means putting a wait in its place.
    void Picture(const char* name) {
        app.Step(40);
        app.SavePicture(name);
    }
    // Paths start below the panel. A path must exist even if its object is hidden, because the
    // result is dereferenced.
    const engine::Object& Part(const std::string& path) {
        return *UIComponents::instance().Item("Tooltip_AreaInfo")->Find(path);
    }
    bool IsSeen(const std::string& path) { return Part(path).IsActive(); }
    std::string Text(const std::string& path) { return Part(path).Get<engine::Label>()->text(); }
    static bool IsOpen() { return UIComponents::instance().IsActiveSelf("Tooltip_AreaInfo"); }
};

}  // namespace

TEST_F(PanelAreaInfoTest, TellsOfPlacesWhatThePlayerCanKnow) {
    Enter("lord");
    TapInWorld(Marker(capital));
    Picture("area_capital");
    ASSERT_TRUE(IsOpen());
    EXPECT_TRUE(IsSeen("BottomBtn/BtnManageTown"));
    EXPECT_FALSE(IsSeen("BottomBtn/BtnRecon"));
    // Looks for a foreign castle on the player's border. The beginning must contain one, since the
    // result is used without asking whether it was found.
    const auto castle = player.towns->First([&](const UserTown& town) {
        return !town.IsOwnTerritory() && town.isCastle() && player.towns->IsBorder(town.id);
    });
    Map()->ClickTown(Marker(castle->id), castle->id);
    Picture("area_castle");
    EXPECT_TRUE(IsSeen("BottomBtn/BtnRecon"));
    // What lies in a foreign town's stores isn't known before a reconnaissance, so the panel shows
    // question marks.
    EXPECT_EQ(Text("BottomItemList/Goods/FoodsUI/Goods/value"), "??");
    Map()->ClickTown(Marker(gate), gate);
    Picture("area_gate");
    EXPECT_TRUE(IsSeen("BottomItemList/Dim"));
    PanelAreaInfo::ShowBattleField(field);
    Picture("area_field");
    EXPECT_TRUE(IsSeen("BottomBtn/BtnBattleFieldRecon"));

    // The field is put straight into the client's data. The test keeps the pointer, and changing
    // the date through it later makes the panel see a field that has been held too long.
    const auto held = std::make_shared<UserBattleField>();
    held->FieldId = field;
    held->OwnerChangeDate = ServerTime::Now() - TimeSpan::FromMinutes(125);
    player.battleFields->Add(field, held);
    PanelAreaInfo::ShowBattleField(field);
    Picture("area_field_held");
    // 125 minutes are 2 hours and 5 minutes. The last digit of the seconds is left open, because
    // the clock runs on while the picture is taken.
    EXPECT_THAT(Text("InfoListBattleField/List02/TerritoryValue"), testing::StartsWith("02:05:0"));
    EXPECT_EQ(Text("BattleFieldGoods/ProductionUI01/Goods/value"), "3,124")
        << "the field yields 1,500 an hour";
    // When a battle field has been held for as long as it can be, the client asks for its end, but not again
    // and again.
    int asked = 0;
    // The answer brings no new data, so the field still looks overdue to the client afterwards,
    // which is just the case in which it could ask endlessly. The handler has to be in place
    // before the date changes.
    app.server().Answer("/battleField/getBattleFieldInfos", [&](const JsonObject&) {
        ++asked;
        return json::value{{"success", true}};
    });
    held->OwnerChangeDate = ServerTime::Now() - TimeSpan::FromHours(9);
    app.WaitUntil([&] { return asked > 0; });
    // 300 more steps give the client plenty of time for a second request that must not come.
    app.Step(300);
    EXPECT_EQ(asked, 1);
    app.PressKey(engine::Key::Escape);
    EXPECT_FALSE(IsOpen());
}

TEST_F(PanelAreaInfoTest, TaxesAndDefendsATownOfThePlayer) {
    Enter();
    Map()->ClickTown(Marker(capital), capital);
    app.Step(40);
    // Remembered before the tap, since the tax arrives with a later answer of the server.
    const int food = player.info->food();
    app.Tap("Tooltip_AreaInfo/BottomBtn/BtnTax");
    ASSERT_TRUE(app.WaitUntil([&] { return player.info->food() > food; }));
    app.Step(60);
    EXPECT_TRUE(IsOpen());
    EXPECT_EQ(Text("BottomResources/Goods/FoodsUI/Goods/value").size(), 1u)
        << "less than ten food is left in the town";
    // Taps aren't taken while the game is busy, so the test waits for input before it goes on to
    // the defence.
    ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
    app.Tap("Tooltip_AreaInfo/BottomBtn/BtnDefense");
    app.Step(40);
    EXPECT_FALSE(IsOpen());
    EXPECT_TRUE(UIComponents::instance().IsActiveSelf("Battle_Deck"));
    app.PressKey(engine::Key::Escape);
    app.Step(40);
    EXPECT_TRUE(IsOpen()) << "the map shows again what the town offers";
}

TEST_F(PanelAreaInfoTest, ClearsAnInstanceWithoutABattle) {
    constexpr int sealed = 4700001, open = 4700002;
    Enter("lord");
    (*player.instances)[open]->stamp = 2;
    // The heroes can't clear this instance by themselves, so the button brings up a notice and no
    // question. Entering it the usual way still leads to the battle deck.
    PanelAreaInfo::ShowInstance(open);
    Picture("area_instance");
    app.Tap("Tooltip_AreaInfo/BottomBtn/BtnAutoClear");
    app.Step(20);
    EXPECT_FALSE(app.stage().Find("Common_popup_btn2"))
        << "a notice tells why the heroes can't clear the instance";
    app.Step(100);
    app.Tap("Tooltip_AreaInfo/BottomBtn/BtnEnter");
    Picture("area_entered");
    EXPECT_TRUE(UIComponents::instance().IsActiveSelf("Battle_Deck"));
    app.PressKey(engine::Key::Escape);
    app.Step(40);

    // This instance can be cleared, so the same button asks first. After a yes the reward appears,
    // the panel closes, and one free clear of the day is used up.
    PanelAreaInfo::ShowInstance(sealed);
    const int silver = player.info->silver();
    app.Tap("Tooltip_AreaInfo/BottomBtn/BtnAutoClear");
    Picture("area_auto_clear");
    app.Tap("Common_popup_btn2/Bg/2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("Popup_AutoClearReward") != nullptr; }));
    Picture("area_cleared");
    EXPECT_FALSE(IsOpen());
    EXPECT_FALSE(app.stage().Find("Common_popup_btn2"));
    EXPECT_GT(player.info->silver(), silver);
    EXPECT_EQ(player.dailyCounts->GetFreeAutoClearInstance(), 1);
}

TEST_F(PanelAreaInfoTest, TellsOfTheActingTownInBrief) {
    Enter("lord");
    const auto show = [&](int townId, const char* picture) {
        // The menu shows whichever town is the acting one, so the town is set first and the menu
        // is told to refresh afterwards.
        WorldMapControlFlow::instance().controlTownId = townId;
        UIComponents::instance().Item("PopupTownMenu")->Send("RefreshUI");
        Picture(picture);
    };
    show(capital, "menu_capital");
    const engine::Object& menu = *UIComponents::instance().Item("PopupTownMenu");
    EXPECT_FALSE(menu.Find("Btn/Mine/Btn_02")->IsActive()) << "the town is the capital already";
    EXPECT_FALSE(menu.Find("Btn/Enemy")->IsActive());
    // Needs a castle of the player's that isn't the capital, so that the button for moving the
    // capital is offered.
    const auto own =
        player.towns->First([](const UserTown& town) { return town.IsOwnCastle() && !town.isCapital; });
    show(own->id, "menu_own");
    app.Tap("PopupTownMenu/Btn/Mine/Btn_02");
    app.Step(20);
    app.Tap("Common_popup_btn2/Bg/2btn/btn_yes");
    // The town found above is the client's live object, so the wait sees the server's answer in
    // it. The old capital has to lose its mark in the same change.
    ASSERT_TRUE(app.WaitUntil([&] { return own->isCapital; }));
    app.Step(20);
    EXPECT_FALSE(menu.Find("Btn/Mine/Btn_02")->IsActive());
    EXPECT_FALSE((*player.towns)[capital]->isCapital);
    const auto other =
        player.towns->First([](const UserTown& town) { return !town.IsOwnTerritory() && town.isCastle(); });
    show(other->id, "menu_other");
    EXPECT_TRUE(menu.Find("Btn/Enemy/Btn_01")->IsActive());
}

// The list of castles chooses one of the player's own, but only while it is seen.
TEST_F(PanelAreaInfoTest, AGateStaysTheTargetAfterTheListOfCastles) {
    Enter("lord");
    PopupTownInfoList::Show();
    app.Step(20);
    PopupTownInfoList::Close();
    Map()->ClickTown(Marker(gate), gate);
    // The second round starts from the panel as it came back from the battle deck, so the gate
    // must still be the target after that return too.
    for (int i = 0; i < 2; ++i) {
        Picture("area_gate_again");
        app.Tap(Part("BottomBtn/BtnRecon"));
        ASSERT_TRUE(app.WaitUntil([] { return UIComponents::instance().IsActiveSelf("Battle_Deck"); }));
        app.Step(30);
        app.PressKey(engine::Key::Escape);
        // Both conditions are needed: the panel has to be back, and the game has to take taps, or
        // the next round's tap would be lost.
        ASSERT_TRUE(app.WaitUntil([] { return IsOpen() && Util::GetInputState(); }));
    }
}
