// The sieges between guilds on the local game server. Two guilds meet in a league for a season of half a
// week: they arrange their defences, attack, and do both once more. The setting WORLD_SPEED makes minutes of
// the hours.
#pragma once

#include "server/guild/guild.h"

namespace Siege {

using Key = ServerRecords::Key;
using Slot = EnumData::GuildSiegeFacilitySlot;

// ---- Seasons and leagues: guild_siege_seasons.cpp

struct Season {
    DateTime begin;
    int minutes;   // the length of each of the four sequences
    int sequence;  // the sequence that goes on now
    Key id() const { return static_cast<Key>(begin.ticks()); }
    int warOrder() const { return sequence < 2 ? 1 : 2; }
    bool isAttack() const { return sequence % 2 == 1; }
    DateTime WarBegin(int order) const { return begin + TimeSpan::FromMinutes(minutes * (2 * order - 1)); }
    DateTime WarEnd(int order) const { return begin + TimeSpan::FromMinutes(minutes * 2 * order); }
};
Season SeasonOf(const World& world);
Season SeasonOf(const World& world, const json::object& war);  // the war's own, which may have ended
// Wars and leagues end when their guilds are asked for them. This does it for a guild that has known some.
void SettleWars(World& world, Key guildId);

// The league in which the guild fights now, and its opponent there; 0 for none.
Key LeagueOf(World& world, Key guildId);
Key OpponentOf(World& world, Key guildId);
// The guild's war that goes on now, in which it attacks, or else defends.
Key WarOf(World& world, Key guildId, bool attacks);
bool IsOpen(World& world, Key warId, Slot slot, DateTime time);  // whether places of this kind are attacked

json::object ToldLeague(World& world, Key guildId);  // the id is 0 outside of leagues
json::object ToldStanding(World& world, Key guildId);

// ---- Castles, decks and battles: guild_siege.cpp

// Before each war a guild without a castle gets one, with defenders, and all defenders stand again.
void Prepare(World& world, Key guildId);
// The computer's members of the attacking guild attack one after the other, each once a war, when the
// defenders' lent heroes have taken their places. This catches up with the time.
void LetPeopleAttack(World& world, Key warId);
// Takes the decks and places of a member who leaves the guild.
void RemoveMember(World& world, Key guildId, Key uid);
// Tells the part that most answers have in common: the league, both guilds and the player's own points.
void Tell(Call& call);

}  // namespace Siege
