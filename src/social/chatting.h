// Talks with other players, and what the game tells everybody.
#pragma once

#include <string_view>

#include "engine/log.h"

namespace Chatting {

inline void AnnounceTreasureEnhance(std::string_view /*itemName*/, int /*level*/) {
    NOT_BUILT("chat notices of enhanced treasures");
}

}  // namespace Chatting
