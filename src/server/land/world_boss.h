// The trial of the world boss on the local game server.
#pragma once

#include <cstdint>

class Holder;
class World;

// The player's greatest damage in one battle of the present season, or of the season before.
std::int64_t BestBlow(const World& world, Holder& player, bool isBefore);
