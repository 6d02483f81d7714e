#include "core/game_time.h"

#include <gtest/gtest.h>

#include "player/user_options.h"
#include "support/test_application.h"

namespace {

class GameTime : public testing::Test {
protected:
    GameTime() { UserOptions::instance().GMTZONE = 9; }
    static DateTime Utc(int year, int month, int day, int hour = 0) {
        return *DateTime::Make(year, month, day, hour, 0, 0, DateTimeKind::Utc);
    }
    TestApplication app;
};

}  // namespace

TEST_F(GameTime, DaysBeginInTheGamesZone) {
    EXPECT_EQ(Util::GetDateTime("2020-03-09"), Utc(2020, 3, 8, 15));
    for (const char* text : {"", "none", "20200309130507", "20201301"}) {
        EXPECT_EQ(Util::GetDateTime(text), DateTime::UnixEpoch) << text;
    }
    EXPECT_EQ(Util::GetGMTTime(Utc(2020, 3, 8, 15)), Utc(2020, 3, 9));
    EXPECT_EQ(Util::UnixTimeStampToDateTime(86400).ToUniversalTime(), Utc(1970, 1, 2));
}

TEST_F(GameTime, Weekdays) {
    const DateTime monday = Utc(2020, 3, 9, 12);
    EXPECT_EQ(Util::CalcDayOfWeek(monday), DayOfWeek::Monday);
    EXPECT_EQ(Util::CalcDayOfWeek(Utc(2020, 3, 9, 15)), DayOfWeek::Tuesday);
    EXPECT_EQ(Util::NextWeekDay(monday, DayOfWeek::Monday), Utc(2020, 3, 16));
    EXPECT_EQ(Util::NextWeekDay(monday, DayOfWeek::Tuesday), Utc(2020, 3, 10));
    EXPECT_EQ(Util::NextWeekDay(monday, DayOfWeek::Sunday), Utc(2020, 3, 15));
    EXPECT_EQ(Util::NextDay(DayOfWeek::Saturday), DayOfWeek::Sunday);
    EXPECT_EQ(Util::PrevDay(DayOfWeek::Sunday), DayOfWeek::Saturday);
    EXPECT_TRUE(Util::IsValidWeekDay(DayOfWeek::Sunday, 1000001));
    EXPECT_TRUE(Util::IsValidWeekDay(DayOfWeek::Saturday, 1000001));
    EXPECT_FALSE(Util::IsValidWeekDay(DayOfWeek::Wednesday, 1000001));
}
