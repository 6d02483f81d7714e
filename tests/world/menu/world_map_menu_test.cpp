/*
 * Drives the menus around the world map by taps and keys on named objects, then checks what is
 * seen and what has changed in the player's data. Press waits until input is allowed, Arrive waits
 * for a scene to be loaded, and IsSeen asks whether an object exists and is active. Where a test
 * needs a special state, it changes the server's records through Visit or sets a reply through
 * Answer, and the client learns of it by its requests.
 */
#include <gmock/gmock.h>

#include "battle/hud/popup_battle_map_start.h"
#include "commerce/events/shop_events.h"
#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/loaded_scene_check_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/relations.h"
#include "engine/widgets/button.h"
#include "guild/guild_popup_create.h"
#include "player/land/user_towns.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_storybooks.h"
#include "server/game_server.h"
#include "social/mail/mail_checker.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/ui_components.h"
#include "world/entered_world_map.h"
#include "world/menu/navigator.h"
#include "world/menu/panel_town_list.h"
#include "world/menu/panel_world_map_main.h"
#include "world/storybook/storybook_select_popup.h"

namespace {

struct WorldMapMenuTest : EnteredWorldMap {
    // Taps when no request is running, because requests keep fingers off.
    template <class Place>
    void Press(const Place& place) {
        // ASSERT_TRUE leaves only the function in which it stands. If input stays locked, the tap
        // is left out, the failure is noted and the calling test runs on; the same holds for
        // Arrive and Listen.
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Tap(place);
    }
    void Picture(const char* name) {
        app.Step(30);  // everything that moves comes to rest
        app.SavePicture(name);
    }
    // An object that doesn't exist counts as not seen, so a false result covers closed popups and
    // hidden buttons alike. It also covers a misspelled name, so a name is worth checking where it
    // should be seen, too.
    bool IsSeen(const char* name) {
        const engine::Object* const found = app.stage().Find(name);
        return found && found->IsActive();
    }
    void Arrive(const char* scene) {
        ASSERT_TRUE(app.WaitUntil([&] {
            // The scene's name alone isn't enough, because the indicator may still be loading.
            // After both, input has to be free before the test goes on.
            return LoadedSceneCheckUtil::currentScene() == scene &&
                   !ZorvikLoadIndicator::instance().isLoading();
        })) << scene;
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Step(20);
    }
    // Taps through what people say until this button is seen.
    void Listen(const char* button) {
        // Looks for the button before each tap, so nothing is tapped once it is there. The limit
        // of 100 rounds, or 3000 steps, ends the loop if the button doesn't come.
        for (int i = 0; i < 100 && !IsSeen(button); ++i) {
            app.Step(30);
            app.Tap(engine::Vec2{640, 300});
        }
        ASSERT_TRUE(IsSeen(button));
    }
    // The button of this name on the first storybook that has it.
    const engine::Object* Storybook(const char* button) {
        // Each list item must have an object of this name, active or not, because the result of
        // Find is used unchecked. Null means that no item shows the button, which tests use as a
        // condition to wait for.
        for (const auto* const cell : app.stage().FindComponents<StorybookSelectListItem>())
            if (cell->object().Find(button)->IsActive()) return cell->object().Find(button);
        return nullptr;
    }
};

}  // namespace

// The road on which everybody begins: from the map, by taps, into the first battle of the story, and back.
TEST_F(WorldMapMenuTest, LeadsANewcomerIntoTheStory) {
    Enter();
    EXPECT_TRUE(IsSeen("Profile_01"));
    Picture("map_main");
    Press("Btn_Battle");
    Picture("menu_battle");
    Press("BtnScenario");
    // The list fills some time after the tap, so the test waits for a storybook that can be
    // entered.
    ASSERT_TRUE(app.WaitUntil([&] { return Storybook("Enter") != nullptr; }));
    EXPECT_FALSE(IsSeen("WorldMapMenuNavigator")) << "the menu closes with the tap";
    Picture("storybooks");
    Press(*Storybook("Enter"));
    Arrive("StageSelect");
    Press("Stage_Select2/Info/Buttons/Right_1Btn_first");
    Arrive("ScenarioMap");
    // The story's people speak first, and the deck's button comes after them.
    Listen("ScenarioButtons/BtnDeck");
    Press("ScenarioButtons/BtnDeck");
    // A battle needs heroes in the deck; they are assigned here by the game itself.
    Press("Battle_Deck/BottomButtons/BtnAutoAssign");
    app.Step(20);
    Press("Battle_Deck/BtnGoBattle");
    app.Step(20);
    Press("Common_popup_btn2/Bg/2btn/btn_yes");
    Arrive("BattleMap");
    Listen("BtnRetreat");
    Picture("road_battle");
    Press("BtnRetreat");
    app.Step(20);
    Press("Common_popup_btn2/Bg/2btn/btn_yes");
    app.Step(200);
    // The button is there before it can be used, so the wait is for its being enabled.
    ASSERT_TRUE(app.WaitUntil([&] { return app.Get("BtnGoWorld").Get<engine::Button>()->IsEnabled(); }));
    // A request of the game's own may begin right before a tap, which is lost then.
    for (int i = 0; i < 20 && ZorvikLoadIndicator::ActiveSceneName != "WorldMap"; ++i) Press("BtnGoWorld");
    // The loop above ends as soon as ActiveSceneName is the map's, or after 20 tries. Whether the
    // scene has really come up is checked here.
    Arrive("WorldMap");
    using Step = WorldMapController::WorldMapStep;
    // A loaded scene isn't yet a map at rest. It goes through steps of its own, and the buttons
    // are looked for when it has reached StandBy.
    ASSERT_TRUE(app.WaitUntil([] { return Map() && Map()->worldMapStep() == Step::StandBy; }));
    EXPECT_TRUE(IsSeen("Btn_Battle"));
    EXPECT_TRUE(IsSeen("Profile_01"));
}

TEST_F(WorldMapMenuTest, MarksWhatWaits) {
    Enter("lord");
    const auto isMarked = [&](const char* button) {
        return IsSeen((std::string(button) + "/newtag").c_str());
    };
    EXPECT_TRUE(isMarked("Btn_Shop")) << "the first free box waits";

    const auto hasMail = [&] { return IsSeen("TopMailButton/new"); };
    const std::uint64_t me = player.info->uid;
    // Empties the mailbox on the server by removing the first record until none is left, so no
    // iterator is used after a removal.
    app.server().Visit([me](World& world) {
        ServerRecords& mails = world.Of(me)["_mails"];
        while (mails.size() > 0) mails.Remove(mails.begin()->first);
    });
    // The client still shows the mark of letters that are gone from the server. Asking anew makes
    // it disappear, so that the coupon's letter can be told from the old ones.
    MailChecker::instance().CheckNewMail(true);
    EXPECT_TRUE(app.WaitUntil([&] { return !hasMail(); }));
    HttpRequest::Send("/coupon/useCoupon", {{"couponNum", std::string("WELCOME")}});
    EXPECT_TRUE(app.WaitUntil(hasMail)) << "the reply that has brought a letter tells of it";
    Picture("map_marks");
    // The alarms are updated while the buttons are off, and the button to the hall must stay
    // unmarked.
    PanelWorldMapMain::ToggleAllButton(false);  // as a town's panel does
    PanelWorldMapMain::UpdateAlarms();
    app.Step(5);
    EXPECT_FALSE(isMarked("Btn_SwitchLobbyAndMap")) << "nothing waits in the hall";
    PanelWorldMapMain::ToggleAllButton(true);
    Press("Btn_SwitchLobbyAndMap");
    EXPECT_TRUE(app.StepUntil([&] { return isMarked("Btn_SwitchLobbyAndMap"); }))
        << "in the hall the way back is marked";
    // Lets the change to the hall come to rest before the same button is tapped for the way back.
    app.Step(60);
    Press("Btn_SwitchLobbyAndMap");
    EXPECT_TRUE(app.WaitUntil([&] { return !Map()->isLobbyOn() && !isMarked("Btn_SwitchLobbyAndMap"); }))
        << "and the mark stays there";
}

TEST_F(WorldMapMenuTest, TheLobbyShowsThePlayersHeroes) {
    Enter();
    Press("Btn_SwitchLobbyAndMap");
    ASSERT_TRUE(Map()->isLobbyOn());
    Picture("lobby");
    // One view is higher than wide (0.9) and one very wide (2.375), so the picture has to grow by
    // its height in one case and by its width in the other to leave no gap.
    for (const auto& [width, height] : {std::pair(900, 1000), {1900, 800}}) {
        app.graphics().SetResolution(width, height);
        app.Step(2);
        app.SavePicture("lobby_" + std::to_string(width));
        const engine::Rect view = Util::GetUICamera()->View();
        const engine::Rect picture = app.Get("Lobby/Hall/Picture/Dark").Get<engine::Widget>()->WorldBounds();
        // The factor 1.001 forgives the rounding of floats where picture and view are equally
        // large.
        EXPECT_GE(picture.width * 1.001f, view.width);
        EXPECT_GE(picture.height * 1.001f, view.height);
    }
    // Back to 1280 by 720, for which the points further down are meant: heights 4 and 716 lie 4
    // pixels from the two edges.
    app.graphics().SetResolution(1280, 720);
    app.Step(2);
    EXPECT_FALSE(IsSeen("Btn_Battle"));
    EXPECT_TRUE(IsSeen("Lobby/Hall/Heroes/Hero_1"));
    EXPECT_FALSE(IsSeen("Lobby/Hall/Heroes/Hero_4")) << "a newcomer has three heroes";
    EXPECT_NE(player.info->RepresentGroup, 0) << "other players see the heroes, too";
    Press("Lobby/Hall/Buttons/Btn_Edit");
    Picture("lobby_edit");
    EXPECT_FALSE(Map()->isLobbyOn());
    for (const float height : {4.f, 716.f})  // also in the strip beside the goods
        EXPECT_TRUE(app.pointers().FindWidget({100, height})) << "the map can be tapped behind the deck";
    // Chooses another battle while the lobby's deck is open. The deck then belongs to the relation
    // battle, yet closing it must still lead back to the lobby and not to the map.
    PopupBattleMapStart::Show(*Rows<RelationList>()[1]);
    Press("Popup_RelationBattle/BtnDeck");
    app.Step(30);
    EXPECT_EQ(TheBattle().battleMode(), EnumData::BattleMode::Relation);
    app.PressKey(engine::Key::Escape);
    app.Step(30);
    Picture("lobby_again");
    EXPECT_TRUE(Map()->isLobbyOn()) << "also after another battle was chosen in its deck";
    Press("Lobby/Hall/Buttons/Btn_Map");
    using Step = WorldMapController::WorldMapStep;
    ASSERT_TRUE(app.WaitUntil([] { return Map()->worldMapStep() == Step::StandBy; }));
    EXPECT_TRUE(IsSeen("Btn_Battle"));
}

TEST_F(WorldMapMenuTest, AttacksACastleWithoutLookingAtIt) {
    Enter("lord");
    // The same choice as for an attack from the map: a castle of somebody else at the player's
    // border.
    const auto castle = player.towns->First([&](const UserTown& town) {
        return !town.IsOwnTerritory() && town.isCastle() && player.towns->IsBorder(town.id);
    });
    ASSERT_TRUE(castle);
    WorldMapControlFlow::instance().controlTownId = castle->id;
    // Opens the town's menu by message. Its marker is neither tapped nor brought into view, which
    // is the case that this test is about.
    UIComponents::instance().Item("PopupTownMenu")->Send("RefreshUI");
    app.Step(20);
    Press("PopupTownMenu/Btn/Enemy/Btn_01");
    ASSERT_TRUE(app.WaitUntil([] { return UIComponents::instance().IsActiveSelf("Battle_Deck"); }));
    app.Step(30);
    Press("Battle_Deck/BottomButtons/BtnAutoAssign");
    app.Step(20);
    Press("Battle_Deck/BtnGoBattle");
    // First the scene's name has to change; Arrive then waits for the end of loading and for free
    // input.
    ASSERT_TRUE(AnswerUntil([] { return LoadedSceneCheckUtil::currentScene() == "BattleMap"; }));
    Arrive("BattleMap");
    Picture("castle_attacked");
}

TEST_F(WorldMapMenuTest, SellsAStorybook) {
    constexpr int river = 6100003;
    Enter();
    app.server().Visit([&](World& world) {  // the storybook's hero has joined
        // The hero is added after the client has entered, so the client's own data doesn't hold
        // him until a reply brings him.
        world.Of(player.info->uid)["units"].Add({{"unit_id", 1100007}, {"exp", 0}, {"job_level", 1}});
    });
    const int gold = player.info->gold;
    StorybookSelectPopup::ShowStorybook(river);
    ASSERT_TRUE(app.WaitUntil([&] { return Storybook("Purchase") != nullptr; }));
    app.Step(30);
    // Takes the first item with an active button for purchase. The wait for river in the player's
    // storybooks proves that it was the right one.
    Press(*Storybook("Purchase"));
    Picture("storybook_purchase");
    Press("2btn/btn_yes");
    // The storybook is null in the player's data until the purchase has gone through, and the gold
    // is compared only after that.
    ASSERT_TRUE(app.WaitUntil([&] { return (*player.storybooks)[river] != nullptr; }));
    EXPECT_EQ(player.info->gold, gold - 100);
    app.Step(5);
    // The list is still open and has to offer the bought storybook for reading without being shown
    // anew.
    EXPECT_TRUE(Storybook("Enter"));
}

TEST_F(WorldMapMenuTest, TurnsPagesAndLeavesSomeOut) {
    Enter("lord");
    using WorldMapMenu::Navigator;
    for (const auto& [page, picture] : {std::pair("관리", "menu_manage"), {"상점", "menu_shop"}}) {
        Navigator::Show(page);
        Picture(picture);
        // Closes the menu, so that the next round opens it afresh at its own page.
        app.PressKey(engine::Key::Escape);
        app.Step(2);
    }
    // Asks for the very page that is left out. Two pages remain, and the menu has to fall back to
    // the first of them.
    Navigator::Show("전투", {"전투"});
    app.Step(30);
    const auto* const menu = app.Get("WorldMapMenuNavigator").Get<Navigator>();
    EXPECT_EQ(menu->currentPage()->pageName, "관리") << "the first page that isn't left out opens";
    EXPECT_FALSE(IsSeen("WorldMapMenuNavigator/Prev")) << "with two pages only one arrow is shown";
    Press("WorldMapMenuNavigator/Next");
    EXPECT_EQ(menu->currentPage()->pageName, "상점");
    // From the last page Next goes round to the first: 관리, 상점, 관리.
    Press("WorldMapMenuNavigator/Next");
    EXPECT_EQ(menu->currentPage()->pageName, "관리") << "the first page follows the last";
}

TEST_F(WorldMapMenuTest, TellsOfSalesForSomeDays) {
    // Set before Enter, so that the sale is already there when the map comes up. Its dates run
    // from 2020 to 2100, which keeps it open whatever the clock says.
    app.server().Answer("/customEvent/getAvailableEvent", [](const JsonObject&) {
        const json::value sale{{"scope", 0},
                               {"title", "금전 한 줌"},
                               {"start_date", "2020-01-01 00:00:00"},
                               {"end_date", "2100-01-01 00:00:00"}};
        return json::value{{"success", true}, {"packet", {{"eventShops", json::array(1, sale)}}}};
    });
    Enter("lord");
    EXPECT_TRUE(app.WaitUntil([&] { return IsSeen("Main_Btn/Btn_Shop/Limit"); }));
    WorldMapMenu::Navigator::Show("상점");
    Picture("menu_sale");
    ShopEvents::Remember();  // as the shop does
    app.Step(5);
    // The shop's button must still be seen, so that a missing mark doesn't merely mean that the
    // whole button is hidden.
    EXPECT_TRUE(IsSeen("Main_Btn/Btn_Shop") && !IsSeen("Main_Btn/Btn_Shop/Limit"))
        << "the player has seen them";
}

TEST_F(WorldMapMenuTest, ListsTheCastles) {
    Enter("lord");
    Press("Btn_CityList");
    Picture("town_list");
    EXPECT_FALSE(IsSeen("Btn_Battle")) << "the list needs its room";
    // The chosen town is in sight, and one of its neighbours is tapped.
    const auto chosen = [&]() -> TownListItem* {
        // The chosen row is the one whose background is active. Callers use the result unchecked,
        // so the list must have a chosen row when they ask.
        for (auto* const row : app.stage().FindComponents<TownListItem>())
            if (row->object().Find("bg")->IsActive()) return row;
        return nullptr;
    };
    const int at = chosen()->Index;
    TownListItem* row = nullptr;
    // Prefers the row after the chosen one and takes the one before it if there is none. With row
    // 4 chosen, row 5 wins in whatever order the rows come: it replaces row 3, while row 3 can't
    // replace it. With the last row chosen, the one before it remains.
    for (auto* const each : app.stage().FindComponents<TownListItem>())
        if (each->Index == at + 1 || (!row && each->Index == at - 1)) row = each;
    ASSERT_TRUE(row);
    // The number is kept and not the row, because after the tap the chosen row is looked up anew.
    const int next = row->Index;
    const engine::Vec3 before = engine::Camera::Main()->object().position();
    Press(row->object());
    app.Step(60);
    EXPECT_NE(engine::Camera::Main()->object().position(), before) << "the map shows the town";
    EXPECT_EQ(chosen()->Index, next);
    Picture("town_list_chosen");
    Press("TownList/3Btn/Btn_capital");
    // The button has to make the capital the acting town, whichever row was chosen before.
    EXPECT_EQ(ActingTownId(), player.towns->GetCapitalTownId());
    Press("TownList/Header/Town");
    Press("TownList/Header/Town");
    Picture("town_list_sorted");
    app.PressKey(engine::Key::Escape);
    app.Step(2);
    EXPECT_FALSE(IsSeen("TownList"));
    EXPECT_TRUE(IsSeen("Btn_Battle"));
}

TEST_F(WorldMapMenuTest, OffersWhatCanBeDoneWithTheLord) {
    Enter();
    Press("Profile_01/Back");
    Picture("profile_menu");
    EXPECT_TRUE(IsSeen("Profile_01/BtnLordInfo"));
    // A point away from the profile, so the menu closes without one of its own buttons being
    // tapped.
    Press(engine::Vec2{640, 300});
    app.Step(2);
    EXPECT_FALSE(IsSeen("Profile_01/BtnLordInfo")) << "any tap closes the menu";
}

TEST_F(WorldMapMenuTest, RewardsANewLord) {
    Enter();
    app.server().Visit([&](World& world) {
        // Changed on the server alone. The client calls the achievement finished only when a reply
        // has brought the new value.
        world.Of(player.info->uid)["achievements"].Change(4900007)["record_value"] = 1;
    });
    HttpRequest::Send("/storybook/getStorybookData", {});  // any reply brings the news
    ASSERT_TRUE(app.WaitUntil([&] { return (*player.achievements)[4900007]->IsFinished(); }));
    app.Step(30);  // Press waits for the requests that the client has begun by itself
    Press("Btn_UserStatus");
    ASSERT_TRUE(app.WaitUntil([&] { return IsSeen("PanelUserStatusMission"); }));
    Picture("new_lord");
    const int gold = player.info->gold;
    Press("PanelUserStatusMission/3/Btn");  // the lord's first mission stands last
    // The reward is exactly 50 gold, so a reward given twice would fail here.
    ASSERT_TRUE(app.WaitUntil([&] { return player.info->gold == gold + 50; }));
    Picture("new_lord_rewarded");
    EXPECT_TRUE(IsSeen("PanelUserStatusMission/3/Received"));
}

TEST_F(WorldMapMenuTest, OffersGuildsToPlayersWithoutOne) {
    Enter();
    Press("Btn_Guild");
    // Exactly one popup is wanted: a second one on top of it would fail, too.
    ASSERT_TRUE(
        app.WaitUntil([&] { return app.stage().FindComponents<GuildPopupCreateJoin>().size() == 1; }));
    Picture("guild_offer");
    EXPECT_TRUE(IsSeen("Btn_Battle")) << "the map stays in sight";
}

// The map takes its first step only when the player has seen the goods that partners have given.
TEST_F(WorldMapMenuTest, TellsOfGoodsThatPartnersHaveGiven) {
    // Using the offer has to succeed, because the popup with the goods is what the map then waits
    // for.
    app.server().Answer("/offer/useOffer", [](const JsonObject&) { return json::value{{"success", true}}; });
    // Logs in without Enter, because the popup holds the map back and has to be closed by the test
    // itself.
    LogIn();
    ASSERT_TRUE(app.WaitUntil([&] { return !app.stage().FindComponents<PanelPopup2Buttons>().empty(); }));
    Picture("map_goods");
    // While the popup is open the lobby must not be on. It comes after Escape, which shows that
    // the map's first step was waiting and not lost.
    EXPECT_FALSE(Map()->isLobbyOn());
    app.PressKey(engine::Key::Escape);
    EXPECT_TRUE(app.WaitUntil([] { return Map()->isLobbyOn(); }));
}

// Stories come out in episodes only in Korea, where the list can leave out unfinished ones.
TEST_F(WorldMapMenuTest, SortsOutStoriesThatAreStillWritten) {
    Enter();
    const auto market = std::exchange(CurrentBundleVersion::targetMarket, EnumData::CountryCode::KOR);
    // The market has been changed before the popup is shown, so that the popup opens with the tabs
    // for Korea.
    StorybookSelectPopup::Show();
    ASSERT_TRUE(app.WaitUntil([&] { return Storybook("Enter") != nullptr; }));
    Picture("storybooks_korea");
    Press("StorybookSelectPopup/Tabs/Serializing");
    app.Step(5);
    // Under this tab no item may show an active button to enter, and Storybook then gives null.
    EXPECT_FALSE(Storybook("Enter"));
    CurrentBundleVersion::targetMarket = market;
}

TEST_F(WorldMapMenuTest, LeadsToTheSettings) {
    Enter();
    Press("TopButtons/Btn_Setting");  // a desktop has nothing else in its menu
    app.Step(10);
    EXPECT_TRUE(IsSeen("Setting"));
    app.PressKey(engine::Key::Escape);
    app.Step(10);
    // One Escape has to close the settings altogether, so neither of the two names may be left.
    EXPECT_FALSE(IsSeen("Setting"));
    EXPECT_FALSE(IsSeen("SettingPopup"));
    EXPECT_TRUE(IsSeen("Btn_Setting"));
}
