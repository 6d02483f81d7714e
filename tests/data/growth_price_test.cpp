#include "data/growth_price.h"

#include <gtest/gtest.h>

#include "core/client_const.h"

// Classes and levels come from a server, which may know more of them than this client.
TEST(GrowthPrice, IsThatOfTheLastLevelForAllBeyond) {
    EXPECT_EQ(GrowthPrice::OfPromotion(1), 100'000);
    EXPECT_EQ(GrowthPrice::OfReinforcement(2), 3'000);
    for (const int beyond : {100, 4711}) {
        EXPECT_EQ(GrowthPrice::OfPromotion(beyond), std::ranges::max(ClientConst::silverByClassUp));
        EXPECT_EQ(GrowthPrice::OfReinforcement(beyond), std::ranges::max(ClientConst::UNIT_REINFORCE_COST));
    }
    EXPECT_EQ(GrowthPrice::OfPromotion(-1), 10'000);
}
