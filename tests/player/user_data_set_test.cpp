/*
 * Checks the shared set of players: asking the server for another player's name, holding both
 * sides of a battle, and forgetting everything on a restart. The fixture logs in player 7, and Ask
 * notes each name that comes back, so a test can compare the names told with the requests the
 * server heard.
 */
#include "player/user_data_set.h"

#include <gmock/gmock.h>

#include "core/restart.h"
#include "player/contests/opponent_user_data.h"
#include "player/units/npc_data.h"
#include "support/logged_in_player.h"

using testing::ElementsAre;

namespace {

struct UserDataSetTest : testing::Test {
    UserDataSetTest() { player.Take(R"({"user":{"user_id":7},"auth":{"nation_name":"나"}})"); }
    void Ask(std::uint64_t uid) {
        players.GetUserInfoAsync(uid, [this](UserInfo& info) { told.push_back(info.nationName); });
    }

    LoggedInPlayer player;
    UserDataSet& players = UserDataSet::instance();
    std::vector<std::string> told;
};

}  // namespace

TEST_F(UserDataSetTest, AsksOnceForTheNamesOfOtherPlayers) {
    player.replies["/user/getUserInfo"] =
        R"({"success":true,"userID":"9","user":{"user_id":9,"exp":5},"auth":{"nation_name":"강변"}})";
    // The own name is told at once, before the app has taken a step.
    Ask(7);
    EXPECT_THAT(told, ElementsAre("나")) << "the player's own name is known";
    UserInfo& info = players.RegisterUserInfo(9);
    EXPECT_EQ(info.uid, 9u);
    Ask(9);
    // The first request is still under way, so this question has to wait for the same reply. Both
    // are then answered, which makes three names from one request.
    Ask(9);
    player.app.StepUntil([&] { return told.size() == 3; });
    EXPECT_EQ(player.heard.size(), 1u);
    EXPECT_THAT(told, ElementsAre("나", "강변", "강변"));
    // The reply fills the object registered earlier, so references to it stay valid and see the
    // name.
    EXPECT_EQ(info.nationName, "강변");
    EXPECT_EQ(UserData::Of(9), nullptr) << "a known name doesn't bring the player's data";
}

TEST_F(UserDataSetTest, AsksOnceForAnUnknownPlayer) {
    player.replies["/user/getUserInfo"] = R"({"success":true,"userID":9,"invalidID":true})";
    Ask(9);
    EXPECT_TRUE(player.app.StepUntil([&] { return player.heard.size() == 1; }));
    // Leaves time for the refusal to arrive. From then on the set knows that 9 is invalid, so the
    // second question sends nothing, and neither question is ever answered.
    player.app.Step(10);
    Ask(9);
    player.app.StepUntil([&] { return player.heard.size() > 1; }, 50);
    EXPECT_EQ(player.heard.size(), 1u);
    EXPECT_THAT(told, testing::IsEmpty());
}

TEST_F(UserDataSetTest, HoldsTheSidesOfABattle) {
    // Holding the old enemy keeps its memory in use, so a new one can't get the same address and
    // the comparison after Unregister is reliable.
    const std::shared_ptr<UserData> enemy = EnemyData::instance()->shared_from_this();
    EXPECT_EQ(EnemyData::instance(), enemy.get());
    EXPECT_EQ(UserData::Of(2), enemy.get());
    players.Unregister(*enemy);
    EXPECT_NE(EnemyData::instance(), enemy.get()) << "the enemy is a new object";

    // Id 3 is the one that the enemy's ally would have. Taking it for the opponent shows that the
    // ally isn't mistaken for this player.
    OpponentUserData::instance().Deserialize(ParseJson(R"({"user":{"user_id":3}})"));
    EXPECT_EQ(UserData::Of(3), &OpponentUserData::instance());
    EXPECT_EQ(EnemyAllyData::instance(), nullptr) << "a player has the ally's id";
    players.DestroyOpponentUserData();
    EXPECT_EQ(UserData::Of(3), nullptr);
}

TEST_F(UserDataSetTest, ARestartForgetsThePlayer) {
    // Runs just this step of the restart, which must empty the whole set along with the player's
    // own data.
    Steps<RestartStep>::Run(RestartStep::dropMyUserData);
    EXPECT_FALSE(MyUserData::hasInstance());
    EXPECT_TRUE(players.Set().empty());
}
