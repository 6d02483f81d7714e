// A map of the land with the player's states in red; the states in `blinking` blink.
#pragma once

#include <span>

#include "engine/objects/object.h"

namespace StateMap {

// `areas` holds an area for each town (Prefabs/WorldMap/TacticAreas).
void Show(engine::Object* areas, std::span<const int> blinking = {});

}  // namespace StateMap
