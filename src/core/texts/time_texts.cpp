/*
 * Turns spans, hours and dates into translated texts, and enumeration values into keys. Spans go
 * through Join, which builds each part as a LocalizedText of its own; the callers then wrap the
 * joined parts in a phrase. The name functions share NameOf and leave translating to their caller.
 */
#include "core/texts/time_texts.h"

#include <climits>

#include "core/texts/localized_text.h"

// Units pair with days, hours, minutes and seconds by position, so there may be at most four.
// Parts that are 0 are skipped without counting: 1 day, 0 hours and 5 minutes with two parts gives
// "1일 5분".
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

// Leaves seconds out, so an empty result can still mean that less than a minute remains.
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
    // The short form stands alone here, without the "전" that longer spans get.
    if (text.empty()) return span.seconds() > 0 ? LocalizedText("1분 이내").Build() : "-";
    return LocalizedText("{0} 전", text).Build();
}

std::string Util::GetPartsOftheDay(int hour) {
    return (hour < 13 ? LocalizedText("오전 {0}", hour) : LocalizedText("오후 {0}", hour - 12)).Build();
}

std::string Util::GetEventPeriod(DateTime start, DateTime end) {
    const auto dayOf = [](DateTime date) {
        return date.ToString("yyyy.MM.dd") + "(" +
               LocalizedText(GetDayOfWeekString(date.dayOfWeek())).Build() + ")";
    };
    // The end is exclusive, so the last minute before it is shown. MinValue is left alone, as no
    // earlier date exists.
    const DateTime last = end == DateTime::MinValue ? end : end - TimeSpan::FromMinutes(1);
    return LocalizedText("이벤트 기간 : {0} ~ {1}", dayOf(start), dayOf(last) + last.ToString(" HH:mm"))
        .Build();
}

// Taking the array by reference lets the compiler count the names. The returned view points to a
// literal, so it outlives the array.
template <std::size_t size>
static std::string_view NameOf(int place, const std::string_view (&names)[size]) {
    return place >= 0 && place < static_cast<int>(size) ? names[place] : std::string_view();
}

std::string_view Util::GetDayOfWeekString(DayOfWeek weekday) {
    return NameOf(static_cast<int>(weekday), {"일w", "월w", "화", "수", "목", "금", "토"});
}
std::string_view Util::GetDayOfWeekFullString(DayOfWeek weekday) {
    return NameOf(static_cast<int>(weekday),
                  {"일요일", "월요일", "화요일", "수요일", "목요일", "금요일", "토요일"});
}
std::string_view Util::GetRankDurationString(EnumData::rankUpdateType duration) {
    // The values count from 1, so 1 gives "매일" and 0 falls outside and gives an empty text.
    return NameOf(ToInt(duration) - 1, {"매일", "매주", "격주", "매월"});
}
std::string_view Util::GetOpenRangeString(EnumData::UserInfoOpenRange range) {
    using enum EnumData::UserInfoOpenRange;
    // Any value other than All and Guild reads as private.
    return range == All ? "전체 공개" : range == Guild ? "연합원 공개" : "비공개";
}
