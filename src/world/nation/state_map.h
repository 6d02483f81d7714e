// The land with the player's states in red. Those that it is about blink.
#pragma once

#include <span>

#include "engine/objects/object.h"

namespace StateMap {

// On the areas of all towns (Prefabs/WorldMap/TacticAreas).
void Show(engine::Object* areas, std::span<const int> blinking = {});

}  // namespace StateMap
