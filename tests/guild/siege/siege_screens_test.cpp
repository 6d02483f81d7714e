// The guild siege, played from the guild's hall.
#include "battle/hud/popup_finish.h"
#include "battle/show/battle_input.h"
#include "engine/device/preferences.h"
#include "engine/objects/template.h"
#include "guild/guild_manager.h"
#include "guild/guild_panel_main.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_defence_controller.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guild/siege/siege_season.h"
#include "modes/played_mode.h"
#include "server/game_server.h"
#include "server/guild/guild_war.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"

using Slot = EnumData::GuildSiegeFacilitySlot;

namespace {

// Plays the guild siege by tapping named objects in a running game, and checks the client's state
// and the local server's records. A test first passes the server's time to a step of the war, then
// opens the guild's hall and goes on from there to the siege's scene. Client data changes when a
// reply arrives, not when a button is tapped, so what depends on the server is waited for. Where
// another member or the guild has to act, a test edits the server's records through Visit and lets
// the client find out by a later request.
struct SiegeScreens : PlayedMode {
    int SeasonKey() {
        int key = 0;
        app.server().Visit([&](World& world) { key = WarSeasonOf(world).key; });
        return key;
    }
    // The time has to be passed before the guild is requested and the hall is shown, so that both
    // belong to the wanted step of the war. The ASSERT macros return without a value, so this
    // helper has to stay void.
    void OpenMenu(int sequence) {
        Enter("lord");
        PassToSequence(app, sequence);
        GuildManager::RequestMyGuild();
        ASSERT_TRUE(app.WaitUntil([] { return GuildManager::isGuildMember(); }));
        GuildSiegeWar::SetSiegeWarDefaultDeck();  // as after a login
        // Without this setting, the hall tells at some time how the guild war's last season has ended.
        engine::Application::instance().preferences().SetInt(
            "GuildWarSeasonKey_" + std::to_string(MyUserData::instance().info->uid), SeasonKey());
        Map()->ShowGuildMain(true, false);
        app.Step(150);  // the guild's emblem is shown first
        ASSERT_TRUE(Tap("GuildMain/Menu/Battle"));
        app.SavePicture("siege_menu");
    }
    void EnterIn(int sequence) {
        OpenMenu(sequence);
        ASSERT_TRUE(TapUntilIn("GuildSiegeWar", "GuildMenuNavigator/Pages/Guild/BtnGuildSiege"));
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Step(60);
    }
    // Takes a picture once every request has been answered.
    void Look(const char* name) {
        // A tap's request may not have closed the input yet, and the wait below would then end at
        // once; these steps give it time to begin. The wait's result is dropped, so a picture is
        // taken even when the time runs out.
        app.Step(10);
        app.WaitUntil([] { return Util::GetInputState(); });
        app.Step(40);
        app.SavePicture(name);
    }
    GuildSiegeWar& castle = MyGuildData::instance().siegeWar();
    GuildSiegeWarManager& siege = GuildSiegeWarManager::instance();
};

}  // namespace

TEST_F(SiegeScreens, BuildTheCastleAndSendItsDefenders) {
    EnterIn(WarSequence::Def1);
    app.SavePicture("siege_lobby");
    ASSERT_TRUE(Tap("GuildPanelSiegeWarLobby/Guild/BtnRanking"));
    Look("siege_ranking");
    ASSERT_TRUE(Tap("GuildPopupSiegeWarRanking/Close"));
    ASSERT_TRUE(Tap("GuildPanelSiegeWarLobby/Guild/BtnReward"));
    Look("siege_rewards");
    ASSERT_TRUE(Tap("GuildPopupSiegeWarReward/Close"));
    ASSERT_TRUE(Tap("GuildPanelSiegeWarLobby/Tabs/WeeklyRecord"));
    app.SavePicture("siege_record");
    ASSERT_TRUE(Tap("GuildPanelSiegeWarLobby/Tabs/DefenceStatus"));
    app.SavePicture("siege_defences");
    ASSERT_TRUE(Tap("GuildPanelSiegeWarLobby/BtnGo"));
    Look("siege_castle");
    ASSERT_TRUE(Tap("GuildPanelSiegeWarMatch/Map/LeftFortress"));
    Look("siege_castle_place");

    // A facility is built, and made stronger.
    const std::string select = "GuildPopupSiegeWarFacilitySelect/",
                      growth = "GuildPopupSiegeWarFacilityReinforce/";
    ASSERT_TRUE(Tap("GuildPanelSiegeWarMatch/Actions/BtnFacilityMng"));
    Look("siege_build");
    // The number is the facility's index in castle.facilities, while the list's children count
    // from zero, so facility 5 is tapped as Child(4).
    constexpr int training = 5;
    EXPECT_FALSE(castle.facilities[training]);
    // The entry is tapped again in rounds of five steps until the button for building appears, and
    // left alone in rounds where the input is closed.
    ASSERT_TRUE(app.WaitUntil([&] {
        if (Util::GetInputState()) app.Tap(*app.Get(select + "List/Scroll View/Grid").Child(training - 1));
        app.Step(5);
        return app.stage().Find(select + "BtnConstruct") != nullptr;
    }));
    ASSERT_TRUE(Tap(select + "BtnConstruct"));
    Look("siege_construct");
    ASSERT_TRUE(Tap(growth + "BtnEffect"));
    app.SavePicture("siege_effect");
    ASSERT_TRUE(Tap("GuildPopupSiegeWarHeadquarter/BtnConfirm"));
    ASSERT_TRUE(Tap(growth + "Buttons/Pay"));
    Look("siege_construct_pay");
    ASSERT_TRUE(AnswerUntil([&] { return castle.facilities[training] != nullptr; }));
    // facilities is indexed by what is built, facilityWars by where it stands. The new facility
    // has to turn up in both, here at LeftFree1.
    EXPECT_EQ(castle.facilityWars[Slot::LeftFree1]->facilityId, training);
    ASSERT_TRUE(app.WaitUntil([&] { return !app.stage().Find(growth + "Buttons"); }))
        << "the payment ends the building";
    // A member has placed the only tower that the facility offers; the next level has a better one.
    const auto tower = [&](auto act) {
        // First gives a read-only row, so the row is taken once more by its key through Change,
        // which lets act write to it. If the player has no deck row, the assert leaves this
        // callback before act is run.
        app.server().Visit([&](World& world) {
            ServerRecords& decks = world.common()["siegeDecks"];
            const json::object* const deck =
                decks.First("user_id", static_cast<std::int64_t>(MyUserData::instance().info->uid));
            ASSERT_TRUE(deck);
            act(decks.Change(decks.KeyOf(*deck)));
        });
    };
    tower([&](json::object& deck) {
        deck["facility_id"] = training;
        deck["obstacles"] = json::array{{{"u", 0}, {"s", 0}, {"r", 0}, {"p", 0}}};
    });
    ASSERT_TRUE(Tap(select + "BtnReinforce"));
    Look("siege_reinforce");
    ASSERT_TRUE(Tap(growth + "Buttons/Pay"));
    ASSERT_TRUE(AnswerUntil([&] { return castle.facilities[training]->level() == 2; }));
    Look("siege_reinforced");
    // The tower was written with s as 0. Finding 1 shows that level 2 has changed a deck that was
    // already in place, on the server and not just on the screen.
    tower([](const json::object& deck) {
        EXPECT_EQ(NumberOf(deck.at("obstacles").as_array()[0].as_object(), "s"), 1);
    });
    ASSERT_TRUE(Tap(growth + "Close"));
    ASSERT_TRUE(Tap(select + "Close"));

    ASSERT_TRUE(Tap("GuildPanelSiegeWarMatch/Actions/BtnReinforceBase"));
    Look("siege_exchange_from");
    ASSERT_TRUE(Tap(select + "BtnSelect"));
    Look("siege_exchange_to");
    ASSERT_TRUE(Tap(select + "BtnSelect"));
    Look("siege_exchange");
    const int fortress = castle.facilityWars[Slot::LeftFortress]->facilityId;
    ASSERT_TRUE(Tap("GuildPopupSiegeWarFortressChange/BtnChange"));
    EXPECT_TRUE(
        app.WaitUntil([&] { return castle.facilityWars[Slot::LeftFortress]->facilityId != fortress; }));
    Look("siege_exchanged");

    // Every member defends a fortress and two facilities: a member who leaves one has to take another.
    const std::string members = "GuildPanelSiegeMemberFacilityMng/";
    // This is taken after the exchange, so it refers to the entry that now stands in the slot. The
    // count read at the end has to change in this same object.
    const GuildSiegeWarFacilityWar& left = *castle.facilityWars[Slot::LeftFortress];
    const int before = left.loadedMemberNum();
    ASSERT_TRUE(Tap("GuildPanelSiegeWarMatch/Actions/BtnDefenceMng"));
    ASSERT_TRUE(Tap(members + "Places/Fortress/DefencePlace"));  // a second fortress will be refused
    app.SavePicture("siege_members");
    const engine::Object& fortresses = app.Get(members + "Places/Fortress");
    app.Tap(*fortresses.Child(1));
    ASSERT_TRUE(Tap(members + "BtnConfirm"));
    ASSERT_TRUE(Tap("1btn/btn"));
    app.Tap(*fortresses.Child(0));
    ASSERT_TRUE(Tap(members + "BtnConfirm"));
    EXPECT_TRUE(app.WaitUntil([&] { return left.loadedMemberNum() == before + 1; }));
}

TEST_F(SiegeScreens, LeadToPracticeAndToTheMapOfADefence) {
    EnterIn(WarSequence::Def1);
    ASSERT_TRUE(Tap("GuildPanelSiegeWarLobby/BtnGo"));
    const std::string match = "GuildPanelSiegeWarMatch/";
    // The player may be placed on either side, so the side is read from the data. The first entry
    // has to be the member's fortress, as a slot other than LeftFortress is taken for the right
    // one.
    const Slot mine = castle.facilityWars.GetMemberLoadedFacilities(player.info->uid).at(0)->slot;
    const std::string place = mine == Slot::LeftFortress ? "Map/LeftFortress" : "Map/RightFortress";
    // The defender is tapped in the list of the chosen place, so the second tap is tried only if
    // the first one worked. The choice is made anew after the practice battle.
    const auto choose = [&] {
        return Tap(match + place) && Tap(match + "Place/List/Scroll View/Grid/Defender");
    };
    ASSERT_TRUE(choose());
    ASSERT_TRUE(Tap(match + "Actions/BtnSham"));
    Look("siege_practice_deck");
    ASSERT_TRUE(Tap("Battle_Deck/LeftBox/Back"));
    // The comma makes a round with a tap count as false, so the wait ends when the deck itself is
    // found, not when the button was hit.
    ASSERT_TRUE(app.WaitUntil([&] {  // the castle is shown again, with the choice made there
        return app.stage().Find("Battle_Deck") || (Tap(match + "Actions/BtnSham"), false);
    }));
    ASSERT_TRUE(March());
    // The battle isn't played out. Once the script has ended and the player has control, the
    // finish panel is called up directly, here with false; the attack test passes true and then
    // waits for points.
    ASSERT_TRUE(app.WaitUntil([] { return runningBattle.isUserMode() && !runningScript.isRunning; }));
    UIComponents::instance().Item("VictoryPanel")->Get<PopupFinish>()->ShowFinishPanel(false);
    ASSERT_TRUE(TapUntilIn("GuildSiegeWar", "Finish_GuildSiegeWar/BottomMenu/BtnClose"));

    ASSERT_TRUE(Tap("GuildPanelSiegeWarLobby/BtnGo"));
    ASSERT_TRUE(choose());
    ASSERT_TRUE(TapUntilIn("Recon", match + "Actions/BtnDefenceSetting"));
    Look("siege_defence_map");
    GuildSiegeWarDefenceController& defence = GuildSiegeWarFlowController::instance().defenceController();
    EXPECT_EQ(defence.pickedUnitIds().size(), 10u);
    EXPECT_EQ(defence.areaLabels().size(), 7u) << "each area tells its count, also those of one kind";
    // A tap on placed towers, barracks or obstacles shows their details, as for heroes.
    defence.SetAutoObstacleDeck();
    const auto tap = [](IntVector2 tile) { BattleInput::instance().onArranging(tile); };
    // The board is searched row by row, 100 tiles wide: i = 250 taps tile {50, 2}. The search
    // stops at the first tile that picks an obstacle, and the check after the loop fails if 10,000
    // taps have found none.
    for (int i = 0; i < 10'000 && !defence.arrangedObstacle(); ++i) {
        tap({i % 100, i / 100});
        if (defence.arrangedUnitId() != 0) tap({-1, -1});  // a hero's buttons close first
    }
    ASSERT_TRUE(defence.arrangedObstacle());
    Look("siege_tower");
    EXPECT_TRUE(app.Get("Battlefield_DefenseSetting/UnitInfo").IsActive());
    tap({-1, -1});
    EXPECT_TRUE(TapUntilIn("WorldMap", "Battlefield_DefenseSetting/Board/BtnWorldMap"));
}

TEST_F(SiegeScreens, LeadTheAttackToTheDeck) {
    EnterIn(WarSequence::Atk1);
    app.SavePicture("siege_standby");
    ASSERT_TRUE(Tap("GuildPanelSiegeWarLobby/Dims/2/BtnStart"));
    ASSERT_TRUE(app.WaitUntil([&] { return siege.IsWarStarted(); }));
    Look("siege_begun");
    ASSERT_TRUE(Tap("1btn/btn"));
    ASSERT_TRUE(Tap("GuildPanelSiegeWarLobby/BtnGo"));
    const std::string match = "GuildPanelSiegeWarMatch/";
    Look("siege_enemys_castle");
    EXPECT_GT(siege.GetEnemyGuildData()->siegeWar().facilityWars[Slot::LeftFortress]->aliveCount(), 0);
    ASSERT_TRUE(Tap(match + "Map/LeftDependency"));
    ASSERT_TRUE(Tap(match + "Place/List/Scroll View/Grid/Defender"));
    ASSERT_TRUE(Tap(match + "Actions/BtnRecon"));
    EXPECT_TRUE(app.WaitUntil([&] { return siege.GetCurrentAtkWar()->reconNum == 1; }));
    Look("siege_enemy");

    // Somebody leads the guild on to the fortresses while the player looks at a facility.
    const std::uint64_t warId = siege.GetCurrentAtkWar()->warId;
    // The war's row on the server holds the date at which the phase changes. With 0 days that date
    // is now, so the fortresses' turn has come; with 9 it lies ahead again and the facility can be
    // attacked. Nothing here tells the client of the change.
    const auto changePhaseIn = [&](int days) {
        app.server().Visit([&](World& world) {
            world.common()["siegeWars"].Change(warId)["change_date"] =
                DateOf(world.Now() + TimeSpan::FromDays(days));
        });
    };
    changePhaseIn(0);
    ASSERT_TRUE(Tap(match + "Actions/BtnAttack"));
    ASSERT_TRUE(Tap("1btn/btn")) << "the player hears of it before the deck opens";
    changePhaseIn(9);
    // The client has to load the changed date before the next tap, or it could still go by the
    // phase it has just heard of.
    ASSERT_TRUE(Await(app, siege.GetLeagueData()));

    // The player sets sixteen heroes aside for the war, and sends some of them at once.
    ASSERT_TRUE(Tap(match + "Actions/BtnAttack"));
    ASSERT_TRUE(Tap("GuildPopupSiegeWarAttackDeck/Btn1/Edit"));
    ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
    PickHeroes(16);
    ASSERT_TRUE(Tap("Battle_Deck/BtnConfirm"));
    app.SavePicture("siege_attackers");
    ASSERT_TRUE(Tap("1btn/btn"));
    // Sixteen heroes are set aside, but one battle takes at most 6 of them. The limit shows that
    // the deck has gone over from the first choice to the second.
    EXPECT_EQ(SceneDataPipe::instance().GetMaxUnit(), 6);
    ASSERT_TRUE(March());
    ASSERT_TRUE(app.WaitUntil([] { return runningBattle.isUserMode() && !runningScript.isRunning; }));
    UIComponents::instance().Item("VictoryPanel")->Get<PopupFinish>()->ShowFinishPanel(true);
    ASSERT_TRUE(app.WaitUntil([&] { return siege.GetCurrentAtkWar()->atkPoint > 0; }));
    ASSERT_TRUE(TapUntilIn("GuildSiegeWar", "Finish_GuildSiegeWar/BottomMenu/BtnClose"));
    ASSERT_TRUE(Tap("GuildPanelSiegeWarLobby/Tabs/WeeklyRecord"));
    Look("siege_record_after");
    ASSERT_TRUE(Tap("GuildPanelSiegeWarLobby/BtnGo"));
    Look("siege_after");

    // The guild expels the player, who hears of it and is led out of its siege.
    app.server().Visit([](World& world) { LeaveGuildForGood(world, MyUserData::instance().info->uid); });
    // The record was changed on the server alone, so the player leaves the castle and enters it
    // again, which makes the client notice.
    ASSERT_TRUE(Tap(match + "BtnReturn"));
    ASSERT_TRUE(Tap("GuildPanelSiegeWarLobby/BtnGo"));
    EXPECT_TRUE(TapUntilIn("WorldMap", "1btn/btn"));
    EXPECT_FALSE(GuildManager::isGuildMember());
}

TEST_F(SiegeScreens, LetDevelopersTryHowACastleFalls) {
    OpenMenu(WarSequence::Atk1);
    ASSERT_TRUE(TapUntilIn("GuildSiegeWar", "GuildMenuNavigator/Pages/Guild/BtnGuildSiegeTest"));
    Look("siege_test");
    const std::string match = "GuildPanelSiegeWarMatch/";
    const GuildSiegeWarFacilityWar& left = *castle.facilityWars[Slot::LeftFortress];
    const GuildSiegeWarFlowController& flow = GuildSiegeWarFlowController::instance();
    EXPECT_FALSE(flow.HasFallen(left));
    ASSERT_TRUE(Tap(match + "Map/LeftFortress"));
    ASSERT_TRUE(Tap(match + "BtnTestFall"));
    // This is checked straight after the tap, without a wait, so the fall has to be settled in the
    // client and not by a later reply.
    EXPECT_TRUE(flow.HasFallen(left));
    Look("siege_test_fallen");
    ASSERT_TRUE(Tap(match + "Actions/BtnDefenceMng"));
    ASSERT_TRUE(Tap("GuildPanelSiegeMemberFacilityMng/BtnConfirm"));
    EXPECT_TRUE(app.stage().FindComponent<PanelPopupCenterText>()) << "nobody is moved during the attack";
    app.SavePicture("siege_members_attack");
    ASSERT_TRUE(Tap("GuildPanelSiegeMemberFacilityMng/BtnReturn"));
    EXPECT_TRUE(TapUntilIn("WorldMap", match + "BtnReturn"));
    // The controller is still there after the siege's scene has been left, so a test mode that
    // stayed on would carry over to the next siege.
    EXPECT_FALSE(flow.testMode);
    EXPECT_TRUE(app.WaitUntil([] { return GuildPanelMain::isVisible(); }))
        << "the way leads back to the guild's hall";
}

TEST_F(SiegeScreens, LendHeroesToTheGuild) {
    Util::InstantiateOn(app.templates().Load("Prefabs/GUIPrefabs/Overlay"), nullptr);
    OpenMenu(WarSequence::Def1);
    ASSERT_TRUE(Tap("GuildMenuNavigator/Pages/Guild/BtnGuildSupport"));
    EXPECT_EQ(SceneDataPipe::instance().GetMaxUnit(), 4);
    PickHeroes(4);
    ASSERT_TRUE(Tap("Battle_Deck/BtnConfirm"));
    const GuildMember& me = *GuildManager::myInfo();
    // The deck is tested before its units are counted, as it may be empty until the reply comes.
    // The reply has to fill the same member object, since me isn't fetched again.
    ASSERT_TRUE(app.WaitUntil([&] { return me.supportDeck && me.supportDeck->unitList.size() == 4; }));
    EXPECT_TRUE(app.stage().FindComponent<PanelPopupCenterText>()) << "the player reads what they will do";
    app.Step(10);
    app.SavePicture("siege_support");
    EXPECT_TRUE(app.WaitUntil([] { return SceneDataPipe::instance().deckIsFor == ComingBattle::For::march; }))
        << "the next deck isn't one for the guild";
}
