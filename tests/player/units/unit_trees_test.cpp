/*
 * Checks how many hero trees a player could open for nothing, and how the heroes of a tree are
 * ordered and looked up. The first test sends the player's data in steps and counts again after
 * each one.
 */
#include "player/units/user_unit_trees.h"

#include "data/tables/units.h"
#include "support/known_player.h"

TEST(UserUnitTrees, OpenForNothingOnceTheirConditionsAreMet) {
    // Tree 1 waits for state 5 to have been conquered, tree 2 for both of its flags. Tree 3 has no
    // conditions but belongs to country 0, and it is never counted.
    KnownPlayer player{{"UnitTrees",
                        "id:int\tcountry:int\tstate:int\tflag:ints\tvalue:ints\n"
                        "1\t11111\t5\t\t\n2\t11111\t0\t7,8\t1,2\n3\t0\t0\t\t"},
                       {"States", "id:int\n5"}};
    EXPECT_EQ(Util::GetFreeUnlockUnitTreeCount(), 0);
    player.Take(R"({"user":{"user_id":1},"states":{"upserted":[{"id":5,"everConquered":true}]},
        "saveFlags":{"upserted":[{"user_id":1,"flag_id":7,"save_value":1}]}})");
    EXPECT_EQ(Util::GetFreeUnlockUnitTreeCount(), 1);
    player.Take(R"({"saveFlags":{"upserted":[{"user_id":1,"flag_id":8,"save_value":2}]}})");
    EXPECT_EQ(Util::GetFreeUnlockUnitTreeCount(), 2);
    player.Take(R"({"unitTrees":{"upserted":[{"srl":1,"tree_id":1,"status":"unlocked"}]}})");
    // A tree that is already unlocked no longer counts.
    EXPECT_EQ(Util::GetFreeUnlockUnitTreeCount(), 1);
}

TEST(UnitTrees, ListTheHighestTierFirst) {
    const SampleData data = {{"UnitTreeNodes",
                              "id:int\tsetId:int\ttier:int\tslot:int\tgetId:int\n"
                              "1\t9\t1\t1\t11\n2\t9\t2\t2\t12\n3\t9\t2\t1\t13\n4\t8\t3\t1\t12"}};
    // Within a tier the lower slot comes first, so 13 stands before 12.
    EXPECT_EQ(Util::GetUnitTreeUnitOrderByTierDesc(9), (std::vector{13, 12, 11}));
    EXPECT_EQ(Util::GetUnitTreeId(12), 9) << "the first set with a node for the unit counts";
    EXPECT_EQ(Util::GetUnitTreeNodeId(14), 0);
}
