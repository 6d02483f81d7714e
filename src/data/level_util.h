// Levels from experience, experience from levels, and how far levels can go. Game data without the level that
// is asked for is an error that ends the call, except where an operation names its answer.
#pragma once

#include <cstdint>

struct JobType;
struct RunePassiveExp;

namespace LevelUtil {

// The levels that experience reaches. A hero whose experience fits no level has level 1.
int GetUserLevel(int exp);
int GetUnitLevel(int exp);
int GetWeaponLevel(int exp);
int GetArmorLevel(int exp);
int GetVipLevel(int point);
// The experience with which a level begins. Levels beyond the table count as its last, those below 1 as 1.
int GetUserExpSum(int lev);
int GetUnitExpSum(int lev);
int GetWeaponExpSum(int lev);
int GetArmorExpSum(int lev);

int GetGuildLevel(int exp);
int GetGuildNeedExp(int level);
int GetGuildExpSum(int level);

// Classes: the job level that a unit level falls in, the highest unit level (0 for an unknown class), and
// that of one job level.
int GetJobLevelFromUnitLevel(int jobTypeId, int unitLevel);
int GetJobLevelThatReaches(int jobTypeId, int unitLevel);  // the first class that lets heroes grow so far
int GetMaxLevel(int jobType);
int GetMaxLevel(const JobType* jobType, int jobLevel);
int GetMaxJobLevel(const JobType* jobType);
int GetMaxReinforceLevel(int jobType);

// Soldiers: their highest level with a player's research, at the level of the player who plays here or at
// another, and the step of reinforcement that goes with their level.
constexpr int highestSoldierLevel = 99;
int GetMaxSoldierLevel(std::uint64_t uid);
int GetLimitedSoldierLevel(std::uint64_t uid, int userLevel);
int GetSoldierReinforce(int level, int jobTypeId);

// Facilities of the guild siege.
struct FacilityLevel {
    int lv = 1, needExp = 10, expSum = 0, needGuildLv = 1;
};
FacilityLevel GetGuildSiegeLevelUpInfo(int facilityId, int curExp);
int GetGuildFacilityLevel(int facilityId, int exp);
// The highest level at which a guild of this level can have the facility.
int GetGuildSiegeMaxLevelByGuildLevel(int facilityId, int guildLv);

// Runes, by their tier.
int GetRunePassiveLevel(int exp, int tier);
int GetRuneMaxLevel(int tier);
const RunePassiveExp* GetCurrentRuneExpPd(int exp, int tier);
int GetRunePassiveExp(int level, int tier);

}  // namespace LevelUtil
