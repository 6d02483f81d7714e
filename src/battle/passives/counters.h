// Counters of passives: what their unit has done and suffered. The code that carries out attacks and moves
// keeps them up to date.
#pragma once

#include "core/enums/skills.h"

class UnitData;

namespace PassiveCounters {

// Counts one more hit, or attack, for that passive, if the unit has it. Some passives only count what the
// unit deals in the turn of its own group, others what it takes in the enemy's turn.
void CountHit(UnitData& unit, EnumData::spAction id);

// Sets how far the unit came in its last move, for passives that go by that.
void SetMoveSteps(UnitData& unit, int steps);
void ForgetMoveSteps();  // to be called when an action is done or another unit is selected

}  // namespace PassiveCounters
