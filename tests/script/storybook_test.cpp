// The first storybook, as newcomers fight through it: whatever the computer wins for them, they can.
#include "battle/effects/effect_integer.h"
#include "battle/field/battle_missions.h"
#include "battle/flow/whole_battle.h"
#include "battle/record/battle_save.h"
#include "battle/units/troop_man.h"
#include "data/kinds.h"
#include "data/tables/missions.h"
#include "data/tables/units.h"
#include "engine/widgets/label.h"
#include "player/goods/user_items.h"
#include "player/land/user_town.h"
#include "player/land/user_towns.h"
#include "player/missions/user_save_flags.h"
#include "player/missions/user_scenarios.h"
#include "script/commands/battle_settings.h"
#include "script/commands/placements.h"
#include "script/show/popup_dialog.h"
#include "script/story_battles.h"
#include "startup/game_flow_controller.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/ui_components.h"

using Zorvik::UnitSide;

namespace {

// Joins the gtest fixture with the helpers for battles. The base logs in while it is built, so a
// test starts with a session, and one player goes through all the battles of a test: heroes, towns
// and open scenarios carry over from one Win to the next.
struct Storybooks : testing::Test, StoryBattles {
    using StoryBattles::StoryBattles;

    // Tries the battle up to ten times, since the later ones are lost every second or third time.
    void Win(int scenarioId, int battlemapID) {
        // The first pass runs whatever isWin() still says of an earlier battle; the later ones run
        // only after a defeat. Without the test for tries == 0, a Win that follows a won battle
        // would fight nothing and pass.
        for (int tries = 0; tries < 10 && (tries == 0 || !battle.isWin()); ++tries) {
            Begin(scenarioId, battlemapID);
            Fight();
        }
        EXPECT_TRUE(battle.isWin());
    }

    // Has a unit fall while a hero of the player acts.
    static void Strike(int unitId) {
        // Both units must be on the field already, since at(0) takes the first one found for each
        // id.
        const UnitData& actor = *TroopMan::instance().GetUnitID2Units(1100004).at(0);
        UnitData& unit = *TroopMan::instance().GetUnitID2Units(unitId).at(0);
        // The blow is as large as what is left: with 120 hit points the effect gets -120.
        const int hp = unit.userUnit().res()[EnumData::UnitResType::HP];
        std::make_shared<EffectHP>(nullptr, actor, unit, -hp, EffectHP::Kind{})->Apply();
    }
    // Makes the unit fall within an action of the player's: selects hero 1100004 by a tap on his
    // tile, waits until no script runs, strikes, and ends his action with the confirm button. The
    // player must have the turn, and the hero must be able to act. A failed ASSERT leaves only
    // this function, so the caller goes on.
    void Fell(int unitId) {
        player.TapTile(TroopMan::instance().GetUnitID2Units(1100004).at(0)->gridPos());
        app.Step(60);
        ASSERT_TRUE(player.ReadUntil([] { return !runningScript.isRunning; }));
        app.Step(20);
        Strike(unitId);
        app.Tap("UI Root/BattleHud/Buttons/BtnConfirm");
    }
};
struct FirstStorybook : Storybooks {
    FirstStorybook() : Storybooks("30002") {}
};
struct AllStorybooks : Storybooks {
    // The comma operator sets the variable before the base is built, because the login happens in
    // the base's constructor; the body of this one would be too late. It is unset afterwards, so
    // that later tests in the same process don't begin as lords.
    AllStorybooks() : Storybooks((::setenv("CLIENT_BEGINNING", "lord", 1), "20007")) {
        ::unsetenv("CLIENT_BEGINNING");
    }
};

}  // namespace

// Who bears the sign of the chief decides the battle.
TEST(SampleBattles, HaveOneChiefEach) {
    const SampleData data;
    const TestApplication app;
    for (const BattleMap& map : Rows<BattleMap>()) {
        EventScenes script;
        // A map whose script can't be read is passed over here, not reported.
        if (!XmlImporter::Import(map.eventScript, script)) continue;
        const auto infos = EventScenario::Find<EventCmd0x45>(script);
        // Only the first of these commands is looked at. Without one, or with 0 in valor_1, there
        // is no chief to count.
        if (infos.empty() || infos[0]->valor_1 == 0) continue;
        const auto enemies = EventScenario::Find<EventCmd0x47>(script);
        // None is accepted as well as one. Two enemies placed with the chief's unit id would fail,
        // since the id alone couldn't tell which of them decides the battle.
        EXPECT_LE(std::ranges::count(enemies, infos[0]->enemyUnitID,
                                     [](const EventCmd0x47* enemy) { return enemy->unitInfo.unitID; }),
                  1)
            << map.eventScript;
    }
}

TEST_F(FirstStorybook, IsWonByNewcomers) {
    // The battles build on each other, so their order matters: heroes is how many the player has
    // after each one, 4 after the first and 6 after the second, up to 8 after the fourth and the
    // fifth.
    const struct {
        int scenarioId, battlemapID, heroes;
    } battles[] = {{4110001, 4000001, 4},
                   {4110002, 4000002, 6},
                   {4110003, 4000003, 7},
                   {4110004, 4000004, 8},
                   {4110005, 4000005, 8}};
    for (const auto& [scenarioId, battlemapID, heroes] : battles) {
        SCOPED_TRACE(scenarioId);
        Win(scenarioId, battlemapID);
        // Turns count from 0, so 3 means that the fourth one was reached.
        EXPECT_GE(runningBattle.currentTurn, 3) << "the battle took some turns";
        EXPECT_EQ(mine.units->size(), heroes) << "all heroes who have joined are there";
    }
    EXPECT_TRUE((*mine.towns)[4500003]->IsOwnTerritory()) << "the first town is the player's";

    // The next storybooks, on both ways of the second.
    battle.storybookId = 6100002;
    Win(4110011, 4000006);
    Win(4110012, 4000007);
    Win(4110013, 4000009);
    // Begin sets the scenario and the map but leaves the storybook as it is, so each change of
    // book is made by hand.
    battle.storybookId = 6100003;
    // Sending doesn't wait for the answer. The book's first scenario, 4110021, has to show up in
    // the player's data before its battle can begin.
    HttpRequest::Send("/storybook/purchaseStorybook", {{"storybookId", battle.storybookId}});
    ASSERT_TRUE(app.WaitUntil([this] { return (*mine.scenarios)[4110021] != nullptr; }));
    Win(4110021, 4000008);
    // Checked at the very end, when the stories have brought whom they can. Rows without a ticket
    // don't matter here.
    for (const UnitTreeNode& node : Rows<UnitTreeNode>())
        EXPECT_FALSE(node.ticketID > 0 && mine.units->HaveUnit(node.getId))
            << "stories bring nobody for whom newcomers have a ticket";
}

TEST_F(AllStorybooks, AreToldToTheirEnds) {
    // Reads each scenario of the table without fighting. Storybook and scenario are set before the
    // scene is loaded, and no scenario needs the one before it to be won.
    for (const Scenario& scenario : Rows<Scenario>()) {
        SCOPED_TRACE(scenario.eventScript);
        battle.storybookId = scenario.StorybookId;
        battle.scenarioId = scenario.id;
        app.LoadScene("ScenarioMap");
        // The script has to be seen running first. Otherwise the condition below could hold before
        // anybody has spoken.
        ASSERT_TRUE(app.StepUntil([] { return runningScript.isRunning; }));
        const auto isOver = [&] {
            // An ending leaves for the stage selection by itself. Other scenarios stay on the map,
            // and are over only when the script has stopped and the buttons are there.
            return Util::IsEnding(scenario.id)
                       ? app.activeScene() == "StageSelect"
                       : !runningScript.isRunning &&
                             UIComponents::instance().IsActiveInHierarchy("ScenarioButtons");
        };
        EXPECT_TRUE(app.WaitUntil([&] { return player.ReadUntil(isOver, 1); })) << "the player can read on";
        // The title is looked at for one scenario only; the others are done when they have been
        // read.
        if (scenario.id != 4110002) continue;
        EXPECT_EQ(app.Get("UI Root/ScenarioTitle/Sub").Get<engine::Label>()->text(), "붉은 고개")
            << "the title names the next battle";
        app.SavePicture("story_lobby");
    }
}

TEST_F(AllStorybooks, AreWonByLords) {
    const auto isOpen = [](int scenarioId) {
        return Util::IsAvailableScenario(scenarioId, EnumData::ScenarioModeLevel::Normal);
    };
    // Puts the flag back to 1 before the battle. It is called for both ways, and without this the
    // value that the first battle left above 5 would let the second check pass by itself.
    const auto winAndMeetTheOtherLord = [&](int scenarioId, int battlemapID) {
        HttpRequest::Send("/saveflag/save", {{"flagID", Ids::taxTutorial}, {"saveValue", 1}});
        Win(scenarioId, battlemapID);
        EXPECT_GT(mine.saveflags->GetSaveFlagValue(Ids::taxTutorial), 5)
            << "he can be recruited, whichever way was taken";
    };
    battle.storybookId = 6100002;
    Win(4110011, 4000006);
    // PlayToEnd taps the first choice of every question, which here is the answer with an army. It
    // opens 4110012 and leaves 4110013 closed.
    EXPECT_TRUE(isOpen(4110012)) << "an answer with an army leads to the way of the sword";
    EXPECT_FALSE(isOpen(4110013));
    winAndMeetTheOtherLord(4110012, 4000007);
    // This one was closed after the first battle. Begin doesn't ask whether a scenario is open, so
    // both ways can be fought by the same player.
    winAndMeetTheOtherLord(4110013, 4000009);
    battle.storybookId = 6100003;
    Win(4110021, 4000008);
}

TEST_F(FirstStorybook, GoesOnWhereABattleWasLeft) {
    Begin(4110001, 4000001);
    // Plays on into the second turn, number 1, so that a battle begun anew, at turn 0, can't be
    // taken for one that goes on.
    ASSERT_TRUE(player.PlayUntil([&] { return runningBattle.currentTurn == 1 && player.IsTurn(); }));
    // Lists the tiles in the order of allUnitData, so the comparison further down also notices
    // units that come back in another order.
    const auto places = [] {
        std::vector<IntVector2> all;
        for (const UnitData* const unit : TroopMan::instance().allUnitData()) all.push_back(unit->gridPos());
        return all;
    };
    const auto before = places();
    battle.ClearInfo(false);
    // With both ids at 0, the 4110001 expected after the resumption can only come from the save,
    // not from what Begin has set.
    battle.battlemapID = battle.scenarioId = 0;

    const auto popup = [&] { return app.stage().FindComponent<PanelPopup2Buttons>(); };
    // Leaves the battle, has the game look for a saved one and waits for its question. The popup's
    // class serves other questions too, so the title has to match. Taps are of use only once the
    // input is open again, hence the last wait.
    const auto ask = [&] {
        app.LoadScene("StageSelect");  // any scene without a battle
        app.Step(60);
        GameFlowController::instance().DoLogic(GameFlow::NodeType::GFCheckSavedGameExist);
        ASSERT_TRUE(app.StepUntil([&] { return popup() && popup()->title() == "전투 재개"; }));
        app.Step(30);
        EXPECT_TRUE(app.WaitUntil(Util::GetInputState)) << "the battle's own requests still run";
    };
    ask();
    app.SavePicture("battle_resume");
    app.Tap("2btn/btn_yes");
    // The name of the scene alone doesn't mean that the battle is ready; the load indicator has to
    // be gone as well.
    ASSERT_TRUE(app.WaitUntil(
        [&] { return app.activeScene() == "BattleMap" && !ZorvikLoadIndicator::instance().isLoading(); }));
    ASSERT_TRUE(player.ReadUntil(player.IsTurn)) << "the battle's first words are said again";
    EXPECT_EQ(battle.scenarioId, 4110001);
    EXPECT_EQ(runningBattle.currentTurn, 1);
    EXPECT_EQ(places(), before);

    // Asks a second time to try the other answer. The back key must leave the question standing;
    // only the cancel button gives the battle up, which clears the serial and leaves no valid
    // save.
    ask();
    popup()->OnBackKey();
    app.Step(10);
    ASSERT_TRUE(popup()) << "the back key doesn't throw a battle away";
    app.Tap("2btn/btn_cancel");
    EXPECT_TRUE(app.WaitUntil([&] { return app.activeScene() == "WorldMap"; }));
    EXPECT_EQ(battle.battleSrl, 0U) << "the next battle has a serial of its own";
    EXPECT_FALSE(BattleRecorder::Manager::ValidateSaveFile()) << "the battle can't be resumed any more";
}

// Somebody still speaks when the player is cut off. The heroes' food is paid, and isn't paid again.
TEST_F(FirstStorybook, ABattleLeftInItsOpeningBeginsAnew) {
    Begin(4110001, 4000001);
    // Serial and save arrive independently of the opening talk, so both are awaited. The next line
    // makes sure that the battle proper hasn't begun, or the test would look at another case.
    ASSERT_TRUE(app.WaitUntil([&] { return battle.battleSrl != 0 && !SavedBy(app).empty(); }));
    ASSERT_FALSE(runningBattle.isBattleStart);
    // The files are copied now and written back after the scene has been left. So the client finds
    // them as they were at this moment, whatever leaving the scene does to them.
    const Files save = SavedBy(app);
    app.LoadScene("StageSelect");
    app.Step(30);
    for (const auto& [name, content] : save) ASSERT_TRUE(app.files().Write(name, content));
    // The settings are read from the save before the scene is loaded, since the scene starts from
    // them.
    ASSERT_TRUE(BattleRecorder::Manager::ValidateSaveFile() && BattleRecorder::Manager::LoadBattleSetting());
    ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
    ASSERT_TRUE(player.ReadUntil(player.IsTurn, 300));
    // A battle left in its opening comes back at its first turn.
    EXPECT_EQ(runningBattle.currentTurn, 0);
}

// The lord falls in the player's own turn, first in one that the computer plays: each rescue leads to a next
// action of the player's.
TEST_F(AllStorybooks, GoOnAfterARescueFromDefeat) {
    constexpr int lord = 1100001, guest = 1100020;
    // isAlive holds this by reference. It is changed to the guest for the second battle, so that
    // pay waits for the unit that has really fallen there.
    int fallen = lord;
    Begin(4110001, 4000001);
    ASSERT_TRUE(player.ReadUntil(player.IsTurn, 300));
    // The computer first plays the whole of turn 0. It is turned on again for turn 1, where the
    // lord is struck as soon as one unit of the player's has acted, in the middle of the
    // computer's work.
    AiTurns::instance().TurnOnAIAtMyTurn();
    ASSERT_TRUE(player.ReadUntil([&] { return runningBattle.currentTurn == 1 && player.IsTurn(); }, 2000));
    AiTurns::instance().TurnOnAIAtMyTurn();
    ASSERT_TRUE(app.StepUntil(
        [] {
            return std::ranges::any_of(TroopMan::instance().GetUnitsBySide(UnitSide::OWN),
                                       &UnitData::isCompleteAction);
        },
        2000));
    Strike(lord);
    const auto question = [&] { return app.stage().FindComponent<PanelPopup4Buttons>(); };
    const auto isAlive = [&] { return TroopMan::instance().GetUnitID2Units(fallen).at(0)->isAlive(); };
    // Waits for the question of the defeat, then tries to get past it with Escape and with a tap
    // into the corner. It must still be there before the button for the wanted way is tapped.
    const auto choose = [&](const char* way) {
        ASSERT_TRUE(player.ReadUntil([&] { return question() != nullptr; }));
        app.Step(30);
        app.PressKey(engine::Key::Escape);
        app.Tap(engine::Vec2{5, 5});
        app.Step(30);
        ASSERT_TRUE(question()) << "only its buttons answer";
        app.SavePicture("defeat_" + std::string(way));
        app.Tap(*question()->Part("4btn/" + std::string(way)));
        app.Step(30);
    };
    // Says yes to the price and waits until the fallen unit lives and the script rests. Without
    // that wait the next step could meet the battle half restored.
    const auto pay = [&] {
        ASSERT_TRUE(app.StepUntil([&] { return app.stage().Find("Common_popup_btn2") != nullptr; }));
        app.Step(30);
        app.Tap("UI Root/Common_popup_btn2/Bg/2btn/btn_yes");
        ASSERT_TRUE(app.WaitUntil([&] { return isAlive() && !runningScript.isRunning; }));
    };
    choose("btn_1");
    app.SavePicture("defeat_undo");
    app.Tap("UI Root/TurnUnDo1ActionPanel/BtnUndo");
    pay();
    ASSERT_TRUE(app.WaitUntil(player.IsTurn));
    // The computer was still playing this turn when the lord fell. A hundred steps would show
    // whether it takes up its work again after the rescue.
    app.Step(100);
    ASSERT_TRUE(player.IsTurn()) << "the computer doesn't go on with the turn";
    Fell(lord);
    // The second way ends at turn 0 with no unit of the player's having acted.
    choose("btn_2");
    pay();
    ASSERT_TRUE(app.WaitUntil(player.IsTurn));
    EXPECT_EQ(runningBattle.currentTurn, 0);
    EXPECT_TRUE(std::ranges::none_of(TroopMan::instance().GetUnitsBySide(UnitSide::OWN),
                                     &UnitData::isCompleteAction));
    // Now the limit of turns brings the defeat, not a blow: with a limit of 0 the tap on the hero
    // is enough. The lord is alive all along, so pay waits only for the script.
    runningBattle.originalTurnLimitation = 0;
    player.TapTile(TroopMan::instance().GetUnitID2Units(1100004).at(0)->gridPos());
    choose("btn_3");
    pay();
    // The hero tapped before the question is still the selected one, and the player goes on from
    // there.
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::SELECT_UNIT);
    EXPECT_FALSE(runningBattle.isEndBattle);

    // Where a guest has to be guarded, the same ways lead out.
    Begin(4110004, 4000004);
    ASSERT_TRUE(player.ReadUntil(player.IsTurn, 300));
    fallen = guest;
    Fell(guest);
    choose("btn_1");
    app.Tap("UI Root/TurnUnDo1ActionPanel/BtnUndo");
    pay();
    EXPECT_TRUE(app.WaitUntil(player.IsTurn));
    EXPECT_FALSE(runningBattle.isEndBattle);
}

// Who was sent away comes along when the battle is fought again and answered otherwise.
TEST_F(FirstStorybook, AnswersHoldUntilTheBattleIsFoughtAgain) {
    constexpr int chief = 1100120, hunter = 1100019, hunt = 4110004;
    constexpr int archer = 1100006, key = 3050001;
    // Fights one battle the short way, by felling the chief, and gives the same answer to every
    // question on the way out. The answer is the index of the choice, from 0.
    const auto win = [&](int scenarioId, int battlemapID, int answer) {
        Begin(scenarioId, battlemapID);
        ASSERT_TRUE(player.ReadUntil(player.IsTurn, 300));
        TroopMan::instance().GetUnitID2Units(archer).at(0)->SetGridPos({16, 10});  // where the loot is hidden
        Fell(chief);
        // At most 200 rounds of 15 steps, so a battle that doesn't end fails at the wait below
        // instead of hanging the test.
        for (int taps = 0; taps < 200 && !runningBattle.isEndBattle; ++taps) {
            app.Step(15);
            EXPECT_FALSE(app.stage().FindComponent<PopUpDialog>() &&
                         TroopMan::instance().GetUnitID2Units(chief).at(0)->isActive())
                << "he leaves before others speak";
            const engine::Object* const choices = app.stage().Find("PopUpSelectWindow/Choices");
            // A question with too few choices isn't answered: for answer 1 and a single choice the
            // tap goes to the middle of the screen instead, as it does for plain talk.
            if (choices && choices->childCount() > answer)
                app.Tap(*choices->Child(answer));
            else if (runningScript.isRunning)
                app.Tap(engine::Vec2{640, 300});
        }
        ASSERT_TRUE(app.WaitUntil([this] { return battle.battleSrl == 0; }));
    };
    const auto isOpen = [] { return Util::IsAvailableScenario(hunt, EnumData::ScenarioModeLevel::Normal); };
    win(4110001, 4000001, 0);
    // The count is taken before the loot is found. With 2 keys here, 3 are expected after the
    // first visit and still 3 after the second.
    const int keys = mine.items->GetItemCount(key);
    win(4110002, 4000002, 1);
    EXPECT_EQ(mine.items->GetItemCount(key), keys + 1);
    EXPECT_FALSE(mine.units->HaveUnit(hunter));
    EXPECT_FALSE(isOpen());
    // The same battle with the other answer: the hunter joins and his scenario opens. The third
    // visit gives the first answer again and must close nothing.
    win(4110002, 4000002, 0);
    EXPECT_TRUE(mine.units->HaveUnit(hunter));
    EXPECT_EQ(mine.items->GetItemCount(key), keys + 1) << "loot is found once";
    EXPECT_TRUE(isOpen());
    win(4110002, 4000002, 1);
    EXPECT_TRUE(isOpen()) << "nobody asks about a hero who has joined";
}

TEST_F(FirstStorybook, WhoeverLeavesABattleAsItEndsCanGoOn) {
    Begin(4110001, 4000001);
    ASSERT_TRUE(player.ReadUntil(player.IsTurn, 300));
    Fell(1100120);
    ASSERT_TRUE(player.ReadUntil([] { return runningBattle.isEndBattle; }, 200));
    app.Step(3);
    // Shows that the player is cut off at a moment when the input is locked. Without this the last
    // check would prove nothing, since it is about the lock being released.
    EXPECT_FALSE(Util::GetInputState());
    ZorvikLoadIndicator::instance().LoadScene("StageSelect");
    EXPECT_TRUE(
        app.WaitUntil([this] { return app.activeScene() == "StageSelect" && Util::GetInputState(); }));
}

// The state of the battle, and what its script and its missions make of it.
static std::string ToldState() {
    // Everything goes into one text, so two states compare as strings and a failure shows what
    // differs. Variables at 0 are left out, so one never set and one set back to 0 look alike.
    const EventScenario& script = EventScenario::instance();
    std::string text = WholeBattle::State();
    text += Format("\nmenu {0} limit {1} to win {2} to lose {3}", runningScript.isMenuOn,
                   runningBattle.turnLimitation(), runningScript.winCondition, runningScript.loseCondition);
    for (int i = 0; i < EventScenario::maxLocalVarCount; ++i)
        if (const int value = script.GetVariable(i)) text += Format("\nvariable {0} is {1}", i, value);
    for (const BattleMission& mission : BattleMissions::instance().missions())
        text += Format("\nmission {0}: {1} {2} {3}", mission.row->id, mission.state.count,
                       mission.state.success, mission.state.fail);
    return text;
}

// Plays the shortest battle; with STORIES_OF_A_NIGHT=1 all battles, with a scenario's id that one. Some of
// the saves are what a client finds that was killed while a unit acted, the enemy had its turn, or somebody
// spoke.
TEST_F(AllStorybooks, GoOnAlikeAfterABattleWasLeftOrTakenBack) {
    const char* const night = std::getenv("STORIES_OF_A_NIGHT");
    // Text that isn't a number becomes 0, which matches no battle, so nothing is played then.
    const int wanted = night ? std::atoi(night) : 4110001;
    // Asking also acts: it sets the main script to fast forward whenever it finds it running at
    // normal speed. A battle that is over counts as ready too, so callers have to look at
    // isEndBattle themselves.
    const auto isReady = [&] {
        if (runningScript.isRunningMain && !runningScript.isFastForwardProcess)
            EventScenario::instance().SetFastForward(true);
        return runningBattle.isEndBattle || (player.IsTurn() && runningBattle.canTouchUnits);
    };
    // Lets the computer play one turn of the player's and waits for the next. The seed is given
    // before the computer acts.
    const auto playTurn = [&](int seed) {
        WholeBattle::TryLuck(seed);
        const int turn = runningBattle.currentTurn;
        AiTurns::instance().TurnOnAIAtMyTurn();
        ASSERT_TRUE(player.ReadUntil(
            [&] { return runningBattle.isEndBattle || (runningBattle.currentTurn > turn && isReady()); },
            2000));
    };
    const std::pair<int, int> battles[] = {{4110001, 4000001}, {4110002, 4000002}, {4110003, 4000003},
                                           {4110004, 4000004}, {4110005, 4000005}, {4110011, 4000006},
                                           {4110012, 4000007}, {4110013, 4000009}, {4110021, 4000008}};
    for (const auto& [scenarioId, mapId] : battles) {
        if (wanted != 1 && scenarioId != wanted) continue;
        SCOPED_TRACE(scenarioId);
        // By ranges of ids: 4110005 belongs to 6100001, 4110013 to 6100002 and 4110021 to 6100003.
        battle.storybookId = scenarioId < 4110011 ? 6100001 : scenarioId < 4110021 ? 6100002 : 6100003;
        app.LoadScene("StageSelect");
        app.Step(30);
        // What battles change at once, as the server knows it: experience of weapons and armour, supplies.
        std::map<UserUnit*, std::pair<int, int>> experience;
        for (const auto& hero : *mine.units) experience[hero.get()] = {hero->weapon_exp(), hero->armor_exp()};
        std::map<std::shared_ptr<UserItem>, int> supplies;
        for (const auto& pile : mine.items->GetConsumables()) supplies[pile] = pile->count;
        Begin(scenarioId, mapId);
        ASSERT_TRUE(player.ReadUntil(isReady, 300));
        std::vector<std::string> states{ToldState()};
        std::vector<std::pair<std::string, Files>> saves;
        // Pairs each save with the state it should lead to. In the player's turn that is the
        // present state. In another side's turn it is the one last noted in the player's turn,
        // because the battle goes on from there. The pointer lets the handler keep this text
        // between calls.
        ControlFlow::instance().OnStatusChanged.Add(
            [&, decision = std::make_shared<std::string>(ToldState())](ControlStatus status) {
                if (status != ControlStatus::IDLE || runningBattle.isEndBattle) return;
                if (runningBattle.currentTurnOwner == UnitSide::OWN) *decision = ToldState();
                saves.push_back({*decision, SavedBy(app)});
            });
        // Plays up to three turns. The number is only the seed, not the turn of the battle.
        for (int turn = 2; turn < 5 && !runningBattle.isEndBattle; ++turn) {
            playTurn(turn);
            if (!runningBattle.isEndBattle) states.push_back(ToldState());
        }
        // The list is emptied here, since the handler stays attached and adds further saves while
        // turns are taken back and battles go on.
        const auto killed = std::exchange(saves, {});
        if (!runningBattle.isEndBattle)
            for (std::size_t back = states.size() - 1; back-- > 0;) {
                // Walks from the newest state to the oldest. With four states back starts at 3,
                // and the condition lowers it before use, so states 2, 1 and 0 are compared, one
                // for each turn taken back.
                BattleRecorder::Manager::RevertOneTurn();
                ASSERT_TRUE(player.ReadUntil(isReady, 300));
                ExpectState(ToldState(), states[back], "taken back");
            }
        // By day at most three saves are tried: of 20, the step is 7 and the saves are 19, 12 and
        // 5. At night it is every fifth.
        const std::size_t step = night ? 5 : killed.size() / 3 + 1;
        // The index is unsigned. Going below 0 wraps to a huge number, which ends the loop, and an
        // empty list ends it at once in the same way.
        for (std::size_t i = killed.size() - 1; i < killed.size(); i -= step) {
            app.LoadScene("StageSelect");
            app.Step(30);
            // A client that starts anew would get these from the server. Here the same process
            // goes on, so they are put back by hand before the save is loaded, or they would count
            // twice.
            for (const auto& [hero, pieces] : experience) {
                hero->SetPieceExp(UserUnit::EquipSlot::Weapon, pieces.first);
                hero->SetPieceExp(UserUnit::EquipSlot::Armor, pieces.second);
            }
            for (const auto& [pile, count] : supplies) pile->count = count;
            for (const auto& [name, content] : killed[i].second)
                ASSERT_TRUE(app.files().Write(name, content));
            ASSERT_TRUE(BattleRecorder::Manager::ValidateSaveFile());
            ASSERT_TRUE(BattleRecorder::Manager::LoadBattleSetting());
            ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
            ASSERT_TRUE(app.WaitUntil([&] { return app.activeScene() == "BattleMap"; }));
            ASSERT_TRUE(player.ReadUntil(isReady, 300));
            ExpectState(ToldState(), killed[i].first, Format("gone on with save {0}", i));
        }
    }
    RandomGenerater::ClearList();
}
