/*
 * Converts between universal time and the clock of the game's zone, GMTZONE hours apart, and
 * reckons with weekdays. GetGMTTime adds the offset; ReadDate and GetDateTime take it off. What
 * GetGMTTime returns is already shifted, so passing it in again would shift it twice.
 */
#include "core/game_time.h"

#include "engine/drawing/text.h"
#include "player/user_options.h"

namespace {
TimeSpan LocalOffset() { return TimeSpan::FromHours(UserOptions::GMTZONE); }
DayOfWeek Later(DayOfWeek weekday, int days) {
    return static_cast<DayOfWeek>((static_cast<int>(weekday) + days) % 7);
}
}  // namespace

// All dates but those of the device's clock are universal, also when they don't say so.
DateTime Util::GetGMTTime(DateTime date) {
    return (date.kind() == DateTimeKind::Local ? date.ToUniversalTime() : date) + LocalOffset();
}

std::optional<DateTime> Util::ReadDate(std::string_view text) {
    const auto date = DateTime::Parse(text);
    if (!date) return date;
    if (date->kind() == DateTimeKind::Local) return date->ToUniversalTime();
    // "Not yet" and "never" are the same in every zone.
    const bool isOpen = *date == DateTime::MinValue || *date >= DateTime::MaxValue.date();
    // With GMTZONE 9, a 12:00 without a zone becomes 03:00 universal time.
    return DateTime(date->ticks(), DateTimeKind::Utc) - (isOpen ? TimeSpan() : LocalOffset());
}

DateTime Util::UnixTimeStampToDateTime(double unixTimeStamp) {
    return (DateTime::UnixEpoch + TimeSpan::FromSeconds(unixTimeStamp)).ToLocalTime();
}

DateTime Util::GetDateTime(std::string_view yyyymmdd) {
    std::string digits(yyyymmdd);
    std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
    // "2020-03-09" becomes 20200309, which splits into 2020, 202003 % 100 = 3 and 9.
    const int number = text::Parse<int>(digits).value_or(0);
    const auto day =
        DateTime::Make(number / 10000, number / 100 % 100, number % 100, 0, 0, 0, DateTimeKind::Utc);
    return day ? *day - LocalOffset() : DateTime::UnixEpoch;
}

DayOfWeek Util::CalcDayOfWeek(DateTime date) { return GetGMTTime(date).dayOfWeek(); }

DateTime Util::NextWeekDay(DateTime date, DayOfWeek weekday) {
    const int days = static_cast<int>(weekday) - static_cast<int>(CalcDayOfWeek(date));
    // From a Wednesday (3), Monday (1) is -2 + 7 = 5 days ahead; the same weekday gives 0 and so a
    // full week.
    return GetGMTTime(date).date() + TimeSpan::FromDays(days > 0 ? days : days + 7);
}
DateTime Util::BeginOfWeek(DateTime day, DayOfWeek firstDay) {
    const int days = static_cast<int>(day.dayOfWeek()) - static_cast<int>(firstDay);
    // Adding 7 keeps the remainder from being negative: a Sunday in a week from Monday gives (-1 +
    // 7) % 7 = 6 days back.
    return day.date() - TimeSpan::FromDays((days + 7) % 7);
}
DayOfWeek Util::NextDay(DayOfWeek weekday) { return Later(weekday, 1); }
// Six days ahead is the same weekday as one day back.
DayOfWeek Util::PrevDay(DayOfWeek weekday) { return Later(weekday, 6); }

bool Util::IsValidWeekDay(DayOfWeek weekday, int code) {
    // Cuts off the digits of the later days: for Friday (5) one division drops Saturday's.
    for (int place = static_cast<int>(weekday); place < 6; ++place) code /= 10;
    return code % 10 == 1;
}
