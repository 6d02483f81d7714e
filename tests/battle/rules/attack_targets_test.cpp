/*
 * Checks which enemies can be taken from two sides, what an attack is expected to do, and from
 * which tile an enemy can be reached. The answers depend on the shared state of the running battle
 * as well as on the places of the units, so the tests change control status, turn order and undo
 * count between the same questions.
 */
#include "battle/rules/attack_targets.h"

#include <gtest/gtest.h>

#include "battle/flow/unit_turn_order.h"
#include "battle/rules/attack_rules.h"
#include "core/battle/running_battle.h"
#include "support/sample_battle.h"

using Zorvik::UnitSide;
using namespace UnitCommonFunc;
using Units = std::vector<UnitData*>;

TEST(AttackTargets, PincersNeedSomebodyWhoStillActs) {
    SampleBattle battle;
    UnitData& a = battle.Add("a", {3, 4});
    UnitData& b = battle.Add("b", {5, 4});
    UnitData& thief = battle.Add("thief", {4, 4}, UnitSide::ENEMY);
    battle.Add("alone", {3, 3}, UnitSide::ENEMY);
    runningBattle.controlStatus = ControlStatus::MOVED;
    // The thief stands in one row between a and b. The other enemy is next to a as well, but
    // nobody stands on its far side.
    EXPECT_EQ(GetPincerableUnits(a, a.gridPos()), (Units{&thief}));
    EXPECT_TRUE(IsPincerableAround(a));
    a.SetGridPos({7, 7});
    EXPECT_FALSE(IsAvailablePincer(a, {3, 4})) << "a has moved, and stands elsewhere";
    runningBattle.controlStatus = ControlStatus::SELECT_UNIT;
    EXPECT_TRUE(IsAvailablePincer(a, {3, 4})) << "a could still move to 3, 4";

    runningBattle.isOrderedUnitTurn = true;
    UnitTurns().unitTurnOrder = {&b, &thief, &a};
    // The index points into the order b, thief, a: at 2 the turn of b is over, at 0 it has just
    // come.
    UnitTurns().SetCurrentUnitIdx(2);
    EXPECT_FALSE(IsAvailablePincer(a, {3, 4})) << "b had its turn";
    UnitTurns().SetCurrentUnitIdx(0);
    EXPECT_TRUE(IsAvailablePincer(a, {3, 4}));
}

TEST(AttackTargets, ShowWhatAnAttackWouldComeTo) {
    SampleBattle battle;
    UnitData& a = battle.Add("a", {3, 4});
    UnitData& thief = battle.Add("thief", {4, 4}, UnitSide::ENEMY);
    const auto expect = [&] {
        return GetExpectAtkInfo(a, thief, thief, EnumData::AttackType::normalAttack, 1, 0, false);
    };
    EXPECT_EQ(expect().atkPct, 85);
    EXPECT_EQ(expect().relation, ExpectDmg::ExpectRelation::Normal);
    // dmgPct is a share of the greatest hit points, so multiplying it by them gives the raw damage
    // again.
    EXPECT_FLOAT_EQ(
        expect().dmgPct * static_cast<float>(thief.userUnit().maxRes()[EnumData::UnitResType::HP]),
        static_cast<float>(GetRawAttackDamage({.attacker = a, .defender = thief})));
    runningBattle.usedUndoActionCountByTurn = 3;
    EXPECT_EQ(expect().atkPct, 95) << "no chance reaches 100";

    EXPECT_FALSE(GetMoveAndAttackable(a, {{0, 0}, {1, 0}}));
    // Only 4, 3 lies beside the thief at 4, 4, so it is chosen although it isn't first in the
    // list.
    const auto found = GetMoveAndAttackable(a, {{0, 0}, {4, 3}, {1, 0}});
    ASSERT_TRUE(found);
    EXPECT_EQ(found->from, IntVector2(4, 3));
    EXPECT_EQ(found->target, &thief);
}
