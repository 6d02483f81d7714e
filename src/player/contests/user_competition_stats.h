// A player's results in competitions: points, tier, rank, wins and losses, and the rewards of the previous
// season.
#pragma once

#include "core/enums/modes.h"
#include "player/contests/user_pvp_stats.h"

// The player's standing in one season.
struct UserCompetitionInfo {
    std::uint64_t srl = 0, userId = 0;
    std::string limitDay;  // the season's last day, which names the season
    int point = 0, maxPoint = 0, streakWinCnt = 0;
    int rewardRecieved = 0;
    int tierGrade = 0, tierWarning = 0;

    void Read(const JsonObject& json);
};

// The wins and losses of all times or of a season, on all maps or on one.
struct UserCompetitionStat {
    std::uint64_t srl = 0, userId = 0;
    std::string limitDay;
    int battleMapId = 0;
    int win = 0, lose = 0;

    void Read(const JsonObject& json);
};

class UserCompetitionStats : public SeasonStats {
public:
    // Replaces the lists that the reply contains.
    void Deserialize(const JsonObject& myData);
    // Reads ranks and rewards from the replies to "/competition/getCompetitionStat" and
    // "/competition/getCompetitionDetailInfo".
    void DeserializeExtras(const JsonObject& reply);

    std::vector<UserCompetitionInfo> competitionInfos;        // the latest season first
    UserCompetitionStat competitionStat;                      // the results of all times
    std::vector<UserCompetitionStat> competitionStatSeasons;  // the current season first
    std::vector<UserCompetitionStat> competitionStatBattleMaps, competitionStatSeasonBattleMaps;
    const UserCompetitionInfo* getLatest() const { return At(competitionInfos, 0); }
    const UserCompetitionInfo* getPrev() const { return At(competitionInfos, 1); }
    const UserCompetitionStat* GetStatSeasonBattleMap(int battleMapId) const;

    int prevWeekRank = 0, prevWeekPoint = 0, prevWeekTierGrade = 0, prevPlayCount = 0;
    bool HasReward() const;

    const Tier* GetTier() const;
    const Tier* GetNextTier() const;
    const Tier* GetPrevTier() const;  // the same tier again when it is the first
    bool isPublicTier() const;        // everybody may see the replays of players in this tier

    bool IsFirstSeason() const { return competitionStat.win + competitionStat.lose < 1; }
    bool IsSeasonPlaying() const;
    // The number of wins or losses, in the season or in total.
    int GetStatCount(EnumData::CompetitionStatType statType) const;
    float GetSeasonRankPercent(int curRank, int curParticipantCnt) const;
    const RankingReward* GetSeasonRankReward() const;
};
