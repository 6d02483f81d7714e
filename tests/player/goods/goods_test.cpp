/*
 * Checks how a kind of good maps to its name, picture and item id, how much of a good a reward
 * brings, and when a sticker set may be used. The tables are small samples that live as long as
 * their test. Only the sticker test needs a player, who gets an item through a server reply.
 */
#include "player/goods/goods.h"

#include "player/goods/user_items.h"
#include "support/known_player.h"

using EnumData::GoodsType;

TEST(Goods, HaveNamesPicturesAndItems) {
    EXPECT_EQ(Util::GetGoodsTypeName(GoodsType::VipPoint), "미지정");
    EXPECT_EQ(Util::GetGoodsTypeName(GoodsType{99}), "미지정");
    EXPECT_EQ(Util::GetGoodsSpriteNameOfItemAtlas1(GoodsType::GuildPoint), "item_icon_exploits");
    EXPECT_EQ(Util::GoodTypeToItemID(GoodsType::ChargedSilver), 3090003);
    EXPECT_EQ(Util::GoodTypeToItemID(GoodsType::Fame), -1);
    EXPECT_THROW(Util::GoodTypeToItemID(GoodsType::AnnihilationTicket), std::invalid_argument);
    // The price is rounded up and never falls below 1 in these cases: 500 / 250 is 2, 501 starts a
    // third gold, and 0 still costs 1.
    EXPECT_EQ(Util::GetExchangeGold(0, 250), 1);
    EXPECT_EQ(Util::GetExchangeGold(500, 250), 2);
    EXPECT_EQ(Util::GetExchangeGold(501, 250), 3);
}

TEST(Goods, AreCountedInRewards) {
    const SampleData data = {{"Rewards", "id:int\tsetGood:int\tsetItem:ints\n1\t5\t6,7"},
                             {"SetGoods", "id:int\tgood:ints\tmin:ints\n5\t1,14,1\t10,20,5"},
                             {"SetItems", "id:int\titem:ints\tmin:ints\n6\t3090004,9\t100,1"}};
    // Both entries of good 1 count, and so does item 3090004: 10 + 5 + 100 = 115. Item 9 adds
    // nothing.
    EXPECT_EQ(Util::GetGoodFromReward(1, GoodsType::Food), 115);
    EXPECT_EQ(Util::GetGoodFromReward(1, GoodsType::Silver), 20);
    EXPECT_EQ(Util::GetGoodFromReward(1, GoodsType::Exploit), 0);
    EXPECT_EQ(Util::GetGoodFromReward(2, GoodsType::Food), 0);
}

TEST(Stickers, AreFreeUnlessAnItemBringsThem) {
    KnownPlayer player{{"Items", "id:int\titemType:int\tstickerId:int\n1\t106\t7\n2\t106\t8\n3\t1\t9"}};
    player.Take(R"({"items":{"upserted":[{"srl":1,"item_id":1}]}})");
    EXPECT_TRUE(Util::HasStickerSet(7));
    EXPECT_FALSE(Util::HasStickerSet(8));
    // Item 3 names sticker set 9 and isn't owned either, but its type is 1 and not 106, so it
    // doesn't lock the set.
    EXPECT_TRUE(Util::HasStickerSet(9));
}
