/*
 * Checks the conversions between experience and levels for players, units, guilds, guild
 * facilities and runes, and the level limits of soldiers and classes. Each test builds small
 * tables, mostly of running sums, and probes the values on both sides of a threshold. The handling
 * of input outside a table differs from function to function: some clamp it, some return a
 * fallback and some throw. The soldier limits also depend on shared state, namely the player's
 * data, the battle mode and the running match.
 */
#include "data/level_util.h"

#include <gtest/gtest.h>

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/jobs.h"
#include "data/tables/runes.h"
#include "player/my_user_data.h"
#include "sample_data.h"
#include "support/test_application.h"

using namespace LevelUtil;

TEST(LevelUtil, FindsLevelsOfExperience) {
    const SampleData data = {
        {"LevelExps",
         "id:int\tuserNeedEXP:int\tuserExpSum:int\tunitNeedEXP:int\tunitExpSum:int\n"
         "1\t100\t0\t10\t0\n"
         "2\t200\t100\t2147483647\t10\n"
         "3\t-1\t300\t5\t2147483640"},
        {"Guilds", "id:int\tlevel:int\tneedExp:int\texpSum:int\n1\t1\t50\t0\n2\t2\t60\t50\n3\t3\t0\t110"}};
    // A level begins exactly at its sum: 99 is still level 1 and 100 is level 2. The last level
    // has no upper end, whatever its needed experience of -1 says.
    for (const auto& [exp, level] : {std::pair(0, 1), {99, 1}, {100, 2}, {299, 2}, {300, 3}, {10000000, 3}})
        EXPECT_EQ(GetUserLevel(exp), level) << exp;
    EXPECT_THROW(GetUserLevel(-1), std::runtime_error);
    EXPECT_EQ(GetUnitLevel(-1), 1);
    // Level 2 ends at 10 + 2147483647, which is more than 32 bits with a sign can hold; a wrapped
    // sum would put this experience past level 2.
    EXPECT_EQ(GetUnitLevel(2147483000), 2) << "sums of 64 bits";
    for (const auto& [level, sum] : {std::pair(-5, 0), {1, 0}, {2, 100}, {3, 300}, {99, 300}})
        EXPECT_EQ(GetUserExpSum(level), sum) << level;
    for (const auto& [exp, level] : {std::pair(-1, 1), {49, 1}, {50, 2}, {109, 2}, {110, 3}, {9999, 3}})
        EXPECT_EQ(GetGuildLevel(exp), level) << exp;
    EXPECT_EQ(GetGuildNeedExp(0), 50);
    EXPECT_EQ(GetGuildExpSum(9), 110);
}

TEST(LevelUtil, LimitsSoldiersByLevelAndResearch) {
    const SampleData data = {{"LevelExps", "id:int\tsoldierMaxLv:int\n1\t20\n2\t95"},
                             {"Teches", "id:int\tval:ints\n2500021\t3,30"}};
    TestApplication app;
    EXPECT_THROW(GetMaxSoldierLevel(7), std::runtime_error) << "no player is logged in";
    EXPECT_EQ(MyUserData::instance().info->level(), 1);
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Competition_Brawl);
    // Player 7 has the first level of the research, worth 3, and player 8 the second, worth 30.
    // With the user level of 1 the base is 20, so player 7 gets 23 and player 8 gets 50.
    runningMatch.techs = {{7, {{2500021, 1}}}, {8, {{2500021, 2}}}};
    EXPECT_EQ(GetMaxSoldierLevel(7), 23);
    EXPECT_EQ(GetLimitedSoldierLevel(8, 1), 50);
    // 95 + 30 would be 125, but the limit is capped at 99.
    EXPECT_EQ(GetLimitedSoldierLevel(8, 2), 99);
    EXPECT_EQ(GetLimitedSoldierLevel(9, 2), 95) << "player 9 has no research";
    // LevelExps has no row for level 3, and that isn't clamped.
    EXPECT_THROW(GetLimitedSoldierLevel(7, 3), std::runtime_error);
    // The running match is global, so the research has to be cleared or later tests would find it.
    runningMatch = {};
}

TEST(LevelUtil, KnowsTheLimitsOfClasses) {
    // Class 7 has both level limits and a weapon row. Class 8 has no limits and names weapon 9,
    // which is absent, to reach the fallbacks.
    const SampleData data = {{"JobTypes", "id:int\tlv:ints\tautoWeaponId:int\n7\t15,40,99\t1\n8\t\t9"},
                             {"AutoEquips", "id:int\tLv:ints\n1\t1,10,20"},
                             {"TierUps", "id:int\ttier:ints\n7\t1,2\n8\t1,2,3"}};
    // Reaching a limit already counts as the next job level, so 15 gives 1. The result stops at 2,
    // although 99 reaches all three limits.
    for (const auto& [unitLevel, jobLevel] : {std::pair(1, 0), {15, 1}, {39, 1}, {40, 2}, {99, 2}, {120, 2}})
        EXPECT_EQ(GetJobLevelFromUnitLevel(7, unitLevel), jobLevel) << unitLevel;
    EXPECT_EQ(GetJobLevelFromUnitLevel(6, 50), 0);
    const JobType* const job = Rows<JobType>()[7];
    EXPECT_EQ(GetMaxLevel(7), 99);
    EXPECT_EQ(GetMaxLevel(8), 0);
    // A job level below the list gives 1, one beyond it the last limit, and a null class 0.
    EXPECT_EQ(GetMaxLevel(job, -1), 1);
    EXPECT_EQ(GetMaxLevel(job, 1), 40);
    EXPECT_EQ(GetMaxLevel(job, 5), 99);
    EXPECT_EQ(GetMaxLevel(nullptr, 0), 0);
    EXPECT_EQ(GetSoldierReinforce(15, 7), 1);
    EXPECT_EQ(GetSoldierReinforce(20, 7), 2);
    EXPECT_EQ(GetSoldierReinforce(0, 7), 0);
    EXPECT_EQ(GetSoldierReinforce(15, 8), 2) << "without weapons a step for each seven levels";
    // 99 / 7 is 14, but the steps stop at 3.
    EXPECT_EQ(GetSoldierReinforce(99, 8), 3);
    EXPECT_THROW(GetSoldierReinforce(15, 6), std::runtime_error);
}

TEST(LevelUtil, KnowsFacilitiesAndRunes) {
    const SampleData data = {
        {"GuildSiegeTownFacilities", "id:int\tbyLv:ints\n1\t11,12,13\n2\t"},
        {"GuildSiegeTownFacilityByLVs",
         "id:int\tfacilityLv:int\tneedGuildLv:int\texpNeeded:int\texpSum:int\n"
         "11\t1\t2\t100\t0\n12\t2\t5\t100\t100\n13\t3\t9\t-1\t200"},
        {"RunePassiveExps",
         "id:int\ttier:int\tneedEXP:ints\texpSum:ints\n1\t3\t10,20,-1\t0,10,30\n2\t4\t\t"}};
    EXPECT_EQ(GetGuildFacilityLevel(1, 199), 2);
    EXPECT_EQ(GetGuildFacilityLevel(1, 5000), 3);
    // A facility without level rows gets a made-up first level, whereas facility 3, which has no
    // row at all, throws.
    const FacilityLevel unbuilt = GetGuildSiegeLevelUpInfo(2, 0);
    EXPECT_EQ(std::tuple(unbuilt.lv, unbuilt.needExp, unbuilt.expSum, unbuilt.needGuildLv),
              std::tuple(1, 10, 0, 1));
    EXPECT_THROW(GetGuildFacilityLevel(3, 0), std::runtime_error);
    // Guild level 1 meets no requirement, since the first is 2, yet the answer doesn't fall below
    // 1. Guild level 8 misses the 9 of the third facility level and stays at 2.
    for (const auto& [guildLevel, highest] : {std::pair(1, 1), {2, 1}, {5, 2}, {8, 2}, {9, 3}, {30, 3}})
        EXPECT_EQ(GetGuildSiegeMaxLevelByGuildLevel(1, guildLevel), highest) << guildLevel;

    // Negative experience lies in no level's range and ends up at the highest level, not the
    // first.
    for (const auto& [exp, level] : {std::pair(0, 1), {10, 2}, {29, 2}, {30, 3}, {900, 3}, {-1, 3}})
        EXPECT_EQ(GetRunePassiveLevel(exp, 3), level) << exp;
    // A tier with empty lists gives level 0, a tier without a row level 1.
    EXPECT_EQ(GetRunePassiveLevel(0, 4), 0);
    EXPECT_EQ(GetRunePassiveLevel(0, 5), 1);
    EXPECT_EQ(GetRuneMaxLevel(3), 3);
    EXPECT_EQ(GetRuneMaxLevel(4), 1);
    // Levels outside 1 to 3 give 1 and aren't clamped to the nearest sum.
    for (const auto& [level, sum] : {std::pair(0, 1), {1, 0}, {3, 30}, {4, 1}})
        EXPECT_EQ(GetRunePassiveExp(level, 3), sum) << level;
    EXPECT_EQ(GetCurrentRuneExpPd(5, 3)->id, 1);
    EXPECT_EQ(GetCurrentRuneExpPd(5, 5), nullptr);
}
