// Computes a hero's stats step by step. Battles and replays depend on every rounding: whole numbers have 32
// bits and divisions cut toward zero; fractions have single precision and halves round to the even number.
#pragma once

#include <string_view>

#include "core/battle/troop_stat.h"
#include "core/enums/units.h"

struct JobType;
struct UnitSurroundings;
class UserUnit;

struct UnitStats {
    GeneralStat basicStat, generalStat;
    TroopStat troopStat;               // the stat that counts: troopStatWithoutAdjust + troopStatAdjust
    TroopStat troopStatWithoutAdjust;  // the hero's permanent stats
    TroopStat troopStatAdjust;         // changes by passives and conditions
    TroopStat troopStatWithoutBuff;    // the part from level, class and reinforcement
    TroopStat troopStatBuff;           // the part from equipment, runes, passives and conditions
    TroopStat troopStatInBattle;       // the part that passives add in this battle only
    TroopStat GuildWarTroopStat, GuildWarTroopStatNoBuff;
};

namespace UnitCommonFunc {

// How much a troop stat grows with each level, by the general stat behind it.
float GetUnitStatConstValue(int generalStat);
// The grades that players read, from "D" to "S": of a class at a stat, and of a unit by itself.
int GetUnitStatGradeIdx(const UserUnit& unit, EnumData::StatType statType);
std::string_view GetGrade(int idx);  // empty for an unknown grade
std::string_view GetUnitGrade(int unitId);
// The Jobs id of a unit at a job level; 0 for an unknown unit.
int GetUnitJobId(int unitId, int jobLevel);

}  // namespace UnitCommonFunc

namespace Util {

// The troop stats that follow from general stats, class and level. Training points beyond 100 are added as
// they are.
TroopStat GetInitTroopStat(const GeneralStat& general, const JobType& jobType, int level,
                           const GeneralStat& training);
// The sum of the reinforcement bonuses up to this level, by JobTypes id.
TroopStat GetReinforcedTroopsStat(int jobType, int reinforceLevel);

// The changes of the base stats by a hero's passives, by its passives that go by its surroundings, and by its
// conditions.
TroopStat AdjustStatBySpAction(const UserUnit& unit, const TroopStat& base);
TroopStat AdjustStatBySpActionInBattle(const UserUnit& unit, const TroopStat& base,
                                       const UnitSurroundings& around);
TroopStat AdjustStatByCondition(const UserUnit& unit, const TroopStat& base);
// The movement that snow and storm leave to a class.
int AdjustMoveByWeather(int move, int jobType);

}  // namespace Util
