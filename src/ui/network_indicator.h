// Shown while the player waits for the server; nothing can be touched meanwhile.
#pragma once

namespace NetworkIndicator {

void On();
void Off();

}  // namespace NetworkIndicator
