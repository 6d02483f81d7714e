/*
 * Buys offers on the screens of a running client: a chain whose products open one another, and
 * gifts for what was paid in a month. The fixture enters the world and starts the store before
 * each test, and Buy takes a cell through confirmation and reward back to a screen that accepts
 * input. The tests then compare what the client shows with the server's answers and records.
 */
#include <gtest/gtest.h>

#include "commerce/offers/monthly_purchase_event.h"
#include "commerce/offers/popup_linked_goods.h"
#include "commerce/purchase/zorvik_iab_manager.h"
#include "commerce/shop/cash_shop_grid_item.h"
#include "commerce/shop/panel_popup_cash_shop_confirm.h"
#include "engine/files/settings.h"
#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"
#include "net/platform.h"
#include "player/goods/user_cumulative_purchase_amounts.h"
#include "player/goods/user_linked_goods.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/popup_get_reward.h"
#include "world/entered_world_map.h"

using namespace engine;

namespace {

struct OffersTest : EnteredWorldMap {
    OffersTest() {
        // Buy expects no question between the shop's own confirmation and the reward, so the
        // store's asking is turned off before the store starts.
        app.settings().Set("STORE_ASKS", "0");
        Enter("lord");
        ZorvikIABManager& store = ZorvikIABManager::instance();
        store.StartRoutine(store.Init());
        EXPECT_TRUE(app.WaitUntil([&] { return store.isInitialized() && Util::GetInputState(); }));
    }
    // The platform is shared by the whole process, so it is dropped here and the next test doesn't
    // meet this one's.
    ~OffersTest() override { Platform::SetInstance(nullptr); }

    template <class Popup>
    Popup* WaitFor() {
        // Input must be accepted as well, since the callers tap on the popup right away. The
        // exception spares them a null check.
        if (!app.WaitUntil([&] { return app.stage().FindComponent<Popup>() && Util::GetInputState(); })) {
            app.SavePicture("offers_failure");
            throw std::runtime_error("nothing opens");
        }
        app.Step(10);
        return app.stage().FindComponent<Popup>();
    }
    // Fits cells that lead to the cash shop's confirmation. A product sold for goods asks with
    // another popup and needs its own steps, as in buySecond.
    void Buy(const Object& cell) {
        app.Tap(*cell.Find("Button"));
        app.Tap(*WaitFor<PanelPopUpCashShopConfirm>()->object().Find("Buy"));
        WaitFor<PopupGetReward>()->ClosePanel();
        app.Step(20);
        EXPECT_TRUE(app.WaitUntil(Util::GetInputState));
    }
};

}  // namespace

TEST_F(OffersTest, EachProductOfAChainOpensTheNext) {
    app.SavePicture("offers_map");
    app.Tap("Btn_LinkedGoods");
    const Object& list = *WaitFor<PopupLinkedGoods>()->object().Find("List/Scroll View/Grid");
    ASSERT_TRUE(app.WaitUntil([&] { return list.childCount() == 3 && Util::GetInputState(); }));
    app.SavePicture("linked_goods");
    EXPECT_TRUE(list.Child(1)->Find("LinkedGoodsMark/Lock")->IsActive());
    EXPECT_EQ(list.Child(1)->Find("Limit")->Get<Label>()->text(), "(0/1 bought)")
        << "the limit is the chain's, not the shop's";
    // Sent directly, because the locked cell offers no way to try this. The server itself has to
    // refuse the second product while the first isn't bought.
    bool isRefused = false;
    HttpRequest::Send("/goodsshop/goodsShopBuyItem", {{"pdID", 9800007}},
                      [&](const Reply& reply) { isRefused = reply.failed(); });
    EXPECT_TRUE(app.WaitUntil([&] { return isRefused; })) << "nobody skips the first product";
    // The number of cells is checked first, so that no cell is asked for while the list is
    // incomplete. Input is part of the condition because the callers tap next.
    const auto isOpen = [&](int place) {
        return list.childCount() == 3 && list.Child(place)->Find("LinkedGoodsMark/Open")->IsActive() &&
               Util::GetInputState();
    };
    Buy(*list.Child(0));
    ASSERT_TRUE(app.WaitUntil([&] { return isOpen(1); }));
    app.Step(20);
    app.SavePicture("linked_goods_open");
    EXPECT_EQ(list.Child(1)->Find("Button")->Get<Sprite>()->sprite(), "main_n") << "no longer a locked one";
    // Buying the first product fulfils the condition of 9800007 only. For 9700062 an earlier
    // product is still missing.
    EXPECT_TRUE(UserLinkedGoodses::CheckPrecedingCondition(1, 9800007));
    EXPECT_FALSE(UserLinkedGoodses::CheckPrecedingCondition(1, 9700062));

    const auto buySecond = [&] {  // this product is sold for goods
        app.Tap(*list.Child(1)->Find("Button"));
        auto* const question = WaitFor<PanelPopup2Buttons>();
        app.SavePicture("linked_goods_question");
        app.Tap(*question->Part("2btn/btn_purchase"));
        WaitFor<PopupGetReward>()->ClosePanel();
        EXPECT_TRUE(app.WaitUntil([&] { return isOpen(2); }));
        app.Step(20);
    };
    buySecond();
    Buy(*list.Child(2));
    app.SavePicture("linked_goods_done");
    app.Tap("LinkedGoods/BtnReset");
    auto* const question = WaitFor<PanelPopup2Buttons>();
    app.SavePicture("linked_goods_reset");
    app.Tap(*question->Part("2btn/btn_yes"));
    // A blocked input alone would make isOpen false, so input is asked for separately. Only then
    // does the negation say something about the list.
    EXPECT_TRUE(app.WaitUntil([&] { return !isOpen(1) && Util::GetInputState(); }))
        << "the chain begins anew";
    const Object* const first = list.Child(0);
    app.Step(200);  // the list is asked for again once the notice has faded
    ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
    app.Step(20);
    // The addresses are compared: the refreshed list must keep its cell objects, because a new
    // object under the finger would end the tap.
    EXPECT_EQ(list.Child(0), first) << "a tap that has begun isn't lost";
    Buy(*list.Child(0));
    ASSERT_TRUE(app.WaitUntil([&] { return isOpen(1); }));
    // The first purchase of the new round opens just the second product, and nothing is left over
    // from the round before.
    EXPECT_FALSE(isOpen(2));
    app.Step(20);
    buySecond();
}

TEST_F(OffersTest, WhatIsPaidInAMonthBringsGifts) {
    app.Tap("Btn_MonthlyEvent");
    const Object& event = WaitFor<PopupMonthlyPurchaseEvent>()->object();
    ASSERT_TRUE(app.WaitUntil([&] { return event.Find("Products/Grid")->childCount() == 2; }));
    app.Step(20);
    app.SavePicture("monthly_event");
    Buy(*event.Find("Products/Grid")->Child(0));
    ASSERT_TRUE(app.WaitUntil([&] { return event.Find("Bonus1/Get")->IsActive(); }));
    // The 1200 from this purchase reach the first bonus but not the second.
    EXPECT_EQ(player.userCumulativePurchaseAmounts->GetCurrentCPA()->purchaseAmount, 1200);
    EXPECT_FALSE(event.Find("Bonus2/Get")->IsActive());

    // A second month brings no second copy of the only emoticon, though the first letter isn't opened yet.
    constexpr int emoticon = 3060001, accessory = 3010121, otherTreasure = 3020008;
    // Counts the emoticons in all letters, opened or not, on the server. Two copies in a single
    // letter would count as two.
    const auto countLetters = [&] {
        std::ptrdiff_t letters = 0;
        app.server().Visit([&](World& world) {
            for (const auto& [srl, mail] : world.Of(player.info->uid)["_mails"])
                letters += std::ranges::count_if(
                    JsonObject(mail).Object("rewards").Array("items"),
                    [](const JsonObject item) { return item.Get("itemID", 0) == emoticon; });
        });
        return letters;
    };
    for (const int month : {1, 2}) {
        app.server().Visit([&](World& world) {
            Holder& buyer = world.Of(player.info->uid);
            // The player's treasures are taken away only before the first round. In the second
            // round the emoticon is still just in a letter, and that has to be enough to keep
            // another from being sent.
            for (const int item : {emoticon, accessory, otherTreasure})
                if (month == 1) PayItems(buyer, item, CountItems(buyer, item));
            ServerRecords& months = buyer["userCumulativePurchaseAmounts"];
            json::object& paid = months.Change(months.begin()->first);
            // A high sum and an empty list of rewards make the existing record look like a month
            // in which everything is still due. The purchase that follows then makes the server
            // hand it out.
            paid["purchase_amount"] = 30'000;
            paid["reward"] = json::array();
        });
        Buy(*event.Find("Products/Grid")->Child(0));
        EXPECT_EQ(countLetters(), 1);
    }
    // Collects the contents of the letters whose message begins by saying that the gift is already
    // owned. Over both rounds there must be exactly one such item.
    std::vector<int> brought;
    app.server().Visit([&](World& world) {
        for (const auto& [srl, mail] : world.Of(player.info->uid)["_mails"])
            if (JsonObject(mail).Get("message", "").starts_with("이미 가지고 계신 선물"))
                for (const JsonObject item : JsonObject(mail).Object("rewards").Array("items"))
                    brought.push_back(item.Get("itemID", 0));
    });
    EXPECT_EQ(brought, std::vector{otherTreasure})
        << "in place of a treasure that the player has, and the letter says why";
}
