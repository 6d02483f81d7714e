/*
 * Checks how a class line's level thresholds and its weapon's levels turn a unit's level into a
 * job id, job level and reinforcement, starting from the line itself or from a unit that points to
 * it.
 */
#include "data/job_util.h"

#include "data/tables/jobs.h"
#include "sample_data.h"

TEST(JobUtil, FindsClassesAndTheirLevels) {
    const SampleData data = {
        {"JobTypes", "id:int\tjob:ints\tlv:ints\tautoWeaponId:int\n7\t70,71,72,73\t10,20,30,40\t5"},
        {"AutoEquips", "id:int\tLv:ints\n5\t1,10,30"},
        {"Units", "id:int\tjobType:int\theroId:int\n1\t7\t3"},
        {"Heros", "id:int\tgender:int\n3\t2"}};
    // Positions outside the job list are clamped to its ends; an unknown line gives 0.
    EXPECT_EQ(Util::GetJobId(7, 99), 73);
    EXPECT_EQ(Util::GetJobId(7, -1), 70);
    EXPECT_EQ(Util::GetJobId(8, 0), 0);

    const JobType& line = *Rows<JobType>()[7];
    const struct {
        int jobLevel, start, end;
    } levels[] = {{0, 20, 30}, {1, 30, 255}, {2, 1, 255}, {-3, 1, 255}};
    for (const auto& [jobLevel, start, end] : levels) {
        EXPECT_EQ(Util::GetStartUnitLvByJobLv(line, jobLevel), start) << jobLevel;
        EXPECT_EQ(Util::GetEndUnitLvByJobLv(line, jobLevel), end) << jobLevel;
    }
    const struct {
        int level, band, jobLevel, reinforce;
    } heroes[] = {{0, 0, 0, 0}, {10, 0, 0, 1}, {29, 1, 1, 1}, {30, 2, 2, 2}, {99, 3, 3, 2}};
    for (const auto& [level, band, jobLevel, reinforce] : heroes) {
        EXPECT_EQ(Util::GetIndexByLevel(line.lv, level), band) << level;
        EXPECT_EQ(Util::GetMinJobLevelByLevel(1, level), jobLevel) << level;
        EXPECT_EQ(Util::GetReinforceLevelByLevel(1, level), reinforce) << level;
    }
    EXPECT_EQ(Util::GetIndexByLevel({}, 5), -1);
    // Job levels count from 1 here: 2 means the second threshold, 20.
    EXPECT_EQ(Util::GetMinLevelByJobLevel(1, 2), 20);
    EXPECT_EQ(Util::GetUnitGenderByUnitId(1), 2);
    EXPECT_EQ(Util::GetUnitGenderByUnitId(2), 0);
}
