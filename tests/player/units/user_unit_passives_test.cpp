/*
 * Checks the weekly counters for resets and refills of hero passives, and the lookup of passives
 * by hero. Replies are fed in as JSON, and the same object is asked again after the clock or the
 * data has changed.
 */
#include "player/units/user_unit_passives.h"

#include <gtest/gtest.h>

#include "support/known_player.h"

TEST(UserUnitPassiveInfo, CountsWhatWasTakenBackInAWeek) {
    KnownPlayer player;
    player.Take(R"({"userUnitPassiveInfo":{"reset_count":3,"reset_date":"2020-03-09 00:00:00",
                                           "refill_count":2,"refill_date":"2020-03-09 00:00:00"}})");
    const UserUnitPassiveInfo& info = *player.mine.userUnitPassiveInfo;
    const struct {
        const char* now;
        int free, refills, cost;
    } cases[] = {{"2020-03-15 23:59:59", 0, 2, 750}, {"2020-03-16 00:00:00", 2, 0, 250}};  // Sunday, Monday
    // The counts belong to the week of their date, which starts on Monday. One second after
    // Sunday's end the 2 refills no longer count, and the price falls from 750 to 250.
    for (const auto& [now, free, refills, cost] : cases) {
        player.SetTime(now);
        EXPECT_EQ(info.remainResetCount(), free) << now;
        EXPECT_EQ(info.refillCount(), refills) << now;
        EXPECT_EQ(info.refillCost(), cost) << now;
    }
    player.Take(R"({"userUnitPassiveInfo":{"refill_count":9,"refill_date":"2020-03-16 00:00:00"}})");
    // The price stops rising: 9 refills cost 1000, only one step above the 750 for 2 refills.
    EXPECT_EQ(info.refillCost(), 1000);
}

TEST(UserUnitPassiveInvens, BelongToHeroes) {
    KnownPlayer player;
    player.Take(R"({"unitPassiveInvens":{"upserted":[{"srl":1,"unit_id":5,"passive_list_id":50,"purchased":1},
        {"srl":2,"unit_id":5,"passive_list_id":51,"purchased":2},{"srl":3,"unit_id":6,"passive_list_id":50}]}})");
    const UserUnitPassiveInvens& invens = *player.mine.unitPassiveInvens;
    EXPECT_EQ(invens.OfUnit(5).size(), 2u);
    EXPECT_EQ(invens.Get(5, 50), invens[1]);
    // OfUnit counts passive 51 among the two of hero 5, but Get doesn't return it, because its
    // purchased value is 2 and not 1.
    EXPECT_FALSE(invens.Get(5, 51));
    player.Take(R"({"unitPassiveInvens":{"deleted":[{"srl":1}]}})");
    EXPECT_FALSE(invens.Get(5, 50)) << "the passive was taken back";
}
