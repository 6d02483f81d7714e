/*
 * Checks how many minutes of a hot time remain at given moments, when its dates, daily hours and
 * weekdays all have a say.
 */
#include "commerce/events/hot_times.h"

#include <gtest/gtest.h>

TEST(HotTimes, LastUntilTheirHoursAreOver) {
    CustomEventHotTime hotTime;
    hotTime.startDate = *DateTime::Make(2026, 3, 2);
    hotTime.endDate = *DateTime::Parse("2026-03-12 18:30:00");
    hotTime.startHour = 17;
    hotTime.endHour = 22;
    hotTime.weekDay = 111110;  // Monday to Friday
    const std::pair<const char*, int> minutesLeft[] = {
        {"2026-03-05 21:30:00", 30},                                                          // a Thursday
        {"2026-03-05 22:00:00", 0},  {"2026-03-05 16:59:00", 0}, {"2026-03-07 21:30:00", 0},  // a Saturday
        {"2026-03-12 17:30:00", 30},  // the last day ends at the full hour
        {"2026-03-12 18:10:00", 0},  {"2026-03-13 18:00:00", 0},
    };
    // Outside the hours the result is zero, not negative, and the end hour itself is already
    // outside: 21:30 leaves 30 minutes, 22:00 none.
    for (const auto& [now, minutes] : minutesLeft)
        EXPECT_EQ(hotTime.RemainTime(*DateTime::Parse(now)).totalMinutes(), minutes) << now;
}
