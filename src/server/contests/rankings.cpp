// Rankings on the local game server: players by their matches, battles for towns, instances, sham battles, or
// their damage to the world boss, and guilds by their wars. Each tells the period before, too.
#include "server/contests/rankings.h"

#include "core/client_const.h"
#include "core/enums/modes.h"
#include "data/kinds.h"
#include "data/tables/rankings.h"
#include "server/contests/seasons.h"
#include "server/guild/guild.h"
#include "server/guild/guild_war.h"
#include "server/land/towns.h"
#include "server/land/world_boss.h"

namespace {

constexpr std::size_t most = 100;
const TimeSpan week = TimeSpan::FromDays(7);

// Where the points come from depends on the ranking's type, and for the world boss on its id. A
// result of 0 means that the player isn't ranked: Ranked leaves out whoever has no more than that.
std::int64_t PointsOf(World& world, Holder& player, const Ranking& ranking, bool isBefore) {
    const auto ofSeason = [&](const char* seasons) {
        // The period before is the season in which the moment seven days ago lies, so no list of
        // former seasons is needed.
        const DateTime then = isBefore ? world.Now() - week : world.Now();
        const auto standing = StandingOf(world, player, seasons, SeasonAt(then));
        // A leagueId of 0 sets no limit, which BestOf relies on. With another one, a player who
        // stands in a different league gets 0 points, like one who has no standing in that season.
        const bool isIn = standing && (ranking.leagueId == 0 || ranking.leagueId == standing->league);
        return isIn ? standing->points : 0;
    };
    switch (EnumData::rankType{ranking.rankingType}) {
        case EnumData::rankType::Annihilation:
            return ofSeason(annihilationSeasons);
        case EnumData::rankType::Competition:
            return ofSeason(competitionSeasons);
        case EnumData::rankType::Sham:
            return ShamPointsOf(world, player, isBefore);
        // The remaining types share one branch. The world boss is recognized by the ranking's id
        // and counts the best blow; the others count weekly points that are kept under the
        // ranking's id.
        default:
            return ranking.id == Ids::worldBossRanking ? BestBlow(world, player, isBefore)
                                                       : WeeklyPointsOf(world, player, ranking.id, isBefore);
    }
}

// The points are handed in rather than looked up, so that callers can also make an entry with 0
// for somebody who isn't ranked, or just to get at the name.
json::object Entry(Holder& player, std::int64_t points) {
    const json::object& user = player.user();
    return {{"id", player.uid},
            {"point", points},
            {"kingUnit", NumberOf(user, "king_unit")},
            {"faceUnitId", FaceOf(player)},
            {"skinItemId", NumberOf(user, "skinitem_id")},
            {"userLev", LordLevel(player)},
            {"nickName", NationNameOf(player)}};
}
json::object GuildEntry(World& world, std::uint64_t guildId, std::int64_t points) {
    json::object guild = ToldGuild(world, guildId);
    guild["point"] = points;
    // The owner's name is taken from a player's entry, so it reads as it does in the rankings of
    // players. If the world doesn't find the owner, the guild is told without ownerName.
    if (Holder* const owner = world.Find(IdOf(guild, "owner")))
        guild["ownerName"] = JsonObject(Entry(*owner, 0)).Get("nickName", "");
    return guild;
}

// The points of a guild in the season of its wars, or in the week.
std::int64_t PointsOf(World& world, std::uint64_t guildId, const Ranking& ranking, bool isBefore) {
    const bool isWeekly = EnumData::rankUpdateType{ranking.updateType} == EnumData::rankUpdateType::OneWeek;
    const WarSeason season = WarSeasonOf(world);
    // The period before is taken to be as long as the present one and to end where that begins. If
    // a season runs from day 29 to day 57, its length is 28 days; for isBefore, until becomes day
    // 29, and the points count from day 1 to day 29.
    const TimeSpan length = isWeekly ? week : season.end - season.start;
    const DateTime end = isWeekly ? EndOfWeek(world.Now()) : season.end;
    const DateTime until = isBefore ? end - length : end;
    return WarPointsOf(world, guildId, until - length, until);
}

// All who have points, the best first.
std::vector<json::object> Ranked(World& world, const Ranking& ranking, bool isBefore) {
    // Every call works the list out anew from all guilds or all holders and sorts it, so callers
    // should keep the result if they need it more than once.
    std::vector<json::object> entries;
    if (ranking.rankGroups == ToInt(EnumData::rankGroup::Guild)) {
        for (const auto& [id, guild] : world.common()["guilds"])
            if (const std::int64_t points = PointsOf(world, id, ranking, isBefore); points > 0)
                entries.push_back(GuildEntry(world, id, points));
    } else {
        // The holder with the number 0 is passed over and never gets a place.
        for (auto& [uid, holder] : world.holders())
            if (uid != 0)
                if (const std::int64_t points = PointsOf(world, holder, ranking, isBefore); points > 0)
                    entries.push_back(Entry(holder, points));
    }
    // Entries with equal points stay in the order in which the world lists them. They still get
    // different places, since a place is simply the position in this list.
    std::ranges::stable_sort(entries, std::greater(),
                             [](const auto& entry) { return NumberOf(entry, "point"); });
    return entries;
}

// The field called id tells whom an entry is about: "guild_id" for guilds, "id" for players. The
// third of 40 gets place 2 and 100 * 3 / 40 = 7.5 percent. Whoever isn't in the list gets the
// defaults, -1 and 0, so an empty list is never divided by.
RankingPlace PlaceAmong(const std::vector<json::object>& entries, const char* id, std::uint64_t target) {
    const auto mine = std::ranges::find(entries, target, [&](const auto& entry) { return IdOf(entry, id); });
    if (mine == entries.end()) return {};
    const auto place = mine - entries.begin();
    return {place, 100.0 * static_cast<double>(place + 1) / static_cast<double>(entries.size())};
}

// Answers for the present period and the one before with the same steps; only the names of the
// reply's fields differ. The target's place is searched among guilds or players, as the ranking's
// group says.
void GetRankInfo(Call& call) {
    const Ranking* const ranking = Rows<Ranking>()[call.arguments.Get("rankID", 0)];
    Require(ranking, "no such ranking");
    const auto target = call.arguments.Get("targetId", std::uint64_t{0});
    const bool isGuild = ranking->rankGroups == ToInt(EnumData::rankGroup::Guild);
    call.reply["rankId"] = ranking->id;
    struct Names {
        const char *mine, *place, *percent, *rows;
    };
    for (const auto& [isBefore, names] :
         {std::pair(false, Names{"myRank", "myRankIdx", "myRankPct", "ranklist"}),
          {true, Names{"prevMyRank", "prevMyRankIdx", "prevMyRankPct", "prevRankList"}}}) {
        // This has to be the whole list: the place may lie beyond the rows that are told, and the
        // percentage refers to all who are ranked.
        auto entries = Ranked(call.world, *ranking, isBefore);
        const auto [place, percent] = PlaceAmong(entries, isGuild ? "guild_id" : "id", target);
        call.reply[names.place] = place;
        call.reply[names.percent] = percent;
        // Clients take a guild's former entry for a sign that it had a place.
        if (place >= 0)
            call.reply[names.mine] = entries[static_cast<std::size_t>(place)];
        else if (!isGuild)
            call.reply[names.mine] = Entry(call.player, 0);
        else if (!isBefore)
            call.reply[names.mine] = call.world.common()["guilds"].Find(target)
                                         ? GuildEntry(call.world, target, 0)
                                         : json::object();
        // The list is cut only after the place and the own entry have been taken from it. The
        // minimum keeps resize from filling a shorter list up with empty entries.
        entries.resize(std::min(most, entries.size()));
        call.reply[names.rows] = json::array(entries.begin(), entries.end());
    }
}

// ---- Guilds by how many of their members are among the best

// The player's name; one who hasn't chosen a name yet is called by the number.
std::string NameOf(const json::object& player) {
    const std::string name = JsonObject(player).Get("nickName", "");
    return name.empty() ? std::to_string(NumberOf(player, "id")) : name;
}

// The best players of a contest, of all leagues together.
std::vector<json::object> BestOf(World& world, EnumData::rankType contest, bool isBefore) {
    // This ranking is made up for the purpose and isn't a row of the table. Only its type is set,
    // as PointsOf needs no more than that for a contest with seasons.
    Ranking all{};
    all.rankingType = ToInt(contest);
    auto players = Ranked(world, all, isBefore);
    players.resize(std::min(most, players.size()));
    return players;
}
// Ranks count from 1 and are those among all the best, not within the guild: members at the
// positions 0 and 4 get the ranks 1 and 5.
json::array RankersOf(World& world, const std::vector<json::object>& best, std::uint64_t guildId) {
    json::array rankers;
    for (std::size_t i = 0; i < best.size(); ++i)
        if (GuildOf(world, IdOf(best[i], "id")) == guildId)
            rankers.push_back({{"rank", i + 1}, {"nationName", NameOf(best[i])}});
    return rankers;
}
json::object RankerEntry(World& world, const std::vector<json::object>& best, std::uint64_t guildId) {
    json::array rankers = RankersOf(world, best, guildId);
    // Counted before the list is cut: a guild with five rankers tells 5 points, but only its three
    // best names.
    const std::size_t count = rankers.size();
    if (count > 3) rankers.resize(3);
    return {
        {"guildInfo", GuildEntry(world, guildId, 0)}, {"point", count}, {"topRankers", std::move(rankers)}};
}

// The rank's id and the contest are template arguments, so that each combination is a plain
// function that the table of paths below can hold.
template <int rankId, EnumData::rankType contest>
void GetGuildRanker(Call& call) {
    call.packet["rankId"] = rankId;
    const std::uint64_t own = GuildOf(call.world, call.player.uid);
    for (const auto& [isBefore, mine, all] :
         {std::tuple(false, "myRank", "guildRanker"), {true, "prevMyRank", "prevGuildRanker"}}) {
        // Worked out once for each period and shared by all guilds, because it ranks every player.
        const auto best = BestOf(call.world, contest, isBefore);
        json::array guilds;
        // Guilds without any ranker are told as well, with 0 points, and the list isn't sorted by
        // points.
        for (const auto& [id, guild] : call.world.common()["guilds"])
            guilds.push_back(RankerEntry(call.world, best, id));
        call.packet[all] = std::move(guilds);
        // A player without a guild has 0 here, and the reply then lacks the field altogether.
        if (own) call.packet[mine] = RankerEntry(call.world, best, own);
    }
}
// Unlike the overview of all guilds, this names every ranker of one guild, for either the present
// period or the one before.
template <EnumData::rankType contest>
void GetGuildRankerList(Call& call) {
    const auto guildId = call.arguments.Get("targetId", std::uint64_t{0});
    Require(call.world.common()["guilds"].Find(guildId), "no such guild");
    const auto best = BestOf(call.world, contest, call.arguments.Get("lastWeek", false));
    call.packet["guildTopRankers"] = RankersOf(call.world, best, guildId);
}

// The functions above are reached through this table alone, by the path of the request.
const Serves rankings(
    {{"/ranking/getRankInfo", GetRankInfo},
     {"/competition/getGuildRanker",
      GetGuildRanker<ClientConst::RANK_COMPETITION_GUILD_RANKER, EnumData::rankType::Competition>},
     {"/pvp/getGuildRanker",
      GetGuildRanker<ClientConst::RANK_ANNIHILATION_GUILD_RANKER, EnumData::rankType::Annihilation>},
     {"/competition/getGuildRankerList", GetGuildRankerList<EnumData::rankType::Competition>},
     {"/pvp/getGuildRankerList", GetGuildRankerList<EnumData::rankType::Annihilation>}});

}  // namespace

// Looks at the present period only. An unknown ranking gives the same answer as a player without
// points: place -1.
RankingPlace PlaceInRanking(World& world, std::uint64_t uid, int rankingId) {
    const Ranking* const ranking = Rows<Ranking>()[rankingId];
    return ranking ? PlaceAmong(Ranked(world, *ranking, false), "id", uid) : RankingPlace();
}
