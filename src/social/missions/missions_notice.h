// Tells the player which missions and achievements are complete, one after the other. After a battle they
// wait until its result is closed.
#pragma once

namespace MissionsNotice {

// Answers false while one is still read: it will come to what waits by itself.
bool Begin();

}  // namespace MissionsNotice
