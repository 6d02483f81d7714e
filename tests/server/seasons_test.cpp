// Contests and rankings tell a player the same place.
#include "core/client_const.h"
#include "support/lord_at_home.h"

TEST_F(LordAtHome, StandsInRankingsWhereTheContestsSay) {
    const auto placeIn = [&](int ranking) {
        return Ask("/ranking/getRankInfo", {{"rankID", ranking}, {"targetId", mine.info->uid}})
            .body()
            .Get("myRankIdx", -1);
    };
    constexpr int leagueOfLords = 7300022;
    const int ofWar = Ask("/pvp/getPvpInfo", {}).packet().Get("rank", -1);
    EXPECT_GT(ofWar, 0) << "others stand higher";
    EXPECT_EQ(placeIn(leagueOfLords), ofWar);
    EXPECT_EQ(placeIn(ClientConst::AnnihilationWarRankingRewardsID), -1) << "this is the league of beginners";

    EXPECT_EQ(placeIn(ClientConst::RANK_COMPETITION), -1) << "the lord hasn't come yet";
    Ask("/competition/getCompetitionInfo", {{"registerNewSeason", true}});
    const int ofCompetition = Ask("/competition/getCompetitionStat", {}).packet().Get("rank", -1);
    EXPECT_GT(ofCompetition, 0);
    EXPECT_EQ(placeIn(ClientConst::RANK_COMPETITION), ofCompetition);
}
