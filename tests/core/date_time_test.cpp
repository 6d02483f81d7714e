/*
 * Checks how DateTime turns into text and back, and how it behaves at its limits and across time
 * zones. Make and the parsers give an optional, which is empty for a date that doesn't exist or a
 * text that doesn't fit. Where the result depends on the device's zone, a DeviceZone fixes it
 * first, so that the machine running the test has no say.
 */
#include "core/date_time.h"

#include <gtest/gtest.h>

#include "support/device_zone.h"

static const TimeSpan hour = TimeSpan::FromHours(1);

TEST(DateTime, WritesAndReadsPatterns) {
    // A tick is 100 nanoseconds, so this adds 0.1234567 seconds. The pattern ffff cuts that to
    // 1234 and doesn't round it to 1235.
    const DateTime date = *DateTime::Make(2020, 3, 9, 13, 5, 7) + TimeSpan(1234567);
    const struct {
        const char *pattern, *text;
    } cases[] = {
        {"yyyyMMddHHmmss", "20200309130507"},     {"yyyy.MM.dd(ddd) HH:mm", "2020.03.09(Mon) 13:05"},
        {"yyyy/M/d h:mm tt", "2020/3/9 1:05 PM"}, {"yyMMdd", "200309"},
        {"yyyy년 MM월 dd일", "2020년 03월 09일"}, {"HH:mm:ss.ffff", "13:05:07.1234"},
    };
    for (const auto& [pattern, text] : cases) EXPECT_EQ(date.ToString(pattern), text);
    EXPECT_EQ(date.ToString(), "03/09/2020 13:05:07");

    EXPECT_EQ(DateTime::ParseExact("20200309130507", "yyyyMMddHHmmss"), DateTime::Make(2020, 3, 9, 13, 5, 7));
    EXPECT_EQ(DateTime::ParseExact("2020/3/9 1:05 pm", "yyyy/M/d h:mm tt"),
              DateTime::Make(2020, 3, 9, 13, 5));
    // One digit too few fails as a whole, and so does a character left over at the end.
    EXPECT_EQ(DateTime::ParseExact("2020030913050", "yyyyMMddHHmmss"), std::nullopt);
    EXPECT_EQ(DateTime::ParseExact("20200309x", "yyyyMMdd"), std::nullopt);
}

TEST(DateTime, ReadsWhatServersAndStoredTextsHold) {
    const DeviceZone seoul("Asia/Seoul");
    const DateTime date = *DateTime::Make(2020, 3, 9, 23, 59, 58);
    // A text without a zone is local time. With Z it is UTC, so 14:59:58 becomes 23:59:58 in
    // Seoul, nine hours ahead. When the year comes last, the month comes first.
    for (const char* text :
         {"2020-03-09 23:59:58", "2020/3/9 23:59:58", "03/09/2020 23:59:58", "3/9/2020 11:59:58 PM",
          "2020-03-09T23:59:58", "2020-03-09T14:59:58Z", "2020-03-09T23:59:58+0900"}) {
        EXPECT_EQ(DateTime::Parse(text), date) << text;
    }
    EXPECT_EQ(DateTime::Parse("2020-03-09"), date.date());
    EXPECT_EQ(DateTime::Parse("2020-03-09 23:59:58.5"), date + TimeSpan::FromSeconds(0.5));
    // Neither a day without its year, month or date nor an hour without minutes is completed by
    // guessing.
    for (const char* text : {"", "0", "2020-02-30", "2020-03-09 24:00", "2020-03", "0000-00-00 00:00:00",
                             "9:00", "2020-03-09 23", "2020-03-09 23:59 x"}) {
        EXPECT_EQ(DateTime::Parse(text), std::nullopt) << text;
    }
}

TEST(DateTime, ItsEndsSurviveArithmeticAndZones) {
    const DeviceZone seoul("Asia/Seoul");
    EXPECT_EQ(DateTime::MinValue - TimeSpan::FromHours(9), DateTime::MinValue);
    EXPECT_EQ(DateTime::MaxValue + hour, DateTime::MaxValue);
    // Seoul would take nine hours off, but the greatest date stays itself, so a comparison with
    // MaxValue still holds after a conversion.
    EXPECT_EQ(DateTime::MaxValue.ToUniversalTime(), DateTime::MaxValue);
    EXPECT_EQ(DateTime::MinValue.AddMonths(-1), DateTime::MinValue);
    EXPECT_EQ(DateTime::MaxValue.ToString("yyyy-MM-dd HH:mm:ss"), "9999-12-31 23:59:59");
    EXPECT_GT(TimeSpan(INT64_MAX) + hour, TimeSpan());
    // INT64_MIN has no positive counterpart in 64 bits; negating it must still give a positive
    // span.
    EXPECT_GT(-TimeSpan(INT64_MIN), TimeSpan());
}

TEST(DateTime, KnowsZonesMonthsAndWeekdays) {
    const DateTime winter = *DateTime::Make(2021, 1, 31, 12);
    EXPECT_EQ(winter.dayOfWeek(), DayOfWeek::Sunday);
    // February has no 31st, so the day falls back to the last one of the month.
    EXPECT_EQ(winter.AddMonths(1), DateTime::Make(2021, 2, 28, 12));
    EXPECT_EQ(winter.AddMonths(-2), DateTime::Make(2020, 11, 30, 12));
    const DeviceZone berlin("Europe/Berlin");
    EXPECT_EQ(winter.ToUniversalTime(), winter - hour);
    EXPECT_EQ(winter.ToUniversalTime().ToLocalTime(), winter);
    // The clocks went forward at 01:00 UTC.
    const DateTime change = *DateTime::Make(2021, 3, 28);
    EXPECT_EQ((change + hour).ToUniversalTime(), change);
    // Local time jumps from 02:00 to 03:00, so 03:00 is only one hour after 01:00 and the offset
    // is now two hours.
    EXPECT_EQ((change + TimeSpan::FromHours(3)).ToUniversalTime(), change + hour);
    EXPECT_EQ((change + TimeSpan::FromHours(4)).ToUniversalTime(), change + TimeSpan::FromHours(2));
}
