// Missions and achievements on the local game server.
#pragma once

#include "server/call.h"

// Gives the player the missions and achievements that are open at the level. Returns whether there were any.
bool OpenMissions(World& world, Holder& player);

// A player who is back after a long time has missions of his own, which begin anew with each return.
void OpenMissionsOfReturn(World& world, Holder& player);

// Opens the first stage of each storybook that the player owns.
void OpenStorybooks(Holder& player);

// Daily missions bring experience for the month's pass (season_pass.cpp).
void TrainForSeasonPass(Call& call, int exp);
