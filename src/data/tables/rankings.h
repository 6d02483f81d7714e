#pragma once

#include <vector>

#include "core/enums/modes.h"
#include "data/columns.h"

// A list of players or guilds that the server keeps.
struct Ranking {
    Text name;  // text key of the ranking's menu entry
    int id, country;
    int rankGroups;   // whose ranking, EnumData::rankGroup: User 0, Guild 1
    int rankingType;  // kind of ranking, EnumData::rankType: Indicator 0, Annihilation 1, Competition 2
    int hasReward;
    int order;         // sort key of the menu entries within a group, taken from the entry's first row
    int orderInGroup;  // with the group and the kind, identifies one menu entry
    int updateType;    // reset period, EnumData::rankUpdateType: Day 1, OneWeek 2, TwoWeeks 3, Month 4
    int updateDay;     // day of the week of the reset, 0 Sunday to 6 Saturday
    int updateHour;    // hour of the day of the reset, 0 to 23
    int usePrevRank;   // 1: the ranking also offers the previous period
    int leagueId;      // league (Leagues id) whose players the ranking covers; 0 or less: no league
    COLUMNS(name, id, country, rankGroups, rankingType, hasReward, order, orderInGroup, updateType, updateDay,
            updateHour, usePrevRank, leagueId)
};

// The reward for a range of places. Servers also send rows of their own.
struct RankingReward {
    Text name;
    int id;
    int rankingsID;     // the ranking (Rankings id) whose places the row rewards
    int rankRangeType;  // EnumData::rankRewardTargetType: places or percentages
    int leagueId;       // Leagues id, for the annihilation war
    int minVal;         // places: the first place of the range, inclusive
    int maxVal;         // the last place, or the last percentage, of the range, inclusive
    int type0;          // reward type of the row's reward reference
    int reward0;        // reward id of the row's reward reference
    Ints resultTimeBox;
    Text startDate;  // beginning of the row's validity (exclusive)
    Text endDate;    // end of the row's validity (inclusive), read like startDate; empty: no end
    COLUMNS(name, id, rankingsID, rankRangeType, leagueId, minVal, maxVal, type0, reward0, resultTimeBox,
            startDate, endDate)
};

// A grade of a ladder. Servers also send rows of their own.
struct Tier {
    Text name;
    int id;
    int type;      // ladder (EnumData::TierType): 0 Annihilation (annihilation war), 1 Raid, 2 Competition
    Text icon;     // grade icon
    int tier;      // grade within the ladder, from 1 for the first (lowest) grade
    int minPoint;  // lowest point of the grade (inclusive)
    int maxPoint;  // highest point of the grade (inclusive)
    int needBattleCount;
    int initPoint;  // starting points of the grade
    int appearNPC;
    int leagueId;  // Leagues id whose ladder the grade belongs to (ladder 0)
    int npcSettingId;
    int type0;       // reward type of the reward reference type0, reward0, EnumData::RewardType
    int reward0;     // the grade's reward, resolved by type0 on the result screens
    Text startDate;  // beginning of the grade's validity (exclusive); empty = no beginning
    Text endDate;    // end of the grade's validity (inclusive); empty = no end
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

// Each the first row that fits, or none.
const League* GetDefaultLeague(EnumData::LeagueType type);
const Tier* GetDefaultTier(EnumData::TierType type);  // of who has no points
const Tier* GetLeagueTierByPoint(int leagueId, EnumData::TierType type, int point);
const Tier* GetTierByPoint(EnumData::TierType type, int point);
const Tier* GetTierByGrade(EnumData::TierType type, int grade);
inline const Tier* GetTierByGrade(int grade) {
    return GetTierByGrade(EnumData::TierType::Annihilation, grade);
}
const League* GetLeagueByRank(int lordLevel);
const League* GetExpectedLeague(EnumData::LeagueType type, int lordLevel);

// How far down a list of so many a place is: 0 to 1, when it counts from 0.
constexpr float GetRankPercent(int current, int maximum) {
    return static_cast<float>(current) / static_cast<float>(std::max(1, maximum - 1));
}

// The rewards of a ranking. The best places are told by number. From there on down it is a percentage.
using RankingRewards = std::vector<const RankingReward*>;
float GetSeasonRankPercent(const RankingRewards& rewards, int curRank, int curParticipantCnt);
// The lowest for who hasn't played in the season yet.
const RankingReward* GetSeasonRankReward(const RankingRewards& rewards, bool isPlaying, int rank,
                                         int participantCnt);

}  // namespace Util
