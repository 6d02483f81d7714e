/*
 * Both sort values come from NOT_BUILT, whatever the town or hero.
 */
#include "player/effect_bonus.h"

#include "engine/log.h"

int Util::SortTownMayorEffectBonusValue(int, const UserUnit&) { return NOT_BUILT("mayors' effects"); }
int Util::SortLordEffectBonusValue(const UserUnit&) { return NOT_BUILT("lords' effects"); }
