/*
 * Checks the arithmetic of three small groups of numbers. The operators work part by part, and a
 * plain number stands for a group that has it in every part. An index outside the parts reads as 0
 * in TroopStat and RuneStat, whereas GeneralStat answers -1 for a part it doesn't have.
 */
#include "core/battle/troop_stat.h"

#include <gtest/gtest.h>

#include "core/battle/rune_stat.h"

using EnumData::StatType;
using EnumData::UnitStatUpType;
using EnumData::unitType;

TEST(TroopStat, Calculates) {
    const TroopStat stat(5, 7, 3, 3, 3, 4);
    // 2.5 becomes 2 and 3.5 becomes 4.
    EXPECT_EQ(stat * 0.5f, TroopStat(2, 4, 2, 2, 2, 2)) << "halves go to the even number";
    EXPECT_EQ(2 * stat - stat, stat);
    EXPECT_EQ(10 - stat, TroopStat(5, 3, 7, 7, 7, 6));
    EXPECT_FALSE(stat == 3) << "a number equals a stat only in all six parts";
    // Plain int addition would be undefined here; the stat wraps around.
    EXPECT_EQ(TroopStat(INT_MAX) + 1, INT_MIN);
    EXPECT_EQ(TroopStat::Min(stat, 4), TroopStat(4, 4, 3, 3, 3, 4));
    EXPECT_EQ(stat[StatType::MOVE], 4);
    for (const int outside : {6, -1, 100}) EXPECT_EQ(stat[outside], 0);
}

TEST(RuneStat, CalculatesAlike) {
    const RuneStat stat(1, 2, 3, 4, 5, 6, 7);
    EXPECT_EQ(stat * 0.5f, RuneStat(0, 1, 2, 2, 2, 3, 4));
    EXPECT_EQ(10 - stat, RuneStat(9, 8, 7, 6, 5, 4, 3));
    EXPECT_EQ(RuneStat::Max(stat, 4) + RuneStat::Min(stat, 4), stat + 4);
    EXPECT_TRUE(RuneStat() == 0);
    EXPECT_FALSE(RuneStat(0, 0, 0, 0, 0, 1, 0) == 0);
    EXPECT_EQ(stat[EnumData::RuneMainStat::MP], 7);
    for (const int outside : {7, -1, 100}) EXPECT_EQ(stat[outside], 0);
}

TEST(TroopStat, TellsItsStrength) {
    const TroopStat stat(100, 80, 50, 60, 40, 6);
    EXPECT_EQ(stat.CalcCombatPower(unitType::militaryOfficial), 278);
    EXPECT_EQ(stat.CalcCombatPower(unitType::Almighty), 280);
    EXPECT_EQ(stat.CalcCombatPower(unitType::civilOfficial), 208);
    // This is 100 + 80 + 50 + 60 + 40; the 6 of MOVE isn't in it.
    EXPECT_EQ(stat.CalcCombatPower(unitType::All), 330);
    // MOVE takes no part although its 8 is the greatest. All the others are negative, so a search
    // that began at 0 would find nothing; two parts hold -3, and DEF wins the tie.
    EXPECT_EQ(TroopStat(-9, -3, -5, -3, -4, 8).GetPrimaryStat(), -3);
    EXPECT_EQ(TroopStat(-9, -3, -5, -3, -4, 8).GetPrimaryStatType(), StatType::DEF);
}

TEST(GeneralStat, NamesItsMembersInAnOrderOfItsOwn) {
    GeneralStat stat(1, 2, 3, 4, 5);
    EXPECT_EQ(stat[UnitStatUpType::Wis], 3);
    EXPECT_EQ(stat[UnitStatUpType::Cha], 2);
    EXPECT_EQ(stat[UnitStatUpType::Hp], -1);
    // Setting Hp changes nothing, and Luck goes from 5 to 8: 1 + 2 + 3 + 4 + 8 is 18.
    stat.Set(UnitStatUpType::Hp, 9);
    stat.Set(UnitStatUpType::Luck, 8);
    EXPECT_EQ((3 * stat - 1).sum(), 3 * 18 - 5);
}
