#pragma once

#include "engine/device.h"
#include "player/user_options.h"

namespace VibrationsLib {

// When the player wants the device to vibrate.
inline void Vibrate() {
    if (UserOptions::instance().vibration) engine::Vibrate();
}

}  // namespace VibrationsLib
