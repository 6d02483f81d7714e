// A match that the player was in when the client stopped. It has gone on without him, and may be over.
#pragma once

#include "engine/objects/routine.h"

namespace InterruptedMatch {

bool IsThere();
// Asks whether the player goes on or gives up, and closes what is over. True when the battle is being loaded.
engine::RoutineOf<bool> Offer();

}  // namespace InterruptedMatch
