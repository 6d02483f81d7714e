// The computer's units, in the order in which they act.
#pragma once

#include "core/enums/units.h"
#include "engine/log.h"
#include "engine/routine.h"

class UnitData;

namespace nAI::AiManager {

// Plays the units, in that order as far as nothing speaks against it.
engine::Routine Process(std::vector<UnitData*> aiUnits);
inline void OnUnitAiComplete() {}  // the one that it plays has acted
inline void Reset() {}             // the side's turn is over
inline void ResetOnTurnStart() {}

// It can act anew in the turn that the computer is playing.
inline void ResetUnitAi(UnitData&, EnumData::UnitActionChangeReason) { NOT_BUILT("the computer's turn"); }

}  // namespace nAI::AiManager
