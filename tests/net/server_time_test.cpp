/*
 * Checks the client's idea of the server's time: how it runs on between replies, when a lag is
 * reported, and how spans and zones are worked out. Each test starts at noon on a Monday. Tell
 * passes on the given fields as the time part of a reply.
 */
#include "net/server_time.h"

#include <gmock/gmock.h>

#include "support/device_zone.h"
#include "support/logged_in_player.h"

namespace {

struct ServerTimeTest : testing::Test {
    ServerTimeTest() { ServerTime::Set(monday); }
    static void Tell(const std::string& time) {
        ServerTime::Deserialize(ParseJson(R"({"time":{)" + time + "}}"));
    }

    const DateTime monday = *DateTime::Make(2020, 3, 9, 12);
    LoggedInPlayer player;
};

}  // namespace

TEST_F(ServerTimeTest, RunsOn) {
    player.app.Step(1, 90);
    EXPECT_EQ(ServerTime::Now() - monday, TimeSpan::FromSeconds(90));
    // Against a clock at 12:01:30, a local time of 09:00:00 gives exactly 3 hours: the odd 90
    // seconds don't show.
    Tell(R"("serverLocalTime":"20200309090000")");
    EXPECT_EQ(ServerTime::Now() - monday, TimeSpan::FromSeconds(90))
        << "a reply without \"now\" leaves the clock alone";
    EXPECT_EQ(ServerTime::timeDiff(), TimeSpan::FromHours(3));
}

TEST_F(ServerTimeTest, TellsTheServerOnceThatItIsBehind) {
    // This is 2.5 seconds before noon, the reported difference. The reply to the report carries
    // the same late time, which mustn't set off a second report.
    const std::string late = R"("now":"2020-03-09 11:59:57.5")";
    player.replies["/user/check_time_diff"] =
        R"({"success":true,"packet":{"myData":{"time":{)" + late + "}}}}";
    Tell(late);
    ASSERT_TRUE(player.app.StepUntil([&] { return !player.heard.empty(); }));
    player.app.StepUntil([] { return false; }, 20);
    EXPECT_THAT(player.heard, testing::ElementsAre(testing::EndsWith(R"("diff":2.5})")));
    Tell(R"("now":"2020-03-09 13:00:00")");
    Tell(R"("now":"2020-03-09 12:59:59.1")");  // less than a second is no delay worth a request
    player.app.StepUntil([] { return false; }, 20);
    EXPECT_EQ(player.heard.size(), 1u);
}

TEST_F(ServerTimeTest, CountsToTheNextWeekday) {
    using ServerTime::GetRemainedTimeSpanTo;
    EXPECT_EQ(GetRemainedTimeSpanTo(DayOfWeek::Monday, 12), TimeSpan());
    // 11 o'clock was an hour ago, so the wait is a week less an hour.
    EXPECT_EQ(GetRemainedTimeSpanTo(DayOfWeek::Monday, 11), TimeSpan::FromHours(7 * 24 - 1));
    EXPECT_EQ(GetRemainedTimeSpanTo(DayOfWeek::Sunday, 13), TimeSpan::FromHours(6 * 24 + 1));
    // A day of 0 means today and isn't moved on to next week, so the result can be negative.
    EXPECT_EQ(GetRemainedTimeSpanTo(0, 11), TimeSpan::FromHours(-1));
}

TEST_F(ServerTimeTest, KnowsZonesOfHalfHours) {
    const DeviceZone kolkata("Asia/Kolkata");
    EXPECT_EQ(ServerTime::GetDateTime(0), *DateTime::Make(1970, 1, 1, 5, 30));
    // One second after the epoch in a zone 5:30 ahead of UTC; the result of 1000 is in
    // milliseconds.
    ServerTime::Set(*DateTime::Make(1970, 1, 1, 5, 30, 1));
    EXPECT_EQ(ServerTime::GetNowUnixTime(), 1000);
}
