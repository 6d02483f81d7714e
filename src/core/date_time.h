// Dates and time spans in ticks of 100 ns.
#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A length of time. Sums that leave the range stop at its end.
class TimeSpan {
public:
    static constexpr std::int64_t ticksPerSecond = 10'000'000;

    constexpr TimeSpan() = default;
    constexpr explicit TimeSpan(std::int64_t ticks) : m_ticks(ticks) {}
    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromMilliseconds(double milliseconds) { return FromSeconds(milliseconds / 1000); }
    static TimeSpan FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
    static TimeSpan FromHours(double hours) { return FromSeconds(hours * 3600); }
    static TimeSpan FromDays(double days) { return FromSeconds(days * 86400); }

    constexpr std::int64_t ticks() const { return m_ticks; }
    // The parts of the span, each cut toward zero: 1 day, 2 hours, 3 minutes, 4 seconds, 5 milliseconds.
    int days() const { return static_cast<int>(m_ticks / ticksPerSecond / 86400); }
    int hours() const { return static_cast<int>(m_ticks / ticksPerSecond / 3600 % 24); }
    int minutes() const { return static_cast<int>(m_ticks / ticksPerSecond / 60 % 60); }
    int seconds() const { return static_cast<int>(m_ticks / ticksPerSecond % 60); }
    int milliseconds() const { return static_cast<int>(m_ticks / (ticksPerSecond / 1000) % 1000); }
    // The whole span in one unit.
    double totalDays() const { return totalSeconds() / 86400; }
    double totalHours() const { return totalSeconds() / 3600; }
    double totalMinutes() const { return totalSeconds() / 60; }
    double totalSeconds() const { return static_cast<double>(m_ticks) / ticksPerSecond; }
    double totalMilliseconds() const { return static_cast<double>(m_ticks) / (ticksPerSecond / 1000); }

    TimeSpan operator-() const { return TimeSpan() - *this; }
    friend TimeSpan operator+(TimeSpan a, TimeSpan b);
    friend TimeSpan operator-(TimeSpan a, TimeSpan b);
    friend constexpr auto operator<=>(const TimeSpan&, const TimeSpan&) = default;

private:
    std::int64_t m_ticks = 0;
};

enum class DateTimeKind { Unspecified, Utc, Local };
enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

// A language's names for days and halves of a day.
struct DateNames {
    std::array<std::string_view, 7> shortDays = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    std::string_view am = "AM", pm = "PM";
};

// A date of the years 1 to 9999. MinValue and MaxValue stand for "not yet" and "never": sums stop there, and
// changing the zone leaves them alone. The kind says which zone the date is told in; comparing ignores it.
class DateTime {
public:
    static const DateTime MinValue, MaxValue, UnixEpoch;

    constexpr DateTime() = default;
    constexpr explicit DateTime(std::int64_t ticks, DateTimeKind kind = DateTimeKind::Unspecified)
        : m_ticks(ticks), m_kind(kind) {}
    // None for a date that the calendar doesn't have.
    static std::optional<DateTime> Make(int year, int month, int day, int hour = 0, int minute = 0,
                                        int second = 0, DateTimeKind kind = DateTimeKind::Unspecified);
    static DateTime Now();
    static DateTime UtcNow();

    // Reads year-month-day with "-", "/" or ".", or month/day/year, and a time of day when there is one:
    // "2020-03-09 23:59:58.5", "03/09/2020 11:59:58 PM", "2020-03-09T23:59:58Z". A date with a zone becomes
    // local.
    static std::optional<DateTime> Parse(std::string_view text);
    // Reads exactly what ToString writes with the same pattern, as far as it is made of digits.
    static std::optional<DateTime> ParseExact(std::string_view text, std::string_view pattern);
    // Patterns are made of yyyy yy MM M dd d ddd HH H hh h mm m ss s f… tt; the rest stands for itself.
    std::string ToString(std::string_view pattern = "MM/dd/yyyy HH:mm:ss", const DateNames& names = {}) const;

    constexpr std::int64_t ticks() const { return m_ticks; }
    constexpr DateTimeKind kind() const { return m_kind; }
    int year() const;
    int month() const;
    int day() const;
    int hour() const { return timeOfDay().hours(); }
    int minute() const { return timeOfDay().minutes(); }
    int second() const { return timeOfDay().seconds(); }
    DayOfWeek dayOfWeek() const;
    DateTime date() const { return *this - timeOfDay(); }
    TimeSpan timeOfDay() const { return TimeSpan(m_ticks % (86400 * TimeSpan::ticksPerSecond)); }

    // A date of unspecified kind counts as local for ToUniversalTime and as UTC for ToLocalTime.
    DateTime ToUniversalTime() const;
    DateTime ToLocalTime() const;

    // The same day some months later, or the last day of a shorter month.
    DateTime AddMonths(int months) const;
    friend DateTime operator+(DateTime date, TimeSpan span);
    friend DateTime operator-(DateTime date, TimeSpan span) { return date + -span; }
    friend TimeSpan operator-(DateTime a, DateTime b) { return TimeSpan(a.m_ticks - b.m_ticks); }
    friend constexpr bool operator==(DateTime a, DateTime b) { return a.m_ticks == b.m_ticks; }
    friend constexpr auto operator<=>(DateTime a, DateTime b) { return a.m_ticks <=> b.m_ticks; }

private:
    std::int64_t m_ticks = 0;
    DateTimeKind m_kind = DateTimeKind::Unspecified;
};

inline constexpr DateTime DateTime::MinValue{0};
inline constexpr DateTime DateTime::MaxValue{3'155'378'975'999'999'999};
inline constexpr DateTime DateTime::UnixEpoch{621'355'968'000'000'000, DateTimeKind::Utc};
