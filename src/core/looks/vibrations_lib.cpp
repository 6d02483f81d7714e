/*
 * Reads the player's option at each call, so a change counts at once.
 */
#include "core/looks/vibrations_lib.h"

#include "engine/device/device.h"
#include "player/user_options.h"

void VibrationsLib::Vibrate() {
    if (UserOptions::instance().vibration) engine::Vibrate();
}
