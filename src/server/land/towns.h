// The towns of players of the local game server.
#pragma once

#include "core/enums/items.h"
#include "server/call.h"

inline bool IsOwn(const Holder& player, const json::object* town) {  // false without a town
    return town && IdOf(*town, "owner") == player.uid;
}
// Whether others have taken the town from the player, who then hears it in place of what was asked for.
bool TellFallen(Call& call, int townId);
// Call this before a town's buildings change: what they have produced so far stays as it is.
void KeepProduce(Call& call, int townId);
// The seconds between two times when all towns are taxed at once.
inline int TaxInterval(const World& world) {
    return static_cast<int>(world.Shorten(TimeSpan::FromMinutes(10)).totalSeconds());
}
// The food or silver in a castle's store that attackers can take: the safe keeps a share.
int LootIn(const World& world, Holder& player, int townId, EnumData::GoodsType goods);
void TakeFromStore(const World& world, Holder& player, int townId, EnumData::GoodsType goods, int amount);
// The opponents whom the player has found for towns, as the login tells them.
json::array MatchUpsOf(World& world, Holder& player);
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
// Takes the town from the player; its mayor and its defenders are free again. Capitals can't be lost.
void Lose(Holder& player, int townId);
// The player's points in this week's practice battles.
std::int64_t ShamPointsOf(const World& world, Holder& player);
// The public part of a player's data, without the account.
json::object ShownData(Holder& player);
