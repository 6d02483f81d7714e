/*
 * Checks chains of products that must be bought in order and may start over a limited number of
 * times. The chains come in one list of the reply and the purchases in another, joined by the id
 * of the chain.
 */
#include "player/goods/user_linked_goods.h"

#include <gtest/gtest.h>

#include "support/known_player.h"

TEST(UserLinkedGoods, OpenOneProductAfterTheOther) {
    KnownPlayer player{{"LinkedGoodses", "id:int\tproductID:ints\tcycleCount:int\n1\t101,102\t2\n2\t201\t0"}};
    // This asks only about chain 1; the purchase in chain 2 must not open anything here.
    const auto isOpen = [](int productId) {
        return UserLinkedGoodses::CheckPrecedingCondition(1, productId);
    };
    player.Take(R"({"linkedGoodses":{"upserted":[{"srl":5,"id":1,"reset_count":1},{"srl":6,"id":2}]}})");
    EXPECT_TRUE(isOpen(101));
    EXPECT_TRUE(isOpen(999)) << "the product isn't in the chain";
    EXPECT_FALSE(isOpen(102));

    const auto buy = [&](const std::string& node) {
        player.Take(R"({"linkedGoodsNodes":{"upserted":[{"purchase_count":1,)" + node + "}]}}");
    };
    buy(R"("srl":1,"linked_goods_id":1,"id":101)");
    buy(R"("srl":2,"linked_goods_id":2,"id":201)");
    EXPECT_TRUE(isOpen(102));
    // The reference follows later replies, as the chain is updated in place.
    const UserLinkedGoods& chain = *player.mine.userLinkedGoodses->GetUserLinkedGoods(1);
    EXPECT_FALSE(chain.CanResetCycle());
    buy(R"("srl":3,"linked_goods_id":1,"id":102)");
    // Both products of the chain are bought and one of the two cycles is used. A reset_count of 2
    // reaches cycleCount, and the chain is finished.
    EXPECT_TRUE(chain.CanResetCycle());
    player.Take(R"({"linkedGoodses":{"upserted":[{"srl":5,"reset_count":2}]}})");
    EXPECT_FALSE(chain.CanResetCycle());
    // Its only product is bought, so nothing but the cycleCount of 0 stands in the way.
    EXPECT_FALSE(player.mine.userLinkedGoodses->GetUserLinkedGoods(2)->CanResetCycle())
        << "a chain without cycles never begins anew";
}
