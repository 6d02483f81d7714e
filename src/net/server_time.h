// The server's clock, run on by the device's own. Every date and timer of the game goes by it.
#pragma once

#include "core/date_time.h"
#include "core/json.h"

namespace ServerTime {

DateTime Now();
void Set(DateTime now);  // takes over the time that a reply has just told

// Takes over "time" of a reply's "myData". A server whose clock is a second or more behind is told so.
void Deserialize(const JsonObject& myData);
// How far the server's time is ahead of the wall clock at the server's place.
TimeSpan timeDiff();

// The time until the next such weekday at that hour; zero when that is now.
TimeSpan GetRemainedTimeSpanTo(DayOfWeek dayOfWeek, int hour);
// The time until that hour of the day, some days from today; below zero when it has passed.
TimeSpan GetRemainedTimeSpanTo(int addDay, int hour);

// Unix time in milliseconds, to and from the device's wall clock.
DateTime GetDateTime(std::uint64_t milliseconds);
double GetNowUnixTime();

}  // namespace ServerTime
