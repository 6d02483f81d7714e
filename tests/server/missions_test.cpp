/*
 * Plays a client against a server held by the test application and checks how reported mission and
 * achievement values add up there. Requests go out over HttpRequest, and the expectations read the
 * client's own MyUserData, so they cover both the server's counting and the way its answers reach
 * the client. Days pass only when a test reaches into the server's World.
 */
#include <gtest/gtest.h>

#include "core/restart.h"
#include "net/http_request.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "sample_data.h"
#include "server/game_server.h"
#include "support/test_application.h"

namespace {

// The members are built before the constructor's body runs, so Login finds app running.
struct ServedMissions : testing::Test {
    ServedMissions() { Login(); }
    void Login() { EXPECT_TRUE(Ask("/user/login", {{"authID", std::string("20002")}})); }
    bool Tell(const char* path, const char* name, json::array rows) {
        return Ask(path, {{name, json::value(std::move(rows))}});
    }
    // The answer arrives through a callback that fills a local, so the method waits for it before
    // it reads success().
    bool Ask(const char* path, RequestArguments arguments) {
        Reply reply;
        HttpRequest::Send(path, arguments, [&](const Reply& answer) { reply = answer; });
        EXPECT_TRUE(app.WaitUntil([&] { return static_cast<bool>(reply); }));
        return reply.success();
    }
    const SampleData data;
    TestApplication app;
    MyUserData& mine = MyUserData::instance();
};

}  // namespace

TEST_F(ServedMissions, AddUpWhatClientsCount) {
    constexpr int defeats = 4910001, dayOfBattles = 4920001, vipLevel = 4900901;
    const auto& missions = *mine.commonMissions;
    ASSERT_TRUE(missions[defeats] && missions[dayOfBattles] && (*mine.achievements)[vipLevel]);
    const auto count = [&](int id, int value) {
        return Tell("/commonMission/UpdateCommonMission", "missions",
                    {json::object{{"missionId", id}, {"value", value}},
                     json::object{{"missionId", 1}, {"value", 1}}});
    };
    EXPECT_TRUE(count(defeats, 7));
    EXPECT_TRUE(count(defeats, 5));
    EXPECT_TRUE(count(defeats, -3)) << "a negative value counts nothing, and the others of its request count";
    EXPECT_EQ(missions[defeats]->value, 12);
    // 12 + 2'000'000'000 still fits in a 32-bit int, so this tries the target of 20 and not an
    // overflow.
    EXPECT_TRUE(count(defeats, 2'000'000'000));
    EXPECT_EQ(missions[defeats]->value, 20) << "the count ends at its target";

    EXPECT_TRUE(count(dayOfBattles, 2));
    // There is no new login here: the count of 2 has to give way when the next report comes in, or
    // the result would be 3.
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromDays(1)); });
    EXPECT_TRUE(count(dayOfBattles, 1));
    EXPECT_EQ(missions[dayOfBattles]->value, 1) << "each day begins anew";

    EXPECT_TRUE(Tell("/achievement/UpdateAchievement", "achievements",
                     {json::object{{"achievementId", vipLevel}, {"value", 3}}}));
    EXPECT_EQ((*mine.achievements)[vipLevel]->value, 3);
}

TEST_F(ServedMissions, OfTheDayBeginAnewInTheMorning) {
    constexpr int dayOfBattles = 4920001;
    EXPECT_TRUE(Tell("/commonMission/UpdateCommonMission", "missions",
                     {json::object{{"missionId", dayOfBattles}, {"value", 2}}}));
    app.server().Visit([&](World& world) {
        world.Find(mine.info->uid)->ChangeUser()["exp"] = 100'000;  // a lord's level counts at each login
        world.PassTime(TimeSpan::FromDays(1));
    });
    Steps<RestartStep>::Run(RestartStep::dropMyUserData);
    Login();
    // The user data was dropped and loaded again, so it is fetched through instance() and not
    // through mine, which was bound before.
    const UserCommonMissions& missions = *MyUserData::instance().commonMissions;
    ASSERT_TRUE(missions[dayOfBattles]);
    EXPECT_EQ(missions[dayOfBattles]->value, 0);
    EXPECT_TRUE(Ask("/user/getUserData", {}));
    EXPECT_EQ(missions[dayOfBattles]->value, 0) << "the server still has yesterday's count";
}
