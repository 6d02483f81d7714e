// What the computer has chosen is carried out by the same orders that the player gives.
#pragma once

#include "battle/ai/action.h"
#include "engine/routine.h"

namespace nAI {

// The unit goes where it wants to act, and acts. What that brings about goes on by itself.
engine::Routine CarryOut(Action action);

}  // namespace nAI
