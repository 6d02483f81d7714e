// The possessions with which accounts and the computer's nations begin on the local game server, beyond those
// of newcomers.
#pragma once

#include "server/world.h"

// How far a player has come.
struct Standing {
    int lordLevel = 99;
    int unitLevel = 99;
    int heroes = 1000;            // at most so many
    bool ownsEverything = false;  // has goods, items, research, soldiers, stories, the map
    int stored = 0;               // food and silver of who owns everything; 0: half of what the stores hold
};
void BeginWith(Holder& player, const Standing& standing);

// Makes the computer's nations when there are none yet: towns, heroes and treasures for players to meet.
void SettleNations(World& world);
