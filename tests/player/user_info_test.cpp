/*
 * Checks how UserInfo turns account replies into levels, gauges, balances and tickets, and when it
 * sends a request of its own. Replies go in through the logged-in player and are read back through
 * the info object. Later replies are laid over earlier ones, and asking for tickets can itself
 * move the stored charge time, so the order of the checks matters.
 */
#include "player/user_info.h"

#include <gmock/gmock.h>

#include "net/server_time.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "support/logged_in_player.h"

using EnumData::GoodsType;

namespace {

struct UserInfoTest : testing::Test {
    LoggedInPlayer player;
    UserInfo& info = *player.mine.info;
};

}  // namespace

TEST_F(UserInfoTest, TakesOverTheAccount) {
    player.Take(R"({"user":{"user_id":"7","exp":250,"vip_point":600,"silver":"30","prevRank":0,"trace":4,
                            "attend_type":"return","user_status":"beginner","last_attend_date":"20200309",
                            "reg_date":"2020-03-09 01:02:03","upd_date":"2020-03-09 01:02:03"},
                    "auth":{"auth_id":"a7","nation_name":"강변","country_code":"KR"}})");
    EXPECT_EQ(info.level(), 2);
    // Level 2 begins at 100 here, so 250 in all leaves 150 on this level.
    EXPECT_EQ(info.expOnCurrentLevToShow(), 150);
    EXPECT_EQ(info.vipLevel(), 2);
    EXPECT_EQ(info.vipGaugeText(), "600/800");
    // 600 of 800 is exactly 0.75, which a float holds without rounding, so a plain comparison
    // works.
    EXPECT_EQ(info.vipGaugeFillAmount(), 0.75f);
    EXPECT_EQ(info.annihilationPrevRank, 1);
    EXPECT_EQ(info.attendType, EnumData::AttendType::ReturnAttend);
    EXPECT_EQ(info.userStatus, EnumData::UserStatus::NewbieUser);
    EXPECT_EQ(info.lastAttendDateAdd1Day().date(), *DateTime::Make(2020, 3, 10));

    // Silver, the name and the registration date outlive a reply that leaves them out, but a
    // missing upd_date falls back to MinValue. A previous rank of -1 or 0 ends up as 1.
    player.Take(R"({"user":{"food":5,"prevRank":-1}})");
    EXPECT_EQ(std::pair(info.silver(), info.food()), std::pair(30, 5));
    EXPECT_EQ(info.annihilationPrevRank, 1);
    EXPECT_EQ(info.nationName, "강변");
    EXPECT_EQ(info.regDate.year(), 2020);
    EXPECT_EQ(info.updDate, DateTime::MinValue);
}

TEST_F(UserInfoTest, KnowsWhatThePlayerCanPay) {
    info.exploit = 5;
    info.freeGold = 3;
    // Having exactly the price, 5 of 5, is enough. None can't be paid with even at a price of 0.
    // The two methods take different kinds of goods, and each throws for the kind that the other
    // accepts here.
    EXPECT_TRUE(info.CanUseGoods(GoodsType::Exploit, 5));
    EXPECT_FALSE(info.CanUseGoods(GoodsType::None, 0));
    EXPECT_EQ(info.GetOwnedGoods(GoodsType::FreeGold), 3);
    EXPECT_THROW(info.GetOwnedGoods(GoodsType::Exploit), std::invalid_argument);
    EXPECT_THROW(info.CanUseGoods(GoodsType::FreeGold, 1), std::invalid_argument);
}

TEST_F(UserInfoTest, GetsTicketsBackWithTime) {
    std::uint64_t& cooltime = AnnihilationWarManager::instance().matchInfo.ticketCooltimeMs;
    cooltime = 0;
    // Moves the server's clock to so many hours after a fixed midnight and returns that moment in
    // milliseconds, the unit of the charge time.
    const auto at = [](double hours) {
        ServerTime::Set(*DateTime::Make(2020, 3, 9) + TimeSpan::FromHours(hours));
        return static_cast<std::uint64_t>(ServerTime::GetNowUnixTime());
    };
    const std::uint64_t start = at(0);
    player.Take(R"({"user":{"annihilation_ticket":3,"anni_ticket_charged_time":)" + std::to_string(start) +
                "}}");
    at(2.5);
    EXPECT_EQ(info.annihilationTicket(), 3) << "the time for a ticket isn't known yet";
    cooltime = 3600 * 1000;
    // At one ticket an hour, 2.5 hours make two whole tickets, 3 + 2 = 5. The charge time moves on
    // by just these two hours and keeps the odd half hour. It must be checked before the next
    // call, which sets it to the present.
    EXPECT_EQ(info.annihilationTicket(), 5);
    EXPECT_EQ(info.anniTicketChargedTime, start + 2 * cooltime);
    EXPECT_EQ(info.time2nextTicketCharge(), TimeSpan());
    EXPECT_EQ(info.anniTicketChargedTime, at(2.5)) << "the time begins anew once all tickets are there";

    player.Take(R"({"user":{"annihilation_ticket":4}})");
    at(3);
    // The charge time still stands at 2.5 hours, so at 3 hours half of the hour is left.
    EXPECT_EQ(info.time2nextTicketCharge(), TimeSpan::FromMinutes(30));
    // The value lives in the manager's shared instance, so it is set back for the tests that
    // follow.
    cooltime = 0;
}

TEST_F(UserInfoTest, AsksForTheNoticesOfTheHighestLevels) {
    const SampleData levels = {
        {"LevelExps", "id:int\tuserNeedEXP:int\tuserExpSum:int\n98\t10\t0\n99\t10\t10\n100\t-1\t20\n"}};
    // The condition is never true, so StepUntil runs to its limit and gives a late request time to
    // arrive. Other requests are erased from player.heard itself, while those of this kind add up
    // from call to call.
    const auto asked = [&] {
        player.app.Step(20);
        player.app.StepUntil([] { return false; }, 200);
        std::erase_if(player.heard, [](const std::string& request) {
            return !request.starts_with("/user/checkNotiSettingByLevel");
        });
        return player.heard;
    };
    player.Take(R"({"user":{"exp":5},"auth":{"auth_id":"a7"}})");
    EXPECT_THAT(asked(), testing::IsEmpty());
    // By the sums in the table, 10 and 12 belong to level 99 and 20 to level 100. These three
    // replies together may cause just one request.
    player.Take(R"({"user":{"exp":10}})");
    player.Take(R"({"user":{"exp":12}})");
    player.Take(R"({"user":{"exp":20}})");
    EXPECT_THAT(asked(), testing::ElementsAre(testing::EndsWith(R"("auth_id":"a7"})")));
}
