// The hall of instances, on the local game server: from the page of a state into a battle and back.
#include <gmock/gmock.h>

#include "battle/hud/popup_finish.h"
#include "battle/record/battle_save.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/localization.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/instances.h"
#include "data/tables/towns.h"
#include "engine/files/files.h"
#include "engine/widgets/label.h"
#include "engine/widgets/toggle.h"
#include "heroes/lists/hero_list_item.h"
#include "modes/instances/instance_pages.h"
#include "modes/instances/instance_run.h"
#include "modes/instances/panel_instance_lobby.h"
#include "modes/pedlar_state_manager.h"
#include "net/server_time.h"
#include "player/goods/user_subscriptions.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instance_expedition.h"
#include "player/missions/user_instances.h"
#include "player/user_data_util.h"
#include "player/user_options.h"
#include "server/call.h"
#include "server/game_server.h"
#include "server/heroes/decks.h"
#include "support/known_player.h"
#include "support/lord_at_home.h"
#include "ui/navigation/go_to_scenario.h"
#include "ui/network_indicator.h"
#include "ui/ui_components.h"
#include "world/map/world_map_control_flow.h"

namespace {

// Plays the hall of instances through the client's own pages against a local game server, and
// checks both what the pages show and what the server's answers leave in the player's data. A
// typical test goes through Enter or EnterSilverMine, a tap that asks for a battle, March,
// SeesBattle and End, in this order, since each of these steps starts from the page or battle that
// the one before has brought up. Conditions that play would reach slowly, such as exhausted heroes
// or a lost town, are set on the server by the calls under "/test/". The battle, the loader and
// the run are singletons, so the tests read their state directly.
struct InstancesTest : LordAtHome {
    InstancesTest() { Localization::Load(); }
    // The list is held outside the fixture and would otherwise carry over into the next test.
    ~InstancesTest() override { RandomGenerater::ClearList(); }
    // A failed ASSERT_TRUE returns from this method only, not from the test that called it; the
    // test then goes on with its next step. The same holds for March.
    void Enter() {
        ZorvikLoadIndicator::instance().LoadScene("Instance", false);
        // Both are asked for, as a lobby that exists doesn't yet mean that the loader has
        // finished.
        ASSERT_TRUE(app.WaitUntil(
            [] { return PanelInstanceLobby::instance() && !ZorvikLoadIndicator::instance().isLoading(); }));
        app.Step(20);
    }
    std::string Read(const std::string& path) {
        return app.Get("UI Root/PanelInstanceLobby/" + path).Get<engine::Label>()->text();
    }
    // Find gives null for a path that it doesn't find, so this can also be used to expect an
    // absence. Read needs its label to be there.
    bool IsSeen(const std::string& path) {
        return app.stage().Find("UI Root/PanelInstanceLobby/" + path) != nullptr;
    }
    void Tap(const std::string& path) { Press("PanelInstanceLobby/" + path); }
    bool IsOnRoot(const std::string& name) { return app.stage().Find("UI Root/" + name) != nullptr; }

    // Leaves the silver mine selected but not begun. The caller decides with the next tap whether
    // to fight or to clear it with seals.
    void EnterSilverMine() {
        Enter();
        Tap("Tabbuttons/tab_02");
        Tap("Categories/Grid/4790002");
        Tap("Right/BottomBtn/BtnEnter");
        Tap(slot);
    }

    void March(std::size_t heroes = 3) {
        ASSERT_TRUE(app.WaitUntil([this] { return app.stage().Find("UI Root/Battle_Deck"); }));
        app.Step(40);
        // The cards are gathered once, before the first tap, so the indices refer to the list as
        // it stood then. With fewer cards than heroes asked for, at() throws.
        const auto cards = app.Get("Battle_Deck").GetAllInChildren<HeroListItem>();
        for (std::size_t i = 0; i < heroes; ++i) app.Tap(cards.at(i)->object());
        app.Step(10);
        app.SavePicture("instances_deck");
        Press("Battle_Deck/BtnGoBattle");
        // Questions may come up between the deck and the battle, and each is answered with yes.
        // There are at most four rounds of 30 steps, and they stop as soon as the loader is at
        // work.
        for (int i = 0; i < 4 && !ZorvikLoadIndicator::instance().isLoading(); ++i) {
            if (app.stage().Find("UI Root/Common_popup_btn2/Bg/2btn/btn_yes")) Answer("2btn/btn_yes");
            app.Step(30);
        }
    }
    // Waits in two stages: first for a serial other than 0, then for the end of the opening, when
    // the battle has started and no script runs. The second stage gives up after 100 rounds of 30
    // steps, and the result tells whether the battle was ready by then.
    bool SeesBattle() {
        if (!app.WaitUntil([this] { return battle.battleSrl != 0; })) return false;
        const auto isReady = [] { return runningBattle.isBattleStart && !runningScript.isRunning; };
        for (int i = 0; i < 100 && !isReady(); ++i) {  // until everybody has spoken
            app.Step(30);
            // While a run is on, nobody taps, so the opening has to pass by itself.
            if (!InstanceRun::IsOn()) app.Tap(engine::Vec2{640, 300});
        }
        return isReady();
    }
    // Brings up the finish panel with the wished result instead of fighting the battle out. The
    // serial is back at 0 when this returns without a failure, so a test can then wait for a
    // serial other than 0 to see the next battle begin.
    void End(bool isWin) {
        UIComponents::instance().Item("VictoryPanel")->Get<PopupFinish>()->ShowFinishPanel(isWin);
        EXPECT_TRUE(app.WaitUntil([this] { return battle.battleSrl == 0; }))
            << "the server knows that the battle has ended";
    }

    static constexpr int silverMine = 4700007;
    // Names the same instance as silverMine, so the two have to change together.
    const std::string slot = "Map/Slots/4700007";
    // Looks the record up at each call, so a test that waits on it sees what later answers have
    // changed. The instance has to exist, as the result is dereferenced at once.
    const UserInstance& Record() { return *(*mine.instances)[silverMine]; }
    SceneDataPipe& battle = SceneDataPipe::instance();

private:
    // A static member is built once for the program and not for each test. The handlers change the
    // server's own records, not the client's copy of them.
    static inline const Serves test{
        {"/test/closeSilverMine",
         [](Call& call) {
             // Two records are needed: the instance is made inactive, and the serial of the open
             // battle is set to 0.
             call.player["instances"].Change(std::uint64_t{silverMine})["active"] = 0;
             call.player["_battle"].Change(1)["openSrl"] = 0;
         }},
        {"/test/uniteProvinces",
         [](Call& call) {
             // ChangeOrAdd, because the player need not have a record for each state of the table
             // yet.
             for (const State& state : Rows<State>())
                 call.player["states"].ChangeOrAdd(static_cast<std::uint64_t>(state.id))["isConquered"] =
                     true;
         }},
        {"/test/exhaust",
         [](Call& call) {
             using EnumData::GoodsType;
             // The price is the whole balance, so a player with 500 gold pays 500 and has exactly
             // 0 left.
             Pay(call.player, GoodsType::Gold, GoodsOf(call.player, GoodsType::Gold));
             std::vector<ServerRecords::Key> heroes;
             // The keys are copied first, so that SetEnergy doesn't change the units while a loop
             // is running over them.
             for (const auto& [srl, hero] : call.player["units"]) heroes.push_back(srl);
             for (const auto srl : heroes) SetEnergy(call, srl, 0);
         }},
        {"/test/loseTown",
         [](Call& call) {
             call.player["towns"].Change(call.arguments.Get("townId", std::uint64_t{0}))["owner"] = 0;
         }},
        {"/test/endExpedition", [](Call& call) {
             // Five seconds before the server's now: at 12:00:00 the end becomes 11:59:55, which
             // is past at the next look.
             call.player["instanceExpedition"].ChangeOrAdd(0)["end_date"] =
                 (call.world.Now() - TimeSpan::FromSeconds(5)).ToString("yyyy-MM-dd HH:mm:ss");
         }}};
};

}  // namespace

TEST_F(InstancesTest, TheHallLeadsThroughAllInstances) {
    Enter();
    app.SavePicture("instances_state");
    EXPECT_TRUE(IsSeen("Map/Slots/4700001"));
    EXPECT_TRUE(IsSeen("Right/BottomBtn/BtnGoBattle"));
    // The name is kept so that one move to the right and one to the left can be shown to cancel
    // each other.
    const std::string first = Read("Map/Title/Name");
    Tap("Map/StateMoveButton/RButton");
    EXPECT_NE(Read("Map/Title/Name"), first);
    Tap("Map/StateMoveButton/LButton");
    EXPECT_EQ(Read("Map/Title/Name"), first);
    Tap("Map/Btn_List");
    app.SavePicture("instances_list");
    Press("InstanceList/Close");

    // That is 30 days, 23 hours and about 31 minutes after the server's now, so the subscription
    // runs whatever day the tests are played on.
    const std::string end = (ServerTime::Now() + TimeSpan::FromDays(30.98)).ToString("yyyy-MM-dd HH:mm:ss");
    // The client reads this as if it were an answer; the server isn't asked and knows nothing of
    // the subscription.
    mine.subScriptions->Deserialize(
        ParseJson(R"({"success":true,"packet":{"subscriptions":[{"pdID":9700023,"subsFinishTime":")" + end +
                  R"("}]}})"));
    Tap("Tabbuttons/tab_02");
    app.SavePicture("instances_categories");
    EXPECT_TRUE(IsSeen("Categories/Grid/4790001"));
    Tap("Right/BottomBtn/BtnEnter");
    app.SavePicture("instances_weekday");
    EXPECT_TRUE(IsSeen("Map/StateMoveButton/RButton")) << "the button leads to the other days";
    Tap("UpLeftButton");
    Tap("Categories/Grid/4790002");
    Tap("Right/BottomBtn/BtnEnter");
    app.SavePicture("instances_silver");
    EXPECT_TRUE(Read("Right/InfoListEvent/Title").ends_with(" 3")) << "the mines share a name";
    EXPECT_TRUE(IsSeen("Map/Slots/4700007"));
    Tap("Tabbuttons/tab_03");
    app.SavePicture("instances_limited");
    EXPECT_TRUE(IsSeen("Right/BottomBtn/BtnGoBattle"));

    UserInstance& limited = *(*mine.instances)[4700014];
    // A copy is changed and not the row itself, because the pointer leads into the table that all
    // users of the instance share.
    Instance offThePicture = *limited.instData;
    offThePicture.x = -1;
    const Instance* const row = std::exchange(limited.instData, &offThePicture);
    // The map was laid out with the old row, so it has to be built again before the slot can
    // vanish.
    PanelInstanceLobby::instance()->UpdateUI();
    EXPECT_FALSE(IsSeen("Map/Slots/4700014"));
    // offThePicture ends with this test body, while the player's data lives on in the fixture.
    // Without this line it would keep a pointer to a dead object.
    limited.instData = row;
}

// Takes the pedlar through his states: there from the start, rescued and busy with his shop, then
// away and called back twice, once after the rescue and once after nobody came for him.
TEST_F(InstancesTest, ARescuedPedlarOpensAShop) {
    Enter();
    constexpr int pedlar = 4700014;
    ASSERT_TRUE((*mine.instances)[pedlar]);
    // Runs the client's check to its end and returns what it left in the static flag. True means
    // that this check has opened the pedlar's instance.
    const auto check = [this] {
        bool isDone = false;
        // The flag is handed over as a parameter, since a coroutine keeps its parameters in its
        // own frame, whereas captures stay in the lambda object.
        const auto wait = [](bool& done) -> engine::Routine {
            co_await PedlarStateManager::CheckPedlarFocibly();
            done = true;
        };
        PanelInstanceLobby::instance()->StartRoutine(wait(isDone));
        EXPECT_TRUE(app.WaitUntil([&] { return isDone; }));
        return PedlarStateManager::newPedlarInstanceOpened;
    };
    EXPECT_FALSE(check()) << "he is there already";
    // The effect is started directly, as the check above found nothing new that would have led to
    // it.
    PanelInstanceLobby::instance()->StartRoutine(PedlarStateManager::ShowPedlarInstanceFoundEffect());
    app.Step(30);
    app.SavePicture("instances_pedlar");
    Press("Popup_Packman/Bg/2btn/btn_yes");
    EXPECT_TRUE(IsSeen("Map/Slots/4700014")) << "the map shows the way to the pedlar";
    // The battle is begun and won by two calls to the server, without any scene. The end has to
    // follow a start.
    EXPECT_TRUE(Ask("/instance/instanceBattleStart", {{"instID", pedlar}}).success());
    const Reply end =
        Ask("/instance/instanceBattleEnd", {{"instID", pedlar}, {"isWin", true}, {"data", "{}"}});
    EXPECT_TRUE(end.body().Get("pedlarStoreOpened", false));
    const Reply shop = Ask("/store/requestStoreItemList", {{"shopMode", std::string("PACKMAN")}});
    EXPECT_FALSE(shop.packet().Object("itemList").Array("items").empty());
    EXPECT_FALSE(check()) << "he is busy";
    // The first round comes after the rescue. Its check brings the pedlar back, nobody fights for
    // him, and so the second round finds him after a vain wait.
    for (const char* const before : {"he was rescued", "he has waited in vain"}) {
        // The server's clock and the client's are moved together. 25 hours are more than a full
        // day, so the date changes in each round.
        app.server().Visit(
            [](World& world) { world.PassTime(TimeSpan::FromHours(25)), ServerTime::Set(world.Now()); });
        // An ordinary look at the instances must not bring him back; only the check that follows
        // may do so.
        Ask("/instance/checkInstances", {{"newInsts", std::string("[4700014]")},
                                         {"cooltimeInsts", std::string("[]")},
                                         {"forcibly", false}});
        EXPECT_FALSE((*mine.instances)[pedlar]->active()) << "nobody has said that he may come";
        EXPECT_TRUE(check()) << before;
    }
}

TEST_F(InstancesTest, AVictoryBringsSealsAndLeadsBack) {
    EnterSilverMine();
    Tap("Right/BottomBtn/BtnGoBattle");
    ASSERT_TRUE(app.WaitUntil([this] { return IsOnRoot("Battle_Deck"); }));
    app.Step(40);
    app.SavePicture("instances_line_up");
    Press("Battle_Deck/BottomButtons/BtnMissionInfo");
    app.Step(30);
    app.SavePicture("instances_goals");
    EXPECT_FALSE(app.Get("UI Root/MissionInfo/Win").Get<engine::Label>()->text().empty());
    Press("MissionInfo/Close");
    March();
    ASSERT_TRUE(SeesBattle());
    const int exp = mine.info->exp();
    // From here on the client's question about the pedlar gets this answer, so he is found after
    // this battle whatever the server itself would have said.
    app.server().Answer("/pedlar/checkPedlarInstance", [](const JsonObject&) {
        PedlarStateManager::newPedlarInstanceOpened = true;
        return json::object{{"success", true}, {"packet", json::object()}};
    });
    End(true);
    app.Step(150);
    app.SavePicture("instances_finish");
    EXPECT_GT(mine.info->exp(), exp);
    // The hall was entered with no visit to the mine that day, so one victory makes the count 1.
    EXPECT_EQ(Record().dayCnt, 1);
    EXPECT_FALSE(IsOnRoot("Popup_Packman")) << "the player reads the result first";
    Press("VictoryPanel/Finish_Instance/BottomMenu/BtnClose");
    // The pedlar's popup is due only now, after the result has been closed.
    app.Step(30);
    ASSERT_TRUE(IsOnRoot("Popup_Packman"));
    Press("Popup_Packman/Bg/2btn/btn_cancel");
    const auto isBack = [] {
        return PanelInstanceLobby::instance() && !ZorvikLoadIndicator::instance().isLoading();
    };
    // Closing may take more than one press. Up to five rounds press the button while the panel is
    // there, and stop once the lobby is back and loaded.
    for (int i = 0; i < 5 && !isBack(); ++i) {
        if (app.stage().Find("UI Root/VictoryPanel/Finish_Instance"))
            Press("VictoryPanel/Finish_Instance/BottomMenu/BtnClose");
        app.Step(60);
    }
    ASSERT_TRUE(app.WaitUntil(isBack));
    app.Step(20);
    EXPECT_TRUE(IsSeen(slot + "/Select")) << "the map shows the last instance";
}

// The missions of a battle's start are judged once its opening is over, so a battle left before that begins
// anew.
TEST_F(InstancesTest, ABattleLeftInItsOpeningBeginsAnew) {
    EnterSilverMine();
    Tap("Right/BottomBtn/BtnGoBattle");
    March();
    // The moment to leave is narrow: the server has given a serial and the history is on disk, but
    // the opening still runs. The next line makes sure that it wasn't missed.
    ASSERT_TRUE(app.WaitUntil([this] { return battle.battleSrl != 0 && app.files().Exists("zvonhist"); }));
    ASSERT_FALSE(runningBattle.isBattleStart);
    // The files are read before the scene is left and written back afterwards, so the save is the
    // one from the middle of the opening, whatever leaving does to it.
    const std::string header = *app.files().Read("zvonhead"), history = *app.files().Read("zvonhist");
    app.LoadScene("StageSelect");
    app.Step(30);
    ASSERT_TRUE(app.files().Write("zvonhead", header) && app.files().Write("zvonhist", history));
    // The save is validated first, and && keeps an invalid one from being loaded.
    ASSERT_TRUE(BattleRecorder::Manager::ValidateSaveFile() && BattleRecorder::Manager::LoadBattleSetting());
    ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
    ASSERT_TRUE(SeesBattle());
    EXPECT_FALSE(battle.isLoadedBattle);
    EXPECT_EQ(runningBattle.currentTurn, 0);
}

// The answer to the battle's start was lost, so its save knows no serial, and the battle that goes on asks
// again. Some servers don't expect that.
TEST_F(InstancesTest, ABattleThatGoesOnIsForgottenOnlyWhenItIsClosed) {
    EnterSilverMine();
    Tap("Right/BottomBtn/BtnGoBattle");
    March();
    ASSERT_TRUE(SeesBattle());
    // Saving with the serial set to 0 gives the header that a client would have written had the
    // answer never arrived. The two files are then the common start of all three rounds.
    battle.battleSrl = 0;
    BattleRecorder::Manager::SaveStartBattle();
    const std::string header = *app.files().Read("zvonhead"), history = *app.files().Read("zvonhist");
    constexpr const char* start = "/instance/instanceBattleStart";
    enum { lost, unexpected, closed };
    // The closed case has to come last, because it shuts the mine on the server and nothing opens
    // it again.
    for (const auto answer : {lost, unexpected, closed}) {
        app.LoadScene("StageSelect");
        app.Step(30);
        ASSERT_TRUE(app.files().Write("zvonhead", header) && app.files().Write("zvonhist", history));
        ASSERT_TRUE(BattleRecorder::Manager::ValidateSaveFile() &&
                    BattleRecorder::Manager::LoadBattleSetting());
        // Atomic, so that the server's handler may set it from another thread while the test polls
        // it.
        std::atomic<bool> isRefused = false;
        if (answer == lost)
            app.server().LoseLine(mine.info->uid, 1000, 0);
        else if (answer == closed)
            Ask("/test/closeSilverMine", {});
        else
            app.server().Answer(start, [&](const JsonObject&) -> json::value {
                isRefused = true;
                return {{"success", false}, {"errorType", "duplicatedRequest"}};
            });
        ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
        if (answer == closed) {
            Answer("1btn/btn");
        } else if (answer == unexpected) {
            // Both are needed: the refusal shows that the client did ask again, and the user's
            // mode that the battle went on in spite of it.
            ASSERT_TRUE(app.WaitUntil([&] { return isRefused && runningBattle.isUserMode(); }));
            app.Step(30);
            // The handler refers to isRefused, which ends with this round, so it has to be taken
            // away before that.
            app.server().Answer(start, nullptr);
        } else {
            // The indicator shows that the client is waiting for an answer, so the session is cut
            // off in the middle of the request.
            ASSERT_TRUE(app.WaitUntil(NetworkIndicator::activated));
            app.Step(30);
            HttpRequest::instance().Clear();  // as when the server ends the session
            app.server().LoseLine(mine.info->uid, 0, 0);
            app.Step(30);
        }
        // The save outlives a lost line and an unexpected refusal; only a closed instance removes
        // it.
        EXPECT_EQ(app.files().Exists("zvonhead"), answer != closed);
    }
}

TEST_F(InstancesTest, SealsClearAnInstanceWithoutABattle) {
    EnterSilverMine();
    // Taken before the clearing, as the checks below compare against them: experience and silver
    // must grow, while food must stay the same.
    const int exp = mine.info->exp(), food = mine.info->food(), silver = mine.info->silver();
    Tap("Right/BottomBtn/BtnAutoClear");
    app.SavePicture("instances_clear");
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([this] { return Record().dayCnt == 1; }));
    EXPECT_GT(mine.info->exp(), exp);
    EXPECT_EQ(mine.info->food(), food) << "provisions are for those who march";
    EXPECT_GT(mine.info->silver(), silver);
    EXPECT_EQ(Record().totalCnt, 1);
    app.Step(60);
    app.SavePicture("instances_cleared");

    constexpr int oldGeneralsLesson = 4700013, potionForExperts = 3000397;
    // This clearing goes straight to the server, and the reward is looked up in the reply, not in
    // the player's goods.
    const Reply cleared = Ask("/instance/autoClearInstance", {{"instanceId", oldGeneralsLesson}});
    const JsonObject rewards = cleared.body().Object("rewardSet");
    EXPECT_TRUE(std::ranges::any_of(rewards.Array("items"), [](const JsonObject item) {
        return item.Get("itemID", 0) == potionForExperts;
    })) << "the heroes' level counts without a battle, too";
}

TEST_F(InstancesTest, AnInstanceInATownsPlaceBringsTheTown) {
    constexpr int firstHunt = 4700015, village = 4500002;
    // The village is taken away first; otherwise owning it at the end would prove nothing.
    Ask("/test/loseTown", {{"townId", village}});
    ASSERT_FALSE((*mine.towns)[village]->IsOwnTerritory());
    const Reply found = Ask("/strategy/findOpponent", {{"townId", village}, {"renew", false}});
    // Gives the client a prepared siege of the village. Without it, the later check that the
    // village is not under attack would hold from the start.
    ASSERT_TRUE(mine.towns->DeserializeMatchUp(found.packet().Object("myData").Object("matchUp")));
    // Makes the instance known to the server as a new one before its battle is asked for.
    Ask("/instance/checkInstances",
        {{"newInsts", std::string("[4700015]")}, {"cooltimeInsts", std::string("[]")}, {"forcibly", false}});
    EXPECT_TRUE(Ask("/instance/instanceBattleStart", {{"instID", firstHunt}}).success());
    Ask("/instance/instanceBattleEnd", {{"instID", firstHunt}, {"isWin", true}, {"data", std::string("{}")}});
    EXPECT_TRUE((*mine.towns)[village]->IsOwnTerritory());
    EXPECT_FALSE((*mine.towns)[village]->isUnderAttack()) << "the siege that was prepared is no more";
    EXPECT_TRUE(UserDataUtil::CheckTutorialMatchPreset(4500006))
        << "the next village is held by a few bandits";
}

TEST_F(InstancesTest, ARepeatedInstanceIsPlayedByTheComputer) {
    Enter();
    Tap("Tabbuttons/tab_02");
    Tap("Categories/Grid/4790003");
    Tap("Right/BottomBtn/BtnEnter");
    // The options are opened for the picture only and closed again; the run itself is started in
    // code below.
    Tap("Right/BottomBtn/BtnGoBattleRepeat");
    app.SavePicture("instances_run_options");
    Press("PopupInstanceRun/Close");
    // The heroes have nothing to learn any more in that instance, so the run goes to the silver mine.
    InstanceRun::instance().Start(InstanceRun::Type::Consecutive, *Rows<Instance>()[silverMine], {});
    March();
    ASSERT_TRUE(SeesBattle());
    app.Step(60);
    app.SavePicture("instances_run");
    EXPECT_TRUE(runningBattle.entrustBattle) << "the computer plays the battle";
    End(true);
    // End has waited until the serial was 0, so another value can only belong to a new battle. The
    // run's count is 2 by then.
    ASSERT_TRUE(app.WaitUntil([this] { return battle.battleSrl != 0; })) << "the next battle has begun";
    EXPECT_EQ(InstanceRun::instance().count(), 2);
    ASSERT_TRUE(SeesBattle());
    app.Step(60);
    // Stopping asks for confirmation, and afterwards both the run and the computer's lead must be
    // off.
    Press("BattleSequence/Bar/Stop");
    Answer("2btn/btn_yes");
    EXPECT_FALSE(InstanceRun::IsOn());
    EXPECT_FALSE(runningBattle.entrustBattle);
}

TEST_F(InstancesTest, ARunEndsWhenItsDeckLeadsElsewhere) {
    Enter();
    InstanceRun::instance().Start(InstanceRun::Type::Consecutive, *Rows<Instance>()[silverMine], {});
    // The run is already on while its deck waits for heroes, and nobody marches in this test.
    ASSERT_TRUE(app.WaitUntil([this] { return app.stage().Find("UI Root/Battle_Deck"); }));
    EXPECT_TRUE(InstanceRun::IsOn());
    Util::GoToScenario(4110001, EnumData::ScenarioModeLevel::Normal);  // as a treasure's tooltip does
    EXPECT_FALSE(InstanceRun::IsOn());
}

TEST_F(InstancesTest, ARestingRunAsksForGoldWhereItCanBeAnswered) {
    Enter();
    InstanceRun::instance().Start(InstanceRun::Type::Consecutive, *Rows<Instance>()[silverMine], {});
    March();
    ASSERT_TRUE(SeesBattle());
    // Has to come before the battle ends, so that the run finds tired heroes and no gold when it
    // looks for the next battle.
    Ask("/test/exhaust", {});
    End(true);
    // A rest longer than zero means that the run is waiting for the heroes and has not ended.
    ASSERT_TRUE(app.WaitUntil([] { return InstanceRun::instance().rest() > TimeSpan(); }));
    const auto stop = [this](const char* button) {
        Press("BattleSequence/Bar/Stop");
        Press(std::string("Common_popup_btn4/Bg/3btn/") + button);
    };
    stop("btn_3");  // the heroes could recover for gold, which the player doesn't have
    app.SavePicture("instances_run_rest");
    Answer("2btn/btn_yes");
    // No further question may be left open, and a refusal for want of gold must not end the run.
    EXPECT_FALSE(IsOnRoot("Common_popup_btn2"));
    EXPECT_TRUE(InstanceRun::IsOn());
    stop("btn_2");
    EXPECT_FALSE(InstanceRun::IsOn());
}

TEST_F(InstancesTest, TheInstancesOfAProvinceArePlayedInARow) {
    Ask("/test/uniteProvinces", {});
    Enter();
    Tap("BottomButtons/Btn_Sequence");
    app.SavePicture("instances_delegate");
    // An option that costs gold asks first, and so does the one that chooses where to go on.
    const auto isOn = [this](const char* option) {
        return app.Get(std::string("UI Root/PopupInstanceRun/") + option).Get<engine::Toggle>()->value();
    };
    // Saying no to the price has to leave the option off, although its toggle was pressed.
    Press("PopupInstanceRun/Energy");
    Answer("2btn/btn_cancel");
    EXPECT_FALSE(isOn("Energy"));
    Press("PopupInstanceRun/Move");
    Press("Common_popup_btn4/Bg/3btn/btn_3");
    EXPECT_TRUE(isOn("Move"));
    EXPECT_EQ(UserOptions::instance().autoInstanceMoveStateType, EnumData::AutoMoveStateType::Right);
    Press("PopupInstanceRun/BtnStart");
    March();
    ASSERT_TRUE(SeesBattle());
    // Read before the first battle ends, because the run changes this id when it moves on.
    const int first = WorldMapControlFlow::instance().controlInstanceId;
    // The battle already under way is the first of the three. The third victory uses up the day's
    // visits, so the battle that begins after it must belong to another instance.
    for (int i = 0; i < 3; ++i) {  // each instance is open three times a day
        End(true);
        ASSERT_TRUE(app.WaitUntil([this] { return battle.battleSrl != 0; })) << "the next battle has begun";
        ASSERT_TRUE(SeesBattle());
    }
    EXPECT_NE(WorldMapControlFlow::instance().controlInstanceId, first);
    EXPECT_TRUE(InstanceRun::IsOn());
    End(false);
    app.Step(100);
    app.SavePicture("instances_run_lost");
    EXPECT_FALSE(InstanceRun::IsOn()) << "a lost battle ends the run";
}

TEST_F(InstancesTest, AnExpeditionClearsInstances) {
    Ask("/test/uniteProvinces", {});
    Enter();
    Tap("BottomButtons/Btn_EventAllAutoClear");
    app.SavePicture("instances_expedition");
    Press("Popup_InstanceExpedition/BtnConfirm");
    March(4);
    ASSERT_TRUE(app.WaitUntil([this] { return app.stage().Find("UI Root/Popup_InstanceExpedition"); }));
    app.Step(60);
    app.SavePicture("instances_expedition_out");
    // Asks the player's data afresh at each call, so it can serve as a condition to wait for.
    const auto state = [] { return MyUserData::instance().instanceExpedition->GetExpeditionStateType(); };
    EXPECT_EQ(state(), EnumData::ExpeditionStateType::Expedition);
    const auto& go = app.Get("UI Root/PanelInstanceLobby/Right/BottomBtn/BtnGoBattle");
    // A red part below 1 means that the button is drawn darker than its full colour.
    EXPECT_LT(go.Get<engine::Widget>()->color().r, 1) << "incidents are left to the heroes who are out";
    // With the heroes out, the same button calls them back. After the yes, the state has to return
    // to Enable before they can be sent again.
    Press("Popup_InstanceExpedition/BtnConfirm");
    Answer("2btn/btn_yes");
    EXPECT_TRUE(app.WaitUntil([&] { return state() == EnumData::ExpeditionStateType::Enable; }));
    app.Step(60);
    Press("Popup_InstanceExpedition/BtnConfirm");
    March(4);
    ASSERT_TRUE(app.WaitUntil([this] { return app.stage().Find("UI Root/Popup_InstanceExpedition"); }));
    app.Step(60);
    Press("Popup_InstanceExpedition/BtnConfirm");  // calls the heroes back, who come home by themselves
    // The expedition ends on the server while the question about calling it back is still open, so
    // the yes below comes too late to cancel it.
    Ask("/test/endExpedition", {});
    app.Step(5);
    app.Tap("Common_popup_btn2/Bg/2btn/btn_yes");
    // Only a few steps, so that the picture shows the progress before the reward covers it.
    app.Step(4);
    app.SavePicture("instances_progress");
    ASSERT_TRUE(app.WaitUntil([this] { return app.stage().Find("UI Root/Popup_AutoClearReward"); }));
    app.SavePicture("instances_expedition_back");
    // Two expeditions set out, yet the count is 1: the one that was called back has cleared
    // nothing here.
    EXPECT_EQ((*mine.instances)[4700001]->dayCnt, 1);
}

TEST(InstancePages, OnlySomeCategoriesChangeWithTheDay) {
    // The two rows differ in id and category only and have the same weekday, so different counts
    // can come only from how the category is treated.
    const KnownPlayer player{{"Instances",
                              "id:int\teventType:int\tspecialType:int\tweekday:int\tcountry:int\n"
                              "1\t1\t4790002\t0\t11111\n2\t1\t4790009\t0\t11111"}};
    const auto count = [](int category) {
        return InstancePages::Get({.Mode = EnumData::EventType::Special, .CategoryId = category})
            .instances.size();
    };
    EXPECT_EQ(count(InstancePages::silverMines), 0);
    EXPECT_EQ(count(4790009), 1);
}
