/*
 * Walks through the box shop as a player does, paying with nothing, silver, keys and stamps, and
 * compares the goods before and after. The fixture opens the store and the shop, finds boxes by
 * name and turns the cards of an opened box. The last test uses a different panel, in which the
 * player sees the contents before buying.
 */
#include "commerce/boxes/panel_popup_box_shop.h"

#include <gmock/gmock.h>

#include "commerce/boxes/select_box_open.h"
#include "commerce/boxes/treasure_box_open.h"
#include "commerce/purchase/zorvik_iab_manager.h"
#include "commerce/shop/panel_popup_cash_shop_confirm.h"
#include "engine/files/settings.h"
#include "engine/widgets/label.h"
#include "heroes/treasures/popup_obtainable_treasure_book.h"
#include "heroes/treasures/treasure_catalogue.h"
#include "net/platform.h"
#include "player/goods/user_items.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/popups/popup_get_reward.h"
#include "world/entered_world_map.h"

using namespace engine;

namespace {

struct BoxShopTest : EnteredWorldMap {
    // Runs before the base is destroyed, and leaves no platform behind for later tests.
    ~BoxShopTest() override { Platform::SetInstance(nullptr); }

    void EnterWithStore() {
        // The setting has to be in place before the store starts.
        app.settings().Set("STORE_ASKS", "0");
        Enter("lord");
        ZorvikIABManager& store = ZorvikIABManager::instance();
        store.StartRoutine(store.Init());
        // Init runs as a routine over several frames, so the shop may be opened only once it has
        // finished.
        ASSERT_TRUE(app.WaitUntil([&] { return store.isInitialized(); }));
    }
    void OpenShop() {
        EnterWithStore();
        PanelPopupBoxShop::Show();
        WaitFor<PanelPopupBoxShop>();
    }
    // Waits until the popup is there and takes input. It throws instead of asserting, because an
    // assertion can't leave a function that returns a value. The picture shows what was on the
    // screen instead.
    template <class Popup>
    Popup* WaitFor() {
        if (!app.WaitUntil([&] { return app.stage().FindComponent<Popup>() && Util::GetInputState(); })) {
            app.SavePicture("box_shop_failure");
            throw std::runtime_error("nothing opens");
        }
        app.Step(20);
        // Looks the popup up again, since it may have changed during the steps above.
        return app.stage().FindComponent<Popup>();
    }
    // Boxes are found by the translated text on their label, so a cell has to be on the stage
    // already. The reference holds only as long as the shop keeps that cell, so callers fetch it
    // anew for each tap.
    Object& Cell(std::string_view name) {
        for (auto* const cell : app.stage().FindComponents<CashShopGridItem>())
            if (cell->object().Find("Name")->Get<Label>()->text() == Localization::Get(name))
                return cell->object();
        throw std::runtime_error("no such box");
    }
    // Turns the cards of the opened box, and goes back to the shop. The light around the box tells which box
    // it is.
    void TakeCards(const char* picture, const char* shine) {
        auto* const cards = WaitFor<TreasureBoxOpen>();
        app.Step(60);
        app.SavePicture("box_closed");
        app.PressKey(Key::Escape);  // turns the cards, and later presses the only button that is left
        // The close button appears only when the cards are turned. A second key press before that
        // would not close the box.
        ASSERT_TRUE(app.WaitUntil([&] { return cards->object().Find("BtnClose")->IsActive(); }));
        app.Step(60);
        app.SavePicture(picture);
        const Object& looks = *cards->object().Find("BoxOpen/Boxes");
        for (int i = 0; i < looks.childCount(); ++i)
            EXPECT_EQ(looks.Child(i)->IsActive(), looks.Child(i)->name() == shine);
        app.PressKey(Key::Escape);
        // The closing box can still block input for a moment, so the shop is touched only after
        // both waits.
        ASSERT_TRUE(app.WaitUntil([&] { return !app.stage().FindComponent<TreasureBoxOpen>(); }));
        ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
        app.Step(20);
    }
};

}  // namespace

TEST_F(BoxShopTest, OpensBoxesForNothingForGoodsForKeysAndForStamps) {
    OpenShop();
    app.SavePicture("box_shop");
    app.Tap(*Cell("왕의 상자").Find("ExMark"));
    app.Step(10);
    app.SavePicture("box_shop_tooltip");
    app.Tap(*Cell("왕의 상자").Find("Tooltip/BtnDetail"));
    auto* const inside = WaitFor<PopupObtainableTreasureBook>();
    app.SavePicture("box_shop_inside");
    // The list of what the box may hold must not be the empty one.
    EXPECT_FALSE(inside->object().GetInChildren<TreasureCatalogue>(true)->object().Find("Empty")->IsActive());
    inside->ClosePanel();
    app.Step(20);

    // Silver is compared with this amount twice: unchanged after the free box, 1000 less after the
    // second one.
    const int silver = player.info->silver();
    app.Tap(*Cell("작은 상자").Find("Button"));
    TakeCards("box_shop_free_card", "SmallBox");
    EXPECT_EQ(player.info->silver(), silver) << "the first box of a day costs nothing";
    app.Tap(*Cell("작은 상자").Find("Button"));
    // From the second box on, the purchase has to be confirmed.
    app.Tap(*WaitFor<PanelPopup2Buttons>()->Part("2btn/btn_purchase"));
    TakeCards("box_shop_silver_card", "SmallBox");
    EXPECT_EQ(player.info->silver(), silver - 1000);

    const int keys = Util::GetItemCount(3050001);
    app.Tap(*Cell("보물상자").Find("Button11"));
    auto* const choice = WaitFor<PanelPopup3Buttons>();
    app.SavePicture("box_shop_choice");
    app.Tap(*choice->Part("3btn/btn_2"));
    TakeCards("box_shop_eleven_cards", "BigBox");
    // Eleven cards cost 10 keys, and one key comes back, so 9 fewer are left.
    EXPECT_EQ(Util::GetItemCount(3050001), keys - 10 + 1) << "the tenth box brings a key";

    const int stamps = Util::GetItemCount(3100108);
    // The box for stamps is on another tab, so its cell can be found only after this tap.
    app.Tap("BtnPromote");
    app.Step(20);
    app.SavePicture("box_shop_stamps");
    app.Tap(*Cell("추억의 상자").Find("Button"));
    app.Tap(*WaitFor<PanelPopup3Buttons>()->Part("3btn/btn_2"));
    TakeCards("box_shop_stamp_card", "KingBox");
    EXPECT_EQ(Util::GetItemCount(3100108), stamps - 5);
}

TEST_F(BoxShopTest, SellsMedicineByThePile) {
    OpenShop();
    const int silver = player.info->silver();
    app.Tap(*Cell("약재 꾸러미").Find("Button"));
    auto* const popup = WaitFor<PanelPopup2Buttons>();
    app.SavePicture("box_shop_pile");
    app.Tap(*popup->Part("2btn/btn_purchase"));
    // Medicine comes without cards to turn: the reward popup follows the purchase directly.
    WaitFor<PopupGetReward>()->ClosePanel();
    EXPECT_EQ(player.info->silver(), silver - 300);
}

TEST_F(BoxShopTest, SomeBoxesShowWhatThePlayerBuys) {
    EnterWithStore();
    app.Tap("Btn_SelectBox");
    WaitFor<SelectBoxOpen>();
    const auto box = [&] { return player.userSelectBoxes->GetBoxByCashShopId(9700031); };
    // Reads the box's first reward at each call, because a refresh can change what the box holds.
    const auto count = [&] { return player.items->GetItemCount(box()->selectBoxRewards[0].id); };
    app.Tap("BtnOpenRefresh");
    app.Tap(*WaitFor<PanelPopup2Buttons>()->Part("2btn/btn_purchase"));
    // The refresh goes through the server, so its count is waited for before the panel is used
    // again.
    ASSERT_TRUE(app.WaitUntil([&] { return box()->refreshCount() == 1; }));
    app.Step(40);
    WaitFor<SelectBoxOpen>();
    // Leaving the panel doesn't use up the box: it can be opened again and bought from.
    app.PressKey(Key::Escape);
    ASSERT_TRUE(app.WaitUntil([&] { return !app.stage().FindComponent<SelectBoxOpen>(); }))
        << "the player can choose later";
    app.Step(40);
    app.Tap("Btn_SelectBox");
    WaitFor<SelectBoxOpen>();
    app.Tap("BtnOpenAll");
    ASSERT_TRUE(app.WaitUntil(
        [&] { return app.stage().FindComponent<SelectBoxOpen>()->object().Find("BtnBuy")->IsActive(); }));
    app.Step(60);
    app.SavePicture("select_box");
    // Counted after the refresh, so that it is about the reward that is now for sale.
    const int before = count();
    app.Tap("BtnBuy");
    auto* const confirm = WaitFor<PanelPopUpCashShopConfirm>();
    app.SavePicture("select_box_confirm");
    app.Tap(*confirm->object().Find("Buy"));
    WaitFor<PopupGetReward>()->ClosePanel();
    EXPECT_GT(count(), before);
    // After the purchase the panel closes by itself, without another tap.
    EXPECT_TRUE(app.WaitUntil([&] { return !app.stage().FindComponent<SelectBoxOpen>(); }));
}
