// A battle that is chosen anew knows nothing of the one before, whatever screen it is chosen on.
#include "core/battle/coming_battle.h"

#include "battle/deck/battle_deck.h"
#include "battle/hud/popup_battle_map_start.h"
#include "core/battle/random_generater.h"
#include "data/tables/instances.h"
#include "data/tables/relations.h"
#include "guild/guild_manager.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_league.h"
#include "guild/siege/siege_scene.h"
#include "guild/siege/siege_season.h"
#include "guildwar/lobby/ui_guild_war_power_management.h"
#include "modes/instances/popup_instance_expedition.h"
#include "modes/played_mode.h"
#include "modes/raids/raid_lobby.h"
#include "modes/world_boss/popup_worldboss.h"
#include "modes/world_boss/worldboss_data_set.h"
#include "player/land/user_states.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/missions/user_raids.h"
#include "player/units/user_units.h"
#include "pvp/arena/arena_util.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/panel_competition_lobby.h"
#include "server/guild/guild_war.h"
#include "ui/navigation/go_to_scenario.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_instance.h"

using EnumData::BattleMode;

namespace {

// A new member doesn't compile here until it has a value that no screen would choose.
ComingBattle LeftByAnother() {
    ComingBattle battle;
    // The names are references into battle, so each assignment below changes the object that is
    // returned. A structured binding must name every member, which is what ties this list to the
    // type.
    auto& [mode, map, relation, stage, raid, boss, seals, isLoaded, isRestart, serial, finds, deckIsFor,
           places, picks, forced, banned, dead, inOtherBarracks] = battle;
    // Read at the moment of the call, so this function has to run before the next screen or deck
    // sets its own mode.
    mode = TheBattle().battleMode();  // that of the screen, which is still open
    map = relation = stage = seals = 77;
    raid = {7, 7, 7, 77};
    boss = {.WorldBossId = 77, .yyyymmdd = "19990101"};
    isLoaded = isRestart = true;
    serial = 77;
    finds = {{77, nullptr}};
    deckIsFor = ComingBattle::For::lend;
    // The key 77 is looked for again in spawnInfos by the test of the defence.
    places = {{77, {.bfIndex = 77}}};
    picks = {{77, {.srl = 77, .unitID = 77}}};
    forced = banned = dead = inOtherBarracks = {77};
    return battle;
}

// The same for the values of a battle that is over.
RunningBattle LeftBehind() {
    RunningBattle battle;
    auto& [status, owner, turn, turnBefore, weather, limit, isStart, isEnd, isTimeOver, isAllControl,
           entrustTurn, entrustBattle, canTouch, isFast, skill, item, lastItem, actions, undos, used,
           isOwnFirst, isOrdered, unitInTurn, unitIdx, unitOwner, hasQueue, controlling] = battle;
    status = ControlStatus::CHECK_RESULT;
    owner = Zorvik::UnitSide::ENEMY;
    // BeginWithTheirFirstTurn expects turn 0 after this 7, and a limit above the 1 that is set
    // below.
    turn = turnBefore = 7;
    weather = Zorvik::Weather::rain;
    limit = 1;
    isStart = isEnd = isTimeOver = isAllControl = entrustTurn = entrustBattle = canTouch = isFast = true;
    skill = item = lastItem = actions = undos = 7;
    used = {true, 7, 7, true, 7, true};
    isOwnFirst = false;
    isOrdered = hasQueue = true;
    unitInTurn = 7;
    unitIdx = 7;
    unitOwner = Zorvik::UnitSide::ENEMY;
    controlling = {.isDone = true};
    return battle;
}

// The fixture for battles that are chosen in a running client. Try serves the modes whose deck
// opens over the current screen and closes back onto it; the modes that load a scene of their own
// are compared by hand with GoTo and WaitForScene.
struct ComingBattles : PlayedMode {
    void GoTo(const char* scene) {
        ZorvikLoadIndicator::instance().LoadScene(scene, false);
        WaitForScene(scene);
    }
    // A failed ASSERT leaves this helper alone, not the test that called it, so the scene's name
    // is put into the message.
    void WaitForScene(const char* scene) {
        ASSERT_TRUE(app.WaitUntil([&] {
            // The scene's name alone is not enough: the loading indicator may still be running and
            // input may still be locked, and a tap would then come too early.
            return app.activeScene() == scene && !ZorvikLoadIndicator::instance().isLoading() &&
                   Util::GetInputState();
        })) << scene;
        app.Step(60);
    }
    // The deck's instance may be null until the deck exists, so it is tested before its object. A
    // deck that doesn't come gives false here and fails in Try, which takes a picture first.
    bool IsDeckOpen() {
        return app.WaitUntil([] {
            const BattleDeck* const deck = BattleDeck::instance();
            return deck && deck->object().IsActive() && Util::GetInputState();
        });
    }
    // Opens a deck in a fresh client, and after another battle has left something everywhere.
    void Try(BattleMode mode, const std::function<void()>& open) {
        SCOPED_TRACE(EnumName(mode));
        std::optional<ComingBattle> inFreshClient;
        // Keeps the mode of the screen and leaves the other members at their defaults. It is taken
        // before open runs, because the deck changes the mode.
        const ComingBattle nothing{.mode = battle.battleMode()};
        // Both entries are built before the first round, so LeftByAnother also sees the mode of
        // the screen and not that of the deck.
        for (const ComingBattle& former : {nothing, LeftByAnother()}) {
            battle.Prepare(former);
            open();
            const bool isDeckOpen = IsDeckOpen();
            if (!isDeckOpen) app.SavePicture("coming_" + EnumName(mode));
            // Leaves Try at once, since the checks below tap in the deck and use its instance.
            ASSERT_TRUE(isDeckOpen);
            app.Step(10);
            EXPECT_EQ(battle.battleMode(), mode);
            // The optional keeps a copy of the ComingBattle part as it stood in the first round.
            // There the next comparison is with itself; it starts to tell something in the second
            // round.
            if (!inFreshClient) inFreshClient = battle;
            EXPECT_TRUE(battle == *inFreshClient) << "the deck shows something of the battle before";
            ASSERT_TRUE(Tap("Battle_Deck/LeftBox/Back"));
            EXPECT_FALSE(BattleDeck::instance()->object().IsActive());
            // Closing the deck has to bring back the former values too, so after the second round
            // all the marks must be in place again.
            EXPECT_TRUE(battle == former) << "what was prepared before has changed";
        }
    }
    std::function<void()> Tapping(std::string path) {
        // The path is captured by value, since the closure outlives the string that was put
        // together for the call. A failed tap is reported here, and Try then fails as well because
        // no deck opens.
        return [=, this] { EXPECT_TRUE(Tap(path)) << path; };
    }
    // Turns a request into a blocking step, so that what follows can count on the server having
    // dealt with it. Any reply ends the wait, whatever it says.
    void Ask(const char* path, RequestArguments arguments) {
        bool isAnswered = false;
        HttpRequest::Send(path, std::move(arguments), [&](const Reply&) { isAnswered = true; });
        EXPECT_TRUE(app.WaitUntil([&] { return isAnswered; }));
    }

    // The client's own instances, so what a test writes here is what the screens read.
    SceneDataPipe& battle = SceneDataPipe::instance();
    WorldMapControlFlow& flow = WorldMapControlFlow::instance();
};

}  // namespace

TEST_F(ComingBattles, KnowNothingOfTheBattleBefore) {
    Enter("lord");
    const int capital = player.towns->GetCapitalTownId();
    // A town for the Siege case: foreign, without a castle and at the player's border.
    const auto open = player.towns->First([&](const UserTown& town) {
        return !town.IsOwnTerritory() && !town.isCastle() && player.towns->IsBorder(town.id);
    });
    // Takes an active instance with an empty eventScript, so entering it has no script to deal
    // with before the deck.
    const auto instance = player.instances->First(
        [](const UserInstance& each) { return each.active() && each.instData->eventScript.empty(); });
    ASSERT_TRUE(open && instance);
    const std::string raid = "UI Root/RaidLobby2/Normal/Rows/0/Buttons/";
    RaidLobby2::Show(1);
    ASSERT_TRUE(Tap(raid + "Open") && Tap("2btn/btn_yes"));
    // The raid is known to the client only after the server's reply, and the Enter button is
    // tapped right after this.
    ASSERT_TRUE(app.WaitUntil([&] { return player.raidInfos->GetRaidInfoByType(1) != nullptr; }));
    Try(BattleMode::Raid, Tapping(raid + "Enter"));
    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Close"));

    // These requests come before the table runs, because the WorldBoss case below taps its way to
    // a boss that has to be released by then.
    Ask("/worldboss/contributeItem", {{"offering_id", 1}, {"amount", 10}});
    Ask("/worldboss/release", {});
    // These decks open over the world map without a change of scene. Try calls each function
    // twice, so each has to cope with what its own first call left open.
    const struct {
        BattleMode mode;
        std::function<void()> open;
    } onTheMap[] = {
        {BattleMode::Siege,
         [&] {
             // AttackTown takes no argument; the town is handed over through controlTownId, which
             // has to be set first.
             flow.controlTownId = open->id;
             flow.AttackTown();
         }},
        {BattleMode::Instance, [&] { WorldMapInstance::EnterInstance(*instance); }},
        {BattleMode::Relation,
         [this] {
             PopupBattleMapStart::Show(*Rows<RelationList>()[1]);
             Tap("Popup_RelationBattle/BtnDeck");
         }},
        {BattleMode::InstanceExpeditionDeck,
         [this] {
             // Changes the client's own objects before the popup is shown, and they stay conquered
             // for the cases after this one.
             for (const auto& state : *player.states) state->isConquered = true;
             PopupInstanceExpedition::Show();
             Tap("Popup_InstanceExpedition/BtnConfirm");
         }},
        {BattleMode::WorldBoss,
         [this] {
             PopupWorldboss::Show();
             // The result is dropped on purpose of brevity: a tap that fails leaves the deck
             // closed, and Try reports that.
             Tap("UI Root/Popup_WorldBoss/State/Boss/GoBattle") && Tap("2btn/btn_yes");
         }},
        {BattleMode::GuildWar,
         [this] {
             // In the second round the popup may still be there from the first, and it is then
             // used again instead of being shown twice.
             if (!app.stage().Find("Popup_GuildWarBarracks")) UIGuildWarPowerManagement::Show();
             app.Step(30);
             app.Tap(*app.Get("Popup_GuildWarBarracks/Barracks").Child(0)->Find("Modify"));
         }},
    };
    for (const auto& [mode, begin] : onTheMap) Try(mode, begin);

    // From here on each deck belongs to another scene, which must be loaded and settled before Try
    // reads the mode of its screen.
    flow.ManageTown(capital);
    WaitForScene("Town");
    Try(BattleMode::DefenseDeck, Tapping("TownButtons/BtnDefense"));
    GoTo("ThousandBattle");
    Try(BattleMode::ThousandBattle, Tapping("PanelThousandBattleLobby/Buttons/Battle"));
    GoTo("AnnihilationWar");
    Try(BattleMode::AnnihilationWar, Tapping("UI Root/PanelAnnihilationWarLobby/Deck"));
    GoTo("Arena");
    ASSERT_TRUE(Tap("PanelArenaIntroLobby/Front/BtnEnter") && Tap("Popup_ArenaScenario/Detail/BtnConfirm") &&
                Tap("2btn/btn_yes"));
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("Popup_ArenaSupply") != nullptr; }));
    // This condition does work as well as look: each pass taps the cards that are on the stage
    // while input is open, then lets 30 steps go by. Cards that announce something won come first
    // in the list, as they are to be confirmed before the next choice.
    ASSERT_TRUE(app.WaitUntil([&] {  // the supplies are chosen first
        for (const char* const card :
             {"Fx_UnitGet/BtnConfirm", "Popup_GetItemSimple/Confirm", "Popup_ArenaSupply/Unit/0/BtnSelect",
              "Popup_ArenaSupply/Item/1/BtnSelect"})
            if (Util::GetInputState() && app.stage().Find(card)) app.Tap(card);
        app.Step(30);
        // Both are needed: the choice has to be made and the popup has to be gone, or it would
        // still lie over the lobby's button.
        return !ArenaUtil::CheckNeedDecideSupply() && !app.stage().Find("Popup_ArenaSupply");
    }));
    Try(BattleMode::Arena, Tapping("PanelArenaLobby/BtnDeck"));
    flow.StartRoutine(EnterCompetition());
    WaitForScene("Competition");
    // The mode depends on the competition that was entered, so it is asked for after the scene has
    // loaded.
    Try(CompetitionManager::instance().GetCompetitionBattleMode(),
        Tapping("UI Root/PanelCompetitionLobby/EditDeck"));
}

// Other battles are chosen on the way to a scene of their own.
TEST_F(ComingBattles, KnowNothingOfTheBattleBeforeInTheirScene) {
    Enter("lord");
    const int capital = player.towns->GetCapitalTownId();
    const auto onMap = [this] { GoTo("WorldMap"); };
    // For each mode, begin brings up the screen before the choice and go makes the choice, which
    // loads the scene. The values of the former battle are put in between the two, so that begin
    // can't wipe them out.
    const struct {
        BattleMode mode;
        const char* scene;
        std::function<void()> begin, go;
    } ways[] = {
        {BattleMode::Sham, "Recon", onMap, [&] { flow.ReconTownOnShamBattle(capital); }},
        {BattleMode::BattleField, "Recon", onMap,
         [&] {
             // As with AttackTown, the place goes by a member of flow that must be set before the
             // call.
             flow.controlBattleFieldId = 5500006;
             flow.ReconBattleField(EnumData::BattleFieldSearchType::Occupied);
         }},
        {BattleMode::Scenario, "ScenarioMap",
         [this] {
             Util::GoToScenario(4110001, EnumData::ScenarioModeLevel::Normal);
             WaitForScene("StageSelect");
         },
         Tapping("Stage_Select2/Info/Buttons/Right_1Btn_first")},
    };
    for (const auto& [mode, scene, begin, go] : ways) {
        SCOPED_TRACE(EnumName(mode));
        std::optional<ComingBattle> inFreshClient;
        for (const bool isAfterAnother : {false, true}) {
            begin();
            // Built anew in each round, unlike in Try, because begin has just loaded a screen and
            // the mode has to be the one of that screen.
            battle.Prepare(isAfterAnother ? LeftByAnother() : ComingBattle{.mode = battle.battleMode()});
            go();
            WaitForScene(scene);
            EXPECT_EQ(battle.battleMode(), mode);
            if (!inFreshClient) inFreshClient = battle;
            EXPECT_TRUE(battle == *inFreshClient) << "the scene shows something of the battle before";
        }
    }
}

// A guild's siege has decks for those who help, for practice and for the attack, and the map of a defence.
struct ComingSieges : ComingBattles {
    // The order matters: the player logs in, the time of the war is moved to the wanted sequence,
    // and the guild is then requested. Its data arrives later, hence the wait before the default
    // deck is set.
    void EnterIn(int sequence) {
        Enter("lord");
        PassToSequence(app, sequence);
        GuildManager::RequestMyGuild();
        ASSERT_TRUE(app.WaitUntil([] { return GuildManager::isGuildMember(); }));
        GuildSiegeWar::SetSiegeWarDefaultDeck();  // as after a login
    }
    void EnterCastle() {
        GuildSiegeWarController::Enter();
        WaitForScene("GuildSiegeWar");
    }
    // Goes from the lobby to a place on the map and to a defender in its list. The chain stops at
    // the first tap that fails and gives false.
    bool Choose(const char* place) {
        return Tap("GuildPanelSiegeWarLobby/BtnGo") && Tap(match + "Map/" + place) &&
               Tap(match + "Place/List/Scroll View/Grid/Defender");
    }
    const std::string match = "GuildPanelSiegeWarMatch/";
};

TEST_F(ComingSieges, KnowNothingOfTheBattleBeforeInTheDefence) {
    EnterIn(WarSequence::Def1);
    // The deck for helping others is opened before the castle's scene is entered.
    Try(BattleMode::GuildSiegeWar, ShowGuildSupportDeck);
    EnterCastle();
    using Slot = EnumData::GuildSiegeFacilitySlot;
    const auto own =
        MyGuildData::instance().siegeWar().facilityWars.GetMemberLoadedFacilities(player.info->uid);
    // The map is tapped where the player's first facility lies: LeftFortress if its slot says so,
    // otherwise RightFortress.
    ASSERT_TRUE(Choose(own.at(0)->slot == Slot::LeftFortress ? "LeftFortress" : "RightFortress"));
    Try(BattleMode::GuildSiegeWarSham, Tapping(match + "Actions/BtnSham"));

    // Try doesn't fit here, since this button leads to the Recon scene and not to a deck.
    battle.Prepare(LeftByAnother());
    ASSERT_TRUE(Tap(match + "Actions/BtnDefenceSetting"));
    WaitForScene("Recon");
    // The map and the spawnInfos are copied from the battle itself, so the comparison says nothing
    // about them and asks that all the rest is at its defaults. The search for key 77 then covers
    // the spawnInfos.
    const ComingBattle ofMap{.mode = BattleMode::GuildSiegeWarDefenceDeck,
                             .battlemapID = battle.battlemapID,
                             .spawnInfos = battle.spawnInfos};
    EXPECT_TRUE(battle == ofMap && !battle.spawnInfos.contains(77));
}

TEST_F(ComingSieges, KnowNothingOfTheBattleBeforeInTheAttack) {
    EnterIn(WarSequence::Atk1);
    EnterCastle();
    ASSERT_TRUE(Tap("GuildPanelSiegeWarLobby/Dims/2/BtnStart") && Tap("1btn/btn"));
    ASSERT_TRUE(Choose("LeftDependency"));
    // The same mode as the support deck in the defence, reached here through the popup of the
    // attack.
    Try(BattleMode::GuildSiegeWar, [this] {
        EXPECT_TRUE(Tap(match + "Actions/BtnAttack") && Tap("GuildPopupSiegeWarAttackDeck/Btn1/Edit"));
    });
}

// A treasure's tooltip leads from the deck of a defence to towns where it can be found.
TEST_F(ComingBattles, StayWhenTheWayToAnotherTownIsRefused) {
    Enter("lord");
    // Sets both, so that the town in control can be compared with capital after each refusal.
    const int capital = flow.controlTownId = player.towns->GetCapitalTownId();
    const auto other = player.towns->First([&](const UserTown& town) {
        return !town.IsOwnTerritory() && town.isCastle() && player.towns->IsBorder(town.id);
    });
    ASSERT_TRUE(other);
    ASSERT_TRUE(BattleDeck::Begin({.mode = BattleMode::DefenseDeck}));
    Map()->ShowBattleDeckUI(true, false);
    // A copy taken once the deck is open, to be compared after each refused way.
    const ComingBattle defence = battle;
    // Each round refuses one request. In the first the town still has its owner; SetOwner(0) at
    // the end of the round takes the owner away, and ReconTown then asks for
    // /strategy/findOpponent.
    for (const char* const path : {"/user/getOpponentData", "/strategy/findOpponent"}) {
        int asked = 0;
        app.server().Answer(path, [&](const JsonObject&) {
            ++asked;
            return json::value{{"success", false}};
        });
        flow.ReconTown(other->id);
        // Waits for the request and for input to be open again, which shows that the client has
        // got over the refusal.
        EXPECT_TRUE(app.WaitUntil([&] { return asked > 0 && Util::GetInputState(); })) << path;
        app.Step(5);
        EXPECT_EQ(flow.controlTownId, capital) << path;
        EXPECT_TRUE(battle == defence) << path;
        other->SetOwner(0);
    }

    // A town without a castle is attacked from the map.
    constexpr std::uint64_t opponent = 20050;
    const auto village = player.towns->First([&](const UserTown& town) {
        return !town.IsOwnTerritory() && !town.isCastle() && player.towns->IsBorder(town.id);
    });
    ASSERT_TRUE(village);
    // This first step succeeds, so that Reclaim gets as far as asking for the opponent's data,
    // which is refused below.
    app.server().Answer("/strategy/getOpponent", [&](const JsonObject&) {
        const json::value matchUp{{"townId", village->id},
                                  {"opponentId", std::to_string(opponent)},
                                  {"townState", ToInt(EnumData::townStatusType::reconnoitering)},
                                  {"remainSec", 1800}};
        return json::value{{"success", true}, {"packet", {{"myData", {{"matchUp", matchUp}}}}}};
    });
    bool isAsked = false;
    app.server().Answer("/user/getOpponentData", [&](const JsonObject&) {
        isAsked = true;
        return json::value{{"success", false}};
    });
    flow.Reclaim(village->id, opponent);
    EXPECT_TRUE(app.WaitUntil([&] { return isAsked && Util::GetInputState(); }));
    app.Step(5);
    EXPECT_EQ(flow.controlTownId, capital);
}

TEST_F(ComingBattles, BeginWithTheirFirstTurn) {
    Enter("lord");
    const auto instance = player.instances->First(
        [](const UserInstance& each) { return each.active() && each.instData->eventScript.empty(); });
    ASSERT_TRUE(instance);
    // Overwrites the global running battle before the instance is entered, as if another had just
    // ended.
    runningBattle = LeftBehind();
    // Leaves a list with a single draw, for the check at the end of the test.
    RandomGenerater::SetRandomList(std::array{5});
    WorldMapInstance::EnterInstance(*instance);
    ASSERT_TRUE(March());
    BattlePlayer general(app);
    ASSERT_TRUE(general.ReadUntil(general.IsTurn, 200));
    EXPECT_EQ(runningBattle.currentTurn, 0);
    EXPECT_GT(runningBattle.turnLimitation(), 1);
    EXPECT_FALSE(runningBattle.isEntrust() || runningBattle.used.unitExpBoost ||
                 runningBattle.isOrderedUnitTurn);
    // With a list still set, Next would move the index on to 1. That it stays at 0 shows that the
    // list was dropped.
    RandomGenerater::SetRandomIndex(0);
    RandomGenerater::Next(0, 100, false);
    EXPECT_EQ(RandomGenerater::randomIdx(), 0) << "the battle doesn't draw from another one's list";
}
