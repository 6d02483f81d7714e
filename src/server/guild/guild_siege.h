// The sieges between guilds on the local game server. Two of them meet in a league for a season of half a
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
    int minutes;   // of each of the four sequences
    int sequence;  // that goes on
    Key id() const { return static_cast<Key>(begin.ticks()); }
    int warOrder() const { return sequence < 2 ? 1 : 2; }
    bool isAttack() const { return sequence % 2 == 1; }
    DateTime WarBegin(int order) const { return begin + TimeSpan::FromMinutes(minutes * (2 * order - 1)); }
    DateTime WarEnd(int order) const { return begin + TimeSpan::FromMinutes(minutes * 2 * order); }
};
Season SeasonOf(const World& world);

// In which the guild fights now, and against whom; 0 for none.
Key LeagueOf(World& world, Key guildId);
Key OpponentOf(World& world, Key guildId);
// That of its wars which goes on now and in which it attacks, or defends.
Key WarOf(World& world, Key guildId, bool attacks);
bool IsOpen(World& world, Key warId, Slot slot);  // the war has come to such places

json::object ToldLeague(World& world, Key guildId);  // with id 0 outside of leagues
json::object ToldStanding(World& world, Key guildId);

// ---- Castles, decks and battles: guild_siege.cpp

// Before each war: a castle and defenders for whoever has none, and all stand again.
void Prepare(World& world, Key guildId);
// A siege can't be gone on with: whoever logs in anew has lost the one that was being fought.
void LoseLeftBattle(World& world, Holder& player);
// What most requests answer: the league, both guilds and the player's own points.
void Tell(Call& call);

}  // namespace Siege
