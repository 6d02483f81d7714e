// What a hero's runes give it.

#include "engine/log.h"
#include "player/user_unit.h"

// All three rune queries end in NOT_BUILT and read nothing of the hero; runeRes ignores the kind.
TroopStat UserUnit::runeStat() const { return NOT_BUILT("the stats of runes"); }
int UserUnit::runeRes(UnitResType) const { return NOT_BUILT("the points of runes"); }
int UserUnit::GetRunePoint() const { return NOT_BUILT("what runes are worth in guild wars"); }
