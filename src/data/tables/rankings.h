#pragma once

#include <vector>

#include "core/enums/modes.h"
#include "data/table.h"

// A list of players or guilds that the server keeps.
struct Ranking {
    Text name;
    int id, country;
    int rankGroups;   // the kind of participants, EnumData::rankGroup: User 0, Guild 1
    int rankingType;  // EnumData::rankType
    int hasReward;
    int order;  // order in the menu, where the first row of an entry decides
    int orderInGroup;
    int updateType;  // EnumData::rankUpdateType
    int updateDay;   // 0: Sunday
    int updateHour;
    int usePrevRank;  // 1: players can look back
    int leagueId;     // Leagues; 0: everybody
    COLUMNS(name, id, country, rankGroups, rankingType, hasReward, order, orderInGroup, updateType, updateDay,
            updateHour, usePrevRank, leagueId)
};

// The reward for a range of places. Servers also send rows of their own.
struct RankingReward {
    Text name;
    int id;
    int rankingsID;     // Rankings
    int rankRangeType;  // EnumData::rankRewardTargetType: places or percentages
    int leagueId;       // Leagues id, for the annihilation war
    int minVal;         // the first place
    int maxVal;         // the last place, or percent
    int type0;          // EnumData::RewardType
    int reward0;
    Ints resultTimeBox;
    Text startDate;  // beginning of the row's validity (exclusive)
    Text endDate;    // the last moment; empty: never
    COLUMNS(name, id, rankingsID, rankRangeType, leagueId, minVal, maxVal, type0, reward0, resultTimeBox,
            startDate, endDate)
};

// A grade of a ladder. Servers also send rows of their own.
struct Tier {
    Text name;
    int id;
    int type;      // EnumData::TierType
    Text icon;     // grade icon
    int tier;      // 1: the lowest
    int minPoint;  // lowest point of the grade (inclusive)
    int maxPoint;  // highest point of the grade (inclusive)
    int needBattleCount;
    int initPoint;  // starting points of the grade
    int appearNPC;
    int leagueId;  // Leagues, of the annihilation war
    int npcSettingId;
    int type0;  // EnumData::RewardType
    int reward0;
    Text startDate;  // later than this; empty: always
    Text endDate;    // the last moment; empty: never
    int type1, reward1;
    Ints resultTimeBox;
    int defeatReward;
    COLUMNS(name, id, type, icon, tier, minPoint, maxPoint, needBattleCount, initPoint, appearNPC, leagueId,
            npcSettingId, type0, reward0, startDate, endDate, type1, reward1, resultTimeBox, defeatReward)
};

// A bracket of lord levels.
struct League {
    Text name;
    int id;
    int leagueType;  // kind of league, EnumData::LeagueType: None 0, AnnihilationWar 1
    Text icon;       // name of the league's emblem texture
    int minRank;     // lowest lord level of the league, inclusive
    int maxRank;     // highest lord level of the league, inclusive
    int mmrType;
    COLUMNS(name, id, leagueType, icon, minRank, maxRank, mmrType)
};

namespace PermanentDataUtil {

std::vector<const Tier*> GetCompetitionTiers();
const Tier* GetCompetitionTier(int tierGrade);
Text GetCompetitionTierIconByTierGrade(int tierGrade);

}  // namespace PermanentDataUtil

namespace Util {

// Each of these gives the first row that fits, or none.
const League* GetDefaultLeague(EnumData::LeagueType type);
const Tier* GetDefaultTier(EnumData::TierType type);  // the tier of players without points
const Tier* GetLeagueTierByPoint(int leagueId, EnumData::TierType type, int point);
const Tier* GetTierByPoint(EnumData::TierType type, int point);
const Tier* GetTierByGrade(EnumData::TierType type, int grade);
inline const Tier* GetTierByGrade(int grade) {
    return GetTierByGrade(EnumData::TierType::Annihilation, grade);
}
const League* GetLeagueByRank(int lordLevel);
const League* GetExpectedLeague(EnumData::LeagueType type, int lordLevel);

// How far down a list a place is, from 0 to 1, when places count from 0.
constexpr float GetRankPercent(int current, int maximum) {
    return static_cast<float>(current) / static_cast<float>(std::max(1, maximum - 1));
}

// The rewards of a ranking. The best places are told by number. From there on down it is a percentage.
using RankingRewards = std::vector<const RankingReward*>;
float GetSeasonRankPercent(const RankingRewards& rewards, int curRank, int curParticipantCnt);
// Players who haven't played in the season yet get the lowest reward.
const RankingReward* GetSeasonRankReward(const RankingRewards& rewards, bool isPlaying, int rank,
                                         int participantCnt);

}  // namespace Util
