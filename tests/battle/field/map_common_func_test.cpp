/*
 * Checks the searches that find tiles for units: rings around a tile, the nearest tile with room,
 * and the reachable tile closest to a goal. A last test covers the rule for attacks on castle
 * tiles, which a global flag switches on.
 */
#include "battle/field/map_common_func.h"

#include <gtest/gtest.h>

#include "battle/field/quick_path_finder_context.h"
#include "support/sample_battle.h"

using Path = std::vector<IntVector2>;

TEST(MapCommonFunc, WalksRings) {
    // The flag puts the centre first; the ring then starts at the tile with the smaller y and runs
    // clockwise.
    EXPECT_EQ(MapCommonFunc::GetClockwiseNearestPositions({5, 5}, 1, true),
              (Path{{5, 5}, {5, 4}, {6, 4}, {6, 5}, {6, 6}, {5, 6}, {4, 6}, {4, 5}, {4, 4}}));
    // Radius 3 spans 7 by 7 tiles, which leaves 48 without the centre.
    EXPECT_EQ(MapCommonFunc::GetClockwiseNearestPositions({5, 5}, 3, false).size(), 48u);
}

TEST(MapCommonFunc, FindsRoom) {
    SampleBattle battle;
    battle.SetField({"1111", "1311", "1111"});
    EXPECT_EQ(MapCommonFunc::GetSettableGridPos({1, 1}), IntVector2(1, 1));
    EXPECT_EQ(MapCommonFunc::GetSettableGridPosAsJobType({1, 1}, 7), IntVector2(0, 1))
        << "a rock lies at 1, 1";
    battle.Add("a", {0, 1});
    UnitData& unit = battle.Add("b", {3, 2});
    EXPECT_EQ(MapCommonFunc::GetSettableGridPosAsJobType({1, 1}, 7), IntVector2(1, 2));

    QuickPathFinderContext context;
    context.Init(unit, 4);
    context.BuildFindingArea();
    EXPECT_EQ(MapCommonFunc::GetClosestMovableGridPos({3, 2}, {1, 0}, context), IntVector2(1, 0));
    // Another unit stands on the goal, so a free tile beside it is chosen.
    EXPECT_EQ(MapCommonFunc::GetClosestMovableGridPos({3, 2}, {0, 1}, context), IntVector2(0, 2));
    battle.SetField({"3333", "3333", "3331"});
    // Built again because the context still holds the reach computed on the former tiles.
    context.Init(unit, 4);
    context.BuildFindingArea();
    EXPECT_EQ(MapCommonFunc::GetClosestMovableGridPos({3, 2}, {0, 0}, context), IntVector2(3, 2))
        << "the unit stays where it is";
    EXPECT_EQ(MapCommonFunc::GetSettableGridPosAsJobType({0, 0}, 7), IntVector2(0, 0)) << "no room at all";
}

TEST(BattlePolishUtil, GuardsTheCastle) {
    SampleBattle battle;
    constexpr int castle = 4200017;
    GeoMan::instance().SetTiles({3, 1}, {{.terrain = 1}, {.terrain = castle}, {.terrain = castle}});
    UnitData& unit = battle.Add("a", {0, 0});
    using BattlePolishUtil::CanAttackUnitInCastle;
    EXPECT_TRUE(CanAttackUnitInCastle(unit, {0, 0}, {1, 0}));
    BattlePolishUtil::enable = true;
    // Only the attack from plain ground onto a castle tile is refused; between castle tiles and
    // out of the castle it stays allowed.
    EXPECT_FALSE(CanAttackUnitInCastle(unit, {0, 0}, {1, 0}));
    EXPECT_TRUE(CanAttackUnitInCastle(unit, {2, 0}, {1, 0}));
    EXPECT_TRUE(CanAttackUnitInCastle(unit, {1, 0}, {0, 0}));
    BattlePolishUtil::enable = false;
}
