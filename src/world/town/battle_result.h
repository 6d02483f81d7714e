// How a battle for a town has ended, as the game server tells of it.
#pragma once

#include "core/date_time.h"
#include "core/json.h"

struct BattleResult {
    int townId = 0;
    int stateId = 0;              // for whoever looks it up
    std::uint64_t invaderId = 0;  // the player who has attacked
    bool fallen = false;
    DateTime time;

    // Throws for one that lacks anything.
    explicit BattleResult(const JsonObject& json) {
        for (const char* const member : {"townId", "invader", "fallen", "time"})
            if (!json.Find(member)) throw std::invalid_argument(std::string("no ") + member);
        json.Read("townId", townId);
        json.Read("invader", invaderId);
        json.Read("fallen", fallen);
        const auto milliseconds = json.Get("time", std::int64_t{0});
        time = DateTime(DateTime::UnixEpoch.ticks()) +
               TimeSpan(milliseconds * (TimeSpan::ticksPerSecond / 1000));
    }
};
