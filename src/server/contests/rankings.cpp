// Rankings on the local game server: players by what they have done as lords, by their matches and sham
// battles, or by their damage to the world boss, and guilds by their experience. The places of the period
// before are the same as now.
#include "server/contests/rankings.h"

#include "core/client_const.h"
#include "core/enums/modes.h"
#include "data/kinds.h"
#include "data/tables/rankings.h"
#include "server/contests/seasons.h"
#include "server/guild/guild.h"
#include "server/land/towns.h"

namespace {

constexpr std::size_t most = 100;

// The points in the matches of the season, for those who take part in the ranking's league.
std::int64_t SeasonPoints(World& world, Holder& player, const char* seasons, int league) {
    const auto standing = StandingOf(world, player, seasons, SeasonNow(world));
    return standing && standing->league == league ? standing->points : 0;
}

std::int64_t PointsOf(World& world, Holder& player, const Ranking& ranking) {
    const auto type = EnumData::rankType{ranking.rankingType};
    if (type == EnumData::rankType::Annihilation)
        return SeasonPoints(world, player, annihilationSeasons, ranking.leagueId);
    if (type == EnumData::rankType::Competition) return SeasonPoints(world, player, competitionSeasons, 0);
    if (ranking.id == Ids::worldBossRanking) {
        std::int64_t best = 0;
        for (const auto& [srl, record] : player["_worldBossMine"])
            best = std::max(best, NumberOf(record, "max_damage"));
        return best;
    }
    if (type == EnumData::rankType::Sham) return ShamPointsOf(world, player);
    return NumberOf(player.user(), "exp") + NumberOf(player.user(), "fame");
}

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
std::vector<json::object> Players(World& world, const Ranking& ranking) {
    std::vector<json::object> entries;
    for (auto& [uid, holder] : world.holders())
        if (const std::int64_t points = PointsOf(world, holder, ranking); uid != 0 && points > 0)
            entries.push_back(Entry(holder, points));
    return entries;
}
json::object GuildEntry(World& world, std::uint64_t guildId) {
    json::object guild = ToldGuild(world, guildId);
    guild["point"] = NumberOf(guild, "exp");
    if (Holder* const owner = world.Find(IdOf(guild, "owner")))
        guild["ownerName"] = JsonObject(Entry(*owner, 0)).Get("nickName", "");
    return guild;
}
std::vector<json::object> AllGuilds(World& world) {
    std::vector<json::object> entries;
    for (const auto& [id, guild] : world.common()["guilds"]) entries.push_back(GuildEntry(world, id));
    return entries;
}
void Sort(std::vector<json::object>& entries) {
    std::ranges::stable_sort(entries, std::greater(),
                             [](const auto& entry) { return NumberOf(entry, "point"); });
}

// The place of a player or guild among the sorted entries, whose ids have that name.
RankingPlace PlaceIn(const std::vector<json::object>& entries, const char* idName, std::uint64_t id) {
    const auto own = std::ranges::find(entries, id, [&](const auto& entry) { return IdOf(entry, idName); });
    if (own == entries.end()) return {};
    const auto place = own - entries.begin();
    return {place, 100.0 * static_cast<double>(place + 1) / static_cast<double>(entries.size())};
}

void GetRankInfo(Call& call) {
    const Ranking* const ranking = Rows<Ranking>()[call.arguments.Get("rankID", 0)];
    Require(ranking, "no such ranking");
    const auto target = call.arguments.Get("targetId", std::uint64_t{0});
    const bool isGuild = ranking->rankGroups == ToInt(EnumData::rankGroup::Guild);
    auto entries = isGuild ? AllGuilds(call.world) : Players(call.world, *ranking);
    Sort(entries);
    const auto [place, percent] = PlaceIn(entries, isGuild ? "guild_id" : "id", target);
    call.reply["rankId"] = ranking->id;
    SetAll(call.reply, {"myRankIdx", "prevMyRankIdx"}, place);
    SetAll(call.reply, {"myRankPct", "prevMyRankPct"}, percent);
    SetAll(call.reply, {"myRank", "prevMyRank"},
           place >= 0 ? entries[static_cast<std::size_t>(place)]
           : isGuild  ? json::object()
                      : Entry(call.player, 0));
    json::array list;
    for (std::size_t i = 0; i < std::min(most, entries.size()); ++i) list.push_back(entries[i]);
    SetAll(call.reply, {"ranklist", "prevRankList"}, std::move(list));
}

// ---- Guilds by how many of their members are among the best

// The player's name; one who hasn't chosen a name yet is called by the number.
std::string NameOf(const json::object& player) {
    const std::string name = JsonObject(player).Get("nickName", "");
    return name.empty() ? std::to_string(NumberOf(player, "id")) : name;
}
json::array RankersOf(World& world, std::uint64_t guildId) {
    auto players = Players(world, Ranking{});
    Sort(players);
    json::array rankers;
    for (std::size_t i = 0; i < std::min(most, players.size()); ++i)
        if (GuildOf(world, IdOf(players[i], "id")) == guildId)
            rankers.push_back({{"rank", i + 1}, {"nationName", NameOf(players[i])}});
    return rankers;
}
json::object RankerEntry(World& world, std::uint64_t guildId) {
    json::array rankers = RankersOf(world, guildId);
    const std::size_t count = rankers.size();
    if (count > 3) rankers.resize(3);
    return {{"guildInfo", GuildEntry(world, guildId)}, {"point", count}, {"topRankers", std::move(rankers)}};
}

template <int rankId>
void GetGuildRanker(Call& call) {
    json::array guilds;
    for (const auto& [id, guild] : call.world.common()["guilds"])
        guilds.push_back(RankerEntry(call.world, id));
    call.packet = {{"rankId", rankId}, {"guildRanker", std::move(guilds)}};
    if (const std::uint64_t own = GuildOf(call.world, call.player.uid))
        call.packet["myRank"] = RankerEntry(call.world, own);
}
void GetGuildRankerList(Call& call) {
    const auto guildId = call.arguments.Get("targetId", std::uint64_t{0});
    Require(call.world.common()["guilds"].Find(guildId), "no such guild");
    call.packet["guildTopRankers"] = RankersOf(call.world, guildId);
}

const Serves rankings({{"/ranking/getRankInfo", GetRankInfo},
                       {"/competition/getGuildRanker",
                        GetGuildRanker<ClientConst::RANK_COMPETITION_GUILD_RANKER>},
                       {"/pvp/getGuildRanker", GetGuildRanker<ClientConst::RANK_ANNIHILATION_GUILD_RANKER>},
                       {"/competition/getGuildRankerList", GetGuildRankerList},
                       {"/pvp/getGuildRankerList", GetGuildRankerList}});

}  // namespace

RankingPlace PlaceInRanking(World& world, std::uint64_t uid, int rankingId) {
    const Ranking* const ranking = Rows<Ranking>()[rankingId];
    if (!ranking) return {};
    auto entries = Players(world, *ranking);
    Sort(entries);
    return PlaceIn(entries, "id", uid);
}
