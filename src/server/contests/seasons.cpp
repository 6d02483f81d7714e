#include "server/contests/seasons.h"

#include "data/tables/rankings.h"

// The nations of the land, and the people of guilds that no player leads.
static bool IsComputer(World& world, const Holder& player) {
    const json::object* const member = world.common()["guildMembers"].Find(player.uid);
    return (player.uid != 0 && player.uid < World::firstPlayer) || (member && member->contains("computer"));
}

std::string SeasonAt(DateTime now) { return EndOfWeek(now).ToString("yyyyMMddHH"); }
std::string SeasonNow(const World& world) { return SeasonAt(world.Now()); }

static std::string SeasonOf(const json::object& record) { return JsonObject(record).Get("limit_day", ""); }

const json::object* SeasonBefore(const World& world, Holder& player, const char* seasons) {
    const std::string now = SeasonNow(world);
    const json::object* latest = nullptr;
    for (const auto& [key, record] : player[seasons])
        if (SeasonOf(record) < now && (!latest || SeasonOf(*latest) < SeasonOf(record))) latest = &record;
    return latest;
}

int LeagueOf(Holder& player) {
    const int level = LordLevel(player);
    for (const League& league : Rows<League>())
        if (league.minRank <= level && level <= league.maxRank) return league.id;
    return 1;
}

std::optional<SeasonStanding> StandingOf(World& world, Holder& player, const char* seasons,
                                         const std::string& season) {
    for (const auto& [key, record] : player[seasons])
        if (SeasonOf(record) == season)
            return SeasonStanding{Number(record, "point"), Number(record, "league_id")};
    if (!IsComputer(world, player)) return std::nullopt;
    const bool hasLeagues = std::string_view(seasons) == annihilationSeasons;
    return SeasonStanding{firstPoints + 5 * LordLevel(player), hasLeagues ? LeagueOf(player) : 0};
}

SeasonPlace PlaceOf(World& world, const SeasonStanding& standing, const char* seasons,
                    const std::string& season) {
    SeasonPlace place;
    for (auto& [uid, holder] : world.holders()) {
        const auto other = StandingOf(world, holder, seasons, season);
        if (!other || other->league != standing.league) continue;
        ++place.participants;
        place.place += other->points > standing.points;
    }
    return place;
}
