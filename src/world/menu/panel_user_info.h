// Who the player is, at the top of the world map.
#pragma once

#include "engine/log.h"

namespace PanelUserInfo {

inline void Toggle(bool /*isVisible*/) { NOT_BUILT("the player's profile over the world map"); }

}  // namespace PanelUserInfo
