// Questions to the game data about classes, their lines, and the heroes that have them.
#pragma once

#include <vector>

#include "core/client_const.h"
#include "core/enums/units.h"
#include "data/columns.h"

struct Job;
struct JobType;
struct Unit;

namespace Util {

// The band in which a level lies, when each bound begins a band. Levels below the first bound are in the
// first band; -1 without bounds.
int GetIndexByLevel(const Ints& levels, int level);

// How much higher than usual marks stand over a unit, in units of the map.
float GetJobTypeFxOffset(int unitId);

// ---- Lines of classes, by JobTypes id

// the class of the nearest job level that there is; 0 for an unknown line
int GetJobId(int jobTypeId, int jobLevel);
std::vector<const Job*> GetJobsByJobType(int jobType);  // by job level
// Between which hero levels a job level lies; 1 and 255 where the line doesn't say.
int GetStartUnitLvByJobLv(const JobType& jobType, int jobLevel);
int GetEndUnitLvByJobLv(const JobType& jobType, int jobLevel);
int GetDictatedJobLevel(const JobType& jobType, int level);  // where a battle dictates the heroes' level

// ---- Heroes, by Units id

// Whether a unit can follow a player, or be a lord. Nameless troops, gates and beasts are units, too: their
// row of Heros has no kingdom.
bool IsHero(const Unit& unit);
// The job level that a hero level reaches, and the hero level that a job level needs.
int GetMinJobLevelByLevel(int unitId, int level);
int GetMinLevelByJobLevel(int unitId, int jobLevel);
int GetReinforceLevelByLevel(int unitId, int level);  // the level of the weapon that a hero gets by itself
int GetUnitCost(const Unit& unit, int jobLevel);      // a hero's cost in a deck
// a hero's cost in the arena, where all heroes have the level of the stage
int GetArenaUnitCost(const Unit& unit, int unitLevel);
// How far manuals can raise each of a hero's stats. Heroes who cost more have more in them in the end.
int GetMaxTrainStatByUnitCost(int unitCost, int jobLevel);
inline int GetMaxTrainStatByJobLevel(int jobLevel) { return (jobLevel + 1) * ClientConst::STAT_PER_JOBLEVEL; }
inline int GetMaxTrainStat(int unitCost, int jobLevel) {
    return GetMaxTrainStatByUnitCost(unitCost, jobLevel) + GetMaxTrainStatByJobLevel(jobLevel);
}
inline int GetMaxTotalTrainCount(int jobLevel) { return (jobLevel + 1) * 100; }  // for all five stats
int GetUnitGenderByUnitId(int unitId);  // 0 when the gender is unknown

}  // namespace Util
