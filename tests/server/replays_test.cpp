/*
 * Keeps a finished match in a world on disk, opens the same folder as a second world and compares
 * what comes back with the match in memory.
 */
#include <gtest/gtest.h>

#include "server/contests/matches.h"
#include "support/temporary_folder.h"

TEST(Replays, OutlastTheServer) {
    const TemporaryFolder folder;
    MatchRooms::Match match;
    match.key = "match_14010001_10001_10002_20260301120000";
    match.battleId = 14010001;
    match.season = "2026030200";
    match.controls = {json::object{{"turnIdx", 3}, {"type", 1}}};
    match.randomList = {5, 7};
    match.likedBy = {10003};
    for (const std::size_t i : {0, 1}) {
        match.players[i].uid = 10001 + i;
        match.players[i].record = {{"uid", 10001 + i}, {"slot", i}, {"tierGrade", 2}};
        match.players[i].result = EnumData::MultiplayBattleResult{i == 0 ? 1 : 2};
        match.players[i].step = Multiplay::Step::Result;
    }
    // Only the first player gets these values, so a mix-up of the two slots on the way to disk and
    // back would show.
    match.players[0].isPaid = true;
    match.players[0].turn = 5;
    match.players[0].openRange = EnumData::UserInfoOpenRange::Guild;
    {
        // The inner scope closes this world after its commit and before the folder is opened
        // again, so the second one can only know what was written.
        World world(folder.path() / "world");
        MatchServer::Keep(world, match);
        MatchServer::Keep(world, match);  // a change writes the same record anew
        world.Commit();
    }
    World again(folder.path() / "world");
    const MatchRooms& rooms = MatchServer::RoomsIn(again);
    ASSERT_EQ(rooms.finished.size(), 1);
    const MatchRooms::Match& kept = rooms.finished.front();
    EXPECT_EQ(ToJson(MatchServer::RecordOf(kept)), ToJson(MatchServer::RecordOf(match)));
    EXPECT_EQ(kept.season, match.season);
    EXPECT_EQ(kept.likedBy, match.likedBy);
    for (const std::size_t i : {0, 1}) {
        EXPECT_EQ(kept.players[i].uid, match.players[i].uid);
        EXPECT_EQ(kept.players[i].isPaid, match.players[i].isPaid);
        EXPECT_EQ(kept.players[i].openRange, match.players[i].openRange);
        EXPECT_EQ(kept.players[i].turn, match.players[i].turn);
        // The test never sets startBattle, so it is expected to be true after loading and not
        // compared with match.
        EXPECT_TRUE(kept.players[i].startBattle) << "who was away can still close the match";
    }
}
