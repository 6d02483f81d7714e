// Steps of a hero's stats that follow from tables and records alone; the game server takes them, too.
#pragma once

#include "core/battle/troop_stat.h"

struct JobType;
struct Unit;

namespace Util {

// A unit's general stats with its training, of which at most so many points of each kind count.
GeneralStat GetBasicStat(const Unit& unit, const GeneralStat& training, int mostPoints = 100);
TroopStat GetMostTroopStat(const JobType& jobType);

// The stats with which heroes train corps for guild wars: the points in passives and runes count, and the
// equipment doesn't.
TroopStat GetGuildWarTroopStat(const TroopStat& plain, const JobType& jobType, int passivePoints,
                               int runePoints);
int GetGuildWarRunePoint(int tier, int level);  // the worth of a rune there

}  // namespace Util
