/*
 * Checks records kept by day or month: daily counts and what they leave of the limits, attendance,
 * daily gifts and purchase totals. Replies fill the records, while the server's clock decides
 * which month is the current one and when the daily counts are asked for anew.
 */
#include <gtest/gtest.h>

#include "core/game_time.h"
#include "net/server_time.h"
#include "player/goods/user_attends.h"
#include "player/goods/user_cumulative_purchase_amounts.h"
#include "player/goods/user_daily_gift_historys.h"
#include "player/user_daily_counts.h"
#include "support/logged_in_player.h"

TEST(UserDailyCounts, TellWhatIsLeftToday) {
    LoggedInPlayer player{{"VipFeatures",
                           "name:text\tid:int\tdescCountry:int\tvipLV:ints\tval:ints\n"
                           "쾌속진행(한도)\t1\t11111\t0\t3\n"
                           "무료토벌\t2\t11111\t0\t2\n"}};
    const UserDailyCounts& counts = *player.mine.dailyCounts;
    // Without any record there is no place in the attendance week, and no resets are left either.
    EXPECT_EQ(counts.GetConsequenceAttendanceSeqNum(), -1);
    EXPECT_EQ(counts.GetRemainedCommonMissionResetCount(), 0);
    // The record with number 12 counts, although 7 comes after it in the reply. One of 3
    // fast-forwards is used, which leaves 2; with record 7 none would be left.
    player.Take(R"({"dailyCounts":{"upserted":[
        {"srl":12,"free_fastforward":1,"auto_clear_instance":3,"mission_reset_count":1,"login_count":1},
        {"srl":7,"free_fastforward":3}]}})");
    EXPECT_EQ(counts.GetFreeFastForwardCount(), 2);
    // Three clears were used of 2 allowed, and the difference isn't cut off at zero, so callers
    // must expect negative values.
    EXPECT_EQ(counts.GetCanFreeClearInstanceCount(), -1);
    EXPECT_EQ(counts.GetRemainedCommonMissionResetCount(), 2);
    EXPECT_TRUE(counts.IsFirstLoggedInToday());
    player.Take(R"({"dailyCounts":{"upserted":[{"srl":12,"free_fastforward":5}]}})");
    EXPECT_FALSE(counts.IsFreeFastForwardAvailable());
    // The days run in cycles of seven: day 8 is 1 again, and 0 falls on 7, as in (0 + 6) % 7 + 1.
    for (const auto& [days, seq] : {std::pair(0, 7), {1, 1}, {7, 7}, {8, 1}}) {
        player.Take(R"({"dailyCounts":{"upserted":[{"srl":12,"consequent":)" + std::to_string(days) + "}]}}");
        EXPECT_EQ(counts.GetConsequenceAttendanceSeqNum(), seq) << days;
    }
}

TEST(UserDailyCounts, AreAskedForOnceTheDayIsOver) {
    LoggedInPlayer player;
    const auto asked = [&] {
        return std::ranges::count_if(player.heard,
                                     [](auto& each) { return each.starts_with("/user/getDailyCount"); });
    };
    const DateTime end = Util::GetDateTime("20200305") + TimeSpan::FromDays(1);
    // The day ends 20 seconds from here. The first Step below stops short of that and nothing is
    // asked; the second goes past it.
    ServerTime::Set(end - TimeSpan::FromSeconds(20));
    for (int i = 0; i < 2; ++i)  // two replies set only one timer
        player.Take(R"({"user":{"user_id":7},
            "dailyCounts":{"upserted":[{"srl":1,"user_id":7,"yyyymmdd":"20200305"}]}})");
    player.app.Step(16, 1);
    EXPECT_EQ(asked(), 0);
    player.app.Step(16, 1);
    EXPECT_TRUE(player.app.StepUntil([&] { return asked() > 0; }, 50));
    // A second timer would have sent its request at the same moment, so the exact count matters
    // here.
    EXPECT_EQ(asked(), 1);
}

TEST(UserDailyRecords, AnswerWhatScreensAsk) {
    LoggedInPlayer player;
    const UserAttends& attends = *player.mine.attends;
    // With no attendance at all the date is a fixed one in the far past and not an empty value.
    EXPECT_EQ(attends.lastRegDate(), DateTime::Parse("1900-12-31 00:00:00"));
    player.Take(R"({"attends":{"upserted":[{"srl":5},{"srl":6,"seq":4,"reg_date":"2020-03-04 00:00:00"},
        {"srl":7,"seq":4,"reg_date":"2020-03-03 00:00:00"}]}})");
    EXPECT_EQ(attends[5]->yyyymm, "000000");
    EXPECT_EQ(attends.lastSeq(), 4);
    // Records 6 and 7 share the sequence number 4. The later date wins, not the higher record
    // number.
    EXPECT_EQ(attends.lastRegDate(), DateTime::Parse("2020-03-04 00:00:00"));
    EXPECT_EQ(attends.GetUserAttend(4), attends[6]);

    using enum EnumData::DailyGiftState;
    const UserDailyGiftHistorys& gifts = *player.mine.dailyGiftHistorys;
    // The reply adds two records for gift 3 and deletes the first of them, yet the gift must still
    // answer for both states.
    player.Take(R"({"dailyGiftHistorys":{"upserted":[{"srl":1,"daily_gift_id":3,"state":1},
        {"srl":2,"daily_gift_id":3,"state":2}],"deleted":[{"srl":1}]}})");
    EXPECT_TRUE(gifts.CheckState(3, Achievemnt) && gifts.CheckState(3, Recieved) && gifts.Contain(3));
    EXPECT_FALSE(gifts.CheckState(3, None) || gifts.Contain(4));

    const UserCumulativePurchaseAmounts& amounts = *player.mine.userCumulativePurchaseAmounts;
    player.Take(
        R"({"userCumulativePurchaseAmounts":{"upserted":[{"srl":1,"yyyymm":"202003","purchase_amount":5,
        "reward":[{"index":2,"itemId":1,"price":3}]}]}})");
    // This reply carries neither month nor rewards. Both must survive from the first one, or the
    // lookups below would fail.
    player.Take(R"({"userCumulativePurchaseAmounts":{"upserted":[{"srl":1,"purchase_amount":8}]}})");
    // The current total is found by the server's month, so the clock has to be in 202003 before
    // the question.
    ServerTime::Set(*DateTime::Parse("2020-03-05 00:00:00"));
    EXPECT_EQ(amounts.GetCurrentCPA()->purchaseAmount, 8);
    EXPECT_TRUE(amounts.GetCurrentCPA()->PurchaseRewardReceived(2));
    // A month without a record still gives an object that can be asked, with no rewards received.
    EXPECT_FALSE(amounts.GetTargetCPA("202004")->PurchaseRewardReceived(2));
}
