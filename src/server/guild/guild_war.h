// The guild wars of the local game server. A war is fought once somebody asks for it, and goes on by itself.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "core/date_time.h"

class Holder;
class SocketIoServer;
class World;

// What a player brings: funds, and attack, defence, intellect, agility and morale of new corps.
struct GuildWarSupplies {
    int gold = 0;
    std::array<int, 5> stats{};
};
GuildWarSupplies SuppliesOf(Holder& player);

DateTime GuildWarsBegan(World& world);  // those that are fought now
constexpr int guildWarRewardGrade = 2;
// Whom of a guild the computer leads in a war.
std::vector<std::uint64_t> WarriorsOf(World& world, std::uint64_t guild);
// Which guild holds a town, as that one sees it; 0: none.
std::uint64_t HolderOf(World& world, std::uint64_t guild, int battleWorldId, int townId);
void SetHolder(World& world, int battleWorldId, int townId, std::uint64_t guild);

// Lets the wars catch up with the clock, and tells whoever follows them.
void AdvanceGuildWars(World& world, SocketIoServer& sockets);
