// Whom a player of the local game server sends into battle.
#pragma once

#include "data/leader_effect.h"
#include "data/march_price.h"
#include "server/call.h"

// The mode of a story that the request names.
EnumData::ScenarioModeLevel ModeOf(const JsonObject& arguments, const char* member = "modeLevel");

// Sends the heroes whom the request names ("unitSrls") into battle: takes their energy and the food, whose
// amount it returns. The march tells the mode and what else makes it dearer or cheaper.
int PayMarch(Call& call, March march, bool isFree);

int LevelOfMarch(Holder& player);  // the average level of the heroes who were sent last
int LevelOfBest(Holder& player);   // that of the heroes whom the player would send
// What each victory brings for the next march, whose price goes by the heroes' levels, too. After a march it
// is no less food than that has cost.
void GiveProvisions(Call& call, json::object& rewards);
void GiveProvisions(Call& call, json::object& rewards, int averageUnitLevel);  // without a march

// Prepares the items that the script lets the player find in the battle that has just begun. They are the
// player's once the battle is closed.
void PrepareFinds(Call& call, std::string_view script);
void GiveFinds(Call& call);
// Takes over what the battle has taught the heroes and used up, and nothing else.
void TakeOver(Call& call, const JsonObject& data);
// All victories of the player, against whomever. CloseBattle counts those that the request tells.
int VictoriesOf(Holder& player);
void CountVictory(Call& call);  // the day's counts have it, too, as "victories"
// Tells the gains of a victory: the lord's experience and other things, which the player has by now.
void TellVictory(Call& call, int exp, json::object given);

json::object& HeroOf(Call& call, const char* argument);  // the hero whom the request names by a Units id
// The level of a hero's record.
int LevelOf(const json::object& unit);
LeaderEffect EffectOfLord(Holder& player);  // none without a lord
int CostOf(const json::object& unit);

// The heroes of a line-up that the player stores, as the request tells them: all are his, and nothing else is
// kept of them than what belongs into a line-up, because other players are told of it.
json::array LineUp(Call& call, const char* argument, std::ptrdiff_t most);

// How often each hero is sent in all these decks.
json::array CountHeroes(const std::vector<json::array>& decks);

// A hero's energy comes back by and by.
int MaxEnergyOf(Holder& player);
int EnergyOf(const Call& call, const json::object& unit);
void SetEnergy(Call& call, ServerRecords::Key unitSrl, int energy);
