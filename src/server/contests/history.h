// What players remember of the battles for towns: "history", which is told as a whole.
#pragma once

#include "server/world.h"

struct TownBattle {
    int townId;
    Holder &attacker, &defender;
    bool isWin;                // the attacker has taken the town
    int food = 0, silver = 0;  // … and what was in it
};

// Both sides remember it for a week. The attacker's honour was paid with the battle; who has held a town gets
// it by looking at the battle.
void Remember(World& world, const TownBattle& battle, int honor);

// Whether a player remembers that somebody took the town from him.
bool HasTaken(const Holder& attacker, Holder& defender, int townId);

// What a winner says to whoever was beaten, by the id of an AutoTexts row.
void Taunt(Holder& beaten, const Holder& winner, int townId, int textId);

// A lord of long standing has lived through something.
void SettleHistory(World& world, Holder& lord);
