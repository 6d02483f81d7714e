// The arena's part in a battle.
#pragma once

#include <vector>

#include "engine/log.h"

namespace ArenaUtil {

// In which order the computer's units take their turns: Units ids.
inline std::vector<int> GetEnemyNpcUnitIdOrder() { return NOT_BUILT("the computer's units in the arena"); }
inline void UpdateUnitsBfIndex() { NOT_BUILT("where units of the arena stand"); }

}  // namespace ArenaUtil
