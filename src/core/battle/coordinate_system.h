// Converts between places in the scene and tiles of its map.
#pragma once

#include "core/client_const.h"
#include "core/int_vector2.h"

inline constexpr float tileSize = ClientConst::UNIT_SIZE;  // of battle maps, in units of the scene

// A battle map: squares, row 0 at the top, the scene's origin in the middle.
struct BattlemapCoordinateSystem {
    int m_mapMaxAreaX = 0, m_mapMaxAreaY = 0;  // size in tiles

    IntVector2 convertWorldPosToGridPos(engine::Vec2 position) const;
    engine::Vec2 convertGridPosToWorldPos(IntVector2 tile) const;
};

// The map of a story scene: diamonds, tile (0, 0) at the top. It is as large as its picture of 12.8 by 7.2
// asks for, and the offsets are tiles beyond the picture.
struct EventmapCoordinateSystem {
    float m_tileWidth = 0.32f, m_tileHeight = 0.16f;
    IntVector2 m_preOffset{5, 5}, m_postOffset{10, 10};
    int m_mapMaxAreaX = 86 + 15, m_mapMaxAreaY = 86 + 15;  // size in tiles, offsets included

    IntVector2 convertWorldPosToGridPos(engine::Vec2 position) const;
    engine::Vec2 convertGridPosToWorldPos(IntVector2 tile) const;
};

// Conversions for the current scene's map.
namespace CoordinateSystem {

// Set by the battle map's grid whenever its size changes.
inline BattlemapCoordinateSystem battlemap;
inline constexpr EventmapCoordinateSystem eventmap;

IntVector2 convertWorldPosToGridPos(engine::Vec2 position);
engine::Vec2 convertGridPosToWorldPos(IntVector2 tile);

}  // namespace CoordinateSystem

// The visible part of the world map reaches so far from its scene's origin.
inline constexpr engine::Vec2 halfWorldMap{30.85f, 20.6f};

namespace Util {

// Where a pixel of the world map's picture lies in its scene; pixels go downwards.
inline engine::Vec3 GetScreenPosByPixelPos(engine::Vec2 pixelPos, float z = 0) {
    return {pixelPos.x * 0.01f - 61.44f, 40.96f - pixelPos.y * 0.01f, z};
}

}  // namespace Util
