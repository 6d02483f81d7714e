// Raids on the local game server. A player's own ones are told of in raids.cpp, a guild's in guild_raids.cpp.
#pragma once

#include "server/call.h"

struct Raid;

// What the client reads as a refusal that it can explain.
void RefuseRaid(Call& call, int code);
// The soul of a fallen boss, and sometimes its stele.
void GiveRaidLoot(Call& call, const Raid& raid, int times, json::object& rewards);
// The heroes whom a request sends into battle, added to those who have fought already; false when one of them
// has.
bool SendHeroes(Call& call, json::object& record);
int ReentryPrice(std::int64_t times, bool isOfGuild);

// A guild has one awakened boss at a time, whom each member fights alone; rage pays for the next.
namespace GuildRaids {

void Tell(Call& call);  // what the player's guild does
void GatherRage(Call& call, int amount);
void Summon(Call& call);
void RefreshEnter(Call& call);
void RefreshUnits(Call& call);
void StartBattle(Call& call);
void EndBattle(Call& call);

}  // namespace GuildRaids
