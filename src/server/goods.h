// Paying and giving on the local game server. What a player lacks refuses the request.
#pragma once

#include "core/enums/items.h"
#include "core/enums/shops.h"
#include "server/call.h"

int GoodsOf(Holder& player, EnumData::GoodsType type);
// Takes gold for what is missing of food, silver and traces.
void Pay(Holder& player, EnumData::GoodsType type, int amount);
void Give(Holder& player, EnumData::GoodsType type, int amount);

int CountItems(Holder& player, int itemId);
void PayItems(Holder& player, int itemId, int amount);
// Things that grow or are worn one by one have an entry each; others are piled up. The entry's serial.
std::uint64_t GiveItems(Holder& player, int itemId, int amount, int exp = 0);
std::uint64_t GiveUnit(Holder& player, int unitId,
                       int exp = 0);  // the one that the player has, if there is one
// Whoever has joined in another way needn't be recruited any more.
void NoteInLineages(Holder& player, int unitId);
std::uint64_t GiveRune(Holder& player, int runeId, int passiveId, int amount = 1);

// Experience of the lord; the reply's "user" tells it.
void GiveUserExp(Holder& player, int exp);

// What a reward of the game data brings this time, in the form in which replies tell of it; and giving it.
// Tickets for treasures are redeemed then.
json::object DrawReward(World& world, Holder& player, EnumData::RewardType type, int id,
                        int averageUnitLevel = 1);
void GiveDrawn(Call& call, const json::object& drawn, json::object& rewards);
// Draws a reward of the game data, gives it, and tells it as replies do: {"goods": […], "items": […]}.
// Several add up.
void GiveReward(Call& call, EnumData::RewardType type, int id, json::object& rewards,
                int averageUnitLevel = 1);
