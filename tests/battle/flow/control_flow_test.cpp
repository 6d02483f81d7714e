/*
 * Drives whole turns through ControlFlow and checks how they pass between the sides, what is
 * counted and recorded, and how a state is brought back. TurnsBattle starts the flow, lets a unit
 * act and waits for the player; meanwhile its course notes the side that takes over, with the
 * turn's number ahead of it where a new turn begins. The flow, runningBattle and the history are
 * shared, and a listener that is to see the start of a battle has to be added before Start.
 */
#include "battle/flow/control_flow.h"

#include "battle/effects/effect_integer.h"
#include "battle/effects/effect_turn.h"
#include "battle/flow/player_deeds.h"
#include "battle/flow/turns_battle.h"
#include "battle/passives/counters.h"
#include "battle/record/undo.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_common_missions.h"
#include "script/commands/placements.h"

using EnumData::Conditions;
using EnumData::spAction;
using EnumData::UnitResType;
using Zorvik::UnitSide;

TEST(ControlFlow, GoesFromSideToSide) {
    TurnsBattle battle;
    UnitData& a = battle.Add("a", {1, 1});
    UnitData& b = battle.Add("b", {1, 3});
    battle.Add("ally", {3, 3}, UnitSide::ALLY);
    battle.Add("enemy", {8, 3}, UnitSide::ENEMY);
    battle.Start();
    EXPECT_EQ(battle.course, "0 OWN ");
    EXPECT_TRUE(runningBattle.isUserMode());

    battle.Act(a);
    EXPECT_EQ(battle.course, "0 OWN ") << "b can still act";
    EXPECT_EQ(runningBattle.ownerActionCount, 1);
    EXPECT_EQ(battle.flow.GetActionCount().done, 1);
    // Of the four units in the field three make up the total.
    EXPECT_EQ(battle.flow.GetActionCount().total, 3);
    battle.Act(b);
    EXPECT_EQ(battle.course, "0 OWN ALLY ENEMY 1 OWN ");
    EXPECT_FALSE(a.isCompleteAction());
    EXPECT_EQ(runningBattle.ownerActionCount, 0);
    EXPECT_EQ(BattleRecorder::Manager::history.turns.size(), 2u);
}

TEST(ControlFlow, BeginsWithTheEnemyWhereTheyAreFirst) {
    TurnsBattle battle;
    battle.Add("a", {1, 1});
    battle.Add("enemy", {8, 3}, UnitSide::ENEMY);
    EXPECT_TRUE(battle.flow.IsPriorTurn(UnitSide::ALLY));
    EXPECT_FALSE(battle.flow.IsPriorTurn(UnitSide::ENEMY));
    battle.Start();
    // Changed after the start, so the course has OWN first. AvailableTurnSide then begins with
    // ENEMY, and OWN follows without a new number, as it's still turn 0.
    runningBattle.isOwnGroupFirst = false;
    EXPECT_TRUE(battle.flow.IsPriorTurn(UnitSide::ENEMY));
    battle.flow.AvailableTurnSide();
    battle.WaitForPlayer();
    EXPECT_EQ(battle.course, "0 OWN ENEMY OWN ");
}

TEST(ControlFlow, PassesTheTurnWhenAScriptWantsIt) {
    TurnsBattle battle;
    UnitData& a = battle.Add("a", {1, 1});
    UnitData& b = battle.Add("b", {1, 3});
    battle.Add("enemy", {8, 3}, UnitSide::ENEMY);
    battle.Start();
    battle.flow.SetPendingTurnSide(UnitSide::OWN);
    battle.Act(a);
    EXPECT_EQ(battle.course, "0 OWN ") << "no unit had acted yet";
    battle.flow.SetPendingTurnSide(UnitSide::OWN);
    // b is the last to act, which would lead to ENEMY; the pending side skips it, and turn 1
    // begins with OWN.
    battle.Act(b);
    EXPECT_EQ(battle.course, "0 OWN 1 OWN ");
}

// Event scripts bring reinforcements in the middle of a turn.
TEST(ControlFlow, ReinforcementsDontHoldUpTheTurn) {
    TurnsBattle battle;
    struct Reinforcement final : PlacementCmd {
        explicit Reinforcement(TurnsBattle& battle) : battle(battle) {}
        UnitData* Place() override { return &battle.Add("late", {8, 5}, UnitSide::ENEMY); }
        TurnsBattle& battle;
    } reinforcement(battle);
    UnitData& a = battle.Add("a", {1, 1});
    battle.Add("enemy", {8, 3}, UnitSide::ENEMY);
    // With a second enemy still to act, the first one's completion lies in the middle of the
    // enemy's turn.
    battle.Add("second enemy", {8, 1}, UnitSide::ENEMY);
    bool hasCome = false;
    battle.flow.OnUnitActionCompleted.Add([&] {
        // The side is asked first: were exchange called for a's completion, hasCome would be set
        // before the enemy's turn and nobody would come.
        if (runningBattle.currentTurnOwner == UnitSide::ENEMY && !std::exchange(hasCome, true))
            reinforcement._Apply();
    });
    battle.Start();
    battle.Act(a);
    EXPECT_TRUE(hasCome);
    EXPECT_EQ(battle.course, "0 OWN ENEMY 1 OWN ");
}

TEST(ControlFlow, UnitsSufferAsTheirTurnBegins) {
    TurnsBattle battle(
        {}, {{"Tiles", SampleBattle::Sheet("id:int hp:int mp:int setCondition:text effectRate:text\n"
                                           "1 0 0 . .\n2 20 0 2100038 50\n3 -20 0 . .")}});
    battle.SetField({"1231", "1111"});
    UnitData& poisoned = battle.Add("poisoned", {0, 0});
    UnitData& healed = battle.Add("healed", {1, 0});
    UnitData& hurt = battle.Add("hurt", {2, 0});
    UnitData& dying = battle.Add("dying", {3, 0});
    // Read before the turn's losses, and used for hurt as well, since the units are added alike.
    const int most = battle.Hp(poisoned);
    poisoned.AddUnitCondition(0, ToInt(Conditions::POISON_ID), nullptr);
    healed.userUnit().res().Set(UnitResType::HP, 100);
    dying.userUnit().res().Set(UnitResType::HP, 0);
    // 49 lies just below the effectRate of 50, so tile 2 sets its condition.
    battle.Draw({49});
    battle.Start();
    EXPECT_EQ(battle.Hp(poisoned), most - most / 10);
    // The tile's 20 becomes 20 + 2 = 22, on top of the 100 set above; the loss on tile 3 grows to
    // 22 in the same way.
    EXPECT_EQ(battle.Hp(healed), 122) << "healing brings a tenth more at level 10";
    EXPECT_TRUE(healed.HasConditions(Conditions::BLEEDING));
    EXPECT_EQ(battle.Hp(hurt), most - 22);
    EXPECT_TRUE(dying.isComa());

    battle.Act(poisoned);
    EXPECT_FALSE(dying.isActive()) << "fallen units leave after each action";
}

// Records go by whose turn it is, and an undone turn begins anew.
TEST(ControlFlow, TurnsAreRecordedFromTheirStart) {
    TurnsBattle battle;
    UnitData& a = battle.Add("a", {1, 1});
    UnitData& enemy = battle.Add("enemy", {8, 3}, UnitSide::ENEMY);
    enemy.AddUnitCondition(0, ToInt(Conditions::POISON_ID), nullptr);
    battle.Start();
    battle.Act(a);
    const int hp = battle.Hp(enemy);
    bool hasActed = false, hasBegun = false;
    for (const auto& action : BattleRecorder::Manager::history.turns[0]->actions) {
        // The poison's loss has to be recorded after the enemy's turn has begun. An
        // EffectTurnOwner counts only once a unit has acted, so one from the start of the player's
        // own turn isn't taken for it.
        hasActed |= dynamic_cast<BattleRecorder::UnitActionComplete*>(action.get()) != nullptr;
        hasBegun |= hasActed && dynamic_cast<EffectTurnOwner*>(action.get());
        if (dynamic_cast<EffectHP*>(action.get())) EXPECT_TRUE(hasBegun);
    }
    BattleRecorder::Manager::RevertOneTurn();
    battle.WaitForPlayer();
    EXPECT_EQ(runningBattle.currentTurn, 0);
    EXPECT_FALSE(a.isCompleteAction());
    // The poison's loss is taken back as well, since it belongs to turn 0.
    EXPECT_GT(battle.Hp(enemy), hp);
    battle.Act(a);
    EXPECT_EQ(battle.Hp(enemy), hp) << "the undone blow hits again with the same damage";
}

// The player takes the turn back while an action still has its consequences.
TEST(ControlFlow, ATurnThatBeginsAnewIsntDisturbed) {
    TurnsBattle battle;
    UnitData& a = battle.Add("a", {1, 1});
    UnitData& b = battle.Add("b", {1, 3});
    battle.Add("enemy", {8, 3}, UnitSide::ENEMY);
    battle.Start();
    battle.Act(a);
    battle.Act(b);
    int idle = 0;
    battle.flow.OnStatusChanged.Add([&](ControlStatus status) { idle += status == ControlStatus::IDLE; });
    // Sets the consequences of an action going, and the turn is taken back before they're through.
    // If they ran on, they could tell a second IDLE or leave a complete, hence the further steps
    // below.
    battle.flow.UnitActionCompleted(a);
    BattleRecorder::Manager::RevertOneTurn();
    battle.WaitForPlayer();
    battle.app.Step(5);
    EXPECT_EQ(idle, 1) << "the status is told when the turn has begun";
    EXPECT_FALSE(a.isCompleteAction());
}

TEST(ControlFlow, LetsPassivesBeginAndCount) {
    TurnsBattle battle({spAction::ANGER, spAction::ATK_DEFENCT, spAction::WHEELS_UP});
    UnitData& a = battle.Add("a", {1, 1});
    UnitData& b = battle.Add("b", {1, 3});
    battle.Add("enemy", {8, 3}, UnitSide::ENEMY);
    battle.Give(a, spAction::ANGER);
    battle.Give(b, spAction::ATK_DEFENCT);
    battle.Start();
    EXPECT_TRUE(a.HasConditions(Conditions::ANGER_ID));
    b.Get(spAction::ATK_DEFENCT)->SetIntState("m_hitCount", 2);
    SpActionBase& wheels = battle.Give(a, spAction::WHEELS_UP, 10);
    PassiveCounters::SetMoveSteps(a, 3);
    // 3 steps times the value 10.
    EXPECT_EQ(a.OnGetCalculatedInt(spAction::WHEELS_UP, 0), 30);
    battle.Act(a);
    EXPECT_EQ(wheels.IntState("m_moveStepCnt"), 0);
    // a's action empties its own step count but not b's hits; these are gone when b has acted and
    // the turn has passed on.
    EXPECT_EQ(b.Get(spAction::ATK_DEFENCT)->IntState("m_hitCount"), 2);
    battle.Act(b);
    EXPECT_EQ(b.Get(spAction::ATK_DEFENCT)->IntState("m_hitCount"), 0);
}

// When a passive keeps the only unit that could act from acting, the turn ends while it begins.
TEST(ControlFlow, ATurnCanEndAsItBegins) {
    TurnsBattle battle({spAction::CHECK_ACTION});
    UnitData& a = battle.Add("a", {1, 1});
    UnitData& enemy = battle.Add("enemy", {1, 2}, UnitSide::ENEMY);
    battle.Give(enemy, spAction::CHECK_ACTION);
    int done = 0, idle = 0;
    battle.flow.OnUnitActionCompleted.Add([&] { ++done; });
    battle.flow.OnStatusChanged.Add([&](ControlStatus status) { idle += status == ControlStatus::IDLE; });
    battle.flow.OnTurnOwnerChanged.Add([&] {
        // Takes a away from the enemy beside it, so that the passive doesn't hold it again in turn
        // 1.
        if (runningBattle.currentTurnOwner == UnitSide::ENEMY) a.SetGridPos({6, 6});
    });
    battle.Start();
    EXPECT_EQ(battle.course, "0 OWN ENEMY 1 OWN ");
    // One is a's action, completed by the passive, the other is the enemy's.
    EXPECT_EQ(done, 2);
    EXPECT_EQ(idle, 2) << "the status is told for the enemy's turn and the next one";
    EXPECT_FALSE(a.isCompleteAction());
}

TEST(ControlFlow, CountsWhatWasUndone) {
    TurnsBattle battle;
    UnitData& a = battle.Add("a", {1, 1});
    battle.Add("enemy", {8, 3}, UnitSide::ENEMY);
    battle.Start();
    battle.flow.OnRevertAction(2, false);
    battle.flow.OnRevertAction(1, true);
    EXPECT_EQ(runningBattle.used.usedUndoActionCount, 2);
    EXPECT_EQ(runningBattle.usedUndoActionCountByTurn, 2);
    battle.Act(a);
    // a is the player's only unit, so its action ends the turn: the count by turn begins at 0
    // again, that of the battle stays.
    EXPECT_EQ(runningBattle.usedUndoActionCountByTurn, 0);
    EXPECT_EQ(runningBattle.used.usedUndoActionCount, 2);
}

TEST(ControlFlow, ASkillThatWasTakenBackDoesntCount) {
    constexpr auto skill = EnumData::AchievementCheckType::DO_SKILL;
    TurnsBattle battle(
        {},
        {{"CommonMissions", SampleBattle::Sheet("id:int category:int subcategory:int minRank:int maxRank:int "
                                                "checkType:int countVal:int enableClassic:int country:int\n"
                                                "1 1 4 0 99 110 9 1 11111")}});
    battle.Take(R"({"commonMissions":{"upserted":[{"mission_id":1}]}})");
    CommonMissionsDistribution::ClearDefeatUnits();
    UnitData& a = battle.Add("a", {1, 1});
    battle.Add("enemy", {8, 3}, UnitSide::ENEMY);
    battle.Start();
    // Counted before the action, so taking back the turn has to take this deed with it; otherwise
    // the value at the end would be 2.
    PlayerDeeds::Count(skill);
    battle.Act(a);
    BattleRecorder::Manager::RevertOneTurn();
    battle.WaitForPlayer();
    PlayerDeeds::Count(skill);
    // A reference, so it shows what CheckDefeatUnits brings in later.
    const auto& counted = battle.mine.commonMissions->counted();
    EXPECT_TRUE(counted.empty()) << "the battle goes on";
    CommonMissionsDistribution::CheckDefeatUnits();
    // ASSERT ends the test here, since the first element of an empty container can't be read.
    ASSERT_FALSE(counted.empty());
    EXPECT_EQ(counted.begin()->second.value, 1);
}

TEST(ControlFlow, TakesBackStepByStep) {
    using enum ControlStatus;
    TurnsBattle battle({SampleBattle::spAction::DASH_DEF});
    UnitData& a = battle.Add("a", {1, 1});
    battle.Add("enemy", {8, 3}, UnitSide::ENEMY);
    battle.Start();
    ControlFlow& flow = battle.flow;
    flow.SetControllingUnit(&a);
    EXPECT_TRUE(runningBattle.controllingUnit->canUseArtifice);
    EXPECT_FALSE(runningBattle.controllingUnit->canAttack) << "no enemy is near";
    const std::pair<ControlStatus, ControlStatus> steps[] = {
        {MULTI_TARGET_ATK, MOVED},   {ATTACK, SELECT_UNIT}, {ARTIFICE, SELECT_UNIT},
        {USEITEM, SELECT_UNIT},      {PINCER, SELECT_UNIT}, {DOSOMETHING, DOSOMETHING},
        {QUICK_USEITEM, SELECT_UNIT}};
    // The status is set afresh for each pair, so the pairs don't build on each other. DOSOMETHING
    // stays as it is, though OnCancelAction returns true.
    for (const auto& [from, to] : steps) {
        flow.SetControlStatus(from);
        EXPECT_TRUE(flow.OnCancelAction());
        EXPECT_EQ(runningBattle.controlStatus, to) << EnumName(from);
    }
    flow.SetControlSkillId(91);
    flow.SetControlStatus(ARTIFICE);
    flow.SetControlStatus(MULTI_TARGET_ART);
    // Goes all the way back in one call, skill and unit included, which is why SetControllingUnit
    // is needed again below.
    flow.CancelAllAction(true);
    EXPECT_EQ(runningBattle.controlStatus, IDLE);
    EXPECT_EQ(runningBattle.controlSkillId, 0);
    EXPECT_EQ(flow.controllingUnit(), nullptr);

    flow.SetControllingUnit(&a);
    flow.StartRoutine(flow.Move(&a, {2, 1}));
    battle.app.Step();
    // The tile handed over decides: one that isn't the unit's own undoes the move, its own ends
    // the action there.
    flow.OnCancelAction(IntVector2(5, 5));
    EXPECT_EQ(a.gridPos(), IntVector2(1, 1));
    flow.StartRoutine(flow.Move(&a, {2, 1}));
    battle.app.Step();
    flow.OnCancelAction(a.gridPos());
    EXPECT_TRUE(a.isCompleteAction()) << "the unit waits where it has gone";
}
