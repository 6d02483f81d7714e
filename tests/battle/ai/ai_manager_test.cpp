/*
 * Plays turns with the computer in command and checks who acts when. Entrusted places the units,
 * and Start hooks a recorder into onActionChanged, sets whose turn it is and sets the flow going.
 * PlayTurn then steps the app until the turn counter has left 0, after which course holds the
 * names in the order in which the units finished. Where an enemy is present, the order is checked
 * by the start of course only, since the enemy may have acted by then too.
 */
#include "battle/ai/ai_manager.h"

#include <gtest/gtest.h>

#include "battle/flow/ai_turns.h"
#include "battle/flow/control_flow.h"
#include "support/computer_battle.h"

using EnumData::Conditions;
using Zorvik::UnitSide;

namespace {

// The player leaves everything to the computer.
struct Entrusted : ComputerBattle {
    using ComputerBattle::ComputerBattle;
    UnitData& Add(const std::string& name, IntVector2 at, UnitSide side = UnitSide::OWN) {
        UnitData& unit = ComputerBattle::Add(name, at, side);
        unit.userUnit().aiType = 1;
        return unit;
    }
    void Start(bool isEntrusted = true) {
        // The recorder has to be in place before the flow starts, or the first units could be
        // missing from course. Only changes that leave the unit with a completed action are
        // written down.
        TroopMan::instance().onActionChanged.Add([this](UnitData& unit, EnumData::UnitActionChangeReason) {
            if (unit.isCompleteAction()) course += unit.nickName + ' ';
        });
        runningBattle.currentTurnOwner = UnitSide::OWN;
        runningBattle.entrustBattle = isEntrusted;
        flow.InitializeTurn();
        flow.BattleStart();
        flow.StartFlow();
    }
    void PlayTurn() {
        EXPECT_TRUE(app.StepUntil([] { return runningBattle.currentTurn > 0; })) << course;
    }
    ControlFlow& flow = ControlFlow::instance();
    std::string course;  // the units that have acted, in that order
};

const ComputerBattle::Weights fighter{{"cMinAtk", 30}, {"cAtk", 100}, {"cDefeat", 60},
                                      {"cDef", 25},    {"cDst", 3},   {"cDistance", 2}};

}  // namespace

TEST(AiManager, PlaysBothSidesUntilOneHasLost) {
    // A fixed seed lets the fight draw the same random numbers on each run.
    RandomGenerater::SetSeed(1);
    Entrusted battle(fighter);
    battle.Add("a", {1, 1});
    battle.Add("b", {1, 3});
    battle.Add("c", {1, 5});
    battle.Add("x", {8, 2}, UnitSide::ENEMY);
    battle.Add("y", {8, 4}, UnitSide::ENEMY);
    battle.Start();
    const auto hasLost = [](UnitSide side) { return TroopMan::instance().GetAliveUnitCnt(side) == 0; };
    // The wait ends when either side has nobody left, so a defeat of the own side gets past it and
    // is caught by the next check.
    EXPECT_TRUE(battle.app.StepUntil([&] { return hasLost(UnitSide::OWN) || hasLost(UnitSide::ENEMY); }))
        << battle.course;
    EXPECT_TRUE(hasLost(UnitSide::ENEMY)) << "three against two: " << battle.course;
}

TEST(AiManager, LetsUnitsInTheWayGoFirst) {
    Entrusted battle(fighter);
    // In a single row nobody can walk round another. behind is added first, yet before stands
    // between it and the enemy and has to act first, so the order of adding doesn't decide.
    battle.SetField({"1111"});
    battle.Add("behind", {0, 0});
    battle.Add("before", {1, 0});
    battle.Add("enemy", {2, 0}, UnitSide::ENEMY);
    battle.Start();
    battle.PlayTurn();
    EXPECT_TRUE(battle.course.starts_with("before behind ")) << battle.course;
}

TEST(AiManager, GoesFromNeighbourToNeighbourAndHelpsTheWeakFirst) {
    // The negative weight makes walking a loss, and there is no enemy to walk to. From a it is 3
    // tiles to near, and from there 12 to far. held is only 1 tile from a and was added first, but
    // it can't move and comes last.
    Entrusted battle({{"cMoveCostF", -100}});
    battle.Add("held", {0, 0}).AddUnitCondition(0, ToInt(Conditions::NOMOVE_ID), nullptr);
    battle.Add("a", {1, 0});
    battle.Add("far", {9, 7});
    battle.Add("near", {2, 2});
    battle.Start();
    battle.PlayTurn();
    EXPECT_EQ(battle.course, "a near far held ");
}

TEST(AiManager, FinishesWhatThePlayerHasBegun) {
    Entrusted battle(fighter);
    UnitData& other = battle.Add("other", {0, 3});
    UnitData& moved = battle.Add("moved", {1, 1});
    battle.Add("enemy", {9, 2}, UnitSide::ENEMY);
    battle.Start(false);
    ASSERT_TRUE(battle.app.StepUntil([] { return runningBattle.controlStatus == ControlStatus::IDLE; }));
    // The player's order is under way, with no action completed, when the computer takes over
    // after a single step. moved then has to be finished first, although other was added before
    // it.
    battle.flow.SetControllingUnit(&moved);
    battle.flow.StartRoutine(battle.flow.Move(&moved, {2, 1}));
    battle.app.Step();
    AiTurns::instance().TurnOnAIAtMyTurn();
    battle.PlayTurn();
    EXPECT_TRUE(battle.course.starts_with("moved other ")) << battle.course;
    EXPECT_EQ(moved.gridPos(), IntVector2(2, 1)) << "the unit has walked already";
    EXPECT_NE(other.gridPos(), IntVector2(0, 3));
}

// An event script can make a unit fall before it acts.
TEST(AiManager, GoesOnWhenAUnitFallsBeforeItActs) {
    Entrusted battle(fighter);
    UnitData& victim = battle.Add("victim", {1, 1});
    battle.Add("other", {1, 3});
    battle.Add("enemy", {9, 2}, UnitSide::ENEMY);
    // The points drop to 0 once the unit has been selected but before it acts. Its name in course
    // shows that it is still marked as done, which lets the turn go on to other.
    battle.flow.OnControllingUnitChanged.Add([&] {
        if (battle.flow.controllingUnit() == &victim) battle.SetHp(victim, 0);
    });
    battle.Start();
    battle.PlayTurn();
    EXPECT_TRUE(battle.course.starts_with("victim other ")) << battle.course;
}
