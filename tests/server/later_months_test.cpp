/*
 * Checks that seasonal tables are carried on past their last year and that a client receives the
 * result. The first test calls AddLaterMonths directly, lays the files it returns over the
 * sample's, and looks up feasts, shops and season passes on chosen days. The second sets the clock
 * to 2031 and lets the running app download the tables. Both look rows up in whichever tables are
 * in use at the moment, so the tables have to be loaded before any lookup.
 */
#include "server/commerce/later_months.h"

#include <gtest/gtest.h>

#include "core/clock.h"
#include "core/restart.h"
#include "data/permanent_data.h"
#include "data/tables/rewards.h"
#include "data/tables/seasons.h"
#include "data/tables/shops.h"
#include "engine/files/files.h"
#include "sample_data.h"
#include "support/test_application.h"

// Finds the pass whose span contains the day, or null. Both bounds are exclusive: a day given
// without a time is midnight, which isn't inside a pass that starts at that very moment.
static const SeasonPass* PassOf(const char* day) {
    return Rows<SeasonPass>().First([&](const SeasonPass& row) {
        return *DateTime::Parse(row.startDate) < *DateTime::Parse(day) &&
               *DateTime::Parse(day) < *DateTime::Parse(row.endDate);
    });
}

// Years after the sample's tables end, each month still has its feast and its training, also on the last day
// of February, and feasts have their shops.
TEST(LaterMonths, FeastsAndTrainingGoOnWhenTheTablesEnd) {
    const auto read = [](const std::string& path) {
        return engine::ReadFile(SOURCE_FOLDER "/sample/" + path);
    };
    // Only files that had to be changed are returned, so tables that reach the wanted year give an
    // empty result.
    EXPECT_TRUE(AddLaterMonths(read, 2028).empty());
    // Tables that end within a year go on from there.
    const auto readHalfAYear = [&](const std::string& path) {
        auto file = read(path);
        // Cuts the table off from the row with id 26 on. The row has to exist, since erasing from
        // a position that wasn't found throws.
        if (path == "PermanentData/SeasonPasses.asset") file->erase(file->find("\n26\t"));
        return file;
    };
    EXPECT_NE(AddLaterMonths(readHalfAYear, 2028).at("PermanentData/SeasonPasses.asset").find("2028-12-01"),
              std::string::npos);
    const auto made = AddLaterMonths(read, 2032);
    PermanentData tables;
    // A file that was made anew takes the place of the sample's; the others are read as they are.
    tables.Reload([&](const std::string& path) { return made.contains(path) ? made.at(path) : read(path); });
    const PermanentData::Use use(tables);
    for (const char* const day : {"2030-01-05", "2031-12-10", "2032-02-15", "2028-06-02"}) {
        // The first matching row counts, so a month's own feast must also stand before the endless
        // one with id 1.
        const auto* const feast = Rows<EventDailyGift>().First([&](const EventDailyGift& row) {
            return *DateTime::Parse(row.startdate) < *DateTime::Parse(day) &&
                   *DateTime::Parse(day) < *DateTime::Parse(row.enddate);
        });
        ASSERT_TRUE(feast);
        EXPECT_NE(feast->id, 1) << day << " has a feast of its own, not the one that never ends";
        std::vector<int> days;
        for (const DailyGift& gift : Rows<DailyGift>())
            if (gift.eventdailygift == feast->id) days.push_back(gift.day);
        // Comparing the whole list also finds a missing day, a double one and a wrong order.
        EXPECT_EQ(days, (std::vector{1, 2, 3})) << day;
    }
    EXPECT_TRUE(Rows<ExchangeShop>().First(
        [](const ExchangeShop& shop) { return shop.startDate == "2031-03-01 00:00:00"; }));
    EXPECT_TRUE(
        Rows<BoxShop>().First([](const BoxShop& box) { return box.startDate == "2031-01-01 00:00:00"; }));
    // Noon of the last day shows a pass that ends when that day begins. 2032 is a leap year, so
    // its February has to reach the 29th.
    for (const char* const day : {"2029-02-28 12:00:00", "2032-02-29 12:00:00", "2032-12-31 12:00:00"}) {
        const SeasonPass* const pass = PassOf(day);
        ASSERT_TRUE(pass) << day;
        EXPECT_TRUE(Rows<SeasonPassReward>().First(
            [&](const SeasonPassReward& reward) { return reward.seasonPassID == pass->id; }));
    }
}

TEST(LaterMonths, ClientsDownloadThem) {
    // Set before the sample and the app are made, so that both start in 2031.
    SetUtcNow(*DateTime::Parse("2031-05-05"));
    const SampleData data;
    TestApplication app;
    Util::Restart();
    // The condition does the player's part too: whenever the dialog is open it taps yes. It is met
    // once the client's own tables have a pass for the day.
    EXPECT_TRUE(app.WaitUntil([&] {
        const engine::Object* const download = app.stage().Find("Common_popup_btn2/Bg/2btn/btn_yes");
        if (download && download->IsActive()) app.Tap(*download);
        return PassOf("2031-05-05") != nullptr;
    }));
    // The clock is shared by the whole process, so the next test mustn't inherit 2031.
    SetUtcNow(DateTime::MinValue);
}
