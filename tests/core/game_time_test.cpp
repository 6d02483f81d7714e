/*
 * Checks that dates are read, written and compared by the zone in GMTZONE, nine hours ahead of UTC
 * here, and not by the zone of the device. The fixture sets that zone before its tests, which
 * compare UTC instants with what a clock in that zone would show. The last test goes the whole
 * way: one server reply is read under two device zones a second before midnight, then time is
 * stepped on, and a daily mission, a box and a shop row must all change their state by themselves.
 */
#include "core/game_time.h"

#include <gtest/gtest.h>

#include "data/tables/shops.h"
#include "player/goods/user_boxes.h"
#include "player/missions/user_common_missions.h"
#include "player/user_options.h"
#include "social/mail/mail_data.h"
#include "support/device_zone.h"
#include "support/known_player.h"

namespace {

class GameTime : public testing::Test {
protected:
    // The member app is built before this body runs, so an application already exists when the
    // zone is set.
    GameTime() { UserOptions::instance().GMTZONE = 9; }
    static DateTime Utc(int year, int month, int day, int hour = 0) {
        return *DateTime::Make(year, month, day, hour, 0, 0, DateTimeKind::Utc);
    }
    TestApplication app;
};

}  // namespace

TEST_F(GameTime, DaysBeginInTheGamesZone) {
    // Midnight of 9 March in the zone is 15:00 UTC on 8 March, since 24 - 9 = 15.
    EXPECT_EQ(Util::GetDateTime("2020-03-09"), Utc(2020, 3, 8, 15));
    // Text that isn't a date gives the epoch and doesn't throw; the last one has a month 13.
    for (const char* text : {"", "none", "20200309130507", "20201301"}) {
        EXPECT_EQ(Util::GetDateTime(text), DateTime::UnixEpoch) << text;
    }
    EXPECT_EQ(Util::GetGMTTime(Utc(2020, 3, 8, 15)), Utc(2020, 3, 9));
    EXPECT_EQ(Util::ReadDate("9999-12-31"), Utc(9999, 12, 31)) << "\"never\" is the same in every zone";
    JsonWriter told;
    told.Write(Utc(2020, 3, 8, 15));
    EXPECT_EQ(told.text(), R"("03/09/2020 00:00:00")") << "others read it by the clock of the game's zone";
    EXPECT_EQ(Util::UnixTimeStampToDateTime(86400).ToUniversalTime(), Utc(1970, 1, 2));
}

TEST_F(GameTime, Weekdays) {
    const DateTime monday = Utc(2020, 3, 9, 12);
    EXPECT_EQ(Util::CalcDayOfWeek(monday), DayOfWeek::Monday);
    // 15:00 UTC is 00:00 of the next day in the zone, so Monday's date already counts as Tuesday.
    EXPECT_EQ(Util::CalcDayOfWeek(Utc(2020, 3, 9, 15)), DayOfWeek::Tuesday);
    // The same weekday means a full week on, not today. The results carry the zone's date at 00:00
    // and aren't shifted back by nine hours.
    EXPECT_EQ(Util::NextWeekDay(monday, DayOfWeek::Monday), Utc(2020, 3, 16));
    EXPECT_EQ(Util::NextWeekDay(monday, DayOfWeek::Tuesday), Utc(2020, 3, 10));
    EXPECT_EQ(Util::NextWeekDay(monday, DayOfWeek::Sunday), Utc(2020, 3, 15));
    EXPECT_EQ(Util::NextDay(DayOfWeek::Saturday), DayOfWeek::Sunday);
    EXPECT_EQ(Util::PrevDay(DayOfWeek::Sunday), DayOfWeek::Saturday);
    EXPECT_TRUE(Util::IsValidWeekDay(DayOfWeek::Sunday, 1000001));
    EXPECT_TRUE(Util::IsValidWeekDay(DayOfWeek::Saturday, 1000001));
    EXPECT_FALSE(Util::IsValidWeekDay(DayOfWeek::Wednesday, 1000001));
}

// A server in Korea writes what the clocks there show, wherever the player is.
TEST(GameTimeOfKorea, IsTheSameOnEveryDevice) {
    KnownPlayer player{
        {"BoxShops", "id:int\tstartDate:text\tendDate:text\n1\t2026-12-29 00:00:00\t2026-12-30 00:00:00\n"},
        {"CommonMissions", "id:int\tcategory:int\n1\t2\n"}};
    for (const char* const zone : {"America/Los_Angeles", "Asia/Seoul"}) {
        const DeviceZone device(zone);
        // The server's time outlives a round of the loop, so it is cleared before the next zone is
        // tried.
        ServerTime::Set({});
        player.Take(R"({"time":{"now":"2026-12-28 23:59:59"},"config":{"gmt":{"value":9}},
            "treasureBoxes":{"upserted":[{"box_id":1,"unlock_date":"2026-12-29 00:00:00"}]},
            "commonMissions":{"upserted":[
                {"mission_id":1,"reward_date":"2026-12-28 00:00:00","upd_date":"2026-12-28 00:00:00"}]}})");
        EXPECT_EQ(ServerTime::Now(), *DateTime::Make(2026, 12, 28, 14, 59, 59)) << zone;
        // Both texts name one moment: 01:59:59 on the 29th in the zone is 16:59:59 UTC on the
        // 28th, two hours after now. The Z marks the second as UTC already, so it must not be
        // shifted again.
        for (const char* const end : {"2026-12-29 01:59:59", "2026-12-28T16:59:59Z"}) {
            MailData letter;
            letter.Read(json::value{{"expire_date", end}});
            EXPECT_EQ(letter.leftTime(), TimeSpan::FromHours(2)) << zone << ' ' << end;
        }
        // The clock is read anew at each call, so the same lambda can answer differently once
        // midnight has passed.
        const auto isOnSale = [] {
            const DateTime now = Util::GetGMTTime(ServerTime::Now());
            return PermanentDataUtil::IsOnTreasureBox(now, Rows<BoxShop>()[1]);
        };
        const UserCommonMission& daily = *(*player.mine.commonMissions)[1];
        const UserTreasureBoxes& boxes = *player.mine.treasureBoxes;
        EXPECT_TRUE(daily.AcceptedReward() && boxes.IsOnCoolTime(1) && !isOnSale())
            << zone << " in the evening";
        // This carries the clock from 23:59:59 over midnight. No new reply is read, so the objects
        // fetched above have to work out their state from the current time.
        player.app.Step(1, 2);
        EXPECT_TRUE(!daily.AcceptedReward() && !boxes.IsOnCoolTime(1) && isOnSale())
            << zone << " after midnight";
    }
}
