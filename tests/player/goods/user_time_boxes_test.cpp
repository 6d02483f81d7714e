/*
 * Plays server replies about time boxes to a player whose clock stands at noon, then checks which
 * boxes fill their slots, how long they stay shut and what opening one at once costs. The fixture
 * gives four boxes with dates close to that noon, and the tests move the clock or take more
 * replies to change them. The last two tests need none of the boxes: one writes a choice as the
 * server wants it, the other follows the rotation through its tables.
 */
#include "player/goods/user_time_boxes.h"

#include <gtest/gtest.h>

#include "data/tables/time_boxes.h"
#include "support/known_player.h"

namespace {

struct UserTimeBoxesTest : testing::Test {
    UserTimeBoxesTest() {
        player.SetTime("2020-03-09 12:00:00");
        player.Take(R"({"timeBoxes":{"upserted":[
            {"srl":1,"slot_index":2,"box_status":"Get","unlock_date":"2020-03-09 12:10:01","expire_date":"2020-03-09 11:00:00"},
            {"srl":2,"slot_index":200,"box_status":"Get","unlock_date":"2020-03-09 12:01:00"},
            {"srl":3,"slot_index":101,"box_status":"Get","expire_date":"2020-03-09 12:00:00"},
            {"srl":4,"slot_index":4,"box_status":"Decide"}]}})");
    }
    KnownPlayer player{{"TimeBoxOrders", "id:int\tboxId:int\n7\t70\n8\t80\n"},
                       {"TimeBoxes", "id:int\n70\n80\n"}};
    // Refers to an object inside player, so it must be declared after it: members are initialised
    // in the order of their declaration.
    const UserTimeBoxes& boxes = *player.mine.userTimeBoxes;
};

}  // namespace

TEST_F(UserTimeBoxesTest, StandInTheirSlots) {
    EXPECT_EQ(boxes.normalSlotCount(), 4);
    // Box 4 is at Decide and no longer fills its slot, which leaves box 1 as the one counted.
    EXPECT_EQ(boxes.GetNormalBoxCount(), 1) << "the fourth slot is free again";
    EXPECT_TRUE(boxes.GetBoxByIndex(2));
    EXPECT_FALSE(boxes.GetBoxByIndex(101)) << "the week's boxes go when they expire";
    player.Take(
        R"({"timeBoxes":{"upserted":[{"srl":3,"box_status":"Open","expire_date":"2020-03-09 12:00:00"}]}})");
    EXPECT_TRUE(boxes.GetBoxByIndex(101)) << "its rewards wait for the player's choice";
}

TEST_F(UserTimeBoxesTest, OpenAfterATimeOrForGold) {
    EXPECT_EQ(boxes.GetShortestRemainTime(false), TimeSpan::FromMinutes(1));
    EXPECT_EQ(boxes.GetShortestRemainTime(true), std::nullopt) << "the other box has expired";
    // The missing expire_date clears the old one, but the missing unlock_date doesn't: 12:10:01
    // stays, 601 seconds from noon.
    player.Take(R"({"timeBoxes":{"upserted":[{"srl":1}]}})");
    EXPECT_EQ(boxes.GetShortestRemainTime(true), TimeSpan::FromSeconds(601))
        << "a reply without a date keeps the box from expiring";

    const auto& box = boxes[1];
    // Each minute begun costs 5: 601 seconds make eleven minutes and 55, 600 make ten and 50, and
    // the last 30 seconds still cost 5.
    const std::pair<const char*, int> cases[] = {{"2020-03-09 12:00:00", 55},
                                                 {"2020-03-09 12:00:01", 50},
                                                 {"2020-03-09 12:09:31", 5},
                                                 {"2020-03-09 12:10:01", 0}};
    for (const auto& [now, cost] : cases) {
        player.SetTime(now);
        EXPECT_EQ(box->GetCostOfImmediateOpen(), cost) << now;
    }
    EXPECT_TRUE(box->canOpenNow());
    EXPECT_FALSE(boxes[4]->canOpenNow());
    EXPECT_EQ(boxes.GetShortestRemainTime(true), TimeSpan());
}

TEST_F(UserTimeBoxesTest, TellTheServerWhatWasChosen) {
    // Goods win over an item: the first choice names both, and its itemId isn't sent. cardTier is
    // written even when it is 0.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"goodsType":"Food","goodsValue":"5","itemId":9})",
         R"({"goodsType":1,"goodsValue":5,"cardTier":0})"},
        {R"({"itemId":3001,"itemAmount":2,"cardTier":4})", R"({"itemId":3001,"itemAmount":2,"cardTier":4})"},
        {"{}", R"({"cardTier":0})"}};
    for (const auto& [told, sent] : cases) {
        TimeBoxDecide choice;
        choice.Read(ParseJson(told));
        JsonWriter writer;
        writer.Write(choice);
        EXPECT_EQ(writer.text(), sent);
    }
}

TEST_F(UserTimeBoxesTest, ComeInTurnFromCompetitions) {
    const UserRotationTimeBoxes& rotation = *player.mine.userRotationTimeBoxes;
    EXPECT_EQ(rotation.GetRotationTimeBoxPdata()->id, 70) << "the rotation begins with the first box";
    player.Take(R"({"timeBoxRotation":{"upserted":[{"srl":1,"competition_next_order_id":8}]}})");
    EXPECT_EQ(rotation.GetRotationTimeBoxPdata()->id, 80);
}
