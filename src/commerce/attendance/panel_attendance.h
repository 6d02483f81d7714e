// The calendars of gifts for days on which the player comes. UIComponents knows them as "DailyGift" and
// "EventGift".
#pragma once

#include "engine/log.h"

namespace PanelAttendance {

// When a gift of today, or one for coming back, hasn't been taken.
inline void ShowIfDue() { NOT_BUILT("gifts for days of attendance"); }

}  // namespace PanelAttendance

namespace PanelEventAttendance {

inline void CheckEventAttendance() { NOT_BUILT("gifts for attendance during events"); }

}  // namespace PanelEventAttendance
