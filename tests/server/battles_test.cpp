#include <gtest/gtest.h>

#include "net/http_request.h"
#include "player/goods/goods.h"
#include "sample_data.h"
#include "support/test_application.h"

using EnumData::GoodsType;

namespace {

struct ServedBattles : testing::Test {
    ServedBattles() {
        HttpRequest::Send("/user/login", {{"authID", std::string("20002")}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
    }
    Reply Ask(const char* path, RequestArguments arguments) {
        Reply reply;
        HttpRequest::Send(path, arguments, [&](const Reply& answer) { reply = answer; });
        EXPECT_TRUE(app.WaitUntil([&] { return static_cast<bool>(reply); }));
        return reply;
    }
    // How much the request took from the player's goods; negative when the server refused it.
    int Pay(GoodsType type, const char* path, RequestArguments arguments) {
        const int before = Util::GetOwnedGoods(type);
        const Reply reply = Ask(path, std::move(arguments));
        const int paid = before - Util::GetOwnedGoods(type);
        if (!reply.success()) return paid == 0 ? -1 : -2;
        EXPECT_EQ(reply.packet().Get("cost", 0), paid);
        return paid;
    }
    const SampleData data;
    TestApplication app;
};

}  // namespace

TEST_F(ServedBattles, UndoingAndMoreTurnsMustBePaid) {
    const auto undo = [&](int count) {
        return Pay(GoodsType::Food, "/battle/payUndoCost", {{"undoType", "1"}, {"count", count}});
    };
    undo(20);  // uses up what is free today
    const int one = undo(1);
    EXPECT_GT(one, 0);
    EXPECT_EQ(undo(3), 3 * one);
    for (const int count : {0, -5, 2'000'000'000}) EXPECT_EQ(undo(count), -1) << count;

    const auto turns = [&](int count) {
        return Pay(GoodsType::Gold, "/battle/payExtendingTurnCost", {{"count", count}});
    };
    EXPECT_GT(turns(1), 0);
    EXPECT_EQ(turns(-1), -1);
    for (const auto& [turnsLeft, cashShopId] : {std::pair(-9, 0), {9, 1}})
        EXPECT_EQ(Pay(GoodsType::Gold, "/goods/PayBattleFastForward",
                      {{"remainTurn", turnsLeft}, {"remainEnemy", 9}, {"cashshop_id", cashShopId}}),
                  -1)
            << "the player has no subscription";
}

TEST_F(ServedBattles, AScriptsRewardIsGivenOnce) {
    const auto give = [&](int flag) {
        return Ask("/item/giveItemInScenario", {{"rewardId", 6500002}, {"rewardType", 0}, {"saveFlag", flag}})
            .success();
    };
    EXPECT_FALSE(give(0)) << "a reward needs a flag that remembers it";
    EXPECT_TRUE(give(3001));
    EXPECT_FALSE(give(3001));
}

TEST_F(ServedBattles, ASiegeMeetsOnlyTheOpponentFoundForTheTown) {
    constexpr int village = 4500006;
    const auto isGiven = [&](std::uint64_t opponent) {
        return Ask("/strategy/getOpponent", {{"townId", village}, {"targetUserId", opponent}}).success();
    };
    const Reply found = Ask("/strategy/findOpponent", {{"townId", village}, {"renew", false}});
    const auto opponent =
        found.packet().Object("myData").Object("matchUp").Get("opponentId", std::uint64_t{0});
    EXPECT_TRUE(isGiven(opponent));
    for (const std::uint64_t other : {opponent + 1, std::uint64_t{0}, std::uint64_t{20002}})
        EXPECT_FALSE(isGiven(other)) << other;
}

TEST_F(ServedBattles, UnknownBuildingsCantBeUpgraded) {
    for (const char* const building : {"377", "-1", "Palace", ""}) {
        EXPECT_FALSE(
            Ask("/town/upgradeBuilding", {{"townid", 4500001}, {"buildingType", std::string(building)}})
                .success())
            << building;
    }
}
