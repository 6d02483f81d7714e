// How a hero's stats come about, step by step. Battles and replays rest on every rounding: whole numbers have
// 32 bits and divisions cut toward zero; where a step has fractions they are of single precision, and it
// rounds halves to the even number.
#pragma once

#include <string_view>

#include "core/battle/troop_stat.h"
#include "core/enums/units.h"

struct JobType;
struct UnitSurroundings;
class UserUnit;

struct UnitStats {
    GeneralStat basicStat, generalStat;
    TroopStat troopStat;               // what counts, made of two parts …
    TroopStat troopStatWithoutAdjust;  // … what it always has …
    TroopStat troopStatAdjust;         // … and what passives and conditions make of that
    TroopStat troopStatWithoutBuff;    // or else: of level, class and reinforcement …
    TroopStat troopStatBuff;           // … and everything else
    TroopStat troopStatInBattle;       // what passives add in this battle only
    TroopStat GuildWarTroopStat, GuildWarTroopStatNoBuff;
};

namespace UnitCommonFunc {

// How much a general stat lets a troop stat grow with each level.
float GetUnitStatConstValue(int generalStat);
// How well a class does at a stat, and how good a unit is by itself, as players read it: from "D" to "S".
int GetUnitStatGradeIdx(const UserUnit& unit, EnumData::StatType statType);
std::string_view GetGrade(int idx);  // empty for one that there isn't
std::string_view GetUnitGrade(int unitId);
// The Jobs id of a unit at a job level; 0 for an unknown unit.
int GetUnitJobId(int unitId, int jobLevel);

}  // namespace UnitCommonFunc

namespace Util {

// From the general stats of somebody of this class and level. Points of training beyond 100 count by
// themselves.
TroopStat GetInitTroopStat(const GeneralStat& general, const JobType& jobType, int level,
                           const GeneralStat& training);
// What the steps of reinforcement add, by JobTypes id.
TroopStat GetReinforcedTroopsStat(int jobType, int reinforceLevel);

// What a hero's passives, its passives among the units around it, and its conditions add to a base.
TroopStat AdjustStatBySpAction(const UserUnit& unit, const TroopStat& base);
TroopStat AdjustStatBySpActionInBattle(const UserUnit& unit, const TroopStat& base,
                                       const UnitSurroundings& around);
TroopStat AdjustStatByCondition(const UserUnit& unit, const TroopStat& base);
// What is left of a class's movement in snow and storm.
int AdjustMoveByWeather(int move, int jobType);

}  // namespace Util
