// Rankings on the local game server.
#pragma once

#include "server/world.h"

struct RankingPlace {
    std::int64_t place = -1;  // from 0; -1 for a player without points
    double percent = 0;       // the place in percent of all who are ranked
};
RankingPlace PlaceInRanking(World& world, std::uint64_t uid, int rankingId);
