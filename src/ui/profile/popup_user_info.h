// The profile of a player, as others see it.
#pragma once

#include <cstdint>

#include "engine/log.h"

namespace PopupUserInfo {

inline void Show(std::uint64_t /*uid*/) { NOT_BUILT("profiles of players"); }

}  // namespace PopupUserInfo
