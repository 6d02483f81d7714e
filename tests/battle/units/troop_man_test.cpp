/*
 * Fills a battle with units of several sides and asks TroopMan for them by index, tile, side and
 * state. Each step builds on the one before: side changes, deactivation, a gate and a finished
 * action shift the counts checked next.
 */
#include "battle/units/troop_man.h"

#include <gtest/gtest.h>

#include "support/sample_battle.h"

using UnitSide = Zorvik::UnitSide;

TEST(TroopMan, KnowsItsUnits) {
    SampleBattle battle;
    TroopMan& troops = TroopMan::instance();
    UnitData& a = battle.Add("a", {1, 1});
    UnitData& b = battle.Add("b", {2, 1}, UnitSide::ENEMY);
    UnitData& c = battle.Add("c", {3, 1}, UnitSide::ENEMYALLY);
    // Add has registered the unit already, so this second call must change nothing.
    troops.RegisterUnit(a);
    EXPECT_EQ(troops.allUnitData(), (TroopMan::Units{&a, &b, &c})) << "each unit is listed once";
    EXPECT_EQ(c.unitIndex, 3u);
    EXPECT_EQ(troops.GetUnitByIndex(2), &b);
    // Indexes start at 1, so 0 finds no unit.
    EXPECT_EQ(troops.GetUnitByIndex(0), nullptr);
    EXPECT_EQ(troops.FindUnitOnGrid({2, 1}), &b);

    troops.ChangeUnitSide(c, UnitSide::ENEMY);
    EXPECT_EQ(troops.GetUnitsBySide(UnitSide::ENEMY), (TroopMan::Units{&b, &c}));
    EXPECT_EQ(troops.GetSideByUserId(c.uid()), UnitSide::ENEMY);
    // An inactive unit still counts as alive but can't be given orders: b and c make 2 alive, c
    // alone is available.
    b.SetActive(false);
    EXPECT_EQ(troops.GetAliveUnitCnt(UnitSide::ENEMY), 2);
    EXPECT_EQ(troops.GetAvailableUnitCnt(UnitSide::ENEMY), 1);

    // A gate and its tiles don't count as living units, and no turn waits for them.
    UnitData& gate = battle.Add("gate", {5, 1}, UnitSide::ENEMY);
    gate.isMapObjectUnit = true;
    troops.Add(std::make_unique<ExtremeUnitData>(gate, IntVector2(1, 0)));
    EXPECT_EQ(troops.GetAliveUnitCnt(UnitSide::ENEMY), 2);
    EXPECT_FALSE(troops.GetTurnCompleted(UnitSide::ENEMY));
    c.userUnit().isCompleteAction = true;
    EXPECT_TRUE(troops.GetTurnCompleted(UnitSide::ENEMY));

    troops.UnregisterUnit(b);
    // The index of a removed unit stays empty; later units don't move up.
    EXPECT_EQ(troops.GetUnitByIndex(2), nullptr);
    EXPECT_EQ(troops.GetUnitBySrl(b.srl()), nullptr);
    EXPECT_EQ(troops.GetUnitTotCount(UnitSide::ENEMY), 3);
}
