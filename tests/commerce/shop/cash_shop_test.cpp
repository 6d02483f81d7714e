/*
 * Drives the cash shop and the screens around it against the test server, from the tap on a
 * product to the change in the player's goods. The fixture enters the map, initializes the store
 * and opens the shop, and its helpers select a tab, find a product's cell by its name and wait for
 * the popup that a tap should bring. Taps count only while the game accepts input, so the helpers
 * and tests wait for that state between actions. Within a test the steps build on each other:
 * gold, stock and offers carry over from one purchase to the next.
 */
#include "commerce/shop/panel_popup_cash_shop.h"

#include <gmock/gmock.h>

#include "commerce/events/shop_events.h"
#include "commerce/purchase/zorvik_iab_manager.h"
#include "commerce/shop/cash_shop_popup.h"
#include "commerce/shop/panel_popup_cash_shop_confirm.h"
#include "commerce/shop/panel_vip_lv_reward.h"
#include "commerce/shop/popup_lord_gift.h"
#include "engine/files/settings.h"
#include "net/platform.h"
#include "net/server_time.h"
#include "player/goods/user_subscriptions.h"
#include "server/game_server.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "world/entered_world_map.h"

using namespace engine;

namespace {

struct CashShopTest : EnteredWorldMap {
    // The platform is a global instance, so it is reset here to keep one test's platform from
    // reaching the next.
    ~CashShopTest() override { Platform::SetInstance(nullptr); }

    // The callback runs when the store is ready but the shop isn't shown yet. That is the moment
    // to replace a server answer or to look at a state that opening the shop changes. A failed
    // ASSERT in here leaves only this function, not the test that called it.
    void OpenShop(const std::function<void()>& beforeOpening = [] {}) {
        app.settings().Set("STORE_ASKS", "0");
        Enter("lord");
        ZorvikIABManager& store = ZorvikIABManager::instance();
        store.StartRoutine(store.Init());
        ASSERT_TRUE(app.WaitUntil([&] { return store.isInitialized(); }));
        beforeOpening();
        PanelPopupCashShop::Show();
        ASSERT_TRUE(app.WaitUntil([&] { return Panel() && Util::GetInputState(); }));
        app.Step(20);
    }
    PanelPopupCashShop* Panel() { return app.stage().FindComponent<PanelPopupCashShop>(); }
    template <class Popup>
    Popup* WaitFor() {
        if (!app.WaitUntil([&] { return app.stage().FindComponent<Popup>() && Util::GetInputState(); })) {
            app.SavePicture("cash_shop_failure");
            throw std::runtime_error("nothing opens");
        }
        app.Step(10);
        return app.stage().FindComponent<Popup>();
    }
    void SelectTab(const char* tab) {
        ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
        app.Step(20);
        // The tab is looked up below the shop's own object, so the shop must be open; Panel()
        // gives null otherwise.
        app.Tap(*Panel()->object().Find(std::string("TabButtons/") + tab));
        app.Step(10);
    }
    // The shop's cell that shows the product of this name.
    CashShopGridItem* Cell(std::string_view name) {
        for (auto* const cell : app.stage().FindComponents<CashShopGridItem>())
            if (cell->object().Find("Name")->Get<Label>()->text() == Localization::Get(name)) return cell;
        return nullptr;
    }
};

}  // namespace

TEST_F(CashShopTest, SellsForMoneyAndForGold) {
    // The news must be seen before the shop opens, because opening it is what clears the mark
    // checked on the next line.
    OpenShop([&] { EXPECT_TRUE(app.WaitUntil(ShopEvents::HasNews)); });
    EXPECT_FALSE(ShopEvents::HasNews()) << "the player sees the sales";
    app.SavePicture("cash_shop_recommended");
    SelectTab("BtnGold");
    const int gold = player.info->gold;
    ASSERT_TRUE(Cell("금전 한 줌"));
    app.Tap(*Cell("금전 한 줌")->object().Find("Button"));
    auto* const confirm = WaitFor<PanelPopUpCashShopConfirm>();
    app.SavePicture("cash_shop_confirm");
    app.Tap(*confirm->object().Find("Buy"));
    WaitFor<PopupGetReward>()->ClosePanel();
    EXPECT_EQ(player.info->gold, gold + 100);

    SelectTab("BtnSpecial");
    ASSERT_TRUE(Cell("강화 꾸러미"));
    // The product can be bought twice. With the 100 gold gained above and a price of 200, the
    // balance ends at gold + 100 - 400, which is 300 below the start.
    for (int left = 2; left > 0; --left) {  // a day
        app.Tap(*Cell("강화 꾸러미")->object().Find("Button"));
        app.Tap(*WaitFor<PanelPopup2Buttons>()->Part("2btn/btn_purchase"));
        WaitFor<PopupGetReward>()->ClosePanel();
        app.Step(10);
        // The cell is tapped again in the next round, so the shop must have finished with the last
        // purchase first.
        ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
        app.Step(20);
    }
    EXPECT_EQ(player.info->gold, gold + 100 - 2 * 200);
    app.SavePicture("cash_shop_sold_out");
    // The third tap must not reach the question about the purchase: only the notice may appear,
    // and no gold is at stake.
    app.Tap(*Cell("강화 꾸러미")->object().Find("Button"));
    app.Step(20);
    EXPECT_FALSE(app.stage().FindComponent<PanelPopup2Buttons>()) << "the product is sold out";
    EXPECT_TRUE(app.stage().FindComponent<PanelPopupCenterText>())
        << "a notice says that the product is sold out";

    // Some products have their price in silver, and gold pays for what is missing of it.
    app.server().Visit([&](World& world) {
        // Both fields get the same amount, so the whole balance counts as free silver. This
        // changes the server's record only; the client still holds its old numbers.
        SetAll(world.Of(player.info->uid).ChangeUser(), {"silver", "free_silver"}, 50'000);
    });
    // The request is sent for its side effect: its answer brings the client the new balance, which
    // the wait below confirms before anything is bought.
    HttpRequest::Send("/user/getDailyCount", {});
    ASSERT_TRUE(app.WaitUntil([&] { return player.info->silver() == 50'000 && Util::GetInputState(); }));
    app.Step(20);
    app.Tap(*Cell("은빛 수련 꾸러미")->object().Find("Button"));
    app.Step(20);
    app.SavePicture("cash_shop_for_goods");
    ASSERT_TRUE(AnswerUntil([&] { return app.stage().FindComponent<PopupGetReward>() != nullptr; }));
    WaitFor<PopupGetReward>()->ClosePanel();
    app.Step(20);

    SelectTab("BtnPackage");
    app.SavePicture("cash_shop_bundles");
    // This bundle is offered only after the one before it is bought. It has to be missing here, so
    // that its appearance below proves that the purchase refreshed the open shop.
    EXPECT_FALSE(Cell("다음 걸음 꾸러미"));
    app.Tap(*Cell("첫걸음 꾸러미")->object().Find("Button"));
    auto* const bundle = WaitFor<PanelPopUpCashShopConfirm>();
    app.SavePicture("cash_shop_bundle");
    app.Tap(*bundle->object().Find("Buy"));
    WaitFor<PopupGetReward>()->ClosePanel();
    EXPECT_TRUE(app.WaitUntil([&] { return Cell("다음 걸음 꾸러미") && Util::GetInputState(); }));

    // The clock of a limited offer is gone with the last product.
    SelectTab("BtnLimit");
    app.SavePicture("cash_shop_limited");
    // The reference is kept across the purchase, so the test counts on the clock being switched
    // off and not destroyed when the list is refreshed.
    const engine::Object& clock = *Panel()->object().Find("Info/Event");
    EXPECT_TRUE(clock.IsActive());
    // Any cell would do, so the first one found is taken. This one purchase is enough to empty the
    // offer.
    app.Tap(*app.stage().FindComponent<CashShopGridItem>()->object().Find("Button"));
    app.Tap(*WaitFor<PanelPopUpCashShopConfirm>()->object().Find("Buy"));
    WaitFor<PopupGetReward>()->ClosePanel();
    EXPECT_TRUE(app.WaitUntil([&] { return !clock.IsActive() && Util::GetInputState(); }));
    app.Step(20);
    app.Tap("Info/Buttons/Btn_02");
    app.Step(20);
    app.SavePicture("cash_shop_balance");
}

TEST_F(CashShopTest, SubscriptionsRunFromTheirPurchase) {
    OpenShop();
    SelectTab("BtnSeasonTicket");
    app.Tap(*Cell("31일 활력 구독권")->object().Find("Button"));
    auto* const confirm = WaitFor<PanelPopUpCashShopConfirm>();
    app.SavePicture("cash_shop_subscribe");
    app.Tap(*confirm->object().Find("Buy"));
    WaitFor<PanelPopup2Buttons>()->ClosePanel();  // a subscription shows a notice in place of a reward
    const auto isRunning = [&] {
        return player.subScriptions->ActiveSelf(EnumData::SubScriptionType::Energy_Day_31);
    };
    // Closing the notice doesn't prove that the subscription has begun, so the test waits for the
    // player's own data to say so.
    EXPECT_TRUE(app.WaitUntil([&] { return isRunning() && Util::GetInputState(); }));
    app.Step(40);
    app.SavePicture("cash_shop_subscribed");
}

TEST_F(CashShopTest, ASaleThatEndsChangesTheScreen) {
    // Counts the requests for the shop list. It is atomic because the server's answer may be made
    // on another thread than the test's checks.
    std::atomic<int> asked = 0;
    OpenShop([&] {
        const std::string end =
            (ServerTime::Now() + TimeSpan::FromSeconds(6)).ToString("yyyy-MM-dd HH:mm:ss");
        // The counter is captured by reference to be shared with the test, but the end by value,
        // since that string is gone when the callback returns.
        app.server().Answer("/cashshop/requestShopList", [&asked, end](const JsonObject&) {
            const json::value event{{"scope", 0},
                                    {"title", "금전 한 줌"},
                                    {"start_date", "2020-01-01 00:00:00"},
                                    {"end_date", end}};
            const json::value product{{"pdId", 9700001}, {"first", 1}, {"scope", 0}};
            return json::value{{"success", true},
                               {"packet",
                                {{"cashShopItemList", json::array(1, product)},
                                 {"eventShops", json::array(++asked == 1 ? 1 : 0, event)}}}};
        });
    });
    SelectTab("BtnGold");
    const Object& event = *Panel()->object().Find("Info/Event");
    EXPECT_TRUE(event.IsActive());
    ASSERT_TRUE(app.WaitUntil([&] { return asked == 2; }));
    // The extra frames give a repeated request the time to show up; without them the count of 2
    // below would prove little.
    app.Step(200);
    EXPECT_FALSE(event.IsActive());
    EXPECT_EQ(asked, 2) << "the ended event asks once for a new list";
}

TEST_F(CashShopTest, GiftsPayOutAtTheirRanks) {
    // Prepares the store as OpenShop does, but stays on the map, because the gift is reached from
    // a button there.
    app.settings().Set("STORE_ASKS", "0");
    Enter("lord");
    ZorvikIABManager& store = ZorvikIABManager::instance();
    store.StartRoutine(store.Init());
    ASSERT_TRUE(app.WaitUntil([&] { return store.isInitialized() && Util::GetInputState(); }));
    app.SavePicture("gift_button");
    app.Tap("Btn_RankupGift");
    // The popup stays open from the purchase to the reward, so this reference serves for the whole
    // test.
    const Object& gift = WaitFor<PopupLordGift>()->object();
    app.SavePicture("gift_offered");
    app.Tap(*gift.Find("Buy"));
    WaitFor<PanelPopup2Buttons>()->ClosePanel();  // the gift is bought, but hasn't paid anything yet
    app.Step(10);
    ASSERT_TRUE(app.WaitUntil([&] { return gift.Find("Active")->IsActive() && Util::GetInputState(); }));
    app.Step(20);
    // Read after the purchase, so that the 1000 gold below can come only from the step that is
    // taken.
    const int gold = player.info->gold;
    app.Tap(*gift.Find("Steps")->Child(1)->Find("Take"));
    WaitFor<PopupGetReward>()->ClosePanel();
    app.Step(30);
    app.SavePicture("gift_taken");
    EXPECT_EQ(player.info->gold, gold + 1000);
    EXPECT_TRUE(gift.Find("Steps")->Child(1)->Find("Received")->IsActive());
}

TEST_F(CashShopTest, VipLevelsGiveTheirRewardsOnce) {
    OpenShop();
    app.Tap(*Panel()->object().Find("Info/Buttons/Btn_01"));
    const Object& panel = WaitFor<PanelVipLvReward>()->object();
    app.SavePicture("vip_rewards");
    const Object& first = *panel.Find("List/Scroll View/Grid")->Child(0);
    // The test needs a reward that can still be taken; after the tap, the button must give way to
    // the mark of completion, which leaves nothing to tap a second time.
    ASSERT_TRUE(first.Find("BtnVipReward")->IsActive());
    app.Tap(*first.Find("BtnVipReward"));
    ASSERT_TRUE(app.WaitUntil([&] { return first.Find("Completed")->IsActive() && Util::GetInputState(); }));
    app.Step(20);
    app.SavePicture("vip_reward_taken");
    EXPECT_FALSE(first.Find("BtnVipReward")->IsActive());

    CashShopPopup::Show();
    app.Step(20);
    app.SavePicture("vip_levels");
    app.Tap("CashShopPopup/Tabs/BtnPayment");
    app.Step(10);
    // Choosing a tab must do two things: show its own page and hide the one that was open.
    EXPECT_TRUE(app.Get("CashShopPopup/Payment").IsActive());
    EXPECT_FALSE(app.stage().Find("CashShopPopup")->Find("VIPLv")->IsActive());
}
