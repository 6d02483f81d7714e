// The device vibrates when the player wants it to.
#pragma once

namespace VibrationsLib {

void Vibrate();

}  // namespace VibrationsLib
