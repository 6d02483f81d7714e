// The guild wars of the local game server. A war begins when a client asks for it, and goes on by itself.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "core/date_time.h"

class Holder;
class SocketIoServer;
class World;

// A player's supplies for a war: funds, and attack, defence, intellect, agility and morale of new corps.
struct GuildWarSupplies {
    int gold = 0;
    std::array<int, 5> stats{};
};
GuildWarSupplies SuppliesOf(Holder& player);
void SpendFunds(Holder& player, int gold);

struct WarSeason {
    int key;
    DateTime start, end;
};
WarSeason WarSeasonOf(const World& world);
// What those who were in the guild then, and its victories, have brought it in the wars between two dates.
std::int64_t WarPointsOf(World& world, std::uint64_t guild, DateTime since, DateTime until);
bool HasDeclaredGuildWar(World& world, std::uint64_t guild);
bool HoldsTowns(World& world, std::uint64_t guild);
// Wars to which nobody came were never fought. The guild's log tells so, and the guild may declare war on the
// same town again.
void SettleMissedWars(World& world);
// From now on the computer leads the member's corps.
void LeaveGuildWars(World& world, std::uint64_t guild, std::uint64_t uid);

DateTime GuildWarsEnd(World& world);                  // the end of the wars that are fought now
int GuildWarNumber(World& world, int battleWorldId);  // the war that is declared or fought in that world
// Whether the player has joined the battle for this town, and paid for it.
bool HasJoinedGuildWar(World& world, std::uint64_t uid, int battleWorldId, int townId);
// The guilds that fight for a town now, its defender first. Empty when `guild` has no part in the war, or the
// war is decided.
std::vector<std::uint64_t> GuildWarSides(World& world, std::uint64_t guild, int battleWorldId, int townId);
constexpr int guildWarRewardGrade = 2;
// The members of a guild whom the computer leads in a war.
std::vector<std::uint64_t> WarriorsOf(World& world, std::uint64_t guild);
// At first each guild holds a town in each battle world, as long as there are enough.
void SettleTowns(World& world);
std::uint64_t HolderOf(World& world, int battleWorldId, int townId);  // the guild that holds a town, or 0
void SetHolder(World& world, int battleWorldId, int townId, std::uint64_t guild);

// Whether a war is or was fought in this run, or goes on from an earlier one.
bool HasGuildWars(World& world);
// Lets the wars catch up with the clock, and tells the clients that follow them.
void AdvanceGuildWars(World& world, SocketIoServer& sockets);
