// The road of a conqueror who has come far: he looks at a town, takes it, and arranges how his own is
// defended.
#include "world/recon/recon_controller.h"

#include "battle/battle_timer.h"
#include "battle/deck/battle_deck.h"
#include "battle/hud/popup_finish.h"
#include "battle/units/troop_man.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/restart.h"
#include "core/zorvik_load_indicator.h"
#include "data/job_util.h"
#include "data/tables/battle_maps.h"
#include "data/tables/jobs.h"
#include "data/tables/map_objects.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "engine/device/preferences.h"
#include "engine/drawing/camera.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/units/user_units.h"
#include "player/user_options.h"
#include "server/game_server.h"
#include "support/battle_player.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/ui_components.h"
#include "world/entered_world_map.h"
#include "world/map/world_map_control_flow.h"
#include "world/recon/panel_sham_battle.h"

using EnumData::BattleMode;
using Zorvik::UnitSide;

namespace {

struct Recon : EnteredWorldMap {
    // The base class is already constructed at this point, so the variable can only affect what is
    // started later.
    Recon() { ::setenv("CLIENT_BEGINNING", "lord", 1); }
    ~Recon() override {
        ::unsetenv("CLIENT_BEGINNING");
        // The environment and the list of random numbers belong to the process and would otherwise
        // reach into the next test.
        RandomGenerater::ClearList();
    }
    // Finds the first border castle that is the player's own or, with false, somebody else's. The
    // result can be null, so callers have to check it before they use its id.
    std::shared_ptr<UserTown> FindTown(bool isOwn) {
        return player.towns->First([&](const UserTown& town) {
            return town.isCastle() && town.IsOwnTerritory() == isOwn && player.towns->IsBorder(town.id);
        });
    }
    void WaitForScene(const std::string& name) {
        ASSERT_TRUE(app.WaitUntil([&] { return app.activeScene() == name; })) << name;
        // The scene's name can change before loading has ended, so both are waited for. A failed
        // ASSERT leaves only this helper, and the calling test goes on.
        ASSERT_TRUE(app.WaitUntil([] { return !ZorvikLoadIndicator::instance().isLoading(); })) << name;
        app.Step(30);
    }
    void Tap(const std::string& path) {
        EXPECT_TRUE(app.WaitUntil([] { return Util::GetInputState(); })) << "a request is on its way";
        app.Tap("UI Root/" + path);
    }
    // Expects an open line-up with heroes in it, and returns when the player can give orders. The
    // waits follow the start of a battle: the scene, the server's number for it, the title, and
    // the end of the opening script.
    void GoToBattle() {
        Tap("Battle_Deck/BtnGoBattle");
        ASSERT_TRUE(AnswerUntil([this] { return app.activeScene() == "BattleMap"; }));
        // A battleSrl of 0 means that no battle is known. The tests below wait for the same 0 to
        // learn that a battle has ended.
        ASSERT_TRUE(app.WaitUntil([this] { return battle.battleSrl != 0; })) << "the server knows of it";
        ASSERT_TRUE(app.WaitUntil([this] { return app.stage().Find("UI Root/WorldBattleTitle"); }));
        app.Step(30);
        app.SavePicture("siege_title");
        ASSERT_TRUE(app.WaitUntil([] { return runningBattle.isUserMode() && !runningScript.isRunning; }));
    }
    static std::size_t CountUnits(UnitSide side) { return TroopMan::instance().GetUnitsBySide(side).size(); }

    SceneDataPipe& battle = SceneDataPipe::instance();
    WorldMapControlFlow& flow = WorldMapControlFlow::instance();
};

}  // namespace

TEST(CastleTowers, AreNeverFewerAtAHigherLevel) {
    const SampleData data;
    constexpr int highest = 10;
    for (const Tower& row : Rows<Tower>()) {
        // The row one level higher within the same grade, or null if the table has none.
        const Tower* const next = Rows<Tower>().First([&](const Tower& each) {
            return each.castleGrade == row.castleGrade && each.castleLv == row.castleLv + 1;
        });
        // Level 10 has no successor and passes at once. Below it a missing next row fails just
        // like one with fewer towers, so the levels of a grade may have no gaps.
        EXPECT_TRUE(row.castleLv == highest || (next && next->tower.size() >= row.tower.size())) << row.id;
    }
}

// Whoever attacks has to strike down all towers, and each blow does its class's fixed damage.
TEST(CastleTowers, CanBeFelledInTime) {
    const SampleData data;
    constexpr int heroes = 6, highestLevel = 75, infantry = 1210002;
    // The map of the first town in the table stands for all when the turns are counted.
    const int turns = Rows<BattleMap>()[Rows<Town>().begin()->battleMap]->turn;
    for (const Tower& row : Rows<Tower>()) {
        int hp = 0;
        for (const int id : row.tower) {
            const Unit& tower = *Rows<Unit>()[id];
            // Takes the towers at level 75: with 1000 hp at the start and 20 more for each level,
            // one tower would count 1000 + 75 * 20 = 2500.
            hp += tower.hp + highestLevel * Rows<Job>()[Util::GetJobId(tower.jobType, 1)]->hpPlus;
        }
        // Only three quarters of the possible damage are counted, which leaves some blows for the
        // way and for other targets. With 100 damage a blow and 20 turns, six heroes reach 6 * 100
        // * 20 * 3 / 4 = 9000. The division comes last so that rounding hardly matters.
        EXPECT_LT(hp, heroes * Rows<JobType>()[infantry]->dmgToObj * turns * 3 / 4) << row.id;
    }
}

TEST_F(Recon, ATownIsLookedAtAttackedAndTaken) {
    Enter("lord");
    const auto town = FindTown(false);
    ASSERT_TRUE(town);
    // The flow needs the town before ReconTown is called. The id is kept because the town is
    // looked up again after the siege.
    const int townId = flow.controlTownId = town->id;
    flow.ReconTown();
    WaitForScene("Recon");
    app.SavePicture("recon_attack");
    EXPECT_EQ(ReconController::instance()->curReconState(), ReconController::ReconState::Atk);
    EXPECT_GE(CountUnits(UnitSide::ENEMY), 7U) << "five heroes and the garrison defend the town";

    const UnitData& enemy = *TroopMan::instance().GetUnitsBySide(UnitSide::ENEMY)[0];
    // Goes from the grid over the world to the screen, so the tap hits the unit wherever the
    // camera stands.
    app.Tap(
        engine::Camera::Main()->WorldToScreen(CoordinateSystem::convertGridPosToWorldPos(enemy.gridPos())));
    app.Step(30);
    app.SavePicture("recon_enemy");
    EXPECT_TRUE(UIComponents::instance().IsActiveSelf("UnitInfo")) << "scouts tell about the unit";

    UserOptions& options = UserOptions::instance();
    options.multiBattleEnabled = true;
    // Sets the limit to 0 and keeps the old value, which is put back below. The options are shared
    // by the whole client, so the rest of the siege would otherwise run with the changed ones.
    const int limit = std::exchange(options.multiBattleTryLimit, 0);
    Tap("Recon/BattleArrange_Attack/BtnChangeMatching");
    app.Step(10);
    EXPECT_FALSE(app.stage().FindComponent<PanelPopupBase>())
        << "without opponents left today no payment is asked for";
    options.multiBattleEnabled = false;
    options.multiBattleTryLimit = limit;

    Tap("Recon/BattleArrange_Attack/BtnAttack");
    app.Step(30);
    Tap("Battle_Deck/BottomButtons/BtnAutoAssign");
    app.SavePicture("recon_deck");
    Tap("Battle_Deck/BottomButtons/BtnRecon");  // shows where the heroes will stand
    app.Step(30);
    app.SavePicture("recon_picked");
    EXPECT_EQ(CountUnits(UnitSide::OWN), 6U);
    app.PressKey(engine::Key::Escape);  // back to the line-up
    app.Step(30);
    GoToBattle();
    app.Step(60);
    app.SavePicture("siege_begins");
    EXPECT_EQ(CountUnits(UnitSide::OWN), 6U);

    // Calls the victory panel directly instead of fighting the siege to its end. What follows is
    // the ordinary way: the server is told, and battleSrl falls back to 0.
    UIComponents::instance().Item("VictoryPanel")->Get<PopupFinish>()->ShowFinishPanel(true);
    ASSERT_TRUE(app.WaitUntil([this] { return battle.battleSrl == 0; }))
        << "the server knows of the battle's end";
    app.Step(150);
    app.SavePicture("siege_won");
    ASSERT_TRUE(app.stage().Find("UI Root/SelectGovernor")) << "the player is asked for a mayor";
    EXPECT_TRUE((*player.towns)[townId]->IsOwnTerritory());
    EXPECT_NE((*player.towns)[townId]->mayorUnitId, 0) << "a hero governs the town until the player chooses";

    // The appointment needs free input, and the taunt popup is expected only after it.
    ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
    Tap("SelectGovernor/Appoint");
    EXPECT_FALSE((*player.towns)[townId]->isUnderAttack()) << "the new town can be managed at once";
    ASSERT_TRUE(app.WaitUntil([this] { return app.stage().Find("UI Root/Popup_Provoke"); }));
    app.Step(20);
    app.SavePicture("siege_taunt");
    app.Tap(engine::Vec2{60, 360});  // a hasty tap doesn't close it
    app.Step(20);
    Tap("Popup_Provoke/BtnSort");
    app.Step(10);
    app.SavePicture("siege_taunts");
    Tap("Popup_Provoke/List/Scroll View/Grid/2");
    app.Step(10);
    Tap("Popup_Provoke/BtnSend");
    ASSERT_TRUE(app.WaitUntil([this] { return !app.stage().Find("UI Root/Popup_Provoke"); }));
    app.Step(30);
    // The condition does the tapping itself and repeats it until the map is there. The button is
    // looked for each time, because it may not be shown yet or may be gone already.
    ASSERT_TRUE(app.WaitUntil([this] {  // a tap is lost while the server is being asked
        if (Util::GetInputState() &&
            app.stage().Find("UI Root/VictoryPanel/Finish_Siege/BottomMenu/BtnClose"))
            Tap("VictoryPanel/Finish_Siege/BottomMenu/BtnClose");
        return app.activeScene() == "WorldMap";
    }));
    WaitForScene("WorldMap");
}

// The client is lost in the middle of a siege, comes back some minutes later, and the siege goes on.
TEST_F(Recon, ASiegeGoesOnWhereItWasLeft) {
    Enter("lord");
    // The restarted client has to find the same player again without anybody typing, so the
    // account is stored beforehand.
    for (const char* const key : {ClientConst::STORED_UID_KEY, "LOCAL_ACCOUNT"})
        app.preferences().SetText(key, "20001");
    app.preferences().SetBool("LOCAL_ACCOUNT_LOGGED_IN", true);
    const auto town = FindTown(false);
    ASSERT_TRUE(town);
    flow.controlTownId = town->id;
    flow.ReconTown();
    WaitForScene("Recon");
    Tap("Recon/BattleArrange_Attack/BtnAttack");
    app.Step(30);
    Tap("Battle_Deck/BottomButtons/BtnAutoAssign");
    GoToBattle();
    BattlePlayer general(app);
    ASSERT_TRUE(general.ReadUntil(general.IsTurn));
    UnitData& first = *TroopMan::instance().GetUnitsBySide(UnitSide::OWN)[0];
    general.Act(first);
    // The hero's action must be complete and the turn back with the player. Otherwise units could
    // still be moving when their places are noted.
    ASSERT_TRUE(app.WaitUntil([&] { return first.isCompleteAction() && general.IsTurn(); }));
    // Lists the places in the order of the units, so the comparison after the restart also fails
    // if the units come back in another order.
    const auto places = [] {
        std::vector<IntVector2> all;
        for (const UnitData* const unit : TroopMan::instance().allUnitData()) all.push_back(unit->gridPos());
        return all;
    };
    const auto before = places();
    const std::uint64_t srl = battle.battleSrl;

    constexpr int minutes = 10;
    // The time passes in the server's world, which keeps running while the client restarts.
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromMinutes(minutes)); });
    Util::Restart();
    ASSERT_TRUE(app.WaitUntil([&] { return app.activeScene() == "Login"; }));
    // Answers yes to each question on the way back, until the battle is shown and it is the
    // player's turn.
    ASSERT_TRUE(app.WaitUntil([&] {
        const auto* const question = app.stage().FindComponent<PanelPopup2Buttons>();
        if (question && Util::GetInputState()) {
            app.Step(30);
            app.SavePicture("siege_resume");
            app.Tap(*question->Part("2btn/btn_yes"));
        }
        return app.activeScene() == "BattleMap" && general.IsTurn();
    })) << app.activeScene();
    app.Step(60);
    app.SavePicture("siege_again");
    // The same number shows that the old siege was taken up and no new one begun.
    EXPECT_EQ(TheBattle().battleSrl, srl);
    EXPECT_EQ(places(), before);
    EXPECT_FALSE(runningBattle.isEndBattle);
    ASSERT_TRUE(BattleTimer::Shown());
    // A siege has 30 minutes. After 10 of them (30 - 10) * 60 = 1200 seconds should be left, and
    // 60 more or less are allowed for the time the test itself takes.
    EXPECT_NEAR(BattleTimer::Shown()->remainSec(), (30 - minutes) * 60, 60);
}

TEST_F(Recon, TheDefenceOfACastleIsArranged) {
    Enter("lord");
    const auto town = FindTown(true);
    ASSERT_TRUE(town);
    flow.controlTownId = town->id;
    // The mode is set before the scene changes, so that the scene opens for arranging a defence
    // and not for an attack.
    battle.SetBattleMode(BattleMode::DefenseDeck);
    WorldMapControlFlow::ChangeScene("Recon", false);
    WaitForScene("Recon");
    // Counted before heroes are placed, so that the five defenders can be told from what already
    // stands there.
    const std::size_t towers = CountUnits(UnitSide::OWN);

    Tap("Recon/BattleArrange_Defense/BtnDefense");
    app.Step(30);
    Tap("Battle_Deck/BottomButtons/BtnAutoAssign");
    Tap("Battle_Deck/BtnConfirm");
    ASSERT_TRUE(AnswerUntil([&] { return player.defenseDecks->GetNumUnitsIn(town->id) > 0; }));
    app.Step(30);
    app.SavePicture("recon_defence");
    EXPECT_EQ(CountUnits(UnitSide::OWN), towers + 5);
    // Copies the place of the last unit, which the change of route must move.
    const IntVector2 before = TroopMan::instance().GetUnitsBySide(UnitSide::OWN).back()->gridPos();

    Tap("Recon/BattleArrange_Defense/Routes/B");
    ASSERT_TRUE(
        app.WaitUntil([&] { return (*player.towns)[town->id]->tacticType == EnumData::TacticsType::B; }));
    app.Step(30);
    app.SavePicture("recon_defence_b");
    EXPECT_EQ(CountUnits(UnitSide::OWN), towers + 5) << "no unit was placed twice";
    EXPECT_NE(TroopMan::instance().GetUnitsBySide(UnitSide::OWN).back()->gridPos(), before);
}

// A practice battle costs nobody a town, and gives the castle from which it was fought a rest.
TEST_F(Recon, APracticeBattleBringsScore) {
    Enter("lord");
    constexpr int lastWeeks = 6500104;  // Rewards id
    // The reward is written on the server. The client learns of it only when the panel is opened,
    // hence the wait below.
    app.server().Visit(
        [&](World& world) { world.Of(player.info->uid).ChangeUser()["shamReward"] = lastWeeks; });
    PanelShamBattle::Show();
    ASSERT_TRUE(app.WaitUntil([&] { return player.info->shamReward != 0; }));
    app.Step(20);
    app.SavePicture("sham_reward");
    const int fame = player.info->fame();
    Tap("PanelShamBattle/Reward/BtnTake");
    // The list of castles comes up once the reward has been taken.
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("UI Root/PanelShamBattle/List") != nullptr; }));
    EXPECT_GT(player.info->fame(), fame);
    app.Step(20);
    app.SavePicture("sham_panel");
    const int townId = player.towns->GetMyCastleIDs()[0];
    Tap("PanelShamBattle/List/Scroll View/Grid/" + std::to_string(townId) + "/BtnStart");
    WaitForScene("Recon");
    app.SavePicture("sham_recon");
    ASSERT_TRUE(ReconController::instance());
    EXPECT_EQ(ReconController::instance()->curReconState(), ReconController::ReconState::Atk);
    Tap("Recon/BattleArrange_Attack/BtnAttack");
    app.Step(30);
    Tap("Battle_Deck/BottomButtons/BtnAutoAssign");
    GoToBattle();
    UIComponents::instance().Item("VictoryPanel")->Get<PopupFinish>()->ShowFinishPanel(true);
    ASSERT_TRUE(app.WaitUntil([this] { return battle.battleSrl == 0; }));
    app.Step(150);
    app.SavePicture("sham_won");
    EXPECT_EQ(player.info->shamPoint, 100);
    EXPECT_TRUE((*player.towns)[townId]->isOnCoolTime());
}
