/*
 * Follows purchases through the client, the store and the server, and checks that each paid order
 * brings its goods exactly once, even if the client ends midway or the store repeats itself. The
 * fixture can start a client, kill it so that only its files remain, and start it again. Gold is
 * read from the server and unconsumed purchases from the client's file, so the checks don't rest
 * on what the screen says. Settings make the store fail or repeat, and replaced server answers
 * stop a purchase at a chosen request.
 */
#include "commerce/purchase/zorvik_iab_manager.h"

#include <gmock/gmock.h>

#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "net/http_request.h"
#include "net/platform.h"
#include "player/goods/user_subscriptions.h"
#include "player/my_user_data.h"
#include "sample_data.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "support/listening_platform.h"
#include "support/test_application.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/popup_get_reward.h"

using namespace engine;

namespace {

constexpr const char* handfulOfGold = "com.vornel.zorvik.9700001";  // brings 100 gold

struct Purchases : testing::Test {
    Purchases() {
        app.MakeUIRoot();
        app.settings().Set("STORE_ASKS", "0");
    }
    ~Purchases() override { Platform::SetInstance(nullptr); }

    static ZorvikIABManager& Store() { return ZorvikIABManager::instance(); }
    // Waits for the routine to end and not for the store to be ready, because Init may also fail,
    // as the last test wants. The login comes first, so that Init has a session to work with.
    void Start() {
        HttpRequest::Send("/user/login", {{"authID", std::string("20001")}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        const RoutineHandle start = Store().StartRoutine(Store().Init());
        EXPECT_TRUE(app.WaitUntil([&] { return !start.IsRunning(); }));
    }
    // Kills the client: only its files on the disk remain.
    void Kill() {
        // Manager, platform and session outlive a test step unless they are dropped by hand.
        // Popups are destroyed and not closed, as a killed client wouldn't have answered them.
        ZorvikIABManager::DestroyInstance();
        Platform::SetInstance(nullptr);
        HttpRequest::instance().Clear();
        HttpRequest::instance().ExpireSession();
        for (auto* const popup : app.stage().FindComponents<ZorvikUIModalPopup>()) popup->object().Destroy();
        app.Step(2);
    }
    // Closes every popup until the condition holds.
    void CloseUntil(const std::function<bool()>& condition) {
        // The popups are closed inside the condition, so each new look also closes those that have
        // appeared since.
        EXPECT_TRUE(app.WaitUntil([&] {
            for (auto* const popup : app.stage().FindComponents<ZorvikUIModalPopup>()) popup->ClosePanel();
            return condition();
        }));
    }
    int Gold() {  // the player's gold as the server counts it
        int gold = 0;
        app.server().Visit(
            [&](World& world) { gold = GoodsOf(world.Of(Mine().info->uid), EnumData::GoodsType::Gold); });
        return gold;
    }
    // A missing file means the same as an empty list, so comparisons with "[]" also hold before
    // the first purchase.
    std::string Unconsumed() const { return app.files().Read("store/purchases.json").value_or("[]"); }

    const SampleData data;
    TestApplication app;
};

}  // namespace

TEST_F(Purchases, NothingPaidIsLostOrGivenTwiceWhereverTheClientEnds) {
    // The last steps that a purchase reaches before the client is killed.
    constexpr const char* lastSteps[] = {"/iab/startPurchase/", "/iab/purchaseProduct/",
                                         "/iab/consumePurchase", "the store's consumption"};
    // The first three steps are requests and begin with a slash, which the code below uses to tell
    // them from the last one, where the store itself fails.
    for (const std::string lastStep : lastSteps) {
        SCOPED_TRACE(lastStep);
        Start();
        const int before = Gold();
        std::atomic<bool> isReached = false;
        // Answers the chosen request with a failure, so the server's real work for that step isn't
        // done, and notes that the purchase has come this far.
        const auto stop = [&](const JsonObject&) {
            isReached = true;
            return json::value{{"success", false}};
        };
        if (lastStep.front() == '/') app.server().Answer(lastStep, stop);
        // The store must fail only after the goods have been granted. Set any earlier, the failure
        // would stop the purchase itself and not its consumption.
        Store().purchaseSucceed.Add([&](const ZorvikIAB::Purchase&) {
            if (lastStep.front() != '/') app.settings().Set("STORE_FAILS", "1");
        });
        Store().StartPurchaseItem(handfulOfGold);
        // A stopped request sets the flag. When the store fails, no request is stopped, and a
        // popup shows that the purchase has got as far as it can.
        ASSERT_TRUE(app.WaitUntil(
            [&] { return isReached || app.stage().FindComponent<PanelPopup2Buttons>() != nullptr; }));
        Kill();
        app.settings().Set("STORE_FAILS", "0");
        // The server's own answer is put back before the client returns. The handler refers to
        // variables of this round, so it must not outlast it.
        app.server().Answer(lastStep, nullptr);
        const bool isPaid = Unconsumed() != "[]";
        // Stopped at the first request, the store hasn't been asked for money yet and nothing is
        // on the disk. At each later step the purchase has been written down.
        EXPECT_EQ(isPaid, lastStep != lastSteps[0]);

        // The client comes back twice. The first time the check of the old purchase fails as well
        // and the client is killed again, the second time the server answers normally, so recovery
        // itself may be interrupted.
        for (const bool isEndedAgain : {true, false}) {
            app.server().Answer("/iab/checkQueriedPurchase", isEndedAgain ? stop : GameServer::Handler());
            Start();
            // A new client takes up a purchase found in the file without being asked, and has
            // nothing to do if there is none.
            EXPECT_EQ(Store().isProcessing(), isPaid);
            CloseUntil([] { return !Store().isProcessing(); });
            if (isEndedAgain) Kill();
        }
        // Exactly 100, also where the server had granted the gold before the kill and is asked
        // about the same purchase again.
        EXPECT_EQ(Gold() - before, isPaid ? 100 : 0);
        EXPECT_EQ(Unconsumed(), "[]");
        Kill();
    }
}

TEST_F(Purchases, AreOverWhenTheServerHasProvidedThem) {
    // Leaves a paid order on the disk as a killed client would, without any purchase in this test.
    ASSERT_TRUE(app.files().Write("store/purchases.json",
                                  R"([{"orderId":"1","sku":")" + std::string(handfulOfGold) + R"("}])"));
    // The reply succeeds as a request but carries a billing error. The client has to take this one
    // as done and clear its file, or it would ask again at each start.
    app.server().Answer("/iab/checkQueriedPurchase", [](const JsonObject&) {
        return ParseJson(R"({"success":true,"packet":{"billingError":1,"errorType":"ALREADY_PROVIDED"}})");
    });
    Start();
    CloseUntil([] { return !Store().isProcessing(); });
    EXPECT_EQ(Unconsumed(), "[]");
}

TEST_F(Purchases, TellWhatTheyBroughtOnceEvenIfTheStoreRepeatsItself) {
    app.settings().Set("STORE_REPEATS", "1");
    Start();
    const int before = Gold();
    int told = 0;
    Store().purchaseSucceed.Add([&](const ZorvikIAB::Purchase&) { ++told; });
    Store().StartPurchaseItem(handfulOfGold);
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().FindComponent<PopupGetReward>() != nullptr; }));
    // Here the client's own figure is checked, as the player must see the gold without another
    // login.
    EXPECT_EQ(MyUserData::instance().info->gold, before + 100);
    app.stage().FindComponent<PopupGetReward>()->ClosePanel();

    Store().StartPurchaseItem("com.vornel.zorvik.9700021");  // 31 days of energy bring nothing at once
    const auto popup = [&] { return app.stage().FindComponent<PanelPopup2Buttons>(); };
    // With nothing to show in a reward popup, the purchase is confirmed by a plain message
    // instead.
    ASSERT_TRUE(app.WaitUntil([&] { return popup() != nullptr; }));
    EXPECT_EQ(popup()->title(), "구매 완료");
    const auto& subscriptions = *MyUserData::instance().subScriptions;
    EXPECT_TRUE(
        app.WaitUntil([&] { return subscriptions.ActiveSelf(EnumData::SubScriptionType::Energy_Day_31); }));
    // One call for each of the two purchases, although the store reports them repeatedly.
    EXPECT_EQ(told, 2);
    popup()->ClosePanel();

    Store().StartPurchaseItem(handfulOfGold);
    Store().StartPurchaseItem(handfulOfGold);  // an impatient second tap
    ASSERT_TRUE(app.WaitUntil([&] { return popup() != nullptr; }));
    EXPECT_EQ(popup()->title(), "결제 복구");
}

TEST_F(Purchases, APromiseHoldsForOneOrderOfItsProduct) {
    Start();
    // Sends a request and waits for its reply, so the orders below reach the server strictly one
    // after the other.
    const auto ask = [&](const char* path, RequestArguments arguments) {
        Reply reply;
        HttpRequest::Send(path, std::move(arguments), [&](const Reply& answer) { reply = answer; });
        EXPECT_TRUE(app.WaitUntil([&] { return static_cast<bool>(reply); }));
        return reply;
    };
    const int before = Gold();
    // The payload is the server's promise for one purchase of this product, and the orders below
    // all try to use it.
    const std::string payload = ask("/iab/startPurchase/", {{"itemId", handfulOfGold}, {"itemType", "inapp"}})
                                    .packet()
                                    .Get("developerPayload", "");
    constexpr const char* sackOfGold = "com.vornel.zorvik.9700002";
    // Order 1 redeems the promise and brings 100 gold. The same order for another product and a
    // second order for the same product bring nothing, so the sum stays at 100 over all three
    // rounds.
    for (const auto& [order, product] :
         {std::pair("1", handfulOfGold), {"1", sackOfGold}, {"2", handfulOfGold}}) {
        const std::string purchase =
            ToJson(json::object{{"orderId", order}, {"sku", product}, {"developerPayload", payload}});
        for (const char* const path : {"/iab/purchaseProduct/", "/iab/consumePurchase"})
            ask(path, {{"purchaseMap", purchase}});
        EXPECT_EQ(Gold(), before + 100) << order << product;
    }
}

TEST_F(Purchases, BeginWithTheProductsOfBothKinds) {
    // Takes the store's place before Start, so that the calls made during Init are recorded.
    ListeningPlatform& store = ListeningPlatform::Begin();
    Start();
    EXPECT_TRUE(Store().isInitialized());
    const auto calls = store.Heard();
    const auto query = std::ranges::find_if(
        calls, [](const std::string& call) { return call.starts_with("QueryInventory "); });
    ASSERT_NE(query, calls.end());
    // Cuts out the first list with its brackets: in "QueryInventory [a,b] [a,b]" they are at 15
    // and 19, which gives the five characters "[a,b]". The whole call must then consist of this
    // list twice.
    const std::string ids = query->substr(query->find('['), query->find(']') - query->find('[') + 1);
    EXPECT_THAT(ids, testing::HasSubstr(handfulOfGold));
    EXPECT_EQ(*query, "QueryInventory " + ids + ' ' + ids)
        << "the store is asked for products, and for subscriptions";
}

TEST_F(Purchases, EndInASentenceWhenTheStoreRefuses) {
    Start();
    // Set only after Start, because with a failing store Init itself would fail and no purchase
    // could be tried.
    app.settings().Set("STORE_FAILS", "1");
    const int before = Gold();
    for (int i = 0; i < 2; ++i) {  // the first failure doesn't block the next try
        Store().StartPurchaseItem(handfulOfGold);
        const auto popup = [&] { return app.stage().FindComponent<PanelPopup2Buttons>(); };
        ASSERT_TRUE(app.WaitUntil([&] { return popup() != nullptr; }));
        EXPECT_EQ(popup()->title(), "구매 실패");
        popup()->ClosePanel();
        app.Step(60);
    }
    EXPECT_EQ(Gold(), before);

    // Without a kill the same manager runs Init again. It was ready before, so a failed start has
    // to take that back and leave a message.
    Start();
    EXPECT_FALSE(Store().isInitialized());
    EXPECT_EQ(Store().initErrMsg(), "결제 API에서 치명적 에러가 발생했습니다.");
}
