// Missions and achievements on the local game server.
#pragma once

#include "server/call.h"

// Gives the player those that are open at the level. Answers whether there were any.
bool OpenMissions(World& world, Holder& player);

// What missions of a day bring for the month's pass (season_pass.cpp).
void TrainForSeasonPass(Call& call, int exp);
