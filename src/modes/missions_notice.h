// Tells the player of a completed mission or achievement, and then of the next one that waits for it.
#pragma once

#include "engine/log.h"

namespace MissionsNotice {

inline void Show(int /*missionId*/) { NOT_BUILT("notices of completed missions"); }

}  // namespace MissionsNotice
