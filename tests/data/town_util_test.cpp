/*
 * Checks lookups that lead from a town and a kind of building to a function group, and from a
 * group and a level to a function, as well as the word for a town's kind. Each test first lays out
 * its own small tables in SampleData, and the static lookups answer from them.
 */
#include "data/town_util.h"

#include <gtest/gtest.h>

#include "data/tables/towns.h"
#include "sample_data.h"

using EnumData::TownBuildingType;

TEST(TownUtil, FindsWhatABuildingDoesAtALevel) {
    const SampleData data = {
        {"Towns", "id:int\tfoodPlantFunctionGroups:int\tfoodPlantMaxLV:int\n1\t3\t8"},
        {"TownFunctionGroups", "id:int\ticon:text\tlv01Function:int\tlv10Function:int\n3\tPig\t11\t20"},
        {"CapitalFunctionGroups", "id:int\tfoodFunction:int\tsilverFunction:int\n1\t31\t41\n2\t32\t42"}};
    const int plant = TownUtil::GetFunctionGroupId(1, TownBuildingType::FOOD_PLANT);
    const int food = TownUtil::GetFunctionGroupId(1, TownBuildingType::USER_TOTAL_FOOD);
    const int silver = TownUtil::GetFunctionGroupId(1, TownBuildingType::USER_TOTAL_SILVER);
    // The plant's group has functions for levels 1 and 10, so level 0 takes the first (11) and
    // level 12 the last one reached (20). For the totals the level picks the capital row: food at
    // 2 gives 32, and at 3, past the last row, 0. An unknown group gives 0 too.
    const struct {
        int group, level, function;
    } cases[] = {{plant, 0, 11}, {plant, 1, 11},  {plant, 12, 20}, {food, 2, 32},
                 {food, 3, 0},   {silver, 1, 41}, {99, 1, 0}};
    for (const auto& [group, level, function] : cases)
        EXPECT_EQ(TownUtil::GetFunctionIdByLevel(group, level), function) << group << " at level " << level;
    EXPECT_EQ(TownUtil::GetBuildingMaxLevel(1, TownBuildingType::FOOD_PLANT), 8);
    // Town 9 has no row, yet the answer is 2, the number of capital rows.
    EXPECT_EQ(TownUtil::GetBuildingMaxLevel(9, TownBuildingType::USER_TOTAL_FOOD), 2);
    EXPECT_EQ(TownUtil::GetLeaderEffectRange(1, TownBuildingType::FOOD_PLANT),
              EnumData::LeaderEffectRange::Pig);
    EXPECT_THROW(TownUtil::GetLeaderEffectRange(1, TownBuildingType::SAFE), std::runtime_error);
}

TEST(TownUtil, TellsWhatKindOfPlaceATownIs) {
    const SampleData data = {{"Towns", "id:int\ttype:int\tgrade:int\n1\t0\t2\n2\t3\t0\n3\t11\t0"}};
    EXPECT_EQ(Util::GetTownCategoryDesc(1), "중형");
    EXPECT_EQ(Util::GetTownCategoryDesc(2), "항구");
    EXPECT_EQ(Util::GetTownCategoryDesc(3), "데이터없음");
    EXPECT_EQ(Util::GetTownCategoryDesc(4), "데이터없음");
}
