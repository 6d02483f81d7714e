/*
 * Checks how a unit's weaknesses are set up from patterns of digits, where each 1 marks a
 * weakness. The index given to Setup picks the pattern and also raises the armour.
 */
#include "player/units/unit_weakness_info.h"

#include <gtest/gtest.h>

#include "sample_data.h"

TEST(UnitWeaknessInfo, FollowsThePatterns) {
    const SampleData data = {{"WeakPassives",
                              "id:int\tweakAttackType:texts\tweakOpenType:texts\tmaxArmor:int\taddArmor:int\n"
                              "1\t0000000000011|1111111000000|12\t10|11111|1\t3\t2\n"}};
    using enum EnumData::WeaknessType;
    UnitWeaknessInfo info;
    EXPECT_EQ(info.MaxArmor(), 1);
    info.Setup(1, 0);
    EXPECT_EQ(info.GetWeakness(0), WInd);
    EXPECT_EQ(info.FindWeakness(Poison), 1);
    EXPECT_TRUE(info.GetRevealedState(0));
    EXPECT_FALSE(info.GetRevealedState(1));
    EXPECT_EQ(info.FindWeakness(None), -1);
    const UnitWeaknessInfo before = info.Export();
    info.Setup(1, 1);
    EXPECT_EQ(info.GetWeakness(4), Spear);
    // The armour is 3, plus 2 for index 1.
    EXPECT_EQ(info.MaxArmor(), 5);
    EXPECT_THROW(info.Setup(1, 2), std::invalid_argument);
    // The failed setup leaves the former one untouched.
    EXPECT_EQ(info.GetWeakness(4), Spear);
    info.Clear();
    EXPECT_FALSE(info.Active());
    info.Import(before);
    EXPECT_EQ(info.GetWeakness(0), WInd);
}
