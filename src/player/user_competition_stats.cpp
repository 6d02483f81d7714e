/*
 * Keeps the player's competition records and answers questions about tier, season and rewards.
 * Deserialize takes the records from the player's data, while DeserializeExtras adds ranks, reward
 * rows and the previous week from a separate reply. Both sort the infos again after adding to
 * them, because the tier questions start from the latest info. The season's questions use the
 * first season record and the reward rows of the current ranking.
 */
#include "player/user_competition_stats.h"

#include "data/permanent_data.h"
#include "player/user_data.h"
#include "player/user_options.h"
#include "player/user_pvp_stats.h"
#include "pvp/competition_manager.h"

PLAYER_PART(UserCompetitionStats)

using UserPvpStatsUtil::ReadAll;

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
    SortInfos();
    // The overall record is a single one, so the first element is read; an empty list keeps the
    // old values.
    const json::array& total = myData.Object("competitionStat").Array("upserted");
    if (!total.empty()) competitionStat.Read(total[0]);
    ReadAll(myData, "competitionStatBattlemap", competitionStatBattleMaps);
    ReadAll(myData, "competitionStatSeason", competitionStatSeasons);
    ReadAll(myData, "competitionStatSeasonBattlemap", competitionStatSeasonBattleMaps);
}

void UserCompetitionStats::SortInfos() {
    // The greatest limitDay comes first, and infos of the same day keep their order.
    std::ranges::stable_sort(competitionInfos, std::greater(), &UserCompetitionInfo::limitDay);
}

void UserCompetitionStats::DeserializeExtras(const JsonObject& reply) {
    if (!reply.Find("packet")) return;
    const JsonObject packet = reply.Object("packet");
    // The default takes off the 1 that is added again, so a missing rank stays as it was: 5
    // becomes 4 and then 5. A rank of 0 from the server becomes 1.
    rank = packet.Get("rank", rank - 1) + 1;  // the server counts from 0
    packet.Read("participantCnt", participantCnt);
    prevWeekRank = packet.Get("prevWeekRank", prevWeekRank - 1) + 1;
    packet.Read("prevPlayCount", prevPlayCount);

    const auto readRow = [&](const char* key, auto& row) {
        // Emptied first, so that a reward missing from this packet doesn't survive from an earlier
        // one.
        row.reset();
        if (packet.Find(key)) UserPvpStatsUtil::Deserialize(row.emplace(), packet.Object(key));
    };
    readRow("rewardByTier", previousTier);
    readRow("rewardByRank", previousRankReward);

    if (!packet.Find("prevWeekCompetitionInfo")) return;
    const JsonObject week = packet.Object("prevWeekCompetitionInfo");
    // The week goes into the two members and also into an info, which may join the list below.
    week.Read("point", prevWeekPoint);
    week.Read("tier_grade", prevWeekTierGrade);
    UserCompetitionInfo previous;
    previous.Read(week);
    // An info already known for that day is kept, so the previous week can't appear twice.
    const bool isKnown =
        std::ranges::count(competitionInfos, previous.limitDay, &UserCompetitionInfo::limitDay);
    // An info without a day couldn't be put in order.
    if (previous.limitDay.empty() || isKnown) return;
    competitionInfos.push_back(previous);
    SortInfos();
}

// ---- Tiers

const Tier* UserCompetitionStats::GetTier() const {
    return getLatest() ? PermanentDataUtil::GetCompetitionTier(getLatest()->tierGrade) : nullptr;
}
const Tier* UserCompetitionStats::GetNextTier() const {
    const Tier* const tier = GetTier();
    // Tiers are numbered without gaps, so the next one is found by adding 1; null when there is no
    // such row.
    return tier ? PermanentDataUtil::GetCompetitionTier(tier->tier + 1) : nullptr;
}
const Tier* UserCompetitionStats::GetPrevTier() const {
    const Tier* const tier = GetTier();
    const Tier* const before = tier ? PermanentDataUtil::GetCompetitionTier(tier->tier - 1) : nullptr;
    // With no tier below, the player's own tier is returned. The result is null just when the
    // player has none.
    return before ? before : tier;
}
bool UserCompetitionStats::isPublicTier() const {
    // The option is a lower bound that includes itself: with 3, grades 3 and 4 are public and 2 is
    // not.
    return getLatest() && getLatest()->tierGrade >= UserOptions::instance().publicTier;
}

// ---- The season

bool UserCompetitionStats::HasReward() const {
    // Needs an info whose reward is still unclaimed and at least one of the two rows that
    // DeserializeExtras fills.
    return getLatest() && getLatest()->rewardRecieved < 1 && (previousTier || previousRankReward);
}
bool UserCompetitionStats::IsSeasonPlaying() const {
    const UserCompetitionStat* const season = At(competitionStatSeasons, 0);
    // A season record without a win or a loss doesn't count as playing.
    return season && season->win + season->lose > 0;
}
const UserCompetitionStat* UserCompetitionStats::GetStatSeasonBattleMap(int battleMapId) const {
    const auto found =
        std::ranges::find(competitionStatSeasonBattleMaps, battleMapId, &UserCompetitionStat::battleMapId);
    return found == competitionStatSeasonBattleMaps.end() ? nullptr : &*found;
}

int UserCompetitionStats::GetStatCount(EnumData::CompetitionStatType statType) const {
    using enum EnumData::CompetitionStatType;
    const UserCompetitionStat* const season = At(competitionStatSeasons, 0);
    // The type joins a span and an outcome as bits, so the cases are built with |. A span without
    // an outcome falls to the default and gives 0.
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
    // The capture asks for the current ranking once, not again for each row.
    return PermanentData::instance().rankingRewards.Where(
        [ranking = CompetitionManager::instance().ranking()](const RankingReward& row) {
            return row.rankingsID == ranking;
        });
}
float UserCompetitionStats::GetSeasonRankPercent(int curRank, int curParticipantCnt) const {
    return Util::GetSeasonRankPercent(RewardsOfCompetition(), curRank, curParticipantCnt);
}
const RankingReward* UserCompetitionStats::GetSeasonRankReward() const {
    // Rank and number of participants are those of the last DeserializeExtras, so they can lag
    // behind the win and loss counts.
    return Util::GetSeasonRankReward(RewardsOfCompetition(), IsSeasonPlaying(), rank, participantCnt);
}
