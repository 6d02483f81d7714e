/*
 * Checks the arithmetic of the hex grid and the reading of maps from XML: a tile's place in the
 * world and back, the order of its neighbours, the size of areas, and the maps that Parse refuses.
 */
#include "guildwar/store/map_data.h"

#include "guildwar/store/hex.h"

using namespace GuildWar;

TEST(GuildWarMap, TilesAreFoundUnderThePointWhereTheyLie) {
    const GuildWarMapInfo info(20, 20);
    for (int y = 0; y < 20; ++y)
        for (int x = 0; x < 20; ++x) {
            const engine::Vec2 center = info.GetHexTileWorldPosition({x, y});
            EXPECT_EQ(info.GetHexTilePosByWorldPosition(center), IntVector2(x, y));
            EXPECT_EQ(info.GetHexTilePosByWorldPosition({center.x, center.y + 0.47f}), IntVector2(x, y));
        }
    const engine::Vec2 even = info.GetHexTileWorldPosition({5, 4});
    // Up and to the left of (5, 4) the slanted edge is already crossed, so the point belongs to
    // the neighbour (4, 5). Rounding to a row and a column alone would miss this.
    EXPECT_EQ(info.GetHexTilePosByWorldPosition({even.x - 0.4f, even.y + 0.47f}), IntVector2(4, 5));
}

TEST(GuildWarMap, RingsGoClockwiseFromTheUpperLeft) {
    const auto ring = [](IntVector2 center) {
        std::vector<IntVector2> tiles;
        ForEachOnRing(center, 1, [&](IntVector2 at) { tiles.push_back(at); });
        return tiles;
    };
    using Tiles = std::vector<IntVector2>;
    EXPECT_EQ(ring({0, 0}), (Tiles{{-1, 1}, {0, 1}, {1, 0}, {0, -1}, {-1, -1}, {-1, 0}}));
    // Odd rows lie half a tile further right: the upper left neighbour of (5, 5) is (5, 6), while
    // that of (0, 0) is (-1, 1).
    EXPECT_EQ(ring({5, 5}), (Tiles{{5, 6}, {6, 6}, {6, 5}, {6, 4}, {5, 4}, {4, 5}}));
    // The centre's row is negative and odd on purpose, as -3 % 2 is -1 in C++.
    for (const IntVector2 at : GetGridArea({-3, -3}, 3)) {
        EXPECT_EQ(cube_to_oddr(oddr_to_cube(at)), at);
        EXPECT_LE(TileDistance({-3, -3}, at), 3);
    }
    // The centre and its three rings: 1 + 6 + 12 + 18 tiles.
    EXPECT_EQ(GetGridArea({5, 5}, 3).size(), 37u);
}

TEST(GuildWarMap, RefusesWhatIsNoMap) {
    const auto map = [](const char* x) {
        return std::string(
                   "<GuildWarMap><XCount>2</XCount><YCount>1</YCount><Tiles><Tile><TileId>7</"
                   "TileId><Position><X>") +
               x +
               "</X><Y>0</Y></Position></Tile><Tile><TileId>8</TileId><Position><X>0</X><Y>0</Y></Position></"
               "Tile>"
               "</Tiles></GuildWarMap>";
    };
    EXPECT_EQ(GuildWarMapData::Parse(map("1")).Tiles[0].Id, 7);
    EXPECT_THROW(GuildWarMapData::Parse(map("0")), std::runtime_error) << "two tiles lie at one place";
    EXPECT_THROW(GuildWarMapData::Parse(map("2")), std::runtime_error) << "the tile lies outside of the map";
    EXPECT_THROW(GuildWarMapData::Parse("<GuildWarMap/>"), std::runtime_error);
}
