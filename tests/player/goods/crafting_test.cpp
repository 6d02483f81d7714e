/*
 * Works out whether an item can be crafted when some materials must be crafted first, and what
 * that costs. Item 1 needs two of item 2 and one of item 3, and item 2 is itself made from two of
 * item 3.
 */
#include "player/goods/crafting.h"

#include <gtest/gtest.h>

#include "support/known_player.h"

TEST(Crafting, MakesWhatIsMissing) {
    KnownPlayer player{{"Mixes",
                        "id:int\tprice:int\tisUse:int\tmixId:ints\tcnt:ints\n"
                        "1\t100\t1\t2,3\t2,1\n"
                        "2\t10\t0\t3\t2\n"},
                       {"Items", "id:int\n1\n2\n3\n"}};
    const auto own = [&](int second, int third) {
        player.Take(R"({"items":{"upserted":[{"srl":2,"item_id":2,"amount":)" + std::to_string(second) +
                    R"(},{"srl":3,"item_id":3,"amount":)" + std::to_string(third) + "}]}}");
    };
    const struct {
        int second, third;
        bool canAtOnce, can;
        int cost, craftCount;
    } cases[] = {{2, 1, true, true, 100, 1},
                 {1, 3, false, true, 110, 2},
                 {0, 5, false, true, 120, 3},
                 {0, 4, false, false, 120, 4}};
    // With one and three, a missing item 2 uses two of item 3 and leaves the one still needed: 100
    // + 10, two crafts. With none and four, both items 2 use up all four, so the last material is
    // lacking and raises the count to 4 but not the cost.
    for (const auto& each : cases) {
        SCOPED_TRACE(std::to_string(each.second) + " and " + std::to_string(each.third));
        own(each.second, each.third);
        EXPECT_EQ(Crafting::CanCraft(1), each.canAtOnce);
        EXPECT_EQ(Crafting().CanCraftRecursively(1, 1), each.can);
        // The object adds up its crafts, so each case needs a fresh one.
        Crafting crafting;
        EXPECT_EQ(crafting.GetCraftCostRecursively(1, 1), each.cost);
        EXPECT_EQ(crafting.craftCount, each.craftCount);
    }
    EXPECT_FALSE(Crafting().CanCraftRecursively(2, 1)) << "the item can only be a material";
    EXPECT_FALSE(Crafting::CanCraft(3));
}
