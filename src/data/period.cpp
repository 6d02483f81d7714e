/*
 * Reads two date texts into a Period, one side at a time, and gives none if either fails.
 */
#include "data/period.h"

#include "core/game_time.h"
#include "engine/log.h"

namespace {

bool ReadPeriodDate(Text text, DateTime (*meaning)(DateTime), DateTime& date) {
    // The date keeps the default from Period, MinValue or MaxValue, which leaves that side open.
    if (text.empty()) return true;
    if (const auto written = Util::ReadDate(text)) {
        date = meaning ? meaning(*written) : *written;
        return true;
    }
    static std::unordered_set<std::string> logged;
    if (logged.emplace(text).second) engine::LogError("no date: \"" + std::string(text) + "\"");
    return false;
}

}  // namespace

std::optional<Period> ReadPeriod(Text start, Text end, DateTime (*meaning)(DateTime)) {
    Period period;
    // A bad start ends the check before the end date is read.
    if (!ReadPeriodDate(start, meaning, period.start) || !ReadPeriodDate(end, meaning, period.end))
        return std::nullopt;
    return period;
}
