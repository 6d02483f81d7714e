/*
 * Reads competition results and answers questions about tier, season and rank from them.
 * Deserialize fills the lists, and DeserializeExtras adds the place and the previous week from the
 * packet of certain replies. Most answers start from getLatest, the first season in the sorted
 * list, whose limitDay then selects the matching wins and losses. Without a season they come out
 * as null, 0 or false.
 */
#include "player/contests/user_competition_stats.h"

#include "data/table.h"
#include "player/user_data.h"
#include "player/user_options.h"
#include "pvp/competition/competition_manager.h"

PLAYER_PART(UserCompetitionStats)

// ---- Replies

void UserCompetitionInfo::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", userId);
    json.Read("limit_day", limitDay);
    json.Read("point", point);
    json.Read("max_point", maxPoint);
    json.Read("streak_win_cnt", streakWinCnt);
    json.Read("reward_recieved", rewardRecieved);
    json.Read("tier_grade", tierGrade);
    json.Read("tier_warning", tierWarning);
}

void UserCompetitionStat::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", userId);
    json.Read("limit_day", limitDay);
    json.Read("battlemap_id", battleMapId);
    json.Read("win", win);
    json.Read("lose", lose);
}

void UserCompetitionStats::Deserialize(const JsonObject& myData) {
    ReadAll(myData, "competitionInfo", competitionInfos);
    // getLatest and getPrev simply take the first and second entry, so the order has to be
    // restored after each reading.
    SortBySeason(competitionInfos);
    const json::array& total = myData.Object("competitionStat").Array("upserted");
    // The results of all times are a single record, although they arrive in a list. An empty list
    // leaves the earlier numbers.
    if (!total.empty()) competitionStat.Read(total[0]);
    ReadAll(myData, "competitionStatBattlemap", competitionStatBattleMaps);
    ReadAll(myData, "competitionStatSeason", competitionStatSeasons);
    ReadAll(myData, "competitionStatSeasonBattlemap", competitionStatSeasonBattleMaps);
}

void UserCompetitionStats::DeserializeExtras(const JsonObject& reply) {
    // A reply without a packet leaves ranks and rewards untouched.
    if (!reply.Find("packet")) return;
    const JsonObject packet = reply.Object("packet");
    ReadPlace(packet);
    ReadRank(packet, "prevWeekRank", prevWeekRank);
    packet.Read("prevPlayCount", prevPlayCount);

    const JsonObject week = packet.Object("prevWeekCompetitionInfo");
    week.Read("point", prevWeekPoint);
    week.Read("tier_grade", prevWeekTierGrade);
    // The same object is read a second time as a whole season and goes into the list that getPrev
    // uses. A fresh record keeps values of another season out of it.
    UserCompetitionInfo previous;
    previous.Read(week);
    AddSeason(competitionInfos, previous);
}

// ---- Tiers

const Tier* UserCompetitionStats::GetTier() const {
    return getLatest() ? PermanentDataUtil::GetCompetitionTier(getLatest()->tierGrade) : nullptr;
}
const Tier* UserCompetitionStats::GetNextTier() const {
    const Tier* const tier = GetTier();
    // There is no fallback as in GetPrevTier: a player in the highest tier gets null, because no
    // row has the next number.
    return tier ? PermanentDataUtil::GetCompetitionTier(tier->tier + 1) : nullptr;
}
const Tier* UserCompetitionStats::GetPrevTier() const {
    const Tier* const tier = GetTier();
    const Tier* const before = tier ? PermanentDataUtil::GetCompetitionTier(tier->tier - 1) : nullptr;
    return before ? before : tier;
}
bool UserCompetitionStats::isPublicTier() const {
    // Higher tiers than the configured one are public as well.
    return getLatest() && getLatest()->tierGrade >= UserOptions::instance().publicTier;
}

// ---- The season

bool UserCompetitionStats::HasReward() const {
    // The latest season's record tells whether the reward was already received, while the reward
    // itself may be for the tier, for the rank or for both.
    return getLatest() && getLatest()->rewardRecieved < 1 && (previousTier || previousRankReward);
}
// The results in a season, on one map or on all (0); none before the first match. Servers tell earlier
// seasons, too.
static const UserCompetitionStat* StatIn(const UserCompetitionInfo* season,
                                         const std::vector<UserCompetitionStat>& stats, int battleMapId) {
    const auto found = std::ranges::find_if(stats, [&](const UserCompetitionStat& each) {
        // A null season matches nothing, so callers may pass getLatest() unchecked. The day must
        // match because the lists can hold several seasons.
        return season && each.limitDay == season->limitDay && each.battleMapId == battleMapId;
    });
    // The pointer leads into the caller's vector and is only good until that list is next
    // replaced.
    return found == stats.end() ? nullptr : &*found;
}
bool UserCompetitionStats::IsSeasonPlaying() const {
    const UserCompetitionStat* const season = StatIn(getLatest(), competitionStatSeasons, 0);
    // A record with 0 wins and 0 losses doesn't count as playing.
    return season && season->win + season->lose > 0;
}
const UserCompetitionStat* UserCompetitionStats::GetStatSeasonBattleMap(int battleMapId) const {
    return StatIn(getLatest(), competitionStatSeasonBattleMaps, battleMapId);
}

int UserCompetitionStats::GetStatCount(EnumData::CompetitionStatType statType) const {
    using enum EnumData::CompetitionStatType;
    const UserCompetitionStat* const season = StatIn(getLatest(), competitionStatSeasons, 0);
    // The type combines a period with a result, such as Season with Win, so the cases compare the
    // joined bits as numbers. One half alone, such as Total, falls to the default and gives 0.
    switch (ToInt(statType)) {
        case ToInt(Total) | ToInt(Win):
            return competitionStat.win;
        case ToInt(Total) | ToInt(Lose):
            return competitionStat.lose;
        case ToInt(Season) | ToInt(Win):
            return season ? season->win : 0;
        case ToInt(Season) | ToInt(Lose):
            return season ? season->lose : 0;
        default:
            return 0;
    }
}

static Util::RankingRewards RewardsOfCompetition() {
    return Rows<RankingReward>().Where(
        [ranking = Competition().ranking()](const RankingReward& row) { return row.rankingsID == ranking; });
}
float UserCompetitionStats::GetSeasonRankPercent(int curRank, int curParticipantCnt) const {
    // Rank and number of participants come from the caller, so this also works for a place other
    // than the player's own. GetSeasonRankReward uses the stored ones.
    return Util::GetSeasonRankPercent(RewardsOfCompetition(), curRank, curParticipantCnt);
}
const RankingReward* UserCompetitionStats::GetSeasonRankReward() const {
    return Util::GetSeasonRankReward(RewardsOfCompetition(), IsSeasonPlaying(), rank, participantCnt);
}
