/*
 * Finds the next gift for days of attendance in a row, and counts the days since a date.
 * Attendance and received gifts come from the player's records, the gifts themselves from the
 * table.
 */
#include "player/goods/daily_gifts.h"

#include "data/tables/rewards.h"
#include "support/known_player.h"

TEST(DailyGifts, ForDaysInARowGoByWhatWasReceived) {
    KnownPlayer player{{"DailyGifts", "id:int\tgiftType:int\tday:int\n1\t8\t3\n2\t8\t5\n3\t8\t4\n4\t1\t4"}};
    const auto next = [&](const std::string& more) {
        // The argument closes the user object itself, so a case can add further records behind it.
        player.Take(R"({"user":{"user_id":1,"consecutive_attend_seq":)" + more + "}");
        const DailyGift* const gift = Util::GetNextConsecutiveDailyGift();
        return gift ? gift->day : 0;
    };
    EXPECT_EQ(next("2}"), 3);
    // Day 3 was received, so the nearest later day follows, though day 5 stands before day 4 in
    // the table.
    EXPECT_EQ(next(R"(2},"dailyGiftHistorys":{"upserted":[{"srl":1,"daily_gift_id":1}]})"), 4);
    EXPECT_EQ(next("3}"), 3) << "the gift of the day itself comes next, though it was received";
    EXPECT_EQ(next("6}"), 0);
}

TEST(DailyGifts, CountTheDaysOfAbsence) {
    KnownPlayer player;
    player.SetTime("2020-03-09 12:00:00");
    EXPECT_EQ(Util::GetAbsenceDays("20200309"), 0);
    EXPECT_EQ(Util::GetAbsenceDays("20200308"), 1);
    EXPECT_EQ(Util::GetAbsenceDays("20200301"), 8);
    // A date in the future counts as no absence instead of a negative one.
    EXPECT_EQ(Util::GetAbsenceDays("20200401"), 0);
}
