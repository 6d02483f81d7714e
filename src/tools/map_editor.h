// What an editor of battle maps asks before there is anything to write.
#pragma once

#include <string>
#include <vector>

#include "engine/math.h"
#include "core/int_vector2.h"

namespace MapEditor {

std::vector<std::string> MapNames();  // "Ford : 4000002", in the order of the table
// The middle of the tile under the pointer, or of the nearest one on the map, whose middle lies at 0, 0.
engine::Vec2 SnapToTile(engine::Vec2 pointer, IntVector2 mapSize);

}  // namespace MapEditor
