// What the computer has chosen is carried out by the same orders that the player gives.
#pragma once

#include "battle/ai/action.h"
#include "battle/flow/orders.h"
#include "engine/objects/routine.h"

namespace nAI {

// The unit goes where it wants to act, and acts. What that brings about goes on by itself. In a real-time
// match the player's units only tell the server what they want …
engine::Routine CarryOut(Action action);
// … which makes it happen for both players.
engine::Routine ProcessPvpAI(Order order);

}  // namespace nAI
