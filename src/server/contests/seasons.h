// The ends of the local game server's seasons.
#pragma once

#include "core/date_time.h"

// Seasons end with the week, on Sunday's midnight.
inline DateTime EndOfWeek(DateTime now) {
    const int daysLeft = (7 - static_cast<int>(now.dayOfWeek())) % 7 + 1;
    return now.date() + TimeSpan::FromDays(daysLeft);
}
