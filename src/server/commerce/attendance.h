// Gifts for days on which players come, on the local game server.
#pragma once

#include "server/world.h"

// A new player finds the first gifts on the first visit to the world map.
void BeginAttendance(World& world, Holder& player);

// The player has been here today, and finds the next gifts tomorrow.
void SkipTodaysGifts(World& world, Holder& player);

// Older worlds hold the calendar of a returned player ("attend_type") as a number, which clients can't read.
void MendAttendance(Holder& player);
