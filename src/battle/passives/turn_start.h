// What passives do as a turn begins. What each of them does by itself is its OnDo; here is which ones do so,
// and when, as the turn of their unit begins.
#pragma once

#include "battle/effects/effect_base.h"

class SpActionBase;

namespace TurnStartPassives {

// Before the first turn of a new battle: what is there from the start, such as the guard of a boss.
void BeginBattle(UnitData& unit);

// Conditions for the unit, for those around it, or for its whole side: a group for each passive, in which
// nobody waits for the show of one before the next is applied. Making them can draw.
std::vector<std::vector<EffectBase::Pointer>> ConditionApply(UnitData& unit);

// Then, after what conditions and tiles cost it: those that heal, teach and restore. Each is asked what it
// does when the one before is done.
std::vector<SpActionBase*> GetConditionBonus(const UnitData& unit);

}  // namespace TurnStartPassives
