/*
 * Checks a single item: reading it from replies, the level and stats that follow from its
 * experience, the enhancement of treasures, and the limits of a fair rule. The level isn't stored
 * but found by comparing the experience with the sums in LevelExps. Borrowed levels and fair rules
 * change what the item shows, while the values of the server's record stay available beside them.
 */
#include "player/goods/user_item.h"

#include <gmock/gmock.h>

#include "player/units/fair_rule.h"
#include "sample_data.h"

namespace {

struct UserItemTest : testing::Test {
    static std::shared_ptr<UserItem> Item(int id, int exp = 0) {
        return UserItem::MakeBaseEquipableItem(1, id, exp);
    }
    static void Enhance(UserItem& item, const std::string& json) { item.DeserailizeEnhance(ParseJson(json)); }

    // Level 2 begins at 100 experience, level 3 at 300 and level 4 at 600, where -1 says that no
    // further level follows. The enhancement rows hold sums for a whole level, not steps to be
    // added up.
    const SampleData data = {
        {"Items",
         "id:int\tslot:int\ttresureType:int\ttier:int\tenhanceType:int\tprice:int\tatk:int\tatkUp:int\tmaxLv:"
         "int\n"
         "1\t1\t0\t1\t0\t1234\t10\t2\t9\n"   // a weapon
         "2\t4\t1\t1\t1\t5000\t100\t5\t9\n"  // a treasure
         "3\t10\t0\t1\t0\t9\t0\t0\t0\n"},
        {"LevelExps",
         "id:int\tweaponNeedEXP:int\tweaponExpSum:int\tweaponExpHonor:int\n"
         "1\t100\t0\t10\n2\t200\t100\t10\n3\t300\t300\t10\n4\t-1\t600\t10\n"},
        {"TreasureEnhances",
         "id:int\titemTier:int\tenhanceType:int\tenhanceLv:int\tatkSum:int\tgrowPassiveListId:int\n"
         "1\t1\t1\t5\t50\t77\n2\t1\t1\t9\t90\t0\n3\t1\t1\t12\t120\t78\n"}};
};

}  // namespace

TEST_F(UserItemTest, ReadsWhatAReplyTells) {
    UserItem item;
    item.Read(ParseJson(R"({"srl":"7","item_id":1,"exp":350,"amount":1,"locked":1})"));
    // A reply may carry only what changed; the id and the experience of the first one must survive
    // this.
    item.Read(ParseJson(R"({"amount":2})"));
    // 350 lies between 300 and 600, so the level is 3, and attack is 10 + 2 * 2 = 14.
    EXPECT_EQ(item.level(), 3);
    EXPECT_EQ(item.stat().atk, 14);
    JsonWriter writer;
    writer.Write(item);
    EXPECT_EQ(writer.text(), R"({"srl":7,"item_id":1,"exp":350,"amount":2,"locked":1})");

    // An id without a row must not break the getters: the item counts as fully grown, which leaves
    // nothing to level up, and sells for 0.
    item.Read(ParseJson(R"({"item_id":99})"));
    EXPECT_FALSE(item.isWeaponItem()) << "this client doesn't know the item's id";
    EXPECT_TRUE(item.isMaxLevel());
    EXPECT_EQ(item.sellPrice(), 0);
}

TEST_F(UserItemTest, GrowsWithExperience) {
    const auto sword = Item(1, 100);
    EXPECT_EQ(sword->level(), 2) << "level 2 begins with exactly that experience";
    EXPECT_EQ(sword->expOnCurrentLev(), 0);
    sword->SetExp(150);
    // 50 of the 200 experience that level 2 takes are done, so a quarter. The remaining 10 * 0.75
    // = 7.5 honour becomes 8.
    EXPECT_EQ(sword->levelPercentage(), 0.25f);
    EXPECT_EQ(sword->needHonor(), 8) << "three quarters of the honour, rounded up";
    // The price of 1234 gives a tenth, cut down to full tens: 123.4 becomes 120. For item 3 with
    // its price of 9 nothing is left.
    EXPECT_EQ(sword->sellPrice(), 120);
    EXPECT_EQ(Item(3)->sellPrice(), 0);
    EXPECT_EQ(Item(4), nullptr);
}

TEST_F(UserItemTest, GetsBackTheLevelsThatWereStolen) {
    const auto sword = Item(1, 350);
    sword->StealItemLev(-1);
    // The 50 experience beyond the start of the level are kept: 300 + 50 at level 3 becomes 100 +
    // 50 at level 2.
    EXPECT_EQ(sword->exp(), 150);
    sword->StealItemLev(-3);
    EXPECT_EQ(sword->exp(), 50) << "the first level is the lowest";
    // Four levels were taken in all and four are given back, so the item ends where it began,
    // although only two could really be lost from level 3.
    sword->StealItemLev(3);
    sword->StealItemLev(1);
    EXPECT_EQ(sword->exp(), 350);

    sword->StealItemLev(-1);
    EXPECT_EQ(sword->ownExp(), 350) << "the server's record keeps its experience";
    sword->GiveBackStolenLevels();
    EXPECT_EQ(sword->exp(), 350);
}

TEST_F(UserItemTest, IsEnhanced) {
    const auto treasure = Item(2);
    // The suggestion is JSON text inside a string, so it has to be parsed a second time.
    Enhance(*treasure, R"({"max_level":12,"level":9,"passive1":500,
                           "suggested_passive":"{\"index\":1,\"ids\":[7,null,9]}"})");
    // The base attack of 100 plus the atkSum of 90 in the row for level 9. The max_level of 12 has
    // a row too, but doesn't count for the stats.
    EXPECT_EQ(treasure->stat().atk, 190);
    EXPECT_EQ(treasure->GetEnhancePassiveId(1), 500);
    EXPECT_EQ(treasure->suggestedEnhancePassiveIndex, 1);
    // The list has a fixed length of five: null and the places that are missing become 0.
    EXPECT_THAT(treasure->suggestedEnhancePassiveIDs, testing::ElementsAre(7, 0, 9, 0, 0));
    EXPECT_TRUE(treasure->CheckEnhancePassiveUnlocked(1)) << "the passive's place was open once";
    EXPECT_FALSE(treasure->GetPassiveEnhanceable(1));
    Enhance(*treasure, R"({"passive1":0,"suggested_passive":""})");
    EXPECT_EQ(treasure->suggestedEnhancePassiveIndex, -1);
    EXPECT_TRUE(treasure->GetPassiveEnhanceable(0));
    // The second reply has no level, so the first one's stays.
    EXPECT_EQ(treasure->EnhanceLevel(), 9);
}

TEST_F(UserItemTest, CountsAsFarAsAFairRuleLetsIt) {
    const auto treasure = Item(2);
    Enhance(*treasure, R"({"level":9,"passive1":500,"passive2":600})");
    int updates = 0;
    treasure->updatedCallback.Add([&] { ++updates; });
    // Level and passives are limited separately: the level is held at 5, while passives are judged
    // by level 8.
    const FairRule rule{.treasureEnhance = 5, .treasureEnhancePassive = 8};
    treasure->UpdateFairRule(true, rule);
    EXPECT_TRUE(treasure->isFairRuleAppliedToEnhanceLevel());
    // The limit of 5 selects another row, so attack is 100 + 50 and the passive list is 77. The
    // dbStat still follows the real level 9.
    EXPECT_EQ(treasure->stat().atk, 150);
    EXPECT_EQ(treasure->dbStat().atk, 190);
    EXPECT_EQ(treasure->GetGrowPassiveListId(), 77);
    EXPECT_EQ(treasure->GetEnhancePassiveId(0), 500);
    // The second passive is hidden and not lost; it's back as soon as the rule is lifted.
    EXPECT_EQ(treasure->GetEnhancePassiveId(1), 0);
    treasure->UpdateFairRule(false, rule);
    EXPECT_EQ(treasure->EnhanceLevel(), 9) << "the rule limits only items that are worn";
    EXPECT_EQ(treasure->GetEnhancePassiveId(1), 600);
    // Each of the two calls to UpdateFairRule told the listeners once.
    EXPECT_EQ(updates, 2);
}

TEST_F(UserItemTest, IsMadeForSidesOfTheComputer) {
    // The arguments after the first are item id, level and enhancement; a level is turned into the
    // experience at which it begins, 300 for level 3.
    EXPECT_EQ(UserItem::MakeNPCEquipableItem(1, 1, 3, 0)->exp(), 300);
    // 100 + 5 for the second level + 90 for enhancement 9 = 195.
    EXPECT_EQ(UserItem::MakeNPCEquipableItem(1, 2, 2, 9)->stat().atk, 195);
    // Id 0 still gives an object, so callers can ask it for stats and get zeros.
    EXPECT_EQ(UserItem::MakeNPCEquipableItem(1, 0, 2, 9)->stat(), 0);
    const auto potions = UserItem::MakeNPCConsumableItem(1, 3, 5);
    EXPECT_EQ(potions->count, 5);
}
