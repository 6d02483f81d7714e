// Crafts items that are needed for something else, without asking: the player has already agreed to the
// price.
#pragma once

#include "engine/objects/routine.h"

// Also counts the silver and the items for statistics and missions. False when the server has refused.
engine::RoutineOf<bool> CraftImmediately(int itemId, int amount, int silver);
