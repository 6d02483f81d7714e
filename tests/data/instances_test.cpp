/*
 * Checks the rules by which an instance appears to a player. One fixed player is held against
 * small tables built in place, each of which asks for one thing, so a wrong answer points to a
 * single column. A mission or another instance's cool time can change the outcome, and both get
 * cases of their own.
 */
#include "data/tables/instances.h"

#include <gtest/gtest.h>

#include "core/date_time.h"
#include "sample_data.h"

using PermanentDataUtil::CanAppear;

namespace {

// A player of level 10 with 100 of everything, flag 5 at 1, two of five towns in state 6, unit 7, item 8,
// cloud 9.
InstanceSeeker Player() {
    InstanceSeeker player;
    player.level = 10;
    player.vipLevel = 2;
    player.unitCount = 3;
    player.openTreeCount = 1;
    player.food = player.silver = player.gold = player.stamps = 100;
    player.today = DayOfWeek::Friday;
    // Tells a missing flag from one that is 0, which the missions below depend on.
    player.saveFlag = [](int id) { return id == 5 ? std::optional(1) : std::nullopt; };
    // Two towns are in the state and three are not. A stateScope of 2 is therefore met and 3
    // isn't, while a negative one counts the others: -3 is met, -4 isn't.
    player.townsOfState = [](int) { return InstanceSeeker::StateTowns{2, 3, false}; };
    player.ownsUnit = [](int id) { return id == 7; };
    player.hasItem = [](int id) { return id == 8; };
    player.ownsCloud = [](int id) { return id == 9; };
    return player;
}

}  // namespace

TEST(Instances, AppearWhenThePlayerHasWhatTheyAsk) {
    struct Case {
        const char *column, *value;
        bool appears;
    };
    // Level limits include their own value, so level 10 passes both a minRank and a maxRank of 10.
    // A list of units needs all of them: 7,8 fails because only 7 is owned. Today is Friday, which
    // the weekday digits 111 cover and 1000001 don't.
    const Case cases[] = {
        {"country", "11111", true},
        {"country", "0", false},
        {"minRank", "10", true},
        {"minRank", "11", false},
        {"maxRank", "10", true},
        {"maxRank", "9", false},
        {"getFlag", "4", true},  // no flag counts as 0
        {"getFlag", "5", false},
        {"stateScope", "2", true},
        {"stateScope", "3", false},
        {"stateScope", "0", false},
        {"stateScope", "-3", true},
        {"stateScope", "-4", false},
        {"unitCount", "4", false},
        {"treeCount", "2", false},
        {"unit", "7", true},
        {"unit", "7,8", false},
        {"item", "8", true},
        {"item", "7", false},
        {"weekday", "111", true},
        {"weekday", "1000001", false},
        {"vipLv", "3", false},
        {"foodCnt", "101", false},
        {"silverCnt", "101", false},
        {"goldCnt", "101", false},
        {"honorCnt", "100", true},
        {"honorCnt", "101", false},
        {"cloud", "9", true},
        {"cloud", "8", false},
        // A mission that is there decides alone: its flag must be there and above a value. A mission without
        // a row asks nothing.
        {"objectiveId", "1", true},
        {"objectiveId", "2", false},
        {"objectiveId", "3", false},
        {"objectiveId", "4", true},
    };
    for (const auto& [column, value, appears] : cases) {
        std::string header = "id:int", row = "1";
        // Extends heading and row together, so that cells stay under their columns.
        const auto add = [&](std::string_view name, std::string_view type, std::string_view cell) {
            header += "\t" + std::string(name) + ":" + std::string(type);
            row += "\t" + std::string(cell);
        };
        const std::string_view name = column;
        // Country and weekday get values that let the player through, unless the case itself sets
        // that column, which would then stand there twice.
        if (name != "country") add("country", "int", "11111");
        if (name != "weekday") add("weekday", "int", "-1");
        if (name == "stateScope") add("state", "int", "6");
        // The player's level of 10 fails this limit, so an instance that still appears shows that
        // the mission decided alone. Case 4 has no mission row, so the limit would count there and
        // is left out.
        if (name == "objectiveId" && value != std::string("4")) add("minRank", "int", "99");
        add(column, name == "unit" || name == "item" ? "ints" : "int", value);
        // Flag 5 is 1: above 0 for mission 1, but not above 2 for mission 3. Mission 2 asks for
        // flag 4 above -1, which a missing flag counted as 0 would pass, yet it must fail.
        const SampleData data = {{"Instances", header + "\n" + row},
                                 {"CommonMissions",
                                  "id:int\tcheckFlag:int\tcheckFlagVal:int\tcheckCompare:"
                                  "int\n1\t5\t0\t1\n2\t4\t-1\t1\n3\t5\t2\t1"}};
        EXPECT_EQ(CanAppear(*Rows<Instance>()[1], Player()), appears) << column << " " << value;
    }
}

TEST(Instances, AppearAheadOfAFlagThatACoolTimeIsAboutToSet) {
    const SampleData data = {
        {"Instances",
         "id:int\tcountry:int\tweekday:int\tgetFlag:int\tgetVal:int\tcoolTimeFlag:int\tcoolTimeFlagVal:int\n"
         "1\t11111\t-1\t5\t2\t0\t0\n2\t11111\t-1\t0\t0\t5\t2\n3\t11111\t-1\t0\t0\t5\t3"}};
    const auto& instances = Rows<Instance>();
    // Instance 1 wants flag 5 at 2, and the player has 1. Instance 3 would set it to 3 and
    // instance 2 to 2, so only the list with instance 2 helps. That one stands last, so the search
    // mustn't stop at the first entry for the flag.
    const std::vector<const Instance*> sameValue = {instances[3], instances[2]}, other = {instances[3]};
    EXPECT_FALSE(CanAppear(*instances[1], Player()));
    EXPECT_FALSE(CanAppear(*instances[1], Player(), other));
    EXPECT_TRUE(CanAppear(*instances[1], Player(), sameValue));
}
