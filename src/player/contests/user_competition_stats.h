// How a player does in competitions: points, tier and place, matches won and lost, and what waits from the
// season before.
#pragma once

#include "core/enums/modes.h"
#include "player/contests/user_pvp_stats.h"

// The standing in one season.
struct UserCompetitionInfo {
    std::uint64_t srl = 0, userId = 0;
    std::string limitDay;  // names the season
    int point = 0, maxPoint = 0, streakWinCnt = 0;
    int rewardRecieved = 0;
    int tierGrade = 0, tierWarning = 0;

    void Read(const JsonObject& json);
};

// Matches of all times or of a season, on all maps or on one.
struct UserCompetitionStat {
    std::uint64_t srl = 0, userId = 0;
    std::string limitDay;
    int battleMapId = 0;
    int win = 0, lose = 0;

    void Read(const JsonObject& json);
};

class UserCompetitionStats : public SeasonStats {
public:
    // What a reply tells of a list is the whole list.
    void Deserialize(const JsonObject& myData);
    // Places and rewards come with the replies to "/competition/getCompetitionStat" and
    // "/competition/getCompetitionDetailInfo".
    void DeserializeExtras(const JsonObject& reply);

    std::vector<UserCompetitionInfo> competitionInfos;        // the latest season first
    UserCompetitionStat competitionStat;                      // of all times
    std::vector<UserCompetitionStat> competitionStatSeasons;  // the current one first
    std::vector<UserCompetitionStat> competitionStatBattleMaps, competitionStatSeasonBattleMaps;
    const UserCompetitionInfo* getLatest() const { return At(competitionInfos, 0); }
    const UserCompetitionInfo* getPrev() const { return At(competitionInfos, 1); }
    const UserCompetitionStat* GetStatSeasonBattleMap(int battleMapId) const;

    int prevWeekRank = 0, prevWeekPoint = 0, prevWeekTierGrade = 0, prevPlayCount = 0;
    bool HasReward() const;

    const Tier* GetTier() const;
    const Tier* GetNextTier() const;
    const Tier* GetPrevTier() const;  // the first has none before it, and stays
    bool isPublicTier() const;        // everybody may see the player's replays

    bool IsFirstSeason() const { return competitionStat.win + competitionStat.lose < 1; }
    bool IsSeasonPlaying() const;
    // Won or lost, in the season or in total.
    int GetStatCount(EnumData::CompetitionStatType statType) const;
    float GetSeasonRankPercent(int curRank, int curParticipantCnt) const;
    const RankingReward* GetSeasonRankReward() const;
};
