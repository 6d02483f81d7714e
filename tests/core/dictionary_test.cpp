/*
 * Checks that Dictionary walks its entries by their places, and that a new entry takes the place
 * freed last before any is added at the end.
 */
#include "core/dictionary.h"

#include <gtest/gtest.h>

namespace {
std::string Keys(const auto& dictionary) {
    std::string keys;
    for (const auto& [key, value] : dictionary) keys += key;
    return keys;
}
}  // namespace

TEST(Dictionary, WalksInOrderAndRefillsTheLastFreedPlace) {
    Dictionary<std::string, int> dictionary{{"a", 1}, {"b", 2}, {"c", 3}, {"d", 4}};
    dictionary.Remove("b");
    dictionary.Remove("c");
    EXPECT_EQ(Keys(dictionary), "ad");
    // The place of "c" was freed last and is refilled first; "y" later gets that of "b". Assigning
    // to "a" keeps its place.
    dictionary["x"] = 5;
    dictionary["a"] = 6;
    EXPECT_EQ(Keys(dictionary), "axd");
    const auto copy = dictionary;
    EXPECT_TRUE(dictionary.Add("y", 0));
    EXPECT_FALSE(dictionary.Add("y", 1));
    dictionary["z"];
    EXPECT_EQ(Keys(dictionary), "ayxdz");
    EXPECT_EQ(Keys(copy), "axd");
    EXPECT_EQ(copy.Get("a"), 6);
    EXPECT_EQ(copy.Get("y", -1), -1);
}

TEST(Dictionary, FindsEveryEntryWhileItGrowsAndShrinks) {
    Dictionary<int, int> dictionary;
    // The keys share their low ten bits, so a table that looked only at those would pile them all
    // up.
    for (int i = 0; i < 5000; ++i) dictionary[i * 1024] = i;
    const int* kept = dictionary.Find(1024);
    // The walk removes and adds as it goes. Key 0 is removed before -1 is added, so each new entry
    // finds a freed place. That leaves 2500 odd values and 50 negative keys.
    for (auto& [key, value] : dictionary) {
        if (value % 2 == 0)
            dictionary.Remove(int{key});
        else if (value < 100)
            dictionary[-value] = value;
    }
    EXPECT_EQ(dictionary.size(), 2550u);
    for (int i = 0; i < 5000; ++i) EXPECT_EQ(dictionary.Get(i * 1024), i % 2 ? i : 0);
    EXPECT_EQ(dictionary.Find(1024), kept);
    dictionary.Clear();
    EXPECT_TRUE(dictionary.empty());
    EXPECT_FALSE(dictionary.Remove(1024));
}
