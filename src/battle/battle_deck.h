// The screen on which heroes are picked for the coming battle.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/log.h"

class UserUnit;

namespace BattleDeck {

// Whether a hero of a stored deck can go; the player is told why not.
inline bool TryPick(const UserUnit&) { return NOT_BUILT("picking heroes for a battle"); }
struct Pick {
    std::uint64_t srl;
    int place;
};
// In place of those who were picked before.
inline void SetPicks(const std::vector<Pick>&) { NOT_BUILT("picking heroes for a battle"); }

}  // namespace BattleDeck
