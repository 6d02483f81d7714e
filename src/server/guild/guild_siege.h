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

// ---- Castles and their defenders: guild_siege.cpp

// Before each war a guild without a castle gets one, with defenders, and all defenders stand again.
void Prepare(World& world, Key guildId);
// The heroes whom members have lent defend the facilities that have the fewest defenders.
void SendLentHeroes(World& world, Key guildId);
// Takes the decks and places of a member who leaves the guild.
void RemoveMember(World& world, Key guildId, Key uid);

// The guild's record of this kind with these members, or none.
json::object* Find(World& world, const char* kind, Key guildId,
                   std::initializer_list<std::pair<const char*, Key>> members);
json::object* FindPlace(World& world, Key guildId, int slot);
json::object* FindDeck(World& world, Key guildId, Key uid, int slot);
json::object& DeckOf(World& world, Key guildId, Key uid, int slot);  // refuses the request without one
bool IsFallen(const json::object& deck);
bool IsTaken(World& world, const json::object& place);  // none of the place's defenders stands any more

void TellDecks(Call& call, Key guildId, json::array decks);
// Tells the part that most answers have in common: the league, both guilds and the player's own points.
void Tell(Call& call);

// ---- Attacks: guild_siege_battles.cpp

// The computer's members of the attacking guild attack one after the other, each once a war, when the
// defenders' lent heroes have taken their places. This catches up with the time.
void LetPeopleAttack(World& world, Key warId);

}  // namespace Siege
