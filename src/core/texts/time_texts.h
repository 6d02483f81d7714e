// Days, times of day and spans of time as players read them.
#pragma once

#include <string>
#include <string_view>

#include "core/date_time.h"
#include "core/enums/modes.h"

namespace Util {

constexpr int longestCountdown = 365;  // days: when something ends that goes on for years concerns nobody

// The largest parts of the span that aren't 0, such as "1일 3시간"; empty when nothing is left.
std::string GetRemainingTime(TimeSpan timeSpan, int mostParts);
// "2일 3분 남음", "1분 이내 남음", or "-".
std::string GetRemainingTime(TimeSpan timeSpan);
// "2일 3분 전", "1분 이내", or "-".
std::string GetTimeBeforeFromNow(TimeSpan timeSpan);
// "오전 10", from 1 to 12 but for midnight's 0.
std::string GetPartsOftheDay(int hour);

// "이벤트 기간 : 2020.03.01(일) ~ 2020.03.09(월) 23:59", when it ends as the 10th begins.
std::string GetEventPeriod(DateTime start, DateTime end);

// Keys, for labels to translate; empty for what there is no word for.
std::string_view GetDayOfWeekString(DayOfWeek weekday);  // short
std::string_view GetDayOfWeekFullString(DayOfWeek weekday);
std::string_view GetRankDurationString(EnumData::rankUpdateType duration);
std::string_view GetOpenRangeString(EnumData::UserInfoOpenRange range);

}  // namespace Util
