// Paying and giving on the local game server. A request is refused when the player lacks what it costs.
#pragma once

#include "core/enums/items.h"
#include "core/enums/shops.h"
#include "server/call.h"

int GoodsOf(Holder& player, EnumData::GoodsType type);
// Pays with the player's goods. Gold pays for missing food, silver and traces.
void Pay(Holder& player, EnumData::GoodsType type, int amount);
void Give(Holder& player, EnumData::GoodsType type, int amount);

int CountItems(Holder& player, int itemId);
void PayItems(Holder& player, int itemId, int amount);
// Gives items and returns the serial of their entry. Things that grow or are worn one by one have an entry
// each; others are piled up.
std::uint64_t GiveItems(Holder& player, int itemId, int amount, int exp = 0);
// Returns the player's own hero, if there is one already.
std::uint64_t GiveUnit(Holder& player, int unitId, int exp = 0);
// Notes in the lineages that a hero has joined in another way, and needn't be recruited any more.
void NoteInLineages(Holder& player, int unitId);
std::uint64_t GiveRune(Holder& player, int runeId, int passiveId, int amount = 1);
int DrawRunePassive(World& world, int tier);  // one of those that runes of the tier can have

// Whether a story has given what this flag stands for, and the note of it. Flags can be set back, so gifts
// are noted apart from them.
bool WasGiven(Holder& player, int flag);
void NoteGiven(Holder& player, int flag);
// Whether an event script has such a command with this value. What a command has the server do can be asked
// for only then.
bool IsInScripts(const Call& call, int command, std::string_view parameter, int value);

// Gives experience to the lord; the reply's "user" tells it.
void GiveUserExp(Holder& player, int exp);

// Where a reward's time boxes go. Boxes of the week and those that come by mail have slots of their own: they
// can be opened at once, and expire. Of one's own slots, arena boxes only take those of the arena.
enum class BoxSlots { Own, Weekly, Mail };

// Whether the player can use the reward: a ticket for what one lacks brings nothing to who has it all.
bool IsOfUse(Holder& player, int rewardId);
// Replaces such tickets in what DrawReward has drawn by gold. Answers whether there were any.
bool ExchangeSpentTickets(Holder& player, json::object& drawn);
// Whether what DrawReward has drawn holds a ticket for a treasure of the player's choice. GiveDrawn refuses it
// when the request doesn't name one; letters ask for it.
bool HasChoice(const json::object& drawn);
// DrawReward draws what a reward of the game data brings this time, in the form in which replies tell it.
// GiveDrawn gives it to the player, and redeems tickets for treasures and runes. Only what came stands in
// `rewards`.
json::object DrawReward(World& world, Holder& player, EnumData::RewardType type, int id,
                        int averageUnitLevel = 1);
void GiveDrawn(Call& call, const json::object& drawn, json::object& rewards, BoxSlots slots = BoxSlots::Own);
// Draws a reward of the game data, gives it, and adds it to `rewards`, as replies tell it: {"goods": […],
// "items": […]}.
void GiveReward(Call& call, EnumData::RewardType type, int id, json::object& rewards,
                int averageUnitLevel = 1);
