// The result of a battle for a town, as the game server sends it.
#pragma once

#include "core/date_time.h"
#include "core/json.h"

struct BattleResult {
    int townId = 0;
    int stateId = 0;              // set by the receiver: the server doesn't send it
    std::uint64_t invaderId = 0;  // the player who has attacked the town
    bool fallen = false;
    DateTime time;

    // Throws when a member is missing.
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
