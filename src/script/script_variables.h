// Numbers that event scripts keep during a battle.
#pragma once

#include "engine/log.h"

namespace EventScenario {

inline int GetVariable(int /*index*/) { return NOT_BUILT("variables of event scripts"); }

}  // namespace EventScenario
