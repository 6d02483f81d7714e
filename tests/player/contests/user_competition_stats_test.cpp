/*
 * Checks what a player's competition records say about season, tier, rewards and match counts. A
 * reply with records replaces the list of seasons, and its latest entry decides the tier and which
 * season's statistics count. The lobby packet arrives separately through DeserializeExtras and
 * adds places, rewards and the week before.
 */
#include "player/contests/user_competition_stats.h"

#include <gtest/gtest.h>

#include "support/known_player.h"

namespace {

struct UserCompetitionStatsTest : testing::Test {
    KnownPlayer player{{"Tiers", "id:int\ttype:int\ttier:int\n1\t2\t1\n2\t2\t2\n3\t0\t3\n"},
                       {"RankingRewards",
                        "id:int\trankingsID:int\trankRangeType:int\tminVal:int\tmaxVal:int\n"
                        "1\t0\t0\t1\t3\n2\t0\t1\t0\t10\n3\t0\t1\t11\t100\n4\t9\t0\t1\t500\n"}};
    UserCompetitionStats& stats = *player.mine.competitionStats;
};

}  // namespace

TEST_F(UserCompetitionStatsTest, GoByTheLatestSeason) {
    EXPECT_EQ(stats.GetTier(), nullptr);
    player.Take(R"({"competitionInfo":{"upserted":[{"limit_day":"20200301","tier_grade":1},
        {"limit_day":"20200308","tier_grade":2}]}})");
    // An empty list must not wipe the two seasons already known.
    player.Take(R"({"competitionInfo":{"upserted":[]}})");
    EXPECT_EQ(stats.getPrev()->limitDay, "20200301");
    EXPECT_EQ(stats.GetTier()->id, 2);
    // The third tier has another type, so tier 2 is the highest here.
    EXPECT_EQ(stats.GetNextTier(), nullptr);
    EXPECT_EQ(stats.GetPrevTier()->id, 1);
    player.Take(R"({"competitionInfo":{"upserted":[{"limit_day":"20200315","tier_grade":1}]}})");
    EXPECT_EQ(stats.GetPrevTier()->id, 1) << "no tier is below the first";
    EXPECT_EQ(stats.getPrev(), nullptr);
}

TEST_F(UserCompetitionStatsTest, LearnOfThePlaceInTheLobby) {
    player.Take(R"({"competitionInfo":{"upserted":[{"limit_day":"20200308"}]}})");
    // Places in the packet start at 0 and are stored from 1: 0 becomes 1, and 4 becomes 5.
    stats.DeserializeExtras(ParseJson(R"({"packet":{"rank":0,"prevWeekRank":4,"participantCnt":9,
        "rewardByTier":{"id":40},"prevWeekCompetitionInfo":{"limit_day":"20200301","point":5}}})"));
    EXPECT_TRUE(stats.HasReward());
    stats.DeserializeExtras(ParseJson(R"({"packet":{"prevWeekCompetitionInfo":
        {"limit_day":"20200301","point":6,"tier_grade":2}}})"));
    EXPECT_EQ(std::pair(stats.rank, stats.prevWeekRank), std::pair(1, 5))
        << "values that a reply leaves out stay";
    EXPECT_EQ(std::pair(stats.prevWeekPoint, stats.prevWeekTierGrade), std::pair(6, 2));
    EXPECT_EQ(stats.getPrev()->point, 5) << "a record that is known already stays";
    // Rewards don't stay like the places do: this packet names none, so none is left.
    EXPECT_FALSE(stats.HasReward());
}

TEST_F(UserCompetitionStatsTest, CountMatchesAndRewardPlaces) {
    stats.rank = 4;
    stats.participantCnt = 103;
    EXPECT_TRUE(stats.IsFirstSeason());
    EXPECT_EQ(stats.GetSeasonRankReward()->id, 3) << "the lowest reward counts before the first match";
    // The season "3" has no statistics of its own, so it isn't being played yet.
    player.Take(R"({"competitionInfo":{"upserted":[{"limit_day":"3"}]},
        "competitionStat":{"upserted":[{"win":30,"lose":20},{"win":1}]},
        "competitionStatSeason":{"upserted":[{"limit_day":"1","win":9},{"limit_day":"2","win":3,"lose":2}]}})");
    EXPECT_FALSE(stats.IsSeasonPlaying()) << "earlier seasons don't count";
    player.Take(R"({"competitionInfo":{"upserted":[{"limit_day":"2"}]}})");
    // Types 5 and 9 are wins and losses of the current season, 6 and 10 those of all time, taken
    // from the first record. Other types give 0.
    const std::pair<int, int> cases[] = {{5, 3}, {9, 2}, {6, 30}, {10, 20}, {4, 0}, {7, 0}, {1, 0}};
    for (const auto& [type, count] : cases)
        EXPECT_EQ(stats.GetStatCount(EnumData::CompetitionStatType{type}), count) << type;
    // Places 1 to 3 are rewarded by place, so place 4 goes by percentage and falls in the range 0
    // to 10. Reward 4 would cover it, but belongs to another ranking.
    EXPECT_EQ(stats.GetSeasonRankReward()->id, 2);
    // One place past the 3 fixed ones, divided by 103 - 3 - 1 = 99.
    EXPECT_FLOAT_EQ(stats.GetSeasonRankPercent(4, 103), 100.f / 99);
}
