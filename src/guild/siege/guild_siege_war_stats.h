// The results of guilds and their members in sieges.
#pragma once

#include "core/json.h"

// A guild's standing.
struct GuildSiegeWarStat {
    std::uint64_t guildId = 0;
    int tier = 0, mmr = 0, rank = 0, win = 0, lose = 0;
    void Read(const JsonObject& json);
};

// A member's points of the season, and of one war.
struct GuildSiegeWarUserStat {
    std::uint64_t userId = 0, guildId = 0;
    int atkPoint = 0, defPoint = 0;
    int point() const { return atkPoint + defPoint; }
    void Read(const JsonObject& json);
};
struct GuildSiegeWarWarStat {
    std::uint64_t srl = 0, userId = 0, leagueId = 0, warId = 0;
    int atkPoint = 0, defPoint = 0;
    int point() const { return atkPoint + defPoint; }
    void Read(const JsonObject& json);
};

// A member's place among the guild's attackers, or defenders.
struct GuildSiegeWarRankInfo {
    std::uint64_t userId = 0, guildId = 0;
    std::string name;
    int rank = -1;  // from 1; -1 without points
    int score = 0;
};

// How a member's decks have fared against others.
struct GuildSiegeWarUserInfo {
    int defenceWin = 0, defenceLose = 0;
    int annihilationRank = 0, annihilationRankTotal = 0;
    void Read(const JsonObject& json);
};
