/*
 * Draws small maps as text, lets the path finder cross them and compares the path, again as text,
 * with the shortest or cheapest one, or with nothing where no way exists.
 */
#include "battle/field/a_star_path_finder.h"

#include <gtest/gtest.h>

using Position = AStarPathFinder::ArrayPosition;

// In a row, '#' is a blocked tile and a digit the cost of a free one.
static AStarPathFinder Finder(const std::vector<std::string>& rows) {
    std::vector<AStarPathFinder::AStarNode> nodes;
    for (const std::string& row : rows)
        for (const char c : row) nodes.push_back({.impassable = c == '#', .cost = c == '#' ? 1 : c - '0'});
    AStarPathFinder finder;
    finder.SetMap(nodes, static_cast<int>(rows.size()), static_cast<int>(rows[0].size()));
    return finder;
}

static std::string Way(const std::vector<Position>& way) {
    std::string text;
    for (const Position at : way) text += std::to_string(at.row) + std::to_string(at.col) + " ";
    return text;
}

TEST(AStarPathFinder, FollowsTheNearest) {
    const AStarPathFinder finder = Finder({"1111", "1##1", "1111"});
    EXPECT_EQ(Way(finder.FindPath({0, 0}, {2, 3})), "01 02 03 13 23 ");
    EXPECT_EQ(Way(finder.FindPath({0, 0}, {2, 3}, 2)), "01 02 ");
    // The start is left out of a path unless it is the goal too.
    EXPECT_EQ(Way(finder.FindPath({0, 0}, {0, 0})), "00 ");
    EXPECT_EQ(Way(finder.FindPath({0, 0}, {1, 1, 1})), "10 20 ")
        << "the path leads to a tile near the blocked one";
    EXPECT_EQ(Way(Finder({"1#1"}).FindPath({0, 0}, {0, 2})), "");
    // Straight on costs 9 + 1 = 10, the way round four tiles of 1.
    EXPECT_EQ(Way(Finder({"111", "191", "111"}).FindPath({1, 0}, {1, 2})), "00 01 02 12 ")
        << "the path avoids the mud";
    EXPECT_EQ(Way(AStarPathFinder().FindPath({0, 0}, {1, 1})), "");
}
