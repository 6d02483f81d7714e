// The script that leads a battle's events: what is said, who comes, who has won.
#pragma once

#include "engine/log.h"

namespace EventScenario {

// Runs what is due now; runningScript tells how far it is.
inline void RunAsCoroutine() { NOT_BUILT("event scripts"); }

// From a battle's script, before it runs: whom it sends into battle, whom it keeps out, and who comes later.
inline void ExtractForcedAndBannedUnit(int /*battlemapID*/) { NOT_BUILT("whom event scripts force into battle"); }

}  // namespace EventScenario
