/*
 * Feeds follow lists to UserFollowUsers and checks their order, how names from a separate list are
 * joined to them by id, and what a later reply changes.
 */
#include "player/user_follow_users.h"

#include <gmock/gmock.h>

TEST(UserFollowUsers, StandByDateAndLearnTheirDetailsApart) {
    UserFollowUsers users;
    int told = 0;
    users.deserializeCallback.Add([&] { ++told; });
    const auto take = [&](const char* myData) { users.Deserialize(ParseJson(myData)); };
    take(R"({"followUsers":{"upserted":[{"follow_user_id":5,"upd_date":"2020-03-02 00:00:00","deleted":1},
                                        {"follow_user_id":6,"upd_date":"2020-03-01 00:00:00"}]}})");
    // User 6 came second in the reply but has the earlier date, so it stands first.
    EXPECT_EQ((*users.begin())->followUserId, 6u);
    take(
        R"({"followUsers":{"upserted":[]},"followUserDetails":[{"uid":"5","nation_name":"강변"},{"uid":9}]})");
    EXPECT_EQ(users[5]->followUserName, "강변");
    EXPECT_EQ(told, 1) << "details raise no event";
    take(R"({"followUsers":{"upserted":[{"follow_user_id":5}]}})");
    EXPECT_FALSE(users[5]->deleted) << "a reply without \"deleted\" follows the player again";
}
