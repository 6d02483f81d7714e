// Carries out what the computer has chosen, by the same orders that the player gives.
#pragma once

#include "battle/ai/action.h"
#include "battle/flow/orders.h"
#include "engine/objects/routine.h"

namespace nAI {

Order OrderOf(const Action& action);  // the action, done from its best tile
// Lets the unit walk to the action's best tile and act. The consequences run on after the routine has ended.
// In a real-time match the player's units only send the order to the server.
engine::Routine CarryOut(Action action);
// Carries out an order that a match's server has sent to both players.
engine::Routine ProcessPvpAI(Order order);

}  // namespace nAI
