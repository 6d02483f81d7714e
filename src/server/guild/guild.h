// The guilds of the local game server. They belong to nobody: "guilds" tells of each, "guildMembers" of
// everybody who is or was in one, by their ids; "guildHistory" is their log.
#pragma once

#include "core/enums/guild.h"
#include "core/enums/items.h"
#include "core/enums/missions.h"
#include "server/call.h"

// What somebody may do in a guild, by the office. All refuse who isn't a member.
std::uint64_t GuildOf(World& world, std::uint64_t uid);  // 0: none, or only asked to join
std::uint64_t OwnGuild(Call& call);
std::uint64_t RequireRight(Call& call, EnumData::GuildPermission permission);

// As replies tell them.
json::object ToldGuild(World& world, std::uint64_t guildId);
json::object ToldMember(World& world, std::uint64_t uid);
int CombatPowerOf(Holder& player);  // the same wherever others see it
void TellMembers(World& world, std::uint64_t guildId, json::object& packet);
void TellOwnGuild(World& world, const Holder& player, json::object& packet);

// Lets the guild's log know. It grows with experience.
void NoteInGuild(World& world, std::uint64_t guildId, std::string_view how, std::uint64_t who,
                 std::uint64_t what, std::string_view param);
void GiveGuildExp(World& world, std::uint64_t guildId, int exp);

DateTime BeginOfGuildWeek(const World& world);  // a Monday
// What a member has done for the guild: points that the guild's shop takes, and activity, which opens larger
// presents. The week counts by itself, too.
void GiveMerit(World& world, std::uint64_t uid, int points, int activity);
void NoteRaidRage(World& world, std::uint64_t uid, int rage);
// For the week's missions that no client reports.
void CountForGuild(World& world, std::uint64_t uid, EnumData::GuildMissionCheckType what);

// Puts goods, or an item, into the guild's store, as a gift of somebody or as the guild's own gain; and takes
// goods out, if there is enough.
void StoreInGuild(World& world, std::uint64_t guildId, EnumData::GoodsType goods, int itemId, int amount,
                  std::uint64_t giver = 0);
bool PayFromGuild(World& world, std::uint64_t guildId, EnumData::GoodsType goods, int amount);

// What stands on a guild's board from the beginning.
void SettleBoard(World& world, std::uint64_t guildId, const std::vector<std::uint64_t>& members);

// Guilds with members, when there are none yet; and a commander's place in one of them, while it is free.
void SettleGuilds(World& world);
void LeadGuild(World& world, const Holder& lord);
