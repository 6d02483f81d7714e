/*
 * Draws the borders between tiles as thin, translucent strips, measured from the size of the field
 * at each draw.
 */
#include "battle/show/battle_map_grid.h"

#include "battle/field/geo_man.h"
#include "core/battle/coordinate_system.h"

COMPONENT(BattleMapGrid)

void BattleMapGrid::Draw(engine::Canvas& canvas) {
    constexpr float width = 0.024f;
    constexpr engine::Color color{1, 1, 1, 0.2f};
    const IntVector2 size = GeoMan::instance().dimension();
    if (size.x < 2 || size.y < 2) return;
    const engine::Vec2 whole = size.ToVector() * tileSize;
    // The strips grow upwards from here, so the corner comes from the last row, half a tile off
    // its centre.
    const engine::Vec2 corner = CoordinateSystem::convertGridPosToWorldPos({0, size.y - 1}) -
                                engine::Vec2{tileSize / 2, tileSize / 2} - object().position().xy();
    // The outer edge gets no line: 10 columns give 9 strips, at x = 1 to 9.
    for (int x = 1; x < size.x; ++x)
        canvas.Fill({corner.x + tileSize * static_cast<float>(x) - width / 2, corner.y, width, whole.y},
                    color);
    for (int y = 1; y < size.y; ++y)
        canvas.Fill({corner.x, corner.y + tileSize * static_cast<float>(y) - width / 2, whole.x, width},
                    color);
}
