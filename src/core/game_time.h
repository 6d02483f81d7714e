// Days and times in the game's own zone, which daily resets, events and seasons follow.
#pragma once

#include <optional>
#include <string_view>

#include "core/date_time.h"

namespace Util {

// The wall clock of the game's zone (UserOptions::GMTZONE) at that time.
DateTime GetGMTTime(DateTime date);
// The universal time of a date as servers, tables and scripts write it. Without a zone it is what clocks in
// the game's zone show.
std::optional<DateTime> ReadDate(std::string_view text);
DateTime UnixTimeStampToDateTime(double unixTimeStamp);  // in the device's zone
// "20200309", with anything between the digits: where that day begins in the game's zone. 1970 for no such
// day.
DateTime GetDateTime(std::string_view yyyymmdd);

DayOfWeek CalcDayOfWeek(DateTime date);
// The day on which the weekday comes next, at midnight; never the same day.
DateTime NextWeekDay(DateTime date, DayOfWeek weekday);
// Midnight of the day on which the week of a day began.
DateTime BeginOfWeek(DateTime day, DayOfWeek firstDay);
DayOfWeek NextDay(DayOfWeek weekday);
DayOfWeek PrevDay(DayOfWeek weekday);
// The code has seven digits from Sunday to Saturday; 1 stands for an open day.
bool IsValidWeekDay(DayOfWeek weekday, int code);

}  // namespace Util
