/*
 * Checks two ways of splitting presents among shares: evenly, up to a common level, and in
 * proportion to merit. In both, a share's allowance bounds what it gets. The helpers build shares
 * from plain numbers and read the amounts back.
 */
#include "guild/presents/present_shares.h"

#include <gmock/gmock.h>

using namespace PresentShares;
using testing::ElementsAre;

// Merits may be fewer than allowances, and the remaining shares keep their default. More merits
// than allowances would index past the end.
static std::vector<Share> Shares(std::initializer_list<int> allowances,
                                 std::initializer_list<int> merits = {}) {
    std::vector<Share> shares;
    for (const int allowance : allowances) shares.push_back({.allowance = allowance});
    for (std::size_t i = 0; i < merits.size(); ++i) shares[i].merit = merits.begin()[i];
    return shares;
}
static std::vector<int> Amounts(const std::vector<Share>& shares) {
    std::vector<int> amounts;
    for (const Share& share : shares) amounts.push_back(share.amount);
    return amounts;
}

TEST(PresentShares, AreEvenAsFarAsEachMayGetThem) {
    // At level 5 the shares take 2 + 5 + 5 = 12.
    EXPECT_EQ(FairLevel(Shares({2, 5, 10}), 12), 5);
    // 2 + 4 + 4 = 10, while level 5 would need 12.
    EXPECT_EQ(FairLevel(Shares({10, 2, 5}), 11), 4) << "one of 11 is left over";
    // There is more than all can take, so the level stops at the largest allowance.
    EXPECT_EQ(FairLevel(Shares({2, 5, 0}), 100), 5);
    EXPECT_EQ(FairLevel(Shares({3, 3, 3}), 2), 0);
    auto shares = Shares({2, 5});
    // The 3 is the level and not the total: min(2, 3) = 2 and min(5, 3) = 3.
    SetFairAmount(shares, 3);
    EXPECT_THAT(Amounts(shares), ElementsAre(2, 3));
}

TEST(PresentShares, GoByMeritWithoutLosingAnything) {
    // The last share may get nothing, so its merit of 50 doesn't count: 100 / 3 gives 33 each, and
    // 1 is left over.
    auto shares = Shares({100, 100, 100, 0}, {1, 1, 1, 50});
    EXPECT_TRUE(SplitByMerit(shares, 100));
    EXPECT_THAT(Amounts(shares), ElementsAre(33, 33, 33, 0));
    // 1'999'999'996 / 4 = 499'999'999, and three times that is 1'499'999'997. Multiplying the
    // total by merit 3 first would exceed 32 bits.
    auto rich = Shares({2'000'000'000, 2'000'000'000}, {1, 3});
    EXPECT_TRUE(SplitByMerit(rich, 1'999'999'996));
    EXPECT_THAT(Amounts(rich), ElementsAre(499'999'999, 1'499'999'997));
    EXPECT_FALSE(SplitByMerit(shares = Shares({5, 5}), 10));
}
