// The arena's part in a battle.
#pragma once

#include <vector>

#include "engine/callback.h"

namespace ArenaUtil {

// In which order the computer's units take their turns: Units ids.
inline std::vector<int> GetEnemyNpcUnitIdOrder() { return NOT_BUILT("the computer's units in the arena"); }
// Asks the player before a treasure is bound to a hero, and goes on after a yes, or when there is nothing to
// ask.
inline void CheckLockItemEquip(std::uint64_t /*treasureSrl*/, std::uint64_t /*unitSrl*/,
                               const engine::Callback<void()>&) {
    NOT_BUILT("binding treasures of the arena to heroes");
}

}  // namespace ArenaUtil
