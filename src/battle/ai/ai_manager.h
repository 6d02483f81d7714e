// The computer's units, in the order in which they act.
#pragma once

#include "core/enums/units.h"
#include "engine/log.h"

class UnitData;

namespace nAI::AiManager {

// It can act anew in the turn that the computer is playing.
inline void ResetUnitAi(UnitData&, EnumData::UnitActionChangeReason) { NOT_BUILT("the computer's turn"); }

}  // namespace nAI::AiManager
