/*
 * Takes a player's common missions through counting, sending, notices and the change of day.
 * Events build up local counts above the server's record_value. StoreRequestValues notes what a
 * request carries, and clearUpdateInfo later takes just that amount off, so the store has to come
 * first. The tests also set the clock and the shared scene data, on which the daily reset and the
 * classic mode depend.
 */
#include "player/missions/user_common_missions.h"

#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "net/server_time.h"
#include "support/logged_in_player.h"

using enum EnumData::CommonMissionCheckType;

namespace {

// Keeps the order of the list, so a comparison also checks how the missions are sorted.
std::string Ids(const UserCommonMissions::List& missions) {
    std::string ids;
    for (const auto& mission : missions) ids += std::to_string(mission->missionId) + ' ';
    return ids;
}

// Takes out all notices that wait.
std::string Notices(UserCommonMissions& missions) {
    std::string ids;
    while (const int id = missions.GetNextNotice()) ids += std::to_string(id) + ' ';
    return ids;
}

}  // namespace

TEST(UserCommonMissions, CountWhatTheyAreAbout) {
    LoggedInPlayer player{{"CommonMissions",
                           "id:int\tcategory:int\tminRank:int\tmaxRank:int\tcheckType:int\tcheckVal:int\t"
                           "countVal:int\tenableClassic:int\tcountry:int\n"
                           "1\t1\t1\t99\t98\t10\t100\t1\t11111\n"  // enemies of a cost of 10 or more
                           "2\t1\t1\t99\t99\t10\t100\t1\t11111\n"  // enemies of a cost of 10 or less
                           "3\t1\t1\t99\t0\t7\t100\t1\t11111\n"    // a certain hero
                           "4\t1\t1\t99\t106\t0\t100\t0\t11111\n"  // any attack, not in the classic mode
                           "5\t3\t1\t99\t301\t0\t100\t1\t11111\n"  // of a relation between heroes
                           "6\t3\t1\t99\t301\t0\t100\t1\t11111\n"},
                          {"RelationLists", "id:int\tmission:ints\n1\t5\n2\t6\n"}};
    // Relation 1 has status 1 and relation 2 has status 2, which decides between missions 5 and 6
    // below. Mission 99 has no table row, and no case expects it to count.
    player.Take(R"({"unitRelations":{"upserted":[{"relation_id":1,"status":1},{"relation_id":2,"status":2}]},
        "commonMissions":{"upserted":[{"mission_id":1},{"mission_id":2},{"mission_id":3},{"mission_id":4},
            {"mission_id":5},{"mission_id":6},{"mission_id":99}]}})");
    UserCommonMissions& missions = *player.mine.commonMissions;
    // One event per case, with the ids of the missions it should count for. An empty mode is the
    // enum's zero value.
    const struct {
        EnumData::CommonMissionCheckType type;
        int value;
        EnumData::ScenarioModeLevel mode;
        std::vector<int> counted;
    } cases[] = {
        {DEFEAT_COST_OVER, 8, {}, {}},
        {DEFEAT_COST_OVER, 10, {}, {1}},
        {DEFEAT_COST_OVER, 12, {}, {1}},
        {DEFEAT_COST_LOWER, 8, {}, {2}},
        {DEFEAT_COST_LOWER, 12, {}, {}},
        {DEFEAT_UNIT, 7, {}, {3}},
        {DEFEAT_UNIT, 8, {}, {}},
        {DEFEAT_UNIT, 0, {}, {}},
        {DO_ATTACK, 0, {}, {4}},
        {DO_ATTACK, 5, {}, {}},
        {DO_ATTACK, 0, EnumData::ScenarioModeLevel::Classic, {}},
        {RELATION_PAY_GOODS, 0, {}, {5}},
    };
    for (const auto& each : cases) {
        // The scene data outlives a case, so the mode is set again on each pass. Otherwise the
        // classic mode would still hold for the relation case that comes after it.
        SceneDataPipe::instance().scenarioModeLevel = each.mode;
        missions.OnUpdateCommonMission(each.type, each.value, 1);
        std::vector<int> counted;
        // Holds only missions that have a count, so an event that fits none of them gives an empty
        // list.
        for (const auto& [id, count] : missions.counted()) counted.push_back(id);
        EXPECT_EQ(counted, each.counted) << ToInt(each.type) << " of " << each.value;
        // Lets the next case start from nothing. Clearing takes off only what was stored, so
        // without this line the counts would stay and show up in later cases.
        missions.StoreRequestValues();
        missions.clearUpdateInfo(counted);
        EXPECT_FALSE(missions.isUpdatableState());
    }
}

TEST(UserCommonMissions, CountUpToTheirTargetAndTellOnce) {
    LoggedInPlayer player{{"CommonMissions",
                           "id:int\tcategory:int\torder:int\tcheckType:int\tcountVal:int\tcountry:int\n"
                           "1\t1\t1\t106\t10\t11111\n"
                           "2\t0\t1\t107\t1\t11111\n"
                           "3\t0\t5\t119\t1\t11111\n"
                           "4\t4\t1\t119\t1\t11111\n"}};
    player.Take(R"({"commonMissions":{"upserted":[{"mission_id":1,"record_value":5},{"mission_id":2},
        {"mission_id":3},{"mission_id":4}]}})");
    UserCommonMissions& missions = *player.mine.commonMissions;
    const auto counted = [&](int id) { return missions.counted().Get(id).value; };

    // A count can also be told as a total.
    const std::pair<int, int> totals[] = {{4, 0}, {7, 2}, {6, 2}, {9, 4}};
    // Mission 1 has 5 on record, so a total of 7 counts 2. A total of 4 lies below the record and
    // counts 0, and the 6 after the 7 doesn't lower what was counted.
    for (const auto& [total, value] : totals) {
        missions.OnUpdateCommonMission(DO_ATTACK, 0, total, true);
        EXPECT_EQ(counted(1), value) << total;
    }
    // Counts that come while a request is on its way stay for the next.
    missions.StoreRequestValues();
    // The count of 4 is now noted as sent. With the record it makes 9 of 10, so there is nothing
    // to tell yet.
    EXPECT_EQ(Notices(missions), "");
    missions.OnUpdateCommonMission(DO_ATTACK, 0, 3);
    // Adds nothing, because the call before already brought the mission to 5 + 7 = 12 of 10.
    missions.OnUpdateCommonMission(DO_ATTACK, 0, 3);
    EXPECT_EQ(counted(1), 7);
    EXPECT_EQ(Notices(missions), "1 ");
    // Takes the stored 4 off the 7 and leaves the 3 that came later. The unknown id 99 is passed
    // over.
    missions.clearUpdateInfo({1, 99});
    EXPECT_EQ(counted(1), 3);

    // The epic mission waits for the reward of the one before; a season pass must have been bought.
    missions.OnUpdateCommonMission(DO_LEVELUP_UNIT, 0, 1);
    // Missions 3 and 4 both have a target of 1 and got 1, yet neither may be told.
    EXPECT_EQ(Notices(missions), "");
    player.Take(R"({"commonMissions":{"upserted":[{"mission_id":3,"record_value":1}]}})");
    // Mission 2 has the lower order and no reward yet, so it stays the current one although the
    // record of 3 is full.
    EXPECT_EQ(missions.GetEpicMission()->missionId, 2);
    EXPECT_FALSE(missions.IsCompleted(*missions[3]));
    missions.OnUpdateEpicMission(2);
    EXPECT_EQ(Notices(missions), "");
    player.Take(R"({"commonMissions":{"upserted":[{"mission_id":2,"reward_date":"2020-03-01 00:00:00"}]}})");
    missions.OnUpdateEpicMission(2);
    // The reward of mission 2 has opened the way for 3, and the two calls together give one
    // notice.
    missions.OnUpdateEpicMission(3);
    EXPECT_EQ(Notices(missions), "3 ");
    // The orders are 1 and 5, so the mission before is the next lower one present, not the one at
    // order minus 1.
    EXPECT_EQ(missions.GetPrevEpicMission(*missions[3]), missions[2]);
    EXPECT_EQ(missions.GetCompleteMissionsCount(), 1);
}

TEST(UserCommonMissions, OfADayBeginAnew) {
    LoggedInPlayer player{
        {"CommonMissions",
         "id:int\tcategory:int\torder:int\tminRank:int\tmaxRank:int\tcountVal:int\tcountry:int\n"
         "1\t2\t3\t1\t99\t5\t11111\n"
         "2\t2\t2\t90\t99\t5\t11111\n"  // not for the player's level
         "3\t4\t1\t1\t99\t5\t11111\n"   // new
         "4\t2\t1\t1\t99\t5\t11111\n"   // new
         "5\t2\t1\t1\t99\t5\t0\n"       // not in this country
         "6\t1\t1\t1\t99\t5\t11111\n"}};
    UserCommonMissions& missions = *player.mine.commonMissions;
    int updates = 0;
    missions.updateCallback.Add([&] { ++updates; });
    // Puts the clock on the day of the dates below, so the records count as today's.
    ServerTime::Set(*DateTime::Parse("2020-03-01 12:00:00"));
    player.Take(R"({"commonMissions":{"upserted":[
        {"mission_id":1,"record_value":5,"upd_date":"2020-03-01 11:00:00","reward_date":"2020-03-01 11:00:00"},
        {"mission_id":2,"record_value":5,"upd_date":"2020-03-01 11:00:00"},
        {"mission_id":6,"record_value":5,"upd_date":"2020-03-01 11:00:00"}]}})");
    EXPECT_EQ(missions.size(), 3) << "no mission was from another day";
    EXPECT_TRUE(missions[1]->AcceptedReward());
    EXPECT_EQ(missions.GetFinishedMissionCount(EnumData::CommonMissionType::DAILY, 0), 1);

    ServerTime::Set(*DateTime::Parse("2020-03-02 12:00:00"));
    // No reply came in between: a reward of March 1 stops counting by the clock alone.
    EXPECT_FALSE(missions[1]->AcceptedReward());
    // Forgets the updates so far, so that the 1 below stands for the two refreshes. The second
    // finds the day already begun and tells nobody.
    updates = 0;
    missions.RefreshDailyMissions();
    missions.RefreshDailyMissions();
    EXPECT_EQ(updates, 1);
    // Order 1 comes before order 3. Mission 2 is gone because its ranks start at 90, and 5 stays
    // out because its country is 0.
    EXPECT_EQ(Ids(missions.GetUserDailyMissions(false)), "4 1 ");
    EXPECT_EQ(Ids(missions.GetUserSeasonPassMissions(false)), "3 ");
    EXPECT_EQ(missions[1]->value, 0);
    EXPECT_EQ(missions[2], nullptr);
    // Category 1 isn't daily, so its value outlives the change of day.
    EXPECT_EQ(missions[6]->value, 5);
}

TEST(UserCommonMissions, AreAskedForWhenOneMayOpen) {
    LoggedInPlayer player{
        {"CommonMissions", "id:int\tcategory:int\tminRank:int\tmaxRank:int\n1\t1\t1\t99\n"}};
    UserCommonMissions& missions = *player.mine.commonMissions;
    int updates = 0;
    missions.updateCallback.Add([&] { ++updates; });
    // The answer has to be in place before the check asks for it. It reports a change, which is
    // what the callback is expected to pass on.
    player.replies["/commonMission/CheckTrigger"] = R"({"success":true,"changed":true})";
    missions.CheckAvailableCommonMission();
    // The reply comes in while the app steps, so the update can't be expected right after the
    // call.
    EXPECT_TRUE(player.app.StepUntil([&] { return updates == 1; }));
    EXPECT_FALSE(UserCommonMissions::CheckAvailableMission(EnumData::CommonMissionType::NORMAL, 99));
}
