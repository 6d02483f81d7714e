// Tells the player which missions and achievements are complete, one after the other.
#pragma once

namespace MissionsNotice {

// Answers false while one is still read: it will come to what waits by itself.
bool Begin();

}  // namespace MissionsNotice
