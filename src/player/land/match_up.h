// The opponent whom the server has found for a town, the state of the player's attack on it, and the possible
// plunder.
#pragma once

#include "core/enums/world.h"
#include "core/json.h"
#include "net/server_time.h"

struct MatchUp {
    int townId = -1;
    std::uint64_t opponentId = 0;
    EnumData::townStatusType townStatus = EnumData::townStatusType::none;
    bool virtualUser = false;  // the server plays the opponent
    int plunderFood = 0, plunderSilver = 0;
    DateTime limitTime;  // the match-up holds until then

    void Read(const JsonObject& json) {
        json.Read("townId", townId);
        json.Read("opponentId", opponentId);
        json.Read("townState", townStatus);
        json.Read("virtual", virtualUser);
        json.Read("plunderFood", plunderFood);
        json.Read("plunderSilver", plunderSilver);
        limitTime = ServerTime::Now() + TimeSpan::FromSeconds(json.Get("remainSec", 0));
    }
    int remainSec() const { return static_cast<int>((limitTime - ServerTime::Now()).totalSeconds()); }
    bool isExpired() const { return limitTime <= ServerTime::Now(); }
};
