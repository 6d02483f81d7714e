// Whom a player of the local game server sends into battle.
#pragma once

#include "data/leader_effect.h"
#include "data/march_price.h"
#include "server/call.h"

// Sends those whom the request names ("unitSrls") into battle: takes the food, which it answers, and their
// energy. The march tells the mode and what else makes it dearer or cheaper.
int PayMarch(Call& call, March march, bool isFree);

// The battle that the player fights, such as the "siege" of a town. Its end is told once, with what has
// become of those who fought: a battle only teaches, and only uses things up.
void BeginBattle(Call& call, const char* kind, int id);
void CloseBattle(Call& call, const char* kind, int id);
void TakeOver(Call& call, const JsonObject& data);  // … and only that
bool IsBattleOpen(Holder& player, std::uint64_t battleSrl);
// What a victory brings, as its end tells it: experience of the lord, and what was given.
void TellVictory(Call& call, int exp, json::object given);

json::object& HeroOf(Call& call, const char* argument);  // whom the request names by its Units id
// Of a hero's record.
int LevelOf(const json::object& unit);
LeaderEffect EffectOfLord(Holder& player);  // none without a lord
int CostOf(const json::object& unit);

// How often each hero is sent, of all in these decks.
json::array CountHeroes(const std::vector<json::array>& decks);

// Heroes rest by and by.
int MaxEnergyOf(Holder& player);
int EnergyOf(const Call& call, const json::object& unit);
void SetEnergy(Call& call, ServerRecords::Key unitSrl, int energy);
