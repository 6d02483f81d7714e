// The players' records of battles for towns: "history", which is told as a whole.
#pragma once

#include "server/world.h"

struct TownBattle {
    int townId;
    Holder &attacker, &defender;
    bool isWin;                // the attacker has taken the town
    int food = 0, silver = 0;  // the attacker's loot
};

// Both sides remember the battle for a week. The attacker's honour was paid with the battle; a defender who
// has held the town gets it by looking at the battle.
void Remember(World& world, const TownBattle& battle, int honor);
void ForgetOldBattles(Holder& player, DateTime now);

// Whether a player remembers that the attacker took the town from him.
bool HasTaken(const Holder& attacker, Holder& defender, int townId);

// Sends a winner's taunt to the beaten player: the id of an AutoTexts row.
void Taunt(Holder& beaten, const Holder& winner, int townId, int textId);

// Gives a lord of long standing some battles to remember.
void SettleHistory(World& world, Holder& lord);
