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

DateTime GuildWarsEnd(World& world);                  // of those that are fought now
int GuildWarNumber(World& world, int battleWorldId);  // of the war that is declared or fought there
std::size_t CampsOf(World& world, int townId);        // how many guilds can attack the town
bool HasJoinedGuildWar(World& world, std::uint64_t uid, int battleWorldId, int townId);  // and has paid
// Who fights for a town now, its defender first. Empty when that guild has no part in it, or it is decided.
std::vector<std::uint64_t> GuildWarSides(World& world, std::uint64_t guild, int battleWorldId, int townId);
constexpr int guildWarRewardGrade = 2;
// Whom of a guild the computer leads in a war.
std::vector<std::uint64_t> WarriorsOf(World& world, std::uint64_t guild);
// Which guild holds a town, as that one sees it; 0: none.
std::uint64_t HolderOf(World& world, std::uint64_t guild, int battleWorldId, int townId);
void SetHolder(World& world, int battleWorldId, int townId, std::uint64_t guild);

// Lets the wars catch up with the clock, and tells whoever follows them.
void AdvanceGuildWars(World& world, SocketIoServer& sockets);
