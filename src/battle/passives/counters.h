// What passives count of the deeds and sufferings of their unit. Whoever leads an attack or a move tells
// them.
#pragma once

#include "core/enums/skills.h"

class UnitData;

namespace PassiveCounters {

// One more hit, or attack, for this passive of the unit, if it has it. Some count only what it deals in the
// turn of its own group, others what it takes in that of the enemy.
void CountHit(UnitData& unit, EnumData::spAction id);

// How far it came in its last move, for passives that go by that …
void SetMoveSteps(UnitData& unit, int steps);
void ForgetMoveSteps();  // … until an action is done or another unit is selected

}  // namespace PassiveCounters
