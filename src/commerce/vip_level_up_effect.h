// Celebrates a new VIP level as soon as the screen is free for it.
#pragma once

#include "engine/log.h"

namespace VipLevelUpEffect {

inline void ShowVipLevelUpEffect() { NOT_BUILT("the effect of a new VIP level"); }

}  // namespace VipLevelUpEffect
