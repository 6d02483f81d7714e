// Seasons of matches on the local game server: their ends, and where the players stand.
#pragma once

#include <optional>

#include "core/date_time.h"
#include "server/world.h"

// Seasons end with the week, on Sunday's midnight.
inline DateTime EndOfWeek(DateTime now) {
    const int daysLeft = (7 - static_cast<int>(now.dayOfWeek())) % 7 + 1;
    return now.date() + TimeSpan::FromDays(daysLeft);
}
// A season is told by its end: "limit_day" in the records.
std::string SeasonAt(DateTime now);
std::string SeasonNow(const World& world);

// Whether matches of this week limit what heroes wear.
bool IsFairWeek(World& world);

// The collection of a player's records, one for each season.
inline constexpr const char *annihilationSeasons = "pvpInfo", *competitionSeasons = "competitionInfo";

// The player's last record before this season; none for a new player.
const json::object* SeasonBefore(const World& world, Holder& player, const char* seasons);

constexpr int publicTier = 3;      // from this tier on, players can't hide their matches (as in config.json)
constexpr int firstPoints = 1000;  // points with which a player begins a season

struct SeasonStanding {
    int points = 0;
    int league = 0;         // Leagues; 0 in competitions, which have none
    std::uint64_t uid = 0;  // of players with equal points the older one stands higher, as in rankings
};
// Computer players stand where their level puts them. Others take part once they have a record of the season.
std::optional<SeasonStanding> StandingOf(World& world, Holder& player, const char* seasons,
                                         const std::string& season);
int LeagueOf(Holder& player);  // by the lord's level

struct SeasonPlace {
    int place = 0;  // from 0
    int participants = 0;
};
SeasonPlace PlaceOf(World& world, const SeasonStanding& standing, const char* seasons,
                    const std::string& season);

// The week of a ranking, which begins on the ranking's day and hour.
std::int64_t WeekOfRanking(const World& world, int ranking);
// The points of a record that tells its "week", with its points, and the points of the week "before".
std::int64_t PointsIn(std::int64_t week, const json::object& record, std::int64_t points);
// The points of practice battles, in this week or in the week before.
std::int64_t ShamPointsOf(const World& world, Holder& player, bool isBefore);
// Victories in sieges, defences or instances, in the ranking's present week or in the week before.
void CountForRanking(World& world, Holder& player, int ranking);
std::int64_t WeeklyPointsOf(World& world, Holder& player, int ranking, bool isBefore = false);
