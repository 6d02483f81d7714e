// Carries out what the computer has chosen, by the same orders that the player gives.
#pragma once

#include "battle/ai/action.h"
#include "battle/flow/orders.h"
#include "engine/objects/routine.h"

namespace nAI {

// The unit goes where it wants to act, and acts. What that brings about goes on by itself. In a real-time
// match the player's units only send the order to the server.
engine::Routine CarryOut(Action action);
// Carries out an order that a match's server has sent to both players.
engine::Routine ProcessPvpAI(Order order);

}  // namespace nAI
