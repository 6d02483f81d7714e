// Milestones of a new player for the install-attribution service. The desktop has no such service: nothing is
// sent.
#pragma once

#include "core/enum.h"

namespace AttributionTracking {

ENUM(EventType, APP_OPEN, DOWNLOAD_COMPLETE, LOGIN, NATION_REGISTRATION, TUTORIAL_START,
     FIRST_BATTLE_COMPLETE, APPOINTMENT, TUTORIAL_COMPLETE, REAL_COMBAT_CLOSE, PURCHASE, YANZHOU_UNIFICATION,
     PORT_LINZI_BATTLE_START, DOWNLOAD_START, FIRST_PURCHASE)

inline void Event(EventType) {}

}  // namespace AttributionTracking
