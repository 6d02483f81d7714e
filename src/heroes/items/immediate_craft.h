// Items that are crafted on the way, for something else that the player has already agreed to pay for.
#pragma once

#include "engine/objects/routine.h"

// What is spent and made is counted. False when the server did not do it.
engine::RoutineOf<bool> CraftImmediately(int itemId, int amount, int silver);
