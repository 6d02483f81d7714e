/*
 * Checks the player's collection of items, keyed by serial number, where several piles may hold
 * the same item id. Replies add and update piles, battles use them up, and marks tell which of
 * them are new to the player. Enhancements arrive in a list of their own and are joined to items
 * that are already there.
 */
#include "player/goods/user_items.h"

#include <gmock/gmock.h>

#include "player/user_options.h"
#include "sample_data.h"
#include "support/test_application.h"

namespace {

struct UserItemsTest : testing::Test {
    // The body runs after all members are built, so the tables and the application are ready when
    // this first reply is read.
    UserItemsTest() {
        Take(R"({"items":{"upserted":[{"srl":1,"item_id":5,"amount":1},{"srl":2,"item_id":5,"amount":4},
                                      {"srl":3,"item_id":6,"amount":1}]}})");
    }
    void Take(const std::string& myData) { items.Deserialize(ParseJson(myData)); }

    // Item 5 is of type 40, the one type that ItemLockers lists; items 6 and 7 are of type 1.
    const SampleData data = {{"Items",
                              "id:int\tslot:int\titemType:int\ttresureType:int\ttier:int\tpassive:ints\n"
                              "5\t10\t40\t0\t1\t\n6\t4\t1\t2\t7\t100,200\n7\t1\t1\t0\t1\t200\n"},
                             {"ItemLockers", "id:int\titemtype:int\n1\t40\n"}};
    TestApplication app;
    UserItems items;
};

}  // namespace

TEST_F(UserItemsTest, CountAndFindById) {
    // The amounts of both piles are added: 1 + 4.
    EXPECT_EQ(items.GetItemCount(5), 5);
    EXPECT_EQ(items.GetItem(5), items[2]) << "the last pile counts";
    EXPECT_FALSE(items.HasItemByItemId(7));
    // Adding an item directly changes the counts at once, but not the record of ids that
    // HasItemByItemId asks.
    items.Add(items.NextSerial(), UserItem::MakeNPCConsumableItem(0, 7, 1));
    EXPECT_EQ(items.GetItemCount(7), 1);
    EXPECT_FALSE(items.HasItemByItemId(7)) << "the answer goes by the last reply";

    using EnumData::TreasureType;
    EXPECT_EQ(items.GetItemWithTreasureType(TreasureType::MULTIPLAY1, 7).size(), 1u);
    EXPECT_TRUE(items.GetItemWithTreasureType(TreasureType::MULTIPLAY1, 7, 1).empty());
    // Item 6 from the reply and item 7 added above both have passive 200; it may stand anywhere in
    // the item's list.
    EXPECT_EQ(items.GetItemWithItemTypeAndPassiveId(EnumData::ItemType::SWORD, 200).size(), 2u);
}

TEST_F(UserItemsTest, AreUsedUpInBattle) {
    EXPECT_EQ(items.GetConsumables().size(), 2u);
    // The result is the serial of the pile that was used, which RevertConsumeItem needs to put the
    // piece back. A result of 0 means that nothing was used.
    EXPECT_EQ(items.ConsumeItem(5), 1u);
    EXPECT_EQ(items.ConsumeItem(5), 0u) << "the first pile is empty, though others aren't";
    EXPECT_EQ(items.ConsumeItem(99), 0u);
    items.RevertConsumeItem(1);
    EXPECT_EQ(items[1]->count, 1);
    EXPECT_THROW(items.RevertConsumeItem(99), std::runtime_error);
}

TEST_F(UserItemsTest, AreNewUntilTheyWereShown) {
    EXPECT_TRUE(items.isAdded());
    items.TurnOffUpsertedMark();
    EXPECT_FALSE(items.isAdded());
    int updates = 0;
    items[1]->updatedCallback.Add([&] { ++updates; });
    Take(
        R"({"items":{"upserted":[{"srl":1,"amount":7},{"srl":9,"item_id":5,"amount":2},{"srl":8,"item_id":6}]}})");
    // Pile 1 existed already, so its listeners are told and it isn't marked as new. Piles 8 and 9
    // are created and marked.
    EXPECT_EQ(updates, 1);
    EXPECT_FALSE(items[1]->isAdded);
    EXPECT_TRUE(items[8]->isAdded);
    const auto shown = items.GetAddedItemsOnInventory();
    ASSERT_EQ(shown.size(), 1u) << "the inventory doesn't show every kind";
    // Pile 8 is new too, but its item 6 has a type without a locker.
    EXPECT_EQ(shown[0]->srl, 9u);
}

TEST_F(UserItemsTest, LearnTheirEnhancementApart) {
    const std::string enhances =
        R"({"treasureEnhances":{"upserted":[{"item_srl":"3","level":4},{"item_srl":99,"level":4}]}})";
    UserOptions::instance().treasureEnhanceEnabled = false;
    // Serial 99 belongs to no item and is skipped. The item's serial may also come as a string.
    Take(enhances);
    EXPECT_EQ(items[3]->EnhanceLevel(), 0);
    UserOptions::instance().treasureEnhanceEnabled = true;
    // The option is asked while a reply is read, so turning it on changes nothing until the
    // enhancements arrive again.
    Take(enhances);
    EXPECT_EQ(items[3]->EnhanceLevel(), 4);
}
