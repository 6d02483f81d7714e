// The server's clock, run on by the device's own. Every date and timer of the game goes by it.
#pragma once

#include "core/date_time.h"
#include "core/json.h"

namespace ServerTime {

DateTime Now();
void Set(DateTime now);  // as a reply has just told it

// Takes over "time" of a reply's "myData". The server hears when its clock has fallen behind this one.
void Deserialize(const JsonObject& myData);
// How far the server's time is ahead of the wall clock where it stands.
TimeSpan timeDiff();

// Until the next such weekday at that hour; none when that is now.
TimeSpan GetRemainedTimeSpanTo(DayOfWeek dayOfWeek, int hour);
// Until that hour of the day some days from today; below zero when it has passed.
TimeSpan GetRemainedTimeSpanTo(int addDay, int hour);

// Unix time in milliseconds, to and from the device's wall clock.
DateTime GetDateTime(std::uint64_t milliseconds);
double GetNowUnixTime();

}  // namespace ServerTime
