/*
 * Converts tick counts to calendar dates and back, moves them between UTC and the device's zone,
 * and writes and reads them as text. Calendar and FromCalendar are the bridge between ticks and
 * std::chrono. Both parsers cut pieces off the front of a view and hand the numbers to Make, which
 * decides whether such a date exists. Sums stop at the ends of the range instead of wrapping. The
 * current time comes from UtcNow, which two shared atomics can hold still or shift.
 */
#include "core/date_time.h"

#include <atomic>
#include <chrono>
#include <ctime>

#include "core/clock.h"
#include "core/rounding.h"
#include "engine/drawing/text.h"

namespace {

constexpr std::int64_t ticksPerDay = 86400 * TimeSpan::ticksPerSecond;
// Times ticksPerDay this gives 621,355,968,000,000,000, the ticks of UnixEpoch; the two constants
// must agree.
constexpr std::int64_t epochDays = 719162;  // days from year 1 to 1970

std::int64_t SaturatedSum(std::int64_t a, std::int64_t b) {
    std::int64_t sum;
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    // A sum overflows only when both numbers have the same sign, so the sign of the first tells
    // which end was passed.
    return a < 0 ? std::numeric_limits<std::int64_t>::min() : std::numeric_limits<std::int64_t>::max();
}

std::chrono::year_month_day Calendar(DateTime date) {
    // The whole-number division drops the time of day; day 0 is the first of January of year 1.
    return std::chrono::sys_days(std::chrono::days(date.ticks() / ticksPerDay - epochDays));
}

DateTime FromCalendar(std::chrono::year_month_day day, TimeSpan timeOfDay, DateTimeKind kind) {
    const auto days = std::chrono::sys_days(day).time_since_epoch().count() + epochDays;
    return DateTime(days * ticksPerDay + timeOfDay.ticks(), kind);
}

// How far the device's clock is ahead of UTC at that second since 1970.
TimeSpan ZoneOffset(std::time_t time) {
    std::tm local{};
    // Without an answer from the system the zone counts as UTC. Otherwise tm_gmtoff holds the
    // seconds east of UTC at that instant, daylight saving included: 32400 for nine hours ahead.
    if (!localtime_r(&time, &local)) return {};
    return TimeSpan(local.tm_gmtoff * TimeSpan::ticksPerSecond);
}
std::time_t UnixSeconds(DateTime date) {
    return static_cast<std::time_t>((date - DateTime::UnixEpoch).ticks() / TimeSpan::ticksPerSecond);
}

// The next run of one letter in a pattern, taken off it.
std::string_view TakeRun(std::string_view& pattern) {
    // The pattern must not be empty. A run that reaches the end finds no other letter, and the
    // minimum turns that into the full length. "yyyy-MM" gives "yyyy" and leaves "-MM".
    const auto end = std::min(pattern.find_first_not_of(pattern[0]), pattern.size());
    const auto run = pattern.substr(0, end);
    pattern.remove_prefix(end);
    return run;
}

// Reads a number of the given count of digits off a text.
std::optional<int> TakeNumber(std::string_view& text, std::size_t least, std::size_t most) {
    int value = 0;
    std::size_t count = 0;
    for (; count < most && count < text.size() && text[count] >= '0' && text[count] <= '9'; ++count) {
        value = value * 10 + (text[count] - '0');
    }
    // With too few digits the text stays untouched. Digits beyond `most` also stay, for the caller
    // to refuse or read next: "123" read as one or two digits gives 12 and leaves "3".
    if (count < least) return std::nullopt;
    text.remove_prefix(count);
    return value;
}

bool Take(std::string_view& text, std::string_view part) {
    if (!text.starts_with(part)) return false;
    text.remove_prefix(part.size());
    return true;
}

// AM or PM, at the start of a text.
std::optional<bool> TakeIsAfternoon(std::string_view& text) {
    // Setting bit 32 turns an ASCII capital into its small letter, so "PM" and "pm" both match.
    // The text is shortened only after both letters have matched.
    if (text.size() < 2 || (text[1] | 32) != 'm') return std::nullopt;
    const char half = static_cast<char>(text[0] | 32);
    if (half != 'a' && half != 'p') return std::nullopt;
    text.remove_prefix(2);
    return half == 'p';
}
int HourOf(int hour, std::optional<bool> isAfternoon) {
    // The remainder makes 12 AM hour 0 and 12 PM hour 12, while 11 PM becomes 23. Without a half
    // of the day the hour is taken as a 24-hour one.
    return isAfternoon ? hour % 12 + (*isAfternoon ? 12 : 0) : hour;
}

}  // namespace

TimeSpan operator+(TimeSpan a, TimeSpan b) { return TimeSpan(SaturatedSum(a.m_ticks, b.m_ticks)); }
TimeSpan operator-(TimeSpan a, TimeSpan b) {
    std::int64_t difference;
    if (!__builtin_sub_overflow(a.m_ticks, b.m_ticks, &difference)) return TimeSpan(difference);
    // A difference overflows only when the signs differ, so the first number's sign picks the end.
    // Unary minus comes through here too: negating the lowest value gives the highest.
    return TimeSpan(a.m_ticks < 0 ? std::numeric_limits<std::int64_t>::min()
                                  : std::numeric_limits<std::int64_t>::max());
}
TimeSpan TimeSpan::FromSeconds(double seconds) {
    // Rounding to a whole tick comes first, so a product that lands just below a whole number
    // doesn't lose a tick.
    return TimeSpan(TruncTo<std::int64_t>(std::nearbyint(seconds * ticksPerSecond)));
}

DateTime operator+(DateTime date, TimeSpan span) {
    // The sum saturates before it is clamped; a huge span would otherwise wrap round and land on a
    // wrong date inside the range. The result keeps the kind of the date.
    const std::int64_t ticks = SaturatedSum(date.m_ticks, span.ticks());
    return DateTime(std::clamp(ticks, DateTime::MinValue.m_ticks, DateTime::MaxValue.m_ticks), date.m_kind);
}

std::optional<DateTime> DateTime::Make(int year, int month, int day, int hour, int minute, int second,
                                       DateTimeKind kind) {
    const std::chrono::year_month_day date{std::chrono::year(year),
                                           std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    const auto isIn = [](int value, int least, int most) { return value >= least && value <= most; };
    // The plain numbers are tested as well as the date, because chrono stores its fields in narrow
    // types where a month of 257 may not survive. ok() then refuses days such as 30 February.
    if (!isIn(year, 1, 9999) || !isIn(month, 1, 12) || !isIn(day, 1, 31) || !date.ok()) return std::nullopt;
    if (!isIn(hour, 0, 23) || !isIn(minute, 0, 59) || !isIn(second, 0, 59)) return std::nullopt;
    return FromCalendar(date, TimeSpan((hour * 3600 + minute * 60 + second) * TimeSpan::ticksPerSecond),
                        kind);
}

// Both are in ticks. Zero in s_utcNow means that the clock runs, which is why setting MinValue
// releases it.
static std::atomic<std::int64_t> s_utcNow = 0, s_ahead = 0;
void SetUtcNow(DateTime now) { s_utcNow = now.ticks(); }
// UtcNow already includes the earlier shift, so adding the difference makes a second call replace
// the first. The clock has to be running, not held by SetUtcNow.
void BeginUtcAt(DateTime now) { s_ahead += (now - DateTime::UtcNow()).ticks(); }
DateTime DateTime::UtcNow() {
    // The value is loaded once, so the test and the date see the same number even if another
    // thread sets it meanwhile.
    if (const std::int64_t ticks = s_utcNow) return DateTime(ticks, DateTimeKind::Utc);
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return UnixEpoch +
           TimeSpan(std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() / 100 + s_ahead);
}
DateTime DateTime::Now() { return UtcNow().ToLocalTime(); }

int DateTime::year() const { return static_cast<int>(Calendar(*this).year()); }
int DateTime::month() const { return static_cast<int>(static_cast<unsigned>(Calendar(*this).month())); }
int DateTime::day() const { return static_cast<int>(static_cast<unsigned>(Calendar(*this).day())); }
// Day 0 was a Monday, hence the 1. For 1 January 1970, (719162 + 1) % 7 is 4, Thursday.
DayOfWeek DateTime::dayOfWeek() const { return static_cast<DayOfWeek>((m_ticks / ticksPerDay + 1) % 7); }

DateTime DateTime::ToLocalTime() const {
    if (m_kind == DateTimeKind::Local) return *this;
    const bool isOpen = *this == MinValue || *this == MaxValue;
    return DateTime((isOpen ? *this : *this + ZoneOffset(UnixSeconds(*this))).m_ticks, DateTimeKind::Local);
}

DateTime DateTime::ToUniversalTime() const {
    if (m_kind == DateTimeKind::Utc) return *this;
    if (*this == MinValue || *this == MaxValue) return DateTime(m_ticks, DateTimeKind::Utc);
    // The offset depends on the instant that is looked for; a second look settles the hours around a clock
    // change.
    const std::time_t local = UnixSeconds(*this);
    // The first look treats the local time as if it were UTC. Say a zone goes from +1 to +2 hours
    // at 01:00 UTC: local 01:30 first finds +2, the second look at 23:30 UTC finds +1, and the
    // result is 00:30 UTC.
    const TimeSpan guess = ZoneOffset(local);
    const TimeSpan offset = ZoneOffset(local - static_cast<std::time_t>(guess.totalSeconds()));
    return DateTime((*this - offset).m_ticks, DateTimeKind::Utc);
}

DateTime DateTime::AddMonths(int months) const {
    using namespace std::chrono;
    const year_month_day today = Calendar(*this);
    // 120000 months are 10000 years, more than the whole range, so the clamp changes no result; it
    // keeps the year within what chrono can hold.
    const auto month =
        year_month(today.year(), today.month()) + std::chrono::months(std::clamp(months, -120000, 120000));
    if (month.year() < std::chrono::year(1)) return DateTime(MinValue.m_ticks, m_kind);
    if (month.year() > std::chrono::year(9999)) return DateTime(MaxValue.m_ticks, m_kind);
    // 31 January plus one month becomes 28 or 29 February, with the same time of day.
    const auto last = year_month_day_last(month.year(), month_day_last(month.month())).day();
    return FromCalendar(month / std::min(today.day(), last), timeOfDay(), m_kind);
}

std::string DateTime::ToString(std::string_view pattern, const DateNames& names) const {
    std::string result;
    const auto number = [&](int value, std::size_t width) {
        const std::string digits = std::to_string(value);
        // The width only pads: "M" writes December as "12", and "MM" writes March as "03".
        if (digits.size() < width) result.append(width - digits.size(), '0');
        result += digits;
    };
    while (!pattern.empty()) {
        const std::string_view run = TakeRun(pattern);
        const std::size_t width = run.size();
        switch (run[0]) {
            case 'y':
                number(width <= 2 ? year() % 100 : year(), width);
                break;
            case 'M':
                number(month(), width);
                break;
            case 'd':
                if (width <= 2)
                    number(day(), width);
                else
                    result += names.shortDays[static_cast<std::size_t>(dayOfWeek())];
                break;
            case 'H':
                number(hour(), width);
                break;
            case 'h':
                // Hour 0 gives 12, hour 12 stays 12 and hour 13 gives 1.
                number((hour() + 11) % 12 + 1, width);
                break;
            case 'm':
                number(minute(), width);
                break;
            case 's':
                number(second(), width);
                break;
            case 'f': {
                // The added second puts a 1 in front, which keeps the leading zeros. 500,000 ticks
                // become "10500000", and "ff" takes "05" from it. Further digits are cut, not
                // rounded.
                const std::string digits =
                    std::to_string(TimeSpan::ticksPerSecond + m_ticks % TimeSpan::ticksPerSecond);
                result += digits.substr(1, width);
                break;
            }
            case 't':
                result += hour() < 12 ? names.am : names.pm;
                break;
            default:
                result += run;
        }
    }
    return result;
}

std::optional<DateTime> DateTime::ParseExact(std::string_view text, std::string_view pattern) {
    // Parts that the pattern doesn't name keep these values, so "HH:mm" gives a time on the first
    // day of year 1.
    int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
    std::optional<bool> isAfternoon;
    while (!pattern.empty()) {
        const std::string_view run = TakeRun(pattern);
        // A single letter takes one or two digits, while a longer run wants exactly its own
        // length.
        const std::size_t most = std::max<std::size_t>(run.size(), 2);
        const auto read = [&](int& part) {
            const auto value = TakeNumber(text, run.size(), most);
            if (value) part = *value;
            return value.has_value();
        };
        bool isRead = false;
        switch (run[0]) {
            case 'y':
                isRead = read(year);
                // Two-digit years below 50 belong to this century: 49 is 2049 and 50 is 1950.
                if (run.size() <= 2) year += year < 50 ? 2000 : 1900;
                break;
            case 'M':
                isRead = read(month);
                break;
            case 'd':
                isRead = read(day);
                break;
            case 'H':
            case 'h':
                isRead = read(hour);
                break;
            case 'm':
                isRead = read(minute);
                break;
            case 's':
                isRead = read(second);
                break;
            case 't':
                isRead = (isAfternoon = TakeIsAfternoon(text)).has_value();
                break;
            default:
                isRead = Take(text, run);
        }
        if (!isRead) return std::nullopt;
    }
    if (!text.empty()) return std::nullopt;
    return Make(year, month, day, HourOf(hour, isAfternoon), minute, second);
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    text = text::Trim(text);
    int date[3];
    // Four leading digits mean that the year comes first. The character after them is the
    // separator, and the same one must stand between the other parts too: "2020-03/09" is refused.
    const std::string_view digits = text.substr(0, text.find_first_not_of("0123456789"));
    const bool isYearFirst = digits.size() == 4;
    const char separator = digits.size() < text.size() ? text[digits.size()] : '\0';
    if (separator != '-' && separator != '/' && separator != '.') return std::nullopt;
    for (int i = 0; i < 3; ++i) {
        if (i > 0 && !Take(text, {&separator, 1})) return std::nullopt;
        const bool isYear = i == (isYearFirst ? 0 : 2);
        const auto part = TakeNumber(text, isYear ? 4 : 1, isYear ? 4 : 2);
        if (!part) return std::nullopt;
        date[i] = *part;
    }
    // Brings month, day, year into the order that Make takes: 3, 9, 2020 becomes 2020, 3, 9.
    if (!isYearFirst) std::rotate(date, date + 2, date + 3);

    int time[3] = {};
    std::int64_t fraction = 0;
    std::optional<bool> isAfternoon;
    if (!text.empty()) {
        if (!Take(text, "T") && !Take(text, " ")) return std::nullopt;
        text = text::Trim(text);
        for (int i = 0; i < 3; ++i) {
            if (i > 0 && !Take(text, ":")) {
                if (i == 2) break;  // the seconds may be missing
                return std::nullopt;
            }
            const auto part = TakeNumber(text, 1, 2);
            if (!part) return std::nullopt;
            time[i] = *part;
        }
        if (Take(text, ".")) {
            // The first digit is worth 1,000,000 ticks, so ".5" gives 5,000,000. After seven
            // digits the worth is 0: more digits are read but add nothing.
            std::int64_t worth = TimeSpan::ticksPerSecond / 10;
            while (const auto digit = TakeNumber(text, 1, 1)) {
                fraction += *digit * worth;
                worth /= 10;
            }
        }
        text = text::Trim(text);
        // Without AM or PM the text stays as it is, so a zone can still be read below.
        isAfternoon = TakeIsAfternoon(text);
    }
    const auto told = Make(date[0], date[1], date[2], HourOf(time[0], isAfternoon), time[1], time[2]);
    if (!told) return std::nullopt;
    const DateTime result = *told + TimeSpan(fraction);
    if (text.empty()) return result;

    // A zone: "Z", "+09:00" or "+0900".
    TimeSpan offset;
    if (!Take(text, "Z")) {
        // The text isn't empty here, so its first character can be looked at and removed. An
        // unknown sign is refused further down, together with missing digits.
        const int sign = text[0] == '+' ? 1 : text[0] == '-' ? -1 : 0;
        text.remove_prefix(1);
        const auto hours = TakeNumber(text, 2, 2);
        // The answer is ignored because the colon may be missing.
        Take(text, ":");
        const auto minutes = TakeNumber(text, 2, 2);
        if (sign == 0 || !hours || !minutes) return std::nullopt;
        offset = TimeSpan(sign * (*hours * 60 + *minutes) * 60 * TimeSpan::ticksPerSecond);
    }
    if (!text.empty()) return std::nullopt;
    // Local time is UTC plus the offset, so the offset is taken away: 12:00 at "+09:00" is 03:00
    // UTC, which then moves to the device's own zone.
    return DateTime((result - offset).m_ticks, DateTimeKind::Utc).ToLocalTime();
}
