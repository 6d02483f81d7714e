// Missions and achievements on the local game server.
#pragma once

#include "server/world.h"

// Gives the player those that are open at the level. Answers whether there were any.
bool OpenMissions(World& world, Holder& player);
