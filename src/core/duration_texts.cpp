/*
 * Writes a time span as localized text, built by Join from the units it is given. The texts that
 * stop at minutes come out empty for shorter spans, and their callers then look at the seconds to
 * choose between "under a minute" and "-".
 */
#include "core/duration_texts.h"

#include <climits>

#include "core/localized_text.h"

// The units must follow the order of values and be four at most. Parts below 1 don't count towards
// mostParts: 1 day, 0 hours and 5 minutes with two parts give "1일 5분".
static std::string Join(TimeSpan span, std::initializer_list<const char*> units, int mostParts) {
    const int values[] = {span.days(), span.hours(), span.minutes(), span.seconds()};
    std::string text;
    int parts = 0;
    for (std::size_t i = 0; i < units.size() && parts < mostParts; ++i) {
        if (values[i] < 1) continue;
        if (++parts > 1) text += ' ';
        text += LocalizedText(units.begin()[i], values[i]).Build();
    }
    return text;
}

static std::string DaysToMinutes(TimeSpan span) { return Join(span, {"{0}일", "{0}시간", "{0}분"}, INT_MAX); }

std::string Util::GetRemainingTime(TimeSpan span, int mostParts) {
    return Join(span, {"{0}일", "{0}시간", "{0}분", "{0}초"}, mostParts);
}

std::string Util::GetRemainingTime(TimeSpan span) {
    std::string text = DaysToMinutes(span);
    if (text.empty() && span.seconds() > 0) text = LocalizedText("1분 이내").Build();
    return text.empty() ? "-" : LocalizedText("{0} 남음", text).Build();
}

std::string Util::GetTimeBeforeFromNow(TimeSpan span) {
    const std::string text = DaysToMinutes(span);
    if (text.empty()) return span.seconds() > 0 ? LocalizedText("1분 이내").Build() : "-";
    return LocalizedText("{0} 전", text).Build();
}
