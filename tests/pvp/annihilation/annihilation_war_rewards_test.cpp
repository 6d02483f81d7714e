// A season of the annihilation war ends: its rewards wait for the player, and come once.
#include "pvp/annihilation/annihilation_war_rewards.h"

#include "player/contests/user_pvp_stats.h"
#include "support/lord_at_home.h"

// Adds an address for this test to the game server. It gives the first season in the player's
// records a limit day, points and battles, so that the next answer about the standing treats it as
// over.
static const Serves test({{"/test/endSeason", [](Call& call) {
                               ServerRecords& seasons = call.player["pvpInfo"];
                               json::object& season = seasons.Change(seasons.begin()->first);
                               season["limit_day"] = "2020010500";
                               season["point"] = 1600;
                               season["battles"] = 3;
                           }}});

TEST_F(LordAtHome, TakesTheRewardOfTheSeasonBefore) {
    // The client learns from this reply alone that a season has ended, so it is asked again after
    // each change on the server.
    const auto askStanding = [&] { mine.pvpStats->DeserializeExtras(Ask("/pvp/getPvpInfo", {}).body()); };
    askStanding();
    EXPECT_FALSE(mine.pvpStats->HasPreviousSeasonReward());
    Ask("/test/endSeason", {});
    askStanding();
    ASSERT_TRUE(mine.pvpStats->HasPreviousSeasonReward());
    EXPECT_EQ(mine.pvpStats->prevSeasonRank, 1);

    PopupAnnihilationWarSeasonReward::Show();
    app.Step(30);
    app.SavePicture("war_season_reward");
    Press("PVPReward/Receive");
    ASSERT_TRUE(app.WaitUntil([&] { return !app.stage().Find("UI Root/PVPReward"); }));
    app.Step(30);
    app.SavePicture("war_season_received");
    // Asking once more shows that the server too counts the reward as taken, not just that the
    // popup has closed.
    askStanding();
    EXPECT_FALSE(mine.pvpStats->HasPreviousSeasonReward());
}
