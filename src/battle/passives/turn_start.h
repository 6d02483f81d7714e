// Passives that act as a turn begins. OnDo tells what each of them does; these functions tell which ones act,
// and when.
#pragma once

#include "battle/effects/effect_base.h"

class SpActionBase;

namespace TurnStartPassives {

// Applies what units have before the first turn of a new battle, such as the guard of a boss.
void BeginBattle(UnitData& unit);

// Conditions that the unit's passives give to itself, to units around it, or to its whole side. There is a
// group for each passive, within which the next effect is applied without waiting for the show of the one
// before. Making them can draw.
std::vector<std::vector<EffectBase::Pointer>> ConditionApply(UnitData& unit);

// Passives that heal, teach and restore, once conditions and tiles have cost the unit points. The caller must
// run OnDo of each only when the one before is done.
std::vector<SpActionBase*> GetConditionBonus(const UnitData& unit);

}  // namespace TurnStartPassives
