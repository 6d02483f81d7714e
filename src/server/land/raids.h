// Raids on the local game server: raids.cpp has a player's own, guild_raids.cpp a guild's.
#pragma once

#include "server/call.h"

struct Raid;

// Refuses with a code that the client can explain.
void RefuseRaid(Call& call, int code);
// Serves a request about a guild's raid. Players who are no longer in the guild, or have lost a right, are
// refused in the same way.
void ServeMember(Call& call, ServerHandler serve);
template <ServerHandler serve>
void AsMember(Call& call) {
    ServeMember(call, serve);
}
// Gives the soul of a fallen boss, and sometimes its stele.
void GiveRaidLoot(Call& call, const Raid& raid, int times, json::object& rewards);
// Adds the heroes whom a request sends into battle to those who have fought already; false when one of them
// has fought.
bool SendHeroes(Call& call, json::object& record);
int ReentryPrice(std::int64_t times, bool isOfGuild);

// A guild has one awakened boss at a time, whom each member fights alone; rage pays for the next.
namespace GuildRaids {

void Tell(Call& call);      // tells the raid of the player's guild
bool CanEnter(Call& call);  // whether the player can fight the boss that the request names
void GatherRage(Call& call, int amount);
void Summon(Call& call);
void RefreshEnter(Call& call);
void RefreshUnits(Call& call);
void StartBattle(Call& call);
void EndBattle(Call& call);

}  // namespace GuildRaids
