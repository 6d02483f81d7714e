// The indicator that the player waits for the server; nothing can be touched meanwhile. Calls may be
// repeated.
#pragma once

namespace NetworkIndicator {

int On();  // answers the number of this wish
void Off();
void OffUnlessWishedSince(int wish);
bool activated();

}  // namespace NetworkIndicator
