// Gifts for days on which players come, on the local game server.
#pragma once

#include "server/world.h"

// A new player finds the first gifts on the first visit to the world map.
void BeginAttendance(World& world, Holder& player);

// The player has been here today, and finds the next gifts tomorrow.
void SkipTodaysGifts(World& world, Holder& player);
