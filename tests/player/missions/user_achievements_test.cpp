/*
 * Feeds game events and server replies to a player's achievements and checks what is counted and
 * what is told. The server's record_value is the base, and events build a local count on top of
 * it, which counted() gives without the base. Reaching a target puts the achievement's id into a
 * queue of notices that GetNextNotice empties one by one.
 */
#include "player/missions/user_achievements.h"

#include <gtest/gtest.h>

#include "support/known_player.h"

using enum EnumData::AchievementCheckType;

namespace {

constexpr const char* columns =
    "id:int\tgroup:int\tcategory:int\tcheckType:int\tcheckVal:int\tcountVal:int\tshowToast:int\tcountry:"
    "int\n";

// Empties the queue until an id of 0 says that nothing waits, so a second call lists only what was
// told since the first.
std::string Notices(UserAchievements& achievements) {
    std::string ids;
    while (const int id = achievements.GetNextNotice()) ids += std::to_string(id) + ' ';
    return ids;
}

}  // namespace

TEST(UserAchievements, CountStepsUpToTheLastTarget) {
    KnownPlayer player{{"Achievements", std::string(columns) +
                                            "1\t1\t1\t106\t0\t10\t1\t11111\n"
                                            "2\t1\t1\t106\t0\t100\t1\t11111\n"
                                            "3\t3\t1\t106\t0\t10\t0\t11111\n"     // without a notice
                                            "4\t4\t1\t106\t0\t10\t1\t0\n"         // not in this country
                                            "5\t5\t1\t194\t3\t10\t1\t11111\n"     // 3 lost heroes or fewer
                                            "6\t6\t1\t196\t3\t10\t1\t11111\n"}};  // 3 turns or more
    player.Take(R"({"achievements":{"upserted":[{"srl":1,"ach_id":1,"record_value":4},{"srl":2,"ach_id":2},
        {"srl":3,"ach_id":3,"record_value":9},{"srl":4,"ach_id":4},{"srl":5,"ach_id":5},{"srl":6,"ach_id":6},
        {"srl":7,"ach_id":99}]}})");
    UserAchievements& achievements = *player.mine.achievements;
    const auto counted = [&](int id) { return achievements.counted().Get(id).value; };
    const engine::LogCapture log;  // the platform has no achievements yet
    // Achievement 1 stands at 4 + 5 = 9 of 10, one short of a notice. Achievement 3 gets to 9 + 5
    // = 14 of 10, but its showToast of 0 keeps it silent.
    achievements.OnUpdateAchievement(DO_ATTACK, 0, 5);
    EXPECT_EQ(Notices(achievements), "");
    achievements.OnUpdateAchievement(DO_ATTACK, 0, 1);
    // Counts on past 10 because group 1 has another target at 100. The call before already reached
    // 10, so achievement 1 is told just once.
    achievements.OnUpdateAchievement(DO_ATTACK, 0, 50);
    EXPECT_EQ(Notices(achievements), "1 ");
    EXPECT_EQ(counted(1), 56);
    EXPECT_EQ(counted(2), 56);
    EXPECT_EQ(counted(3), 5) << "the count ends once its only target is reached";
    EXPECT_EQ(counted(4), 0);
    // With true the amount is a total that includes the record: 80 - 4 = 76 for achievement 1 and
    // 80 - 0 = 80 for achievement 2.
    achievements.OnUpdateAchievement(DO_ATTACK, 0, 80, true);
    EXPECT_EQ(counted(1), 76) << "the count runs on to the last target of the group";

    // A checkVal of 3 is an upper bound for the first type and a lower bound for the second, so
    // one call of each pair counts: the 2 for achievement 5, the 4 for achievement 6.
    achievements.OnUpdateAchievement(COMPETITION_UNIT_SAVE_VICTORY, 2, 1);
    achievements.OnUpdateAchievement(COMPETITION_UNIT_SAVE_VICTORY, 4, 1);
    achievements.OnUpdateAchievement(COMPETITION_TURN_COUNT_VICTORY, 2, 1);
    achievements.OnUpdateAchievement(COMPETITION_TURN_COUNT_VICTORY, 4, 1);
    EXPECT_EQ(counted(5), 1);
    EXPECT_EQ(counted(6), 1);

    // Brings only a reward date, and the local count stays. The next attack then moves achievement
    // 2 alone, from 80 to 81.
    player.Take(R"({"achievements":{"upserted":[{"ach_id":1,"reward_date":"2020-03-01 00:00:00"}]}})");
    achievements.OnUpdateAchievement(DO_ATTACK, 0, 1);
    EXPECT_EQ(counted(1), 76) << "an achievement whose reward was taken doesn't count on";
    EXPECT_EQ(counted(2), 81);
}

TEST(UserAchievements, AreToldWhenAReplyCompletesThem) {
    KnownPlayer player{{"Achievements", std::string(columns) +
                                            "1\t1\t10\t0\t0\t10\t1\t11111\n2\t2\t1\t0\t0\t10\t1\t11111\n"}};
    UserAchievements& achievements = *player.mine.achievements;
    player.Take(R"({"achievements":{"upserted":[{"srl":1,"ach_id":1,"record_value":10},
        {"srl":2,"ach_id":2,"record_value":8}]}})");
    EXPECT_EQ(Notices(achievements), "") << "achievements that were complete at the login are not told";
    // Achievement 2 goes from 8 to 12 and crosses its target of 10, while 1 was there already. The
    // 15 that follows is no second crossing, so one notice waits.
    player.Take(
        R"({"achievements":{"upserted":[{"ach_id":1,"record_value":12},{"ach_id":2,"record_value":12}]}})");
    player.Take(R"({"achievements":{"upserted":[{"ach_id":2,"record_value":15}]}})");
    EXPECT_EQ(Notices(achievements), "2 ");
    // Both achievements are complete, but the one of category 10 is counted apart from the other.
    EXPECT_EQ(achievements.GetFinishedVipAchievementCount(), 1);
    EXPECT_EQ(achievements.GetFinishedAchievementsCount(), 1);
}

TEST(UserAchievements, OfNewPlayersCountTowardsTheOneThatAsksForAll) {
    KnownPlayer player{{"Achievements", std::string(columns) +
                                            "1\t1\t4\t999\t0\t3\t1\t11111\n"
                                            "2\t2\t4\t119\t0\t2\t1\t11111\n"
                                            "3\t3\t4\t120\t0\t2\t1\t11111\n"
                                            "4\t4\t4\t121\t0\t2\t1\t11111\n"
                                            "5\t5\t5\t119\t0\t2\t1\t11111\n"}};  // for players who return
    player.Take(R"({"user":{"user_id":7,"user_status":"newbie"},"achievements":{"upserted":[
        {"srl":1,"ach_id":1,"record_value":1},{"srl":2,"ach_id":2},{"srl":3,"ach_id":3,"record_value":2},
        {"srl":4,"ach_id":4,"reward_date":"2020-03-01 00:00:00"},{"srl":5,"ach_id":5}]}})");
    UserAchievements& achievements = *player.mine.achievements;
    const engine::LogCapture log;
    // Completes achievement 2 with 2 of 2. Achievement 3 is complete by its record and 4 by its
    // reward date, which makes three.
    achievements.OnUpdateAchievement(DO_LEVELUP_UNIT, 0, 2);
    // Three complete achievements less the recorded 1 leave a count of 2.
    EXPECT_EQ(achievements.counted().Get(1).value, 2);
    // Has the same check type as achievement 2, but its category doesn't apply to a newbie.
    EXPECT_EQ(achievements.counted().Get(5).value, 0);
}
