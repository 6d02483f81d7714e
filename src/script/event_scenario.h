// The script that leads a battle's events: what is said, who comes, who has won.
#pragma once

#include "engine/log.h"

namespace EventScenario {

// Runs what is due now; runningScript tells how far it is.
inline void RunAsCoroutine() { NOT_BUILT("event scripts"); }

}  // namespace EventScenario
