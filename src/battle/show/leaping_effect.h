// Bolts and flames that leap from one unit to another on the battle map.
#pragma once

#include <string_view>

#include "engine/objects/object.h"

class UnitData;

namespace LeapingEffect {

// Takes an effect from the pool, which is made of the template if there is none yet, and turns and stretches
// it from one unit to the other. Once the effect is over it is back in the pool.
engine::Object* Show(std::string_view pool, const engine::Object* prefab, const UnitData& from,
                     const UnitData& to);

}  // namespace LeapingEffect
