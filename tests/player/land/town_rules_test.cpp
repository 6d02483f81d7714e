/*
 * Checks the rules that TownUtil works out from the data tables and the player's towns: the price
 * and effect of an upgrade, the colour of a town's name and what can be plundered. The functions
 * are static and take only ids, so they read the player that the test has set up, who must exist
 * before the first call.
 */
#include "player/land/town_rules.h"

#include <gtest/gtest.h>

#include "player/land/user_towns.h"
#include "support/known_player.h"

using EnumData::GoodsType;
using EnumData::TownBuildingType;

TEST(TownRules, TellWhatAnUpgradeTakesAndDoes) {
    const KnownPlayer player{
        {"TownFunctions",
         "id:int\tneedLordLV:int\tneedCastleLV:int\tneedSilver:int\tneedFood:int\tresultType:int\t"
         "resultValue:int\n1\t3\t2\t250\t0\t2\t1234\n2\t0\t0\t0\t75\t6\t20\n3\t0\t0\t0\t0\t4\t5000"},
        {"Teches", "name:text\tid:int\n거점시설강화(할인)\t1"}};
    const auto cost = [](TownUtil::UpgradeCostType type) {
        return TownUtil::GetBuildingUpgradeCost(type, 1);
    };
    using enum TownUtil::UpgradeCostType;
    EXPECT_EQ(cost(LORDLV), 3);
    EXPECT_EQ(cost(CASTLE), 2);
    EXPECT_EQ(cost(SILVER), 250);
    // The two prices are turned into gold one by one: 250 silver make one gold, and the food price
    // of 0 adds the other.
    EXPECT_EQ(cost(GOLD), 2) << "a price of no food still costs one gold";
    EXPECT_EQ(TownUtil::GetBuildingUpgradeCost(FOOD, 2), 75);
    // A bonus is added to a result shown in percent, 20 + 5, but raises a plain amount by that
    // share: 5000 and 10% give 5,500.
    EXPECT_EQ(TownUtil::GetUpgradeEffectString(2, 5), "25%");
    EXPECT_EQ(TownUtil::GetUpgradeEffectString(3, 10), "5,500");
    EXPECT_EQ(TownUtil::GetUpgradeEffectString(9, 0), "");
}

TEST(TownRules, TellWhoseATownIsAndWhatItHolds) {
    KnownPlayer player{
        {"Towns", "id:int\tgrade:int\ttype:int\n1\t2\n2\t4\n3\t0\t1\n4\t0"},
        {"Worldmaps", "id:int\tedge:int\tlink:ints\n1\t0\t2\n2\t0\t1\n3\t0\t4\n4\t0\t3"},
        {"LevelExps",
         "id:int\tuserNeedEXP:int\tuserExpSum:int\tfoodLooting:int\tsilverLooting:int\n1\t-1\t0\t1000\t500"}};
    player.Take(R"({"user":{"user_id":7},"towns":{"upserted":[{"user_id":7,"town_id":1,"owner":7},
        {"user_id":7,"town_id":2,"owner":0},{"user_id":7,"town_id":3,"owner":9},{"user_id":7,"town_id":4}]}})");
    // The red part alone is enough to tell the cases apart. Town 2 is linked to the player's town
    // 1, while town 4 is linked only to the gate, which belongs to player 9. Town 5 is in no table
    // and gets the same red as an own town.
    const auto red = [](int townId) { return TownUtil::GetTownNameColor(townId).r; };
    EXPECT_FLOAT_EQ(red(1), 1);
    EXPECT_FLOAT_EQ(red(2), 0.549f) << "a free town within reach";
    EXPECT_FLOAT_EQ(red(3), 0.094f) << "the gate of another player's town";
    EXPECT_FLOAT_EQ(red(4), 0.596f) << "a free town far away";
    EXPECT_FLOAT_EQ(red(5), 1);

    EXPECT_EQ(TownUtil::GetPlunderableAmount(1, GoodsType::Food), 2000);
    EXPECT_EQ(TownUtil::GetPlunderableAmount(2, GoodsType::Silver), 500);
    EXPECT_EQ(TownUtil::GetPlunderableAmount(1, GoodsType::Gold), 0);
    player.Take(
        R"({"matchUps":{"upserted":[{"townId":1,"opponentId":"9","plunderFood":77,"remainSec":60}]}})");
    // While a match for the town runs, the amount the server sent replaces the one from the
    // tables.
    EXPECT_EQ(TownUtil::GetPlunderableAmount(1, GoodsType::Food), 77);
    EXPECT_EQ(TownUtil::GetPlunderPointEachTown(1), 50);
    // 33.3% of the 50 points is 16.65, and the fraction is dropped.
    EXPECT_EQ(TownUtil::GetOwnPlunderPoint(1, 33.3f), 16);
}
