// Tells the player which missions and achievements are complete, one after the other. After a battle they
// wait until its result is closed.
#pragma once

namespace MissionsNotice {

// Shows the waiting notices. Answers false when they are being shown already.
bool Begin();

}  // namespace MissionsNotice
