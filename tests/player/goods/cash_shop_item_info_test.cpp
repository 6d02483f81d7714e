/*
 * Checks when shop products are on sale, which of them a list shows, and how unknown values in the
 * shop's JSON are treated. Sale times are compared with a clock that the fixture sets to noon on
 * 10 March 2020. Whether a product shows can depend on its predecessor, so WillShow is given the
 * whole list.
 */
#include "player/goods/cash_shop_item_info.h"

#include <gtest/gtest.h>

#include "support/known_player.h"

namespace {

struct ShopProducts : testing::Test {
    ShopProducts() { KnownPlayer::SetTime("2020-03-10 12:00:00"); }
    static std::vector<CashShopItemInfo> Read(const char* products) {
        return CashShopItemInfo::ReadList(ParseJson(products).as_array(), false);
    }
    KnownPlayer player;
};

}  // namespace

TEST_F(ShopProducts, AreOnSaleInTheirTime) {
    // Sale type 5 runs for salePeriod hours from the registration or the start of the sale,
    // whichever is later. Registered 47.5 hours ago, the player still has half an hour with 48 but
    // is too late with 47. With a start nine hours ago, a period of 10 is still open.
    player.mine.info->regDate = *DateTime::Parse("2020-03-08 12:30:00");
    player.mine.info->returnDate = DateTime::MaxValue;
    const std::tuple<const char*, bool, const char*> cases[] = {
        {R"({})", true, "any time"},
        {R"({"onSale":false})", false, "switched off"},
        {R"({"startTime":"2020-03-10 12:00:00"})", true, "begins now"},
        {R"({"endTime":"2020-03-10 12:00:00"})", true, "ends now"},
        {R"({"endTime":"0000-00-00 00:00:00"})", false, "never"},
        {R"({"saleType":5,"salePeriod":48,"startTime":"2020-01-01 00:00:00"})", true,
         "registered 47.5 hours ago"},
        {R"({"saleType":5,"salePeriod":47,"startTime":"2020-01-01 00:00:00"})", false, "too long ago"},
        {R"({"saleType":5,"salePeriod":10,"startTime":"2020-03-10 03:00:00"})", true, "the sale is new"}};
    for (const auto& [json, isOnSale, why] : cases) {
        CashShopItemInfo product;
        product.Read(ParseJson(json));
        EXPECT_EQ(product.IsOnSalesPeriod(), isOnSale) << why;
        // A sale that ends right now has no time left but still counts, hence the comparison with
        // minus one second instead of zero.
        EXPECT_EQ(product.GetRemainTime() > -TimeSpan::FromSeconds(1), isOnSale) << why;
    }
}

TEST_F(ShopProducts, FollowEachOther) {
    const auto products = Read(R"([
        {"pdId":1,"first":1,"nextId":2,"saleType":1,"saleCount":1,"buyCount":1},
        {"pdId":2,"nextId":3,"saleType":3,"saleCount":1,"buyCount":0},
        {"pdId":3,"saleType":1,"saleCount":1},
        {"pdId":4,"first":1,"saleType":3,"saleCount":1,"buyCount":1},
        {"pdId":5,"first":1,"productType":"subs","saleType":1,"saleCount":1,"buyCount":1,
         "subsFinishTime":"2020-03-11 00:00:00","endTime":"2020-03-01 00:00:00"},
        {"pdId":6,"nextId":7}, {"pdId":7,"nextId":6},
        {"pdId":8,"first":1,"startTime":"soon"}])");
    std::vector<int> shown;
    // WillShow comes first in the condition, so it is also called for 6 and 7 and has to return
    // despite their circle.
    for (const auto& product : products)  // products 6 and 7 name each other, which no list should do
        if (product.WillShow(products) && product.id < 6) shown.push_back(product.id);
    EXPECT_EQ(shown, (std::vector{2, 4, 5}));
    EXPECT_EQ(products.size(), 7) << "a product with an unreadable date is left out";
}

TEST_F(ShopProducts, AreShownWithoutARibbonThatOnlyLaterVersionsKnow) {
    const auto products = Read(R"([{"pdId":1,"first":1,"saleRibbon":10,"saleType":6,"saleCount":1}])");
    ASSERT_EQ(products.size(), 1);
    // An unknown ribbon must neither drop the product nor block its purchase.
    EXPECT_TRUE(products[0].WillShow(products) && products[0].CanPurchase());
    EXPECT_EQ(CashShopItemInfo::GetSaleRibbonToString(products[0].saleRibbon), "");
    const auto recommended = RecommendShopItemInfo::ReadList(
        ParseJson(R"([{"id":1,"shopType":1,"saleRibbon":10},{"id":2,"shopType":3},
                      {"id":3,"shopType":"GoodsShop","saleRibbon":"New"}])")
            .as_array());
    ASSERT_EQ(recommended.size(), 2) << "there is no third shop";
    // Shop and ribbon can be given as a number or by name. Entry 1 is the product with id 3, since
    // id 2 was dropped.
    EXPECT_EQ(recommended[1].saleRibbon, CashShopItemInfo::SaleRibbon::New);
}
