/*
 * Finds tiers and leagues by points, grade or lord level, and works out which season reward a
 * place earns. The single-row lookups take the first row that fits, so row order decides where
 * ranges overlap. For rewards, the places up to the highest one rewarded by number are set apart,
 * and those after them are measured as a percentage of the remaining participants.
 */
#include "data/tables/rankings.h"

std::vector<const Tier*> PermanentDataUtil::GetCompetitionTiers() {
    return Rows<Tier>().Where(
        [](const Tier& tier) { return tier.type == ToInt(EnumData::TierType::Competition); });
}

const Tier* PermanentDataUtil::GetCompetitionTier(int tierGrade) {
    return Util::GetTierByGrade(EnumData::TierType::Competition, tierGrade);
}
Text PermanentDataUtil::GetCompetitionTierIconByTierGrade(int tierGrade) {
    const Tier* const tier = GetCompetitionTier(tierGrade);
    return tier ? tier->icon : Text();
}

const League* Util::GetDefaultLeague(EnumData::LeagueType type) {
    return Rows<League>().First(&League::leagueType, ToInt(type));
}
static bool Holds(const Tier& tier, EnumData::TierType type, int point) {
    return tier.type == ToInt(type) && tier.minPoint <= point && point <= tier.maxPoint;
}
// Null unless a row of the type has a range that includes 0.
const Tier* Util::GetDefaultTier(EnumData::TierType type) { return GetTierByPoint(type, 0); }
const Tier* Util::GetTierByPoint(EnumData::TierType type, int point) {
    return Rows<Tier>().First([&](const Tier& row) { return Holds(row, type, point); });
}
const Tier* Util::GetLeagueTierByPoint(int leagueId, EnumData::TierType type, int point) {
    return Rows<Tier>().First(
        [&](const Tier& row) { return row.leagueId == leagueId && Holds(row, type, point); });
}
const Tier* Util::GetTierByGrade(EnumData::TierType type, int grade) {
    return Rows<Tier>().First([&](const Tier& row) { return row.type == ToInt(type) && row.tier == grade; });
}

static bool Holds(const League& league, int lordLevel) {
    return league.minRank <= lordLevel && lordLevel <= league.maxRank;
}
// The kind of league isn't checked, so a row of any leagueType can be the answer.
const League* Util::GetLeagueByRank(int lordLevel) {
    return Rows<League>().First([&](const League& row) { return Holds(row, lordLevel); });
}
const League* Util::GetExpectedLeague(EnumData::LeagueType type, int lordLevel) {
    return Rows<League>().First(
        [&](const League& row) { return row.leagueType == ToInt(type) && Holds(row, lordLevel); });
}

static constexpr int byPlace = ToInt(EnumData::rankRewardTargetType::grade);

// The last place that is rewarded by its number.
static int FixedTop(const Util::RankingRewards& rewards) {
    // Stays 0 without rewards by place; the percentage then starts from the top of the list.
    int top = 0;
    for (const RankingReward* const reward : rewards)
        if (reward->rankRangeType == byPlace) top = std::max(top, reward->maxVal);
    return top;
}

float Util::GetSeasonRankPercent(const RankingRewards& rewards, int curRank, int curParticipantCnt) {
    const int top = FixedTop(rewards);
    // With 10 fixed places and 110 participants, rank 60 gives 50 / 99 * 100, about 50.5.
    return top < curRank ? GetRankPercent(curRank - top, curParticipantCnt - top) * 100 : 0;
}

const RankingReward* Util::GetSeasonRankReward(const RankingRewards& rewards, bool isPlaying, int rank,
                                               int participantCnt) {
    const int top = FixedTop(rewards);
    // The first place after the fixed ones counts as 0 percent here.
    const float percent = GetRankPercent(rank - top - 1, participantCnt - top) * 100;
    // Set only for players who haven't played, so a playing one whom no row fits gets null.
    const RankingReward* lowest = nullptr;
    for (const RankingReward* const reward : rewards) {
        const bool isByPlace = reward->rankRangeType == byPlace;
        // The bounds are whole numbers but percent is not: lowering minVal by one lets a row of 51
        // to 100 take 50.5, which a row ending at 50 leaves out.
        const auto minVal = static_cast<float>(reward->minVal), maxVal = static_cast<float>(reward->maxVal);
        if (!isPlaying) {
            // On equal maxVal the later row wins.
            if (!isByPlace && (!lowest || reward->maxVal >= lowest->maxVal)) lowest = reward;
        } else if (isByPlace ? reward->minVal <= rank && rank <= reward->maxVal
                             : minVal - 1 < percent && percent <= maxVal) {
            return reward;
        }
    }
    return lowest;
}
