/*
 * Checks the order in which the computer's units act, asking for it anew after changes of
 * priority, condition or opponents in the field.
 */
#include "battle/flow/ai_turns.h"

#include <gtest/gtest.h>

#include "support/sample_battle.h"

using EnumData::Conditions;
using Zorvik::UnitSide;

TEST(AiTurns, OrdersUnitsForTheComputer) {
    SampleBattle battle;
    UnitData& a = battle.Add("a", {0, 0}, UnitSide::ENEMY);
    UnitData& b = battle.Add("b", {0, 1}, UnitSide::ENEMY);
    UnitData& c = battle.Add("c", {9, 1}, UnitSide::ENEMY);
    UnitData& d = battle.Add("d", {3, 1}, UnitSide::ENEMY);
    const auto order = [] { return AiTurns::OrderUnitDatasToProcessAi(UnitSide::ENEMY); };
    using Units = AiTurns::Units;
    // The lower value comes first, so d passes a, b and c.
    d.userUnit().aiPriorityCorrect = -1;
    EXPECT_EQ(order(), (Units{&d, &a, &b, &c}));
    d.AddUnitCondition(0, ToInt(Conditions::POISON_ID), nullptr);
    a.AddUnitCondition(0, ToInt(Conditions::CONFUSE_ID), nullptr);
    EXPECT_EQ(order(), (Units{&b, &c, &d, &a})) << "units in a bad condition wait";
    battle.Add("victim", {0, 2});
    EXPECT_EQ(order(), (Units{&b, &c, &d, &a}));
    battle.Add("another", {3, 2});
    EXPECT_EQ(order(), (Units{&d, &a, &b, &c})) << "units that can attack come first in any condition";

    Units units{&a, &c, &d, &b};
    // Works on the list in place: c, far off at x 9, goes to the end, and the others keep their
    // order.
    AiTurns::ReorderAiUnitDatasForNeighbors(units);
    EXPECT_EQ(units, (Units{&a, &d, &b, &c}));
}
