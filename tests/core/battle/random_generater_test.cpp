/*
 * Feeds fixed lists to RandomGenerater and checks what the draws make of them. A draw reads the
 * value at the index and moves the index on; the value counts as a share of 100000, so 50000 gives
 * 5 when a number below 10 is wanted. The flag true asks for real chance instead and leaves the
 * index alone.
 */
#include "core/battle/random_generater.h"

#include <gtest/gtest.h>

namespace {

class RandomList : public testing::Test {
protected:
    // List and index are static, so without this the next test would still draw from them.
    ~RandomList() override { RandomGenerater::ClearList(); }
    static void Set(std::vector<int> list) { RandomGenerater::SetRandomList(list); }
};

}  // namespace

TEST_F(RandomList, DrawsInOrderAndWrapsBeforeReading) {
    Set({0, 50000, 99999});
    for (const int expected : {0, 5, 9}) EXPECT_EQ(RandomGenerater::Next(10, false), expected);
    EXPECT_EQ(RandomGenerater::randomIdx(), 3);
    EXPECT_EQ(RandomGenerater::Next(10, true) / 10, 0);
    EXPECT_EQ(RandomGenerater::randomIdx(), 3);
    // The index stands at 3, one past the end, so this draw starts over at 0 and leaves 1.
    EXPECT_EQ(RandomGenerater::Next(10, false), 0);
    EXPECT_EQ(RandomGenerater::randomIdx(), 1);
    EXPECT_EQ(RandomGenerater::Next(5, 8, false), 6);
    EXPECT_EQ(RandomGenerater::Next({1.9f, 3.7f}, false), 3);
    for (const int index : {-5, 77}) {
        RandomGenerater::SetRandomIndex(index);
        EXPECT_EQ(RandomGenerater::NextDouble(false), 0);
        EXPECT_EQ(RandomGenerater::randomIdx(), 1);
    }
    EXPECT_TRUE(RandomGenerater::MatchRandom(1, 50000));
    EXPECT_FALSE(RandomGenerater::MatchRandom(-1, 0));
    EXPECT_FALSE(RandomGenerater::MatchRandom(3, 0));
}

TEST_F(RandomList, DividesBeforeMultiplying) {
    Set({29000, 57000, 58000, 12345});
    // In doubles 29000 / 100000.0 * 100 is just below 29 and is cut to 28; multiplying first would
    // give 29.
    for (const int expected : {28, 56, 57}) EXPECT_EQ(RandomGenerater::Next(100, false), expected);
    EXPECT_EQ(RandomGenerater::NextDouble(false), 0.12345);
}

TEST_F(RandomList, ValuesOutOfRangeLeadNowhereElse) {
    Set({100000, -1, INT_MAX, INT_MIN});
    // 100000 is a share of 1 and would give 3, so it is held at 2, the greatest result allowed;
    // negative values are held at 0.
    for (const int expected : {2, 0, 2, 0}) EXPECT_EQ(RandomGenerater::Next(3, false), expected);
    Set({});
    EXPECT_THROW(RandomGenerater::Next(3, false), std::out_of_range);
}

TEST_F(RandomList, ShuffleDrawsOnceForEachElementFromTheWholeList) {
    Set({99999, 99999, 0, 50000, 7});
    std::vector<int> list{1, 2, 3, 4};
    // For i from 0 to 3, element i trades places with element Next(4), here 3, 3, 0 and 2: 4231,
    // 4132, 3142, 3124.
    EXPECT_EQ(RandomGenerater::ShuffleList(list, false), (std::vector{3, 1, 2, 4}));
    EXPECT_EQ(RandomGenerater::randomIdx(), 4);
}

TEST_F(RandomList, PicksByRateAndNeverFromTheList) {
    Set({0});
    const std::vector<char> letters{'a', 'b', 'c'};
    const std::vector rates{1, 0, 3}, nothing{0, 0, 0};
    std::map<char, int> counts;
    RandomGenerater::SetSeed(1);
    for (int i = 0; i < 4000; ++i) ++counts[RandomGenerater::Pick(letters, rates)];
    // Rate 1 of a total of 4 means 1000 of 4000 picks; 150 is more than five standard deviations.
    EXPECT_NEAR(counts['a'], 1000, 150);
    EXPECT_EQ(counts['b'], 0);
    EXPECT_EQ(RandomGenerater::Pick(letters, nothing), 'c');
    RandomGenerater::Pick(letters);
    EXPECT_EQ(RandomGenerater::randomIdx(), 0);
    EXPECT_THROW(RandomGenerater::Pick(letters, std::vector{1}), std::invalid_argument);
}
