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

DateTime GuildWarsEnd(World& world);                  // the end of the wars that are fought now
int GuildWarNumber(World& world, int battleWorldId);  // the war that is declared or fought in that world
std::size_t CampsOf(World& world, int townId);        // how many guilds can attack the town
// Whether the player has joined the battle for this town, and paid for it.
bool HasJoinedGuildWar(World& world, std::uint64_t uid, int battleWorldId, int townId);
// The guilds that fight for a town now, its defender first. Empty when `guild` has no part in the war, or the
// war is decided.
std::vector<std::uint64_t> GuildWarSides(World& world, std::uint64_t guild, int battleWorldId, int townId);
constexpr int guildWarRewardGrade = 2;
// The members of a guild whom the computer leads in a war.
std::vector<std::uint64_t> WarriorsOf(World& world, std::uint64_t guild);
// The guild that holds a town, as `guild` sees it; 0 for none.
std::uint64_t HolderOf(World& world, std::uint64_t guild, int battleWorldId, int townId);
void SetHolder(World& world, int battleWorldId, int townId, std::uint64_t guild);

// Lets the wars catch up with the clock, and tells the clients that follow them.
void AdvanceGuildWars(World& world, SocketIoServer& sockets);
