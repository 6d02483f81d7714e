/*
 * Checks when protection can be bought again, first as a bare rule with a fixed clock and a small
 * table, then through the popup with a player who pays. The rule joins the pause of a kind, in
 * hours, with the time of its last purchase. The popup shares that record of purchases with the
 * test, which is how the second attempt knows of the first.
 */
#include "commerce/shop/protect_offers.h"

#include <gtest/gtest.h>

#include "data/tables/towns.h"
#include "support/known_player.h"
#include "support/lord_at_home.h"

TEST(ProtectOffers, EachKindHasItsOwnPause) {
    constexpr int day = 1, threeDays = 2;
    const KnownPlayer player{{"Protects", "id:int\tcoolTime:int\n1\t48\n2\t144"}};
    ProtectPurchasedInfo purchased;
    purchased.Read(json::object{{"1", "2020-03-01 10:00:00"}});
    const struct {
        const char* now;
        int kind;
        bool canPurchase;
    } cases[] = {{"2020-03-03 10:00:00", day, false},
                 {"2020-03-03 10:00:01", day, true},
                 {"2020-03-01 10:00:00", threeDays, true}};
    for (const auto& [now, kind, canPurchase] : cases) {
        KnownPlayer::SetTime(now);
        EXPECT_EQ(CashShopProtectInfo(kind, purchased).canPurchaseNow(), canPurchase) << now;
    }
    // A kind without a purchase reads as the largest date and doesn't fail.
    EXPECT_EQ(purchased[99], DateTime::MaxValue);
    EXPECT_TRUE(CashShopProtectInfo(day, ProtectPurchasedInfo()).canPurchaseNow()) << "never bought";
}

TEST_F(LordAtHome, BuysProtectionOnceInAWhile) {
    const Protect& day = *Rows<Protect>()[1];
    const auto purchased = std::make_shared<ProtectPurchasedInfo>();
    const int gold = mine.info->gold;
    for (const char* const time : {"first", "again"}) {
        PopupBuyProtects::Show(day, purchased);
        Answer("2btn/btn_purchase");
        app.WaitUntil([] { return Util::GetInputState(); });
        // The same sum is expected in both rounds: the second attempt must neither take gold again
        // nor bring an error.
        EXPECT_EQ(mine.info->gold, gold - day.gold) << time;
        // Some time passes between the purchase and the check, so a full 24 hours can't be
        // expected.
        EXPECT_GT(mine.protectionDuration().totalHours(), 23) << time;
        EXPECT_FALSE(CashShopProtectInfo(day.id, *purchased).canPurchaseNow()) << time;
        app.Step(100);
    }
}
