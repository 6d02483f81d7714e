/*
 * Checks league, tier, season rewards and battle counts of a player's PvP records. The latest
 * season decides the league and points, and from these follow the tier and the ranking rewards
 * that apply. Rewards go by place for the best and by percentage for the others, so rank and
 * number of participants must be set before asking. The lobby packet adds the season before and
 * its rewards.
 */
#include "player/contests/user_pvp_stats.h"

#include <gmock/gmock.h>

#include "support/known_player.h"

namespace {

struct UserPvpStatsTest : testing::Test {
    KnownPlayer player{
        {"Leagues", "id:int\tleagueType:int\n5\t0\n6\t1\n7\t1\n"},
        {"Tiers",
         "id:int\ttype:int\ttier:int\tleagueId:int\tminPoint:int\tmaxPoint:int\n"
         "1\t0\t1\t7\t0\t99\n2\t0\t2\t7\t100\t199\n3\t2\t3\t7\t0\t999\n"},
        {"RankingRewards",
         "id:int\tleagueId:int\trankRangeType:int\tminVal:int\tmaxVal:int\tresultTimeBox:ints\n"
         "1\t7\t0\t1\t10\t8,9\n2\t7\t0\t11\t30\t\n3\t7\t1\t0\t10\t\n4\t7\t1\t11\t50\t\n"
         "5\t7\t1\t51\t100\t\n6\t6\t0\t1\t500\t\n"}};
    UserPvpStats& stats = *player.mine.pvpStats;
};

}  // namespace

TEST_F(UserPvpStatsTest, GoByTheLatestSeason) {
    EXPECT_EQ(stats.curLeagueId(), 6) << "the first league of the annihilation war";
    // Without a season there are no points, which lies in the first tier.
    EXPECT_EQ(stats.GetTier()->id, 1);
    player.Take(R"({"pvpInfo":{"upserted":[{"limit_day":"20200301","league_id":7,"point":99},
        {"limit_day":"20200308","league_id":7,"point":100,"reward_recieved":0}]}})");
    EXPECT_EQ(stats.getLatest()->limitDay, "20200308");
    // Ranges include both ends: 99 points would still be tier 1, and 100 is the first of tier 2.
    EXPECT_EQ(std::pair(stats.GetTier()->id, stats.GetPrevTier()->id), std::pair(2, 1));
    // Tier 3 is in the same league but has another type, so it is no step up.
    EXPECT_EQ(stats.GetNextTier(), nullptr);
    player.Take(R"({"pvpInfo":{"upserted":[]}})");
    EXPECT_EQ(stats.pvpInfos.size(), 2u);
    player.Take(R"({"pvpInfo":{"upserted":[{"limit_day":"20200315","league_id":7}]}})");
    EXPECT_EQ(stats.getPrev(), nullptr) << "each reply brings the whole list";
    EXPECT_EQ(stats.GetNextTier()->id, 2);
}

TEST_F(UserPvpStatsTest, LearnOfTheSeasonBeforeInTheLobby) {
    player.Take(R"({"pvpInfo":{"upserted":[{"limit_day":"20200308"}]}})");
    stats.DeserializeExtras(ParseJson(R"({"packet":{"rank":0,"prevSeasonRank":4,"participantCnt":9,
        "rewardByTier":{"id":40,"name":"금"},"rewardByRank":{"id":1,"reward0":77},
        "prevSeasonPvpInfo":{"limit_day":"20200301","point":5}}})"));
    EXPECT_EQ(std::pair(stats.rank, stats.prevSeasonRank), std::pair(1, 5));
    // The reply before listed a single season, so this one was added from the packet.
    EXPECT_EQ(stats.getPrev()->point, 5);
    EXPECT_TRUE(stats.HasPreviousSeasonReward());
    EXPECT_EQ(stats.previousTier->name, "금");
    // The packet gives just an id and one field; the time boxes 8 and 9 come from the row in
    // RankingRewards.
    EXPECT_EQ(stats.previousRankReward->resultTimeBox[1], 9);

    stats.DeserializeExtras(
        ParseJson(R"({"packet":{"prevSeasonPvpInfo":{"limit_day":"20200301","point":6}}})"));
    EXPECT_EQ(stats.rank, 1);
    EXPECT_EQ(stats.getPrev()->point, 5) << "a record that is known already stays";
    EXPECT_FALSE(stats.HasPreviousSeasonReward());
}

TEST_F(UserPvpStatsTest, CountBattles) {
    EXPECT_EQ(stats.GetStatCount(49), 0);
    player.Take(R"({"pvpStat":{"upserted":[{"attack_win":30}]},"pvpStatSeason":{"upserted":[
        {"attack_win":3,"attack_lose":4,"defense_win":2,"defense_lose":1},{"attack_win":9}]}})");
    // 37 and 41 are wins in attack and defence and 49 is their sum, 3 + 2. Likewise 69 and 73 are
    // losses, with 81 as 4 + 1. The second season record, with 9 wins, doesn't count.
    const std::pair<int, int> cases[] = {{37, 3}, {41, 2}, {49, 5}, {69, 4},
                                         {73, 1}, {81, 5}, {50, 0}, {0, 0}};
    for (const auto& [statType, count] : cases) EXPECT_EQ(stats.GetStatCount(statType), count) << statType;
    EXPECT_EQ(stats.pvpStat.winCount(), 30);
}

TEST_F(UserPvpStatsTest, RewardTheBestByPlaceAndTheOthersByPercentage) {
    // Sets both values that the reward depends on, so each call stands on its own.
    const auto rewardAt = [&](int rank) {
        stats.rank = rank;
        stats.participantCnt = 1030;
        return stats.GetSeasonRankReward()->id;
    };
    player.Take(R"({"pvpInfo":{"upserted":[{"limit_day":"20200301","league_id":7}]}})");
    EXPECT_EQ(rewardAt(1), 5) << "the lowest reward counts before the first battle";
    // A single lost battle is enough for the season to count as played.
    player.Take(R"({"pvpStatSeason":{"upserted":[{"attack_lose":1}]}})");
    EXPECT_EQ(rewardAt(5), 1);
    // Place 31 is the first after the 30 rewarded by place and falls in the lowest percentage
    // range. Reward 6 spans places up to 500 but belongs to league 6.
    EXPECT_EQ(rewardAt(31), 3);
    EXPECT_EQ(rewardAt(1030), 5);
    // One place past 30, divided by 1030 - 30 - 1 = 999.
    EXPECT_FLOAT_EQ(stats.GetSeasonRankPercent(31, 1030), 100.f / 999);
    // Places rewarded directly have no percentage.
    EXPECT_EQ(stats.GetSeasonRankPercent(10, 1030), 0);
}
