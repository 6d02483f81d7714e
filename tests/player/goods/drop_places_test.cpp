/*
 * Searches battles for those that can give an item and tells whether the player may enter them.
 * GetBattleMapInfoWithTreasureID follows rewards to their item sets and looks through scenarios,
 * towns, instances and event rewards, while GetBattleMapInfoWithItemID is tested on the major
 * reward of instances. The player's towns, flags, conquered states and victories decide what is
 * listed or playable.
 */
#include "player/goods/drop_places.h"

#include <gmock/gmock.h>

#include "support/known_player.h"

TEST(DropPlaces, AreTheBattlesWhoseRewardsHaveTheItem) {
    // Item 50 is in set 1, which rewards 10 and 11 contain and 12 doesn't. Town 1 has type 1, so
    // its reward 20 is a row of RewardRanks that leads on to reward 10. Scenario 3 has the right
    // reward but no battle map.
    KnownPlayer player{
        {"SetItems", "id:int\titem:ints\n1\t50\n2\t51"},
        {"Rewards", "id:int\tsetItem:ints\n10\t1\n11\t2,1\n12\t2"},
        {"RewardRanks", "id:int\treward:ints\trank:ints\n20\t10,12\t1,10"},
        {"Scenarios",
         "id:int\tBattlemapId:int\ttype0:int\treward0:int\ttypeH:int\trewardH:int\ttypeC:int\trewardC:int\n"
         "1\t101\t0\t10\t0\t11\t0\t12\n2\t102\t0\t12\t0\t12\t0\t12\n3\t0\t0\t10\t0\t12\t0\t12"},
        {"Towns",
         "id:int\tbattleMap:int\ttype0:int\treward0:int\ttype1:int\treward1:int\n"
         "1\t201\t1\t20\t0\t12\n2\t202\t0\t10\t0\t12"},
        {"Instances",
         "id:int\tbattlemap:int\ttype0:int\treward0:int\tmajorReward:int\tminRank:int\tdayCnt:int\tstate:"
         "int\tweekday:int\n"
         "1\t301\t0\t12\t50\t7\t1\t4\t-1\n2\t302\t0\t11\t0\t1\t1\t4\t-1\n"
         "3\t303\t0\t12\t52\t0\t1\t0\t1111111\n4\t304\t0\t12\t52\t0\t1\t0\t0"},
        {"EventRewards",
         "id:int\tmapId:int\trewardType:int\trewardId:int\tsaveFlag:int\tcount:int\n"
         "1\t102\t0\t10\t0\t1\n2\t301\t0\t10\t9\t1\n3\t301\t0\t10\t0\t0\n4\t101\t0\t10\t0\t1"}};
    player.Take(R"({"user":{"user_id":1},"towns":{"upserted":[{"srl":1,"user_id":1,"town_id":1,"owner":1}]},
        "saveFlags":{"upserted":[{"user_id":1,"flag_id":9,"save_value":1}]},
        "states":{"upserted":[{"id":4,"isConquered":true}]},
        "instances":{"upserted":[{"instance_id":2}]}})");
    std::vector<std::string> places;
    for (const BattleMapInfo& place : Util::GetBattleMapInfoWithTreasureID(50))
        places.push_back(EnumName(place.battleMode) + std::to_string(place.battleMapID) + "/" +
                         std::to_string(ToInt(place.scenarioMode)));
    // Event rewards come last and add the modes not listed yet: all three for map 102, and just
    // the third for 101. The events on map 301 are left out, one with its flag already set and one
    // with count 0. Town 2 isn't among the player's towns.
    EXPECT_THAT(places, testing::ElementsAre("Scenario101/0", "Scenario101/1", "Siege201/0", "Sham201/0",
                                             "Instance302/0", "Scenario102/0", "Scenario102/1",
                                             "Scenario102/2", "Scenario101/2"));
    const auto instances = Util::GetBattleMapInfoWithItemID(50);
    ASSERT_EQ(instances.size(), 1u);
    EXPECT_EQ(instances[0].minLevel, 7);
    // The instance belongs to state 4, which the player has conquered.
    EXPECT_TRUE(instances[0].canPlay);
    const auto trials = Util::GetBattleMapInfoWithItemID(52);
    ASSERT_EQ(trials.size(), 2u);
    EXPECT_TRUE(trials[0].canPlay) << "trials belong to no state";
    EXPECT_FALSE(trials[1].canPlay) << "closed on this day";
}

TEST(DropPlaces, ArePlayableWhereTheChartLeads) {
    KnownPlayer player{
        {"SetItems", "id:int\titem:ints\n1\t50"},
        {"Rewards", "id:int\tsetItem:ints\n10\t1"},
        {"Storybooks", "id:int\tcountry:int\n6\t11111"},
        {"Scenarios",
         "id:int\tBattlemapId:int\tStorybookId:int\tchartRow:int\tnextScenario:ints\treward0:int\t"
         "rewardH:int\n1\t101\t6\t1\t2\t0\t0\n2\t102\t6\t2\t\t10\t10"}};
    // Scenario 1 leads to 2 and was won once in the normal mode, which opens 2 in that mode.
    player.Take(R"({"storybooks":{"upserted":[{"storybook_id":6}]},
        "scenarios":{"upserted":[{"scenario_id":1,"victorycnt":1},{"scenario_id":2}]}})");
    const auto places = Util::GetBattleMapInfoWithTreasureID(50);
    // Scenario 2 gives the item in both modes, so it is listed twice, normal first.
    ASSERT_EQ(places.size(), 2u);
    EXPECT_TRUE(places[0].canPlay);
    EXPECT_FALSE(places[1].canPlay) << "nothing was won in the hard mode";
}
