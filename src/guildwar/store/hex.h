// Hexagons in rows that count upwards; odd rows stand half a tile to the right. Cube positions (x + y + z =
// 0) measure distances.
#pragma once

#include "core/enums/guild_war.h"
#include "core/int_vector2.h"

namespace GuildWar {

struct Cube {
    int x = 0, y = 0, z = 0;

    friend constexpr Cube operator+(Cube a, Cube b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Cube operator*(Cube a, int n) { return {a.x * n, a.y * n, a.z * n}; }
    friend constexpr bool operator==(Cube, Cube) = default;
};

// The directions by HexDirection: clockwise, from the right.
constexpr Cube HexDirectionClockwise[] = {{1, -1, 0}, {0, -1, 1}, {-1, 0, 1},
                                          {-1, 1, 0}, {0, 1, -1}, {1, 0, -1}};

constexpr Cube oddr_to_cube(IntVector2 tile) {
    const int x = tile.x - (-tile.y - (tile.y & 1)) / 2;
    return {x, tile.y - x, -tile.y};
}
constexpr IntVector2 cube_to_oddr(Cube cube) { return {cube.x + (cube.z - (cube.z & 1)) / 2, -cube.z}; }

constexpr int TileDistance(IntVector2 a, IntVector2 b) {
    const Cube way = oddr_to_cube(a) + oddr_to_cube(b) * -1;
    const auto size = [](int n) { return n < 0 ? -n : n; };
    return (size(way.x) + size(way.y) + size(way.z)) / 2;
}
constexpr IntVector2 HexNeighbor(IntVector2 tile, HexDirection direction) {
    return cube_to_oddr(oddr_to_cube(tile) + HexDirectionClockwise[ToInt(direction)]);
}

// Calls with each position at that distance, clockwise from the upper left corner, whether on the map or not.
template <class Call>
void ForEachOnRing(IntVector2 center, int range, Call call) {
    Cube at = oddr_to_cube(center) + HexDirectionClockwise[ToInt(HexDirection::LEFTUP)] * range;
    for (const Cube direction : HexDirectionClockwise)
        for (int step = 0; step < range; ++step, at = at + direction) call(cube_to_oddr(at));
}

// Every position within that distance, the centre too.
inline std::vector<IntVector2> GetGridArea(IntVector2 center, int radius) {
    std::vector<IntVector2> area;
    const Cube middle = oddr_to_cube(center);
    for (int x = -radius; x <= radius; ++x)
        for (int y = std::max(-radius, -x - radius); y <= std::min(radius, -x + radius); ++y)
            area.push_back(cube_to_oddr(middle + Cube{x, y, -x - y}));
    return area;
}

}  // namespace GuildWar
