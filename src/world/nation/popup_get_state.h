// Tells of a state that was conquered or lost, and what its conquest brings.
#pragma once

#include "engine/log.h"
#include "player/reward_info.h"

namespace PopupGetState {

inline void ShowPopup(const std::vector<RewardInfo>& /*rewards*/) { NOT_BUILT("conquered and lost states"); }

}  // namespace PopupGetState
