/*
 * Checks the Korean wording of time spans, hours, weekdays and a few settings.
 */
#include "core/texts/time_texts.h"

#include <gtest/gtest.h>

#include "support/test_application.h"

TEST(TimeTexts, NameTheLargestPartsOfASpan) {
    TestApplication app;
    const auto span = [](int days, int hours, int minutes, int seconds) {
        return TimeSpan::FromSeconds(((days * 24.0 + hours) * 60 + minutes) * 60 + seconds);
    };
    // The second argument limits the number of parts: with 1, the 20 minutes are dropped.
    EXPECT_EQ(Util::GetRemainingTime(span(0, 3, 20, 0), 1), "3시간");
    // Parts that are zero are left out, so seconds can follow days directly.
    EXPECT_EQ(Util::GetRemainingTime(span(2, 0, 0, 10), 3), "2일 10초");
    EXPECT_EQ(Util::GetRemainingTime(span(0, 0, 0, -5), 3), "");
    EXPECT_EQ(Util::GetRemainingTime(span(2, 0, 3, 0)), "2일 3분 남음");
    // Without a limit, anything under a minute gets a wording of its own, and a span of exactly
    // zero gives a dash.
    EXPECT_EQ(Util::GetRemainingTime(span(0, 0, 0, 40)), "1분 이내 남음");
    EXPECT_EQ(Util::GetRemainingTime(TimeSpan()), "-");
    EXPECT_EQ(Util::GetTimeBeforeFromNow(span(0, 0, 0, 40)), "1분 이내");
    // A past span names its largest part alone, so the 40 seconds vanish.
    EXPECT_EQ(Util::GetTimeBeforeFromNow(span(1, 0, 0, 40)), "1일 전");
}

TEST(TimeTexts, NameDaysAndHours) {
    TestApplication app;
    EXPECT_EQ(Util::GetPartsOftheDay(13), "오후 1");
    EXPECT_EQ(Util::GetPartsOftheDay(12), "오전 12");
    EXPECT_EQ(Util::GetDayOfWeekString(DayOfWeek::Monday), "월w");
    EXPECT_EQ(Util::GetDayOfWeekFullString(DayOfWeek::Saturday), "토요일");
    EXPECT_EQ(Util::GetRankDurationString(EnumData::rankUpdateType::TwoWeeks), "격주");
    EXPECT_EQ(Util::GetRankDurationString(EnumData::rankUpdateType::Season), "");
    EXPECT_EQ(Util::GetOpenRangeString(EnumData::UserInfoOpenRange::None), "비공개");
}
