#include "tools/map_editor.h"

#include <cmath>

#include "core/localization.h"
#include "data/permanent_data.h"
#include "data/tables/battle_maps.h"

std::vector<std::string> MapEditor::MapNames() {
    std::vector<std::string> names;
    for (const BattleMap& map : PermanentData::instance().battleMaps)
        names.push_back(std::string(map.name) + " : " + std::to_string(map.id));
    return names;
}

engine::Vec2 MapEditor::SnapToTile(engine::Vec2 pointer, IntVector2 mapSize) {
    constexpr float tile = 0.96f;
    const auto snap = [](float at, int count) {
        const float half = static_cast<float>(count) * tile / 2;
        const float snapped = std::floor(std::floor((at + tile / 2) * 100) / 96) * tile;
        return std::clamp(snapped, -half, half - tile);
    };
    return {snap(pointer.x, mapSize.x), snap(pointer.y, mapSize.y)};
}
