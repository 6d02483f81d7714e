/*
 * Converts between scene positions and tiles by arithmetic alone, for the squares of battle maps
 * and the diamonds of story scenes. The functions of CoordinateSystem pick one of the two at each
 * call by the current scene, so the same tile can give another position once the scene has
 * changed.
 */
#include "core/battle/coordinate_system.h"

#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"

using engine::Vec2;

IntVector2 BattlemapCoordinateSystem::convertWorldPosToGridPos(Vec2 position) const {
    const Vec2 tiles = position * ClientConst::UNIT_SIZE_INVERSE;
    // Truncating keeps an odd height in step with the whole-number division of the reverse: with 9
    // rows, both start from 3.
    return {RoundToInt(tiles.x) + m_mapMaxAreaX / 2,
            TruncToInt(static_cast<float>(m_mapMaxAreaY) * 0.5f - 1) - RoundToInt(tiles.y)};
}
// Rows count downwards while y grows upwards. On a map of 10 by 8, tile (0, 0) lies at (-5, 3)
// times UNIT_SIZE.
Vec2 BattlemapCoordinateSystem::convertGridPosToWorldPos(IntVector2 tile) const {
    return IntVector2(tile.x - m_mapMaxAreaX / 2, m_mapMaxAreaY / 2 - tile.y - 1).ToVector() *
           ClientConst::UNIT_SIZE;
}

IntVector2 EventmapCoordinateSystem::convertWorldPosToGridPos(Vec2 position) const {
    const int center = (m_mapMaxAreaX + m_preOffset.x - m_postOffset.x) >> 1;
    // u is half of tile.x - tile.y, and v is minus half of their sum, so u - v and -u - v give the
    // tile: position (0.32, 7.28) has u = 1 and v = -2, hence tile (3, 1).
    const float u = position.x / m_tileWidth;
    const float v = (position.y + m_tileHeight * 0.5f) / m_tileHeight - static_cast<float>(center);
    return {RoundToInt(u - v), RoundToInt(-u - v)};
}
Vec2 EventmapCoordinateSystem::convertGridPosToWorldPos(IntVector2 tile) const {
    const int center = (m_mapMaxAreaY + m_preOffset.y - m_postOffset.y) / 2;
    const float halfWidth = m_tileWidth * 0.5f, halfHeight = m_tileHeight * 0.5f;
    // The last halfHeight leads to the diamond's middle: center is (101 + 5 - 10) / 2 = 48, so
    // tile (0, 0) lies at (0, 7.6).
    return {static_cast<float>(tile.x - tile.y) * halfWidth,
            m_tileHeight * static_cast<float>(center) - static_cast<float>(tile.x + tile.y) * halfHeight -
                halfHeight};
}

namespace {
// Battle rules also run where no scene is shown.
bool IsBattleMapShown() {
    return LoadedSceneCheckUtil::isBattleState() || LoadedSceneCheckUtil::currentScene().empty();
}
}  // namespace

IntVector2 CoordinateSystem::convertWorldPosToGridPos(Vec2 position) {
    return IsBattleMapShown() ? battlemap.convertWorldPosToGridPos(position)
                              : eventmap.convertWorldPosToGridPos(position);
}
Vec2 CoordinateSystem::convertGridPosToWorldPos(IntVector2 tile) {
    return IsBattleMapShown() ? battlemap.convertGridPosToWorldPos(tile)
                              : eventmap.convertGridPosToWorldPos(tile);
}
