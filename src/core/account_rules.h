// What the device and the server both know of accounts.
#pragma once

#include "core/date_time.h"

// The player of a closed account can come back for a week. After that it is gone.
inline bool IsClosedForGood(DateTime closed, DateTime now) { return now - closed >= TimeSpan::FromDays(7); }
