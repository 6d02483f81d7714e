// The guilds of the local game server, in the world's common records: "guilds" has each guild, "guildMembers"
// everybody who is or was in one, by their ids; "guildHistory" is their log.
#pragma once

#include "core/enums/guild.h"
#include "core/enums/items.h"
#include "core/enums/missions.h"
#include "server/call.h"

// Finds the player's guild. GuildOf answers 0 for players without a guild, and for those who have only asked
// to join; OwnGuild and RequireRight refuse players who aren't members.
std::uint64_t GuildOf(World& world, std::uint64_t uid);
EnumData::GuildJopType OfficeOf(World& world, std::uint64_t uid);
std::uint64_t OwnGuild(Call& call);
std::uint64_t RequireRight(Call& call, EnumData::GuildPermission permission);

// The place among the three best guilds of the guild war, else 0; and the emblem that the guild wears, which
// can be its rank's.
int WarRankOf(World& world, std::uint64_t guildId);
int EmblemOf(World& world, std::uint64_t guildId);
// Guilds and members as replies tell them.
json::object ToldGuild(World& world, std::uint64_t guildId);
json::object ToldMember(World& world, std::uint64_t uid);
int CombatPowerOf(Holder& player);  // the same on all screens
void TellMembers(World& world, std::uint64_t guildId, json::object& packet);
void TellOwnGuild(World& world, const Holder& player, json::object& packet);

// NoteInGuild writes into the guild's log. GiveGuildExp lets the guild grow.
json::object& NoteInGuild(World& world, std::uint64_t guildId, std::string_view how, std::uint64_t who,
                          std::uint64_t what, std::string_view param);
void GiveGuildExp(World& world, std::uint64_t guildId, int exp);

DateTime BeginOfGuildWeek(const World& world);  // on a Monday
// Rewards a member's deed for the guild with points for the guild's shop, and with activity, which opens
// larger presents. Both are also counted by the week.
void GiveMerit(World& world, std::uint64_t uid, int points, int activity);
void NoteRaidRage(World& world, std::uint64_t uid, int rage);
// Counts for those missions of the week that no client reports.
void CountForGuild(World& world, std::uint64_t uid, EnumData::GuildMissionCheckType what);

// StoreInGuild puts goods or an item into the guild's store, as a member's gift or as the guild's own gain.
// PayFromGuild takes goods out, if there is enough.
void StoreInGuild(World& world, std::uint64_t guildId, EnumData::GoodsType goods, int itemId, int amount,
                  std::uint64_t giver = 0);
bool PayFromGuild(World& world, std::uint64_t guildId, EnumData::GoodsType goods, int amount);

// Writes the first posts on a guild's board.
void SettleBoard(World& world, std::uint64_t guildId, const std::vector<std::uint64_t>& members);

// SettleGuilds makes guilds with members when there are none yet. LeadGuild makes the lord the commander of
// one of them, while that place is free.
void SettleGuilds(World& world);
void LeadGuild(World& world, const Holder& lord);
// Takes somebody out of the guild who leaves the game. The member of the highest office succeeds a commander,
// one of the computer's only where there are no players.
void LeaveGuildForGood(World& world, std::uint64_t uid);
