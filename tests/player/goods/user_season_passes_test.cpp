/*
 * Checks that the season pass follows the calendar. The current month picks both the row in
 * SeasonPasses and the player's own record, which is found by its yyyymm, and the level needs the
 * two of them. The clock therefore has to be set before each question.
 */
#include "player/goods/user_season_passes.h"

#include <gtest/gtest.h>

#include "support/known_player.h"

TEST(UserSeasonPasses, HaveTheLevelOfTheMonth) {
    // All season passes but the first are open in the global build.
    KnownPlayer player{{"SeasonPasses",
                        "id:int\tcountry:int\tstartDate:text\tmaxExp:int\tmaxLevel:int\n"
                        "1\t1\t2020-03-01 00:00:00\t1\t99\n"
                        "2\t10000\t2020-03-01 00:00:00\t100\t30\n"
                        "3\t10000\t2020-04-01 00:00:00\t0\t30\n"}};
    player.Take(R"({"userSeasonPasses":{"upserted":[{"srl":1,"yyyymm":"202003","exp":250},
        {"srl":2,"yyyymm":"202004","exp":250},{"srl":3,"yyyymm":"202005","exp":250}]}})");
    const UserSeasonPasses& passes = *player.mine.userSeasonPasses;
    // In March 250 / 100 gives level 2. April has a maxExp of 0, which must not be divided by, and
    // so level 0. May has a record but no row that starts in it, and June has neither.
    const std::pair<const char*, int> cases[] = {{"2020-03-02 00:00:00", 2},
                                                 {"2020-04-01 00:00:00", 0},
                                                 {"2020-05-01 00:00:00", 0},
                                                 {"2020-06-01 00:00:00", 0}};
    for (const auto& [now, level] : cases) {
        player.SetTime(now);
        EXPECT_EQ(passes.GetCurrentLevel(), level) << now;
    }
    // The loop has left the clock in June, a month without a pass.
    EXPECT_FALSE(passes.GetCurrentSeasonPass());
    EXPECT_EQ(passes.GetSeasonPassPd("2020-3"), nullptr);
    player.SetTime("2020-03-31 23:59:59");
    player.Take(R"({"userSeasonPasses":{"upserted":[{"srl":1,"exp":99999}]}})");
    // The experience would give level 999, but maxLevel stops it at 30. The reply names only the
    // serial, so the record keeps its month.
    EXPECT_EQ(passes.GetCurrentLevel(), 30);

    // The reply names no month, so the purchase goes to the pass of the current one, March.
    player.mine.userSeasonPasses->DeserializeCashshopInfo(
        JsonObject(json::object{{"cashshopItemPurchased", true}}));
    EXPECT_TRUE(passes.cashshopItemPurchased());
    player.SetTime("2020-04-01 00:00:00");
    EXPECT_FALSE(passes.cashshopItemPurchased()) << "each month has a pass of its own";
}
