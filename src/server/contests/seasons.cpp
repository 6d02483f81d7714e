/*
 * Works out from the world's clock and the players' records which season or ranking week it is,
 * what a player has scored in it and which place that gives. A season is a text of fixed width
 * with the year first, so comparing texts compares times. PlaceOf calls StandingOf for every
 * holder and counts who stands higher. The weekly victories are kept apart: CountForRanking writes
 * them and WeeklyPointsOf reads them, both by the number from WeekOfRanking.
 */
#include "server/contests/seasons.h"

#include "data/tables/rankings.h"

// The nations of the land, and the people of guilds that no player leads.
static bool IsComputer(World& world, const Holder& player) {
    const json::object* const member = world.common()["guildMembers"].Find(player.uid);
    return (player.uid != 0 && player.uid < World::firstPlayer) || (member && member->contains("computer"));
}

// On a Wednesday (3) EndOfWeek adds (7 - 3) % 7 + 1 = 5 days, which gives Monday at hour 00.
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
            return SeasonStanding{Number(record, "point"), Number(record, "league_id"), player.uid};
    if (!IsComputer(world, player)) return std::nullopt;
    const bool hasLeagues = std::string_view(seasons) == annihilationSeasons;
    // At level 30 this makes 1000 + 5 * 30 = 1150 points.
    return SeasonStanding{firstPoints + 5 * LordLevel(player), hasLeagues ? LeagueOf(player) : 0, player.uid};
}

SeasonPlace PlaceOf(World& world, const SeasonStanding& standing, const char* seasons,
                    const std::string& season) {
    SeasonPlace place;
    for (auto& [uid, holder] : world.holders()) {
        const auto other = StandingOf(world, holder, seasons, season);
        if (!other || other->league != standing.league) continue;
        ++place.participants;
        // With 1200 points and uid 50, rivals with 1300, with 1200 and uid 40, and with 1200 and
        // uid 60 add 1, 1 and 0, so the place is 2. The player himself adds nothing here.
        place.place += other->points > standing.points ||
                       (other->points == standing.points && other->uid < standing.uid);
    }
    return place;
}

std::int64_t WeekOfRanking(const World& world, int ranking) {
    const Ranking* const row = Rows<Ranking>()[ranking];
    const TimeSpan begin =
        row ? TimeSpan::FromDays(row->updateDay) + TimeSpan::FromHours(row->updateHour) : TimeSpan();
    const DateTime aSunday = DateTime::MinValue + TimeSpan::FromDays(6);
    // With updateDay 1 and updateHour 5 the number rises on Monday at 5; the cast drops the
    // unfinished week.
    return static_cast<std::int64_t>((world.Now() - aSunday - begin).totalDays() / 7);
}

// For a record of week 100, week 100 gives the points, 99 gives "before", and 98 or 101 nothing,
// so no record has to be reset when a week turns.
std::int64_t PointsIn(std::int64_t week, const json::object& record, std::int64_t points) {
    const std::int64_t latest = NumberOf(record, "week");
    return week == latest ? points : week == latest - 1 ? NumberOf(record, "before") : 0;
}

static constexpr const char* victories = "_victories";  // by ranking

void CountForRanking(World& world, Holder& player, int ranking) {
    constexpr int points = 10;
    // Both calls still read the old record, which is replaced only afterwards. With 30 points in
    // week 100, a victory in week 101 stores 10 points and 30 before.
    json::object record{{"week", WeekOfRanking(world, ranking)},
                        {"points", WeeklyPointsOf(world, player, ranking) + points},
                        {"before", WeeklyPointsOf(world, player, ranking, true)}};
    player[victories].ChangeOrAdd(static_cast<ServerRecords::Key>(ranking)) = std::move(record);
}
std::int64_t WeeklyPointsOf(World& world, Holder& player, int ranking, bool isBefore) {
    if (IsComputer(world, player)) return LordLevel(player);
    const json::object* const record = player[victories].Find(static_cast<ServerRecords::Key>(ranking));
    const std::int64_t week = WeekOfRanking(world, ranking) - (isBefore ? 1 : 0);
    return record ? PointsIn(week, *record, NumberOf(*record, "points")) : 0;
}
