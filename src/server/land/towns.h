// The towns of players of the local game server.
#pragma once

#include "server/call.h"

inline bool IsOwn(const Holder& player, const json::object* town) {  // false without a town
    return town && IdOf(*town, "owner") == player.uid;
}
// Call this before a town's buildings change: what they have produced so far stays as it is.
void KeepProduce(Call& call, int townId);
// The value of a VIP feature for a player.
int VipValue(Holder& player, std::string_view feature);
int ResearchOf(Holder& player, int techId);  // the level that a technology has reached
// The player's counts of this day, by the clock of the game's zone.
json::object& CountsOfToday(World& world, Holder& player);
inline json::object& CountsOfToday(Call& call) { return CountsOfToday(call.world, call.player); }
void CountLogin(World& world, Holder& player);
// Call this after a town has become the player's: a state is conquered with its last town.
void NoteConquests(Holder& player);
// Makes the town the player's. The mayor governs it from now on, if he is free.
void Conquer(Call& call, int townId, int mayor);
// The public part of a player's data, without the account.
json::object ShownData(Holder& player);
