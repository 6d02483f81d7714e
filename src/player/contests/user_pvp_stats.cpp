/*
 * Turns server replies into the player's annihilation war records and answers questions about
 * league, tier, rank and rewards from them. Deserialize replaces the lists a reply contains, and
 * DeserializeExtras adds the rank, the waiting rewards and the previous season. The questions keep
 * no results: each works from the current lists, where index 0 is the current season and index 1
 * of pvpInfos the previous one, so that order must hold. A player without a season gets a default
 * league and tier.
 */
#include "player/contests/user_pvp_stats.h"

#include "data/permanent_data.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserPvpStats)

using EnumData::PvpStatType;
using EnumData::TierType;

namespace {

// A missing key leaves the text as it was. A present one is handed to the table's Keep, and the
// field takes what that returns.
void ReadText(const JsonObject& json, const char* key, TableBase& table, Text& text) {
    if (json.Find(key)) text = table.Keep(json.Get(key, ""));
}

}  // namespace

// ---- Replies

void UserPvpInfo::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", userId);
    json.Read("league_id", leagueId);
    json.Read("limit_day", limitDay);
    json.Read("point", point);
    json.Read("max_point", maxPoint);
    json.Read("streak_win_cnt", streakWinCnt);
    json.Read("reward_recieved", rewardRecieved);
    json.Read("reg_date", regDate);
    json.Read("upd_date", updDate);
}

void UserPvpStat::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", userId);
    json.Read("limit_day", limitDay);
    json.Read("battlemap_id", battleMapId);
    json.Read("attack_win", attackWin);
    json.Read("attack_lose", attackLose);
    json.Read("defense_win", defenseWin);
    json.Read("defense_lose", defenseLose);
    json.Read("reg_date", regDate);
    json.Read("upd_date", updDate);
}

void UserPvpStats::Deserialize(const JsonObject& myData) {
    ReadAll(myData, "pvpInfo", pvpInfos);
    SortBySeason(pvpInfos);
    const json::array& total = myData.Object("pvpStat").Array("upserted");
    // The totals are a single record, so just the first row is read; an empty array leaves the old
    // totals.
    if (!total.empty()) pvpStat.Read(total[0]);
    ReadAll(myData, "pvpStatBattlemap", pvpStatBattleMaps);
    ReadAll(myData, "pvpStatSeason", pvpStatSeasons);
    ReadAll(myData, "pvpStatSeasonBattlemap", pvpStatSeasonBattleMaps);
}

void UserPvpStats::DeserializeExtras(const JsonObject& reply) {
    if (!reply.Find("packet")) return;
    const JsonObject packet = reply.Object("packet");
    ReadPlace(packet);
    ReadRank(packet, "prevSeasonRank", prevSeasonRank);
    // If the reply has no previous season, limitDay stays empty and AddSeason ignores the record.
    // It also skips a season that is already listed, so repeated replies add no duplicates that
    // would shift getPrev.
    UserPvpInfo previous;
    packet.Read("prevSeasonPvpInfo", previous);
    AddSeason(pvpInfos, previous);
}

void SeasonStats::ReadPlace(const JsonObject& packet) {
    // A reply of 0 gives rank 1. If the rank is missing while 5 is stored, 4 is the fallback and 5
    // comes out again.
    ReadRank(packet, "rank", rank);
    packet.Read("participantCnt", participantCnt);
    const auto readRow = [&](const char* key, auto& row) {
        // Unlike the rank, a reward row that the reply lacks is cleared, so
        // HasPreviousSeasonReward turns false once the server stops sending it.
        row.reset();
        if (packet.Find(key)) UserPvpStatsUtil::Deserialize(row.emplace(), packet.Object(key));
    };
    readRow("rewardByTier", previousTier);
    readRow("rewardByRank", previousRankReward);
}

void UserPvpStatsUtil::Deserialize(Tier& tier, const JsonObject& json) {
    ReadText(json, "icon", PermanentData::instance().tiers, tier.icon);
    json.Read("id", tier.id);
    json.Read("maxPoint", tier.maxPoint);
    json.Read("minPoint", tier.minPoint);
    ReadText(json, "name", PermanentData::instance().tiers, tier.name);
    json.Read("leagueId", tier.leagueId);
    json.Read("reward0", tier.reward0);
    json.Read("type", tier.type);
    json.Read("type0", tier.type0);
}

void UserPvpStatsUtil::Deserialize(RankingReward& reward, const JsonObject& json) {
    json.Read("id", reward.id);
    json.Read("maxVal", reward.maxVal);
    json.Read("minVal", reward.minVal);
    ReadText(json, "name", PermanentData::instance().rankingRewards, reward.name);
    json.Read("rankingsID", reward.rankingsID);
    json.Read("reward0", reward.reward0);
    json.Read("rankRangeType", reward.rankRangeType);
    json.Read("leagueId", reward.leagueId);
    json.Read("type0", reward.type0);
    // The result's time box isn't read from the reply but taken from the local table, which needs
    // reward.id to be read before. An unknown id or an empty box changes nothing.
    const RankingReward* const row = Rows<RankingReward>()[reward.id];
    if (row && !row->resultTimeBox.empty()) reward.resultTimeBox = row->resultTimeBox;
}

// ---- League and tier

const League* UserPvpStats::GetLeague() const {
    const UserPvpInfo* const latest = getLatest();
    // An id that the table doesn't know gives null, which curLeagueId turns into 0.
    return latest ? Rows<League>()[latest->leagueId]
                  : Util::GetDefaultLeague(EnumData::LeagueType::AnnihilationWar);
}
const Tier* UserPvpStats::TierOf(const UserPvpInfo* info) {
    return info ? Util::GetLeagueTierByPoint(info->leagueId, TierType::Annihilation, info->point)
                : Util::GetDefaultTier(TierType::Annihilation);
}
const Tier* UserPvpStats::GetNextTier() const {
    const Tier* const tier = GetTier();
    // A grade can have several rows, for different times, of which the last one counts.
    const Tier* next = nullptr;
    // The next grade is one higher in the same league: from tier 3, rows with tier 4 match.
    // Without such a row, as at the top, the result is null.
    for (const Tier& row : Rows<Tier>())
        if (tier && row.type == ToInt(TierType::Annihilation) && row.leagueId == tier->leagueId &&
            row.tier == tier->tier + 1)
            next = &row;
    return next;
}

// ---- The season

bool UserPvpStats::HasPreviousSeasonReward() const {
    // Both reward rows must be there; one alone doesn't count.
    return getLatest() && getLatest()->rewardRecieved < 1 && previousTier && previousRankReward;
}
bool UserPvpStats::IsSeasonPlaying() const {
    const UserPvpStat* const season = At(pvpStatSeasons, 0);
    // A season record with zero wins and losses doesn't count as playing yet.
    return season && season->winCount() + season->loseCount() > 0;
}

int UserPvpStats::GetStatCount(int statType) const {
    using enum PvpStatType;
    const UserPvpStat* const season = At(pvpStatSeasons, 0);
    if (!season) return 0;
    const std::tuple<PvpStatType, PvpStatType, int> counts[] = {
        {Attack, Win, season->attackWin},     {Attack, Lose, season->attackLose},
        {Defense, Win, season->defenseWin},   {Defense, Lose, season->defenseLose},
        {AllStance, Win, season->winCount()}, {AllStance, Lose, season->loseCount()}};
    // The bits must match exactly, Season included. With 3 attack wins and 2 defense wins, Season,
    // AllStance and Win together give 5; a combination that isn't listed gives 0.
    for (const auto& [stance, result, count] : counts)
        if (statType == (ToInt(Season) | ToInt(stance) | ToInt(result))) return count;
    return 0;
}

std::vector<const RankingReward*> UserPvpStats::LeagueRewards() const {
    // The league's id is looked up once and captured, not searched again for each row.
    return Rows<RankingReward>().Where(
        [id = curLeagueId()](const RankingReward& row) { return row.leagueId == id; });
}

float UserPvpStats::GetSeasonRankPercent(int curRank, int curParticipantCnt) const {
    return Util::GetSeasonRankPercent(LeagueRewards(), curRank, curParticipantCnt);
}
const RankingReward* UserPvpStats::GetSeasonRankReward() const {
    return Util::GetSeasonRankReward(LeagueRewards(), IsSeasonPlaying(), rank, participantCnt);
}

const League* Util::GetSeasonLeague(EnumData::LeagueType type) {
    if (type != EnumData::LeagueType::AnnihilationWar) return nullptr;
    const MyUserData& mine = Mine();
    // Before the first season record there is no league id to go by, so the level decides.
    return mine.pvpStats->getLatest() ? mine.pvpStats->GetLeague()
                                      : GetExpectedLeague(type, mine.info->level());
}
const League* Util::GetSeasonRankLeague(EnumData::rankType type) {
    return type == EnumData::rankType::Annihilation ? GetSeasonLeague(EnumData::LeagueType::AnnihilationWar)
                                                    : nullptr;
}
