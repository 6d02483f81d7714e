/*
 * Checks the subscriptions a reply brings, each with the moment it ends. The reply names products
 * only; the type of a subscription is found through the type of its row in CashShops. Whether one
 * is active is then judged against the player's clock.
 */
#include "player/goods/user_subscriptions.h"

#include <gtest/gtest.h>

#include "support/known_player.h"

TEST(UserSubScriptions, RunUntilTheyEnd) {
    using enum EnumData::SubScriptionType;
    // The types 7, 8 and 6 stand for Energy_Day_31, Instance_31 and FastForward_Day_31.
    const KnownPlayer player{{"CashShops", "id:int\ttype:int\n11\t7\n12\t8\n13\t6"}};
    UserSubScriptions& subscriptions = *player.mine.subScriptions;
    player.SetTime("2020-03-09 12:00:00");
    subscriptions.Deserialize(ParseJson(R"({"success":true,"packet":{"subscriptions":[
        {"pdID":"11","subsFinishTime":"2020-03-09 11:59:59"},{"pdID":12,"subsFinishTime":"2020-03-09 12:00:00"}]}})"));
    EXPECT_FALSE(subscriptions.ActiveSelf(Energy_Day_31));
    // The time left isn't cut at zero: a subscription that ended a second ago gives minus one
    // second.
    EXPECT_EQ(subscriptions.RemainTime(Energy_Day_31), -TimeSpan::FromSeconds(1));
    EXPECT_TRUE(subscriptions.ActiveSelf(Instance_31)) << "the subscription lasts to its last moment";
    // The fixed answer is minus one hour, one minute and one second, so it reads as ended too.
    EXPECT_EQ(subscriptions.RemainTime(FastForward_Day_31), -TimeSpan::FromSeconds(3661))
        << "the player never had that subscription";
    // Instance_31 is active at this moment, and the bonus depends on the kind of event as well.
    EXPECT_EQ(subscriptions.GetInstanceBonus(EnumData::EventType::Special), 2);
    EXPECT_EQ(subscriptions.GetInstanceBonus(EnumData::EventType::Limited), 1);

    subscriptions.Deserialize(ParseJson(R"({"success":false,"packet":{"subscriptions":[]}})"));
    EXPECT_EQ(subscriptions.GetCashShopId(Instance_31), 12) << "a failed reply changes nothing";
}
