// Whom a player of the local game server sends into battle.
#pragma once

#include "core/enums/battle.h"
#include "server/call.h"

// The food for those whom the request names ("unitSrls"), of which they grow tired. A story's battle costs
// more; its id is 0 for others. Answers what it was.
int PayMarch(Call& call, EnumData::BattleMode mode, int scenarioId, int modeLevel, bool isFree);

// Gold takes the place of food that is missing, as the player was told.
void PayFood(Holder& player, int food);

// The battle that the player fights, such as the "siege" of a town. Its end is told once, with what has
// become of those who fought: a battle only teaches, and only uses things up.
void BeginBattle(Call& call, const char* kind, int id);
void CloseBattle(Call& call, const char* kind, int id);
void TakeOver(Call& call, const JsonObject& data);  // … and only that
// What a victory brings, as its end tells it: experience of the lord, and what was given.
void TellVictory(Call& call, int exp, json::object given);

json::object& HeroOf(Call& call, const char* argument);  // whom the request names by its Units id
// Of a hero's record.
int LevelOf(const json::object& unit);
int CostOf(const json::object& unit);

// How often each hero is sent, of all in these decks.
json::array CountHeroes(const std::vector<json::array>& decks);

// Heroes rest by and by.
constexpr int maxEnergy = 100;
int EnergyOf(const Call& call, const json::object& unit);
void SetEnergy(Call& call, ServerRecords::Key unitSrl, int energy);
