/*
 * Checks the records and texts that pass between the stores and the game: prices, saved
 * inventories, error sentences, the products of a market without a store, and the address on which
 * a store's page ends. Most cases call the readers directly with regular and broken input. Only
 * the market's products need a client, a login and a server.
 */
#include "commerce/purchase/store_records.h"

#include <gtest/gtest.h>

#include "commerce/purchase/arena_store.h"
#include "commerce/purchase/store_back_end.h"
#include "commerce/purchase/zorvik_iab_manager.h"
#include "core/build.h"
#include "net/http_request.h"
#include "sample_data.h"
#include "server/game_server.h"
#include "support/test_application.h"

using namespace ZorvikIAB;

TEST(StoreRecords, PricesHaveSevenDigits) {
    // Prices come as millionths in text and are rounded to seven significant digits:
    // 12345678900000 is 12345678.9 and becomes 12345680. Text that isn't a number gives 0 instead
    // of an error.
    const std::pair<const char*, double> cases[] = {
        {"10000000000", 10000}, {"1990000", 1.99}, {"12345678900000", 12345680}, {"free", 0}, {"", 0}};
    for (const auto& [micros, price] : cases) {
        SkuDetails details;
        details.priceMicros = micros;
        EXPECT_EQ(details.GetPriceNumber(), price) << micros;
    }
}

TEST(StoreRecords, ComeBackAsTheyWereWritten) {
    SkuDetails details;
    details.sku = "a.1";
    details.price = "₩1";
    details.description = "\"gold\"";
    Purchase paid;
    paid.sku = "a.1";
    paid.orderId = "7";
    paid.purchaseTime = 1'600'000'000'000;
    Purchase again = paid;
    again.orderId = "8";
    Inventory inventory;
    // Each map is a list of pairs of product and record, the record being text in itself. The
    // count of one makes the first list hold a single pair. Entries that are no pair or have no
    // readable record are skipped, and of orders 7 and 8 for the same product only 7 stays.
    inventory.Read(json::value{
        {"skuMap", json::array(1, {"a.1", ToText(details)})},
        {"purchaseMap", json::array({"no pair", json::array{"a.1", "no record"},
                                     json::array{"a.1", ToText(paid)}, json::array{"a.1", ToText(again)}})}});
    ASSERT_TRUE(inventory.GetSkuDetails("a.1"));
    EXPECT_EQ(ToText(*inventory.GetSkuDetails("a.1")), ToText(details));
    ASSERT_EQ(inventory.purchases.size(), 1);
    EXPECT_EQ(ToText(inventory.purchases[0]), ToText(paid)) << "the first purchase of a product counts";
}

TEST(StoreRecords, ErrorsHaveSentences) {
    // The code is what stands before the colon, with spaces around it ignored. Two codes share the
    // sentence for a cancelled purchase, -1003 is shown as a number, and an unlisted code or a
    // text without a colon gives an empty sentence.
    const std::pair<const char*, const char*> cases[] = {{"1:x", "결제를 취소하셨습니다."},
                                                         {" -1005 :x", "결제를 취소하셨습니다."},
                                                         {"-1003:x", "ErrorCode: -1003"},
                                                         {"12:x", ""},
                                                         {"none", ""}};
    for (const auto& [error, sentence] : cases) EXPECT_EQ(StoreBackEnd::GetErrorMessage(error), sentence);
}

TEST(StoreRecords, AMarketWithoutAStoreGetsTheEditorsProducts) {
    // The market is a global value, so the old one is kept here and put back at the end for the
    // tests that follow.
    const auto country = std::exchange(CurrentBundleVersion::targetMarket, EnumData::CountryCode::CHN);
    const SampleData data;
    TestApplication app;
    app.MakeUIRoot();
    // The server names no products at all, so the one found at the end must come from the client's
    // own list. The handler also checks that the request asks for the market EDT.
    app.server().Answer("/iab/getProductIds", [](const JsonObject& arguments) {
        EXPECT_EQ(arguments.Get("market", ""), "EDT");
        return json::value{{"success", true},
                           {"packet", {{"productIds", json::array()}, {"nonConsumables", json::array()}}}};
    });
    HttpRequest::Send("/user/login", {{"authID", std::string("20001")}});
    ZorvikIABManager& store = ZorvikIABManager::instance();
    ASSERT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
    store.StartRoutine(store.Init());
    EXPECT_TRUE(app.WaitUntil([&] { return store.isInitialized(); }));
    EXPECT_TRUE(store.GetSkuDetails("editor_9700008"));
    CurrentBundleVersion::targetMarket = country;
}

TEST(ArenaStore, TellsHowItsPageEnded) {
    ArenaStore::Item item;
    item.itemId = "a.b.c";
    item.status = "ready";
    // The parameter without a value must not keep the result from being found.
    const ArenaStore::Answer paid = ArenaStore::ReadResult("https://shop/end?x&result=SUCCESS", item);
    ASSERT_TRUE(paid.succeeded);
    Purchase purchase;
    purchase.Read(ParseJson(paid.text));
    // The package name is the item's id without its last part, so a.b.c gives a.b.
    EXPECT_EQ(purchase.packageName, "a.b");
    EXPECT_EQ(purchase.purchaseState, -1);
    // A failure with a code reports that code and one without gets 5000001. A cancelled page and
    // an address without a result have codes of their own, so the two can be told apart.
    const std::pair<const char*, const char*> failures[] = {
        {"https://shop/end?result=failed&error_code=77", "ErrorCode: 77"},
        {"https://shop/end?result=failed", "ErrorCode: 5000001"},
        {"https://shop/end?result=cancel", "ErrorCode: -200001"},
        {"https://shop/end", "ErrorCode: -200000"}};
    for (const auto& [address, error] : failures) {
        const ArenaStore::Answer answer = ArenaStore::ReadResult(address, item);
        EXPECT_FALSE(answer.succeeded) << address;
        EXPECT_EQ(answer.text, error);
    }
    EXPECT_EQ(ArenaStore::GetErrorMessage("ErrorCode: 4010001"), "4010001");
}
