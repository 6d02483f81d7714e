// The indicator that the player waits for the server; nothing can be touched meanwhile. Calls may be
// repeated.
#pragma once

namespace NetworkIndicator {

void On();
void Off();
bool activated();

}  // namespace NetworkIndicator
