/*
 * Checks boxes whose state depends on the player's clock: select boxes, whose count of refreshes
 * lasts for a day, and treasure boxes, which are closed until a date. Replies update the boxes by
 * their id, and the clock is then moved to see the answers change without a new reply. The last
 * test picks the boxes that matter for the next free opening.
 */
#include "player/goods/user_boxes.h"

#include <gtest/gtest.h>

#include "support/known_player.h"

TEST(UserSelectBoxes, CountHowOftenTheyWereDealtAnewToday) {
    KnownPlayer player{{"SelectBoxes", "id:int\trefreshcost:ints\n5\t0,50,100\n"},
                       {"CashShops", "id:int\tsaleCount:int\n6\t3\n"},
                       {"Items", "id:int\n30\n"}};
    player.Take(R"({"selectBoxes":{"upserted":[{"srl":1,"cashshop_id":6,"selectbox_id":5,"refresh_count":2,
        "refresh_last_date":"2020-03-09 23:00:00","selectbox_status":"Refresh","rewards":[{"itemID":30}]}]}})");
    // The box is fetched once and kept, since later replies change this same object.
    const auto box = player.mine.userSelectBoxes->GetBoxByCashShopId(6);
    player.SetTime("2020-03-09 23:59:59");
    // The count is the index into refreshcost: after two refreshes the cost is the entry at index
    // 2, which is 100.
    EXPECT_EQ(std::pair(box->refreshCount(), box->refreshCost()), std::pair(2, 100));
    player.SetTime("2020-03-10 00:00:00");
    // One second later a new day has begun, so the stored count of 2 reads as 0 and the cost is
    // the first entry again.
    EXPECT_EQ(std::pair(box->refreshCount(), box->refreshCost()), std::pair(0, 0));
    EXPECT_EQ(std::pair(box->maxRefreshCount(), box->maxPurchaseCount()), std::pair(3, 3));
    player.Take(R"({"selectBoxes":{"upserted":[{"srl":1,"selectbox_id":99}]}})");
    // Select box 99 has no row, so there is no cost to look up and -1 is returned.
    EXPECT_EQ(box->refreshCost(), -1);
    ASSERT_EQ(box->selectBoxRewards.size(), 1u) << "the rewards stay until a reply brings others";
    EXPECT_EQ(box->selectBoxRewards[0].count, 1);
}

TEST(UserTreasureBoxes, OpenWithTheirDay) {
    KnownPlayer player;
    player.Take(R"({"treasureBoxes":{"upserted":[{"box_id":1,"mileage":7,"unlock_date":"2020-03-09 18:00:00"},
        {"box_id":2,"unlock_date":"0000-00-00 00:00:00"}]}})");
    const UserTreasureBoxes& boxes = *player.mine.treasureBoxes;
    player.SetTime("2020-03-08 23:59:59");
    EXPECT_TRUE(boxes.IsOnCoolTime(1));
    player.SetTime("2020-03-09 00:00:01");
    // Only the day of unlock_date counts: the box is open just after midnight, although the date
    // says 18:00.
    EXPECT_FALSE(boxes.IsOnCoolTime(1));
    // A date of zeros means no waiting at all.
    EXPECT_FALSE(boxes.IsOnCoolTime(2));
    EXPECT_FALSE(boxes.IsOnCoolTime(3)) << "no such box exists";
    player.Take(R"({"treasureBoxes":{"upserted":[{"box_id":1}]}})");
    EXPECT_TRUE(boxes.IsOnCoolTime(1)) << "a reply without a date closes the box for ever";
    // Here a field left out of a reply is reset, so the mileage falls from 7 to 0. A select box
    // keeps its rewards in the same case.
    EXPECT_EQ(boxes[1]->mileage, 0);
}

TEST(UserTreasureBoxes, TellWhenTheNextOneOpensForNothing) {
    KnownPlayer player{{"BoxShops",
                        "id:int\tcoolTime:int\tneedLordRank:int\tcountry:int\n"
                        "1\t1\t1\t11111\n2\t1\t1\t11111\n3\t0\t1\t11111\n4\t1\t99\t11111"},
                       {"LevelExps", "id:int\tuserNeedEXP:int\tuserExpSum:int\n1\t-1\t0"}};
    player.Take(R"({"user":{"user_id":7},"treasureBoxes":{"upserted":[
        {"box_id":1,"unlock_date":"2020-03-12 18:00:00"},{"box_id":2,"unlock_date":"2020-03-10 18:00:00"},
        {"box_id":3,"unlock_date":"2020-03-09 18:00:00"}]}})");
    // Box 3 is left out for its coolTime of 0 and box 4 for its needLordRank of 99, which this
    // player doesn't reach.
    EXPECT_EQ(Util::GetTreasureBoxesAsCoolTime(), (std::vector{1, 2}));
    player.SetTime("2020-03-09 12:00:00");
    // The result is a moment and not a span: the earlier date of boxes 1 and 2. Box 3 would open
    // sooner, but it isn't among the candidates.
    EXPECT_EQ(Util::GetTreasureBoxRemainTime(), *DateTime::Parse("2020-03-10 18:00:00"));
    player.SetTime("2020-03-11 12:00:00");
    EXPECT_EQ(Util::GetTreasureBoxRemainTime(), DateTime::MinValue) << "one box is open";
}
