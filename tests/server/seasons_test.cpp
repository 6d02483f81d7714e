// Contests, rankings and profiles tell a player the same, this week and the next.
#include "server/contests/seasons.h"
#include "core/client_const.h"
#include "data/kinds.h"
#include "server/game_server.h"
#include "server/land/towns.h"
#include "support/lord_at_home.h"

namespace {

// Questions go through Ask, as a client sends them, while Visit reaches into the server's world to
// prepare what no request would bring about so quickly.
struct Seasons : LordAtHome {
    // Places count from 0, so the leader has 0. A missing member reads as -1, which the tests take
    // for "not in this ranking".
    int PlaceIn(int ranking, const char* member = "myRankIdx") {
        return Ask("/ranking/getRankInfo", {{"rankID", ranking}, {"targetId", mine.info->uid}})
            .body()
            .Get(member, -1);
    }
    json::value Profile(const char* path, const char* member) {
        return Ask(path, {{"search_user_id", mine.info->uid}}).body().Nested(member);
    }
    // Seven days cross exactly one turn of the week, on whatever weekday the test runs, so this
    // week's place becomes the previous one.
    void PassWeek() {
        app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromDays(7)); });
    }
};

}  // namespace

TEST_F(Seasons, TellOnePlaceInContestsAndRankings) {
    constexpr int leagueOfLords = 7300022;
    app.server().Visit([&](World& world) {  // others with the points with which the lord begins
        // Both rivals get a record in the lord's own league of the war and in league 0 of the
        // competition, or they wouldn't stand in the same list as he.
        for (const std::uint64_t other : {1001u, 1002u})
            for (const auto& [seasons, league] :
                 {std::pair(annihilationSeasons, LeagueOf(world.Of(mine.info->uid))),
                  {competitionSeasons, 0}})
                world.Of(other)[seasons].Add(
                    {{"limit_day", SeasonNow(world)}, {"league_id", league}, {"point", firstPoints}});
    });
    // With equal points the lord comes after others. An index above 0 can't be mistaken for a
    // default, and a missing rank gives -1 and fails the check below.
    const int ofWar = Ask("/pvp/getPvpInfo", {}).packet().Get("rank", -1);
    EXPECT_GT(ofWar, 0) << "others stand higher";
    EXPECT_EQ(PlaceIn(leagueOfLords), ofWar);
    EXPECT_EQ(PlaceIn(ClientConst::AnnihilationWarRankingRewardsID), -1) << "this is the league of beginners";

    EXPECT_EQ(PlaceIn(ClientConst::RANK_COMPETITION), -1) << "the lord hasn't come yet";
    // Registering for the season is what puts the lord into the ranking. The line before relies on
    // its not having happened yet.
    Ask("/competition/getCompetitionInfo", {{"registerNewSeason", true}});
    const int ofCompetition = Ask("/competition/getCompetitionStat", {}).packet().Get("rank", -1);
    EXPECT_GT(ofCompetition, 0);
    EXPECT_EQ(PlaceIn(ClientConst::RANK_COMPETITION), ofCompetition);

    PassWeek();
    EXPECT_EQ(PlaceIn(ClientConst::RANK_COMPETITION), -1);
    EXPECT_EQ(PlaceIn(ClientConst::RANK_COMPETITION, "prevMyRankIdx"), ofCompetition);
    const json::value profile = Profile("/user/getUserDefaultInfo", "default_info");
    const JsonObject record = JsonObject(profile).Object("competition_record");
    EXPECT_EQ(record.Get("rank", -1), 0);
    // The profile counts from 1 and has 0 for "no rank this week": index 2 in the ranking is a
    // best rank of 3 here.
    EXPECT_EQ(record.Get("best_rank", -1), ofCompetition + 1);
}

TEST_F(Seasons, RankLordsByWhatEachRankingIsAbout) {
    for (const int ranking : {ClientConst::RANK_SHAM, ClientConst::RANK_SIEGE, ClientConst::RANK_DEFENSE})
        EXPECT_EQ(PlaceIn(ranking), -1) << "experience and fame count nowhere";
    app.server().Visit([&](World& world) {
        for (int i = 0; i < 20; ++i)
            CountForRanking(world, world.Of(mine.info->uid), ClientConst::RANK_SIEGE);
    });
    // Before the twenty counts the lord had no place. Now he leads, with index 0, and still has no
    // place in the week before.
    EXPECT_EQ(PlaceIn(ClientConst::RANK_SIEGE), 0);
    EXPECT_EQ(PlaceIn(ClientConst::RANK_SIEGE, "prevMyRankIdx"), -1);
    PassWeek();
    EXPECT_EQ(PlaceIn(ClientConst::RANK_SIEGE), -1);
    EXPECT_EQ(PlaceIn(ClientConst::RANK_SIEGE, "prevMyRankIdx"), 0);
    // The second week without a count leaves the previous place empty, too: 0 after the first
    // week, -1 after this one.
    PassWeek();
    EXPECT_EQ(PlaceIn(ClientConst::RANK_SIEGE, "prevMyRankIdx"), -1);

    // Each contest has its own best players.
    Ask("/competition/getCompetitionInfo", {{"registerNewSeason", true}});
    app.server().Visit([&](World& world) {
        ServerRecords& seasons = world.Of(mine.info->uid)[competitionSeasons];
        // Only the record of the competition gets the points, so the lord leads his guild there
        // and not in the war.
        seasons.Change(seasons.begin()->first)["point"] = 9000;
    });
    const auto bestOfGuild = [&](const char* path) {
        const Reply reply = Ask(path, {{"targetId", 0}});
        const JsonObject guild = reply.packet().Object("myRank");
        // Ranks count from 1 here. The default 0 fails both checks below if the member is missing.
        return JsonObject(guild.Array("topRankers").at(0)).Get("rank", 0);
    };
    EXPECT_EQ(bestOfGuild("/competition/getGuildRanker"), 1);
    EXPECT_GT(bestOfGuild("/pvp/getGuildRanker"), 1);
}

// Each player has a season of his own, which begins when he comes.
TEST_F(Seasons, OfTheWorldBossEndForWhoStaysAway) {
    Ask("/worldboss/getWorldbossInfo", {});
    // Change needs a record that is there already, so the boss must be asked for first.
    app.server().Visit(
        [&](World& world) { world.Of(mine.info->uid)["_worldBossMine"].Change(1)["max_damage"] = 500; });
    const auto places = [&] {
        return std::pair(PlaceIn(Ids::worldBossRanking), PlaceIn(Ids::worldBossRanking, "prevMyRankIdx"));
    };
    EXPECT_EQ(places(), std::pair(0, -1));
    // After 31 days the finished season is the previous one, with place 0. After 62 days it is no
    // longer the previous one either, hence -1.
    for (const int former : {0, -1}) {
        app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromDays(31)); });
        EXPECT_EQ(places(), std::pair(-1, former));
    }
}

TEST_F(Seasons, LeaveTheBestGateAndThisWeeksMatchesInTheProfile) {
    Ask("/competition/getCompetitionInfo", {{"registerNewSeason", true}});
    app.server().Visit([&](World& world) {
        world.Of(mine.info->uid)["competitionStatSeason"].Add({{"limit_day", SeasonNow(world)}, {"win", 3}});
    });
    const auto wins = [&] {
        const json::value maps = Profile("/user/getUserPvpMapStatInfo", "pvp_map_info");
        return JsonObject(maps).Object("competition_info").Object("week").Get("win", -1);
    };
    EXPECT_EQ(wins(), 3);
    constexpr int gate = 6400001;
    Ask("/thousandbattle/getinfo", {});
    Ask("/thousandbattle/start", {{"battle_id", gate}, {"unit_srl", std::string("[1]")}});
    EXPECT_TRUE(Ask("/thousandbattle/end", {{"battle_id", gate}, {"isWin", true}}).success());
    for (int week = 0; week < 2; ++week) {
        PassWeek();
        Ask("/thousandbattle/getinfo", {});
    }
    // The wins of the week start again at 0, and -1 would mean that the member is gone. The best
    // gate below outlasts both weeks.
    EXPECT_EQ(wins(), 0);
    const json::value nation = Profile("/user/getUserNationInfo", "nation_info");
    EXPECT_EQ(JsonObject(nation).Object("thousand").Get("best", 0), 1);
}
