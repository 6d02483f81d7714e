// Gifts for days on which players come, on the local game server.
#pragma once

#include "server/world.h"

// A new player has enough to see: the first gift comes on the next day.
void BeginAttendance(World& world, Holder& player);
