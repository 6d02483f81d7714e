#pragma once

namespace engine {

// One pulse, where the device can. Others stay still.
void Vibrate();

}  // namespace engine
