/*
 * Runs the server's clock between replies: the last time told plus the seconds that the engine has
 * counted since. Deserialize first compares this clock with the reply's time, reports a lead of a
 * second or more, and then takes the new time over. The countdowns and the conversions to and from
 * Unix time all start from Now.
 */
#include "net/server_time.h"

#include "core/game_time.h"
#include "engine/application.h"
#include "net/http_request.h"

namespace {

DateTime told, toldLocally;
// Belongs to told: the two must change together, or Now jumps.
double toldAt = 0;
engine::RoutineHandle report;

double SinceStart() {
    return engine::Application::hasInstance() ? engine::Application::instance().time().sinceStart : 0;
}

engine::Routine ReportDifference(double seconds) {
    co_await HttpRequest::SendAndWait("/user/check_time_diff", {{"diff", seconds}},
                                      {.showNetworkIndicator = false, .disableAutoRetry = true});
}

}  // namespace

namespace ServerTime {

// Told 12:00:00 at second 100, it gives 12:00:30 at second 130. The max keeps it from falling
// below the time told when SinceStart is smaller than toldAt, as when it gives 0 without an
// application.
DateTime Now() { return told + TimeSpan::FromSeconds(std::max(0.0, SinceStart() - toldAt)); }

void Set(DateTime now) {
    told = now;
    toldAt = SinceStart();
}

void Deserialize(const JsonObject& myData) {
    const JsonObject time = myData.Object("time");
    if (time.Find("now")) {
        const auto now = time.Get("now", DateTime());
        // Must be taken before Set, after which the difference would be gone. If the clock here
        // reads 12:00:05 and the reply 12:00:03, ahead is 2; a server that is ahead gives a
        // negative value and no report.
        const double ahead = (Now() - now).totalSeconds();
        // Servers may tell whole seconds only. The answer to a report tells the time as well, and must not
        // lead to the next report.
        if (ahead >= 1 && !report.IsRunning()) {
            engine::LogInfo("server time & now's diff > 0.");
            report = HttpRequest::instance().StartRoutine(ReportDifference(ahead));
        }
        Set(now);
    }
    if (const auto local = DateTime::ParseExact(time.Get("serverLocalTime", ""), "yyyyMMddHHmmss"))
        toldLocally = *local;
}

TimeSpan timeDiff() { return told - toldLocally; }

TimeSpan GetRemainedTimeSpanTo(DayOfWeek dayOfWeek, int hour) {
    const DateTime now = Util::GetGMTTime(Now());
    // Adding 7 keeps the remainder from being negative: from Friday to Monday it is (1 - 5 + 7) %
    // 7 = 3 days.
    int days = (static_cast<int>(dayOfWeek) - static_cast<int>(now.dayOfWeek()) + 7) % 7;
    // The right day but a past hour means next week. At exactly that hour the rest is zero and
    // days stays 0.
    if (days == 0 && GetRemainedTimeSpanTo(0, hour) < TimeSpan()) days = 7;
    return GetRemainedTimeSpanTo(days, hour);
}
TimeSpan GetRemainedTimeSpanTo(int addDay, int hour) {
    const DateTime now = Util::GetGMTTime(Now());
    // Counts from midnight GMT: at 22:00, one day and hour 5 give 7 hours.
    return now.date() + TimeSpan::FromDays(addDay) + TimeSpan::FromHours(hour) - now;
}

DateTime GetDateTime(std::uint64_t milliseconds) {
    const DateTime now = Now();
    const DateTime utc = DateTime::UnixEpoch + TimeSpan::FromMilliseconds(static_cast<double>(milliseconds));
    // Shifts the UTC time by the offset in force now: at nine hours ahead, 03:00 UTC becomes
    // 12:00.
    return DateTime(utc.ticks()) + (now - now.ToUniversalTime());
}
double GetNowUnixTime() { return (Now().ToUniversalTime() - DateTime::UnixEpoch).totalMilliseconds(); }

}  // namespace ServerTime
