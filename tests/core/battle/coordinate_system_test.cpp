/*
 * Checks the conversions between tiles, pixels and world positions for three kinds of maps.
 * Positions are compared with a small tolerance, while tiles must come back exactly.
 */
#include "core/battle/coordinate_system.h"

#include <gtest/gtest.h>

using engine::Vec2;

namespace {
void ExpectNear(Vec2 a, Vec2 b) {
    EXPECT_NEAR(a.x, b.x, 1e-4);
    EXPECT_NEAR(a.y, b.y, 1e-4);
}
}  // namespace

TEST(CoordinateSystem, BattleMapsAreSquaresFromTheTop) {
    const BattlemapCoordinateSystem map{10, 8};
    ExpectNear(map.convertGridPosToWorldPos({5, 3}), {0, 0});
    // A tile is 0.96 wide and rows grow downward: five columns left of the zero point give -4.8,
    // and three rows above it give 2.88.
    ExpectNear(map.convertGridPosToWorldPos({0, 0}), {-4.8f, 2.88f});
    // The border lies half a tile, 0.48, from the center, so 0.47 stays in column 5 and 0.49 falls
    // into column 6.
    EXPECT_EQ(map.convertWorldPosToGridPos({0.47f, 0}), IntVector2(5, 3));
    EXPECT_EQ(map.convertWorldPosToGridPos({0.49f, 0}), IntVector2(6, 3));
    for (int i = 0; i < 80; ++i) {
        const IntVector2 tile(i % 10, i / 10);
        EXPECT_EQ(map.convertWorldPosToGridPos(map.convertGridPosToWorldPos(tile)), tile);
    }
    const BattlemapCoordinateSystem flat{10, 1};
    EXPECT_EQ(flat.convertWorldPosToGridPos({}).y, 0);
    // With a single row, the row at height zero would be 1 / 2 - 1 = -1, so row 0 lies one tile
    // lower.
    EXPECT_NEAR(flat.convertGridPosToWorldPos({}).y, -0.96, 1e-4);
}

TEST(CoordinateSystem, EventMapsAreDiamonds) {
    EventmapCoordinateSystem map;
    map.m_preOffset = map.m_postOffset = {};
    map.m_mapMaxAreaX = map.m_mapMaxAreaY = 30;
    ExpectNear(map.convertGridPosToWorldPos({0, 0}), {0, 2.32f});
    // Going 15 tiles along both axes leaves x at 0 and lowers y by 2.4, which is 0.08 for each of
    // the 30 steps.
    ExpectNear(map.convertGridPosToWorldPos({15, 15}), {0, -0.08f});
    const EventmapCoordinateSystem whole;
    for (const IntVector2 tile : {IntVector2(0, 0), IntVector2(100, 3), IntVector2(48, 47)}) {
        EXPECT_EQ(whole.convertWorldPosToGridPos(whole.convertGridPosToWorldPos(tile)), tile);
    }
}

TEST(CoordinateSystem, TheWorldMapIsAPicture) {
    // A hundred pixels make one unit and y is turned upward, so the picture's corner lies at
    // -61.44 and 40.96, and pixel 6144, 4096 is the center.
    EXPECT_EQ(Util::GetScreenPosByPixelPos({0, 0}), engine::Vec3(-61.44f, 40.96f, 0));
    ExpectNear(Util::GetScreenPosByPixelPos({6144, 4096}, 2).xy(), {0, 0});
}
