// What the battle's event script adds to those whom the player sends into battle.
#pragma once

#include <vector>

#include "engine/log.h"

namespace EventScenario {

// The levels of units that it forces into the deck, and of those that it lends to the player.
inline std::vector<int> GetScriptedDeckLevels() { return NOT_BUILT("units that event scripts give"); }

}  // namespace EventScenario
