// A match that the player was in when the client stopped. The match has gone on without the player, and may
// be over.
#pragma once

#include "engine/objects/routine.h"

namespace InterruptedMatch {

// False once the match has been offered, unless its server couldn't be reached.
bool IsThere();
// Asks whether the player goes on with the match or gives up, and settles a match that is over. True when the
// battle is being loaded, or the game begins anew.
engine::RoutineOf<bool> Offer();

}  // namespace InterruptedMatch
