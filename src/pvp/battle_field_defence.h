// The heroes that the player picks for the defence of a battle field.
#pragma once

#include <optional>

#include "engine/log.h"

namespace BattleFieldDefenceController {

inline bool IsPicked(int) { return NOT_BUILT("who defends a battle field"); }  // a Units id
inline std::optional<int> GetBFIndex(int) { return {}; }                       // the hero's place, from 0

}  // namespace BattleFieldDefenceController
