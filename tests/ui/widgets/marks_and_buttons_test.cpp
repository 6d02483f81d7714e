/*
 * Checks small marks and buttons that follow the player's data, the server's clock or a server's
 * reply. The tests build most widgets from short templates under the UI root, change the data
 * through LoggedInPlayer, and read colours, texts and visibility. Several widgets must notice a
 * change by themselves, so the data changes after the widget has been set up. Countdowns and
 * replies need frames to pass, which is why those tests step the application before they look.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/looks/prefabs_lib.h"
#include "data/obtainable_items.h"
#include "engine/objects/template.h"
#include "modes/pedlar_state_manager.h"
#include "net/server_time.h"
#include "player/goods/user_boxes.h"
#include "player/goods/user_items.h"
#include "player/units/user_units.h"
#include "support/logged_in_player.h"
#include "ui/construction.h"
#include "ui/price.h"
#include "ui/ui_label_localized.h"
#include "ui/widgets/buttons/button_purchase.h"
#include "ui/widgets/buttons/countdown_icons.h"
#include "ui/widgets/buttons/lord_gift_button.h"
#include "ui/widgets/heroes/favorite_marks.h"

using testing::ElementsAre;

namespace {

struct MarksAndButtons : testing::Test {
    MarksAndButtons() { player.app.MakeUIRoot(); }
    // Reads a template and hangs it under the UI root, which the constructor has made. The stage
    // takes the object over, and the test keeps only a reference to it.
    engine::Object& Make(std::string_view xml) {
        return *player.app.stage().Adopt(player.app.templates().Read(xml, "test"), Util::GetUIRoot());
    }
    static std::string TextOf(const engine::Object& object, std::string_view path) {
        return object.Find(path)->Get<engine::Label>()->text();
    }
    // The name becomes the tag of the component in the template, so it must be the one that stands
    // for T; otherwise Get finds no T to return. The label and the "newtag" child are the parts
    // that the tests look at.
    template <class T>
    T& MakeCountdown(std::string name) {
        return *Make("<object><" + name +
                     R"(/><object name="Label"><UILabelLocalized/></object><object name="newtag"/></object>)")
                    .Get<T>();
    }
    LoggedInPlayer player;
};

}  // namespace

TEST_F(MarksAndButtons, APriceTurnsWhiteOnceItCanBePaid) {
    engine::Object& button = Make(R"(
        <object><ButtonPurchase/><object name="Icon"><Sprite/><object name="Label"><UILabelLocalized/></object></object></object>)");
    auto& price = *button.Get<ButtonPurchase>();
    const auto isRed = [&] {
        return button.Find("Icon/Label")->Get<engine::Label>()->color() == Util::lacking;
    };
    // The colour is compared with Util::lacking. With 10 silver a price of 1,000 can't be paid;
    // with exactly 1,000 it can, and the label changes without a second Initialize.
    player.Take(R"({"user":{"silver":10}})");
    price.Initialize(EnumData::GoodsType::Silver, 1000);
    EXPECT_EQ(TextOf(button, "Icon/Label"), "1,000");
    EXPECT_TRUE(isRed());
    player.Take(R"({"user":{"silver":1000}})");
    EXPECT_FALSE(isRed());
    // The same button can be given a price in items instead. The player has none of them yet, so
    // it starts out red, and the two items that arrive are just enough.
    price.Initialize(EnumData::ItemType::TOKEN_TREASUREBOX, 2);
    EXPECT_TRUE(isRed());
    player.Take(R"({"items":{"upserted":[{"srl":1,"item_id":3050001,"amount":2}]}})");
    EXPECT_FALSE(isRed());
}

TEST_F(MarksAndButtons, BoxesAndThePedlarCountDown) {
    const DateTime now = *DateTime::Parse("2026-05-05 10:00:00");
    // The clock is set before the widgets are made, so that they count from a known time.
    ServerTime::Set(now);
    auto& box = MakeCountdown<TreasureBoxIconUI>("TreasureBoxIconUI");
    auto& shop = MakeCountdown<PackManIconUI>("PackManIconUI");
    EXPECT_FALSE(shop.object().IsActive());
    EXPECT_TRUE(box.object().Find("newtag")->IsActive());

    // 3903.5 seconds are 1 hour, 5 minutes and 3.5 seconds, and the fraction is cut off. The half
    // second keeps the reading away from the edge of a whole second: the text moves on to 01:05:02
    // once more than half a second has passed.
    PedlarStateManager::packManShopLimit = ServerTime::Now() + TimeSpan::FromSeconds(3903.5);
    shop.ShowIcon();
    EXPECT_EQ(TextOf(shop.object(), "Label"), "01:05:03");
    player.app.Step(55);
    EXPECT_EQ(TextOf(shop.object(), "Label"), "01:05:02");
    // A limit that has been reached hides the icon during the next steps; nobody has to call it.
    PedlarStateManager::packManShopLimit = ServerTime::Now();
    player.app.Step(55);
    EXPECT_FALSE(shop.object().IsActive());
    // The limit is static and outlives this test, so it is put back for those that run afterwards.
    PedlarStateManager::packManShopLimit = DateTime::MinValue;
}

TEST_F(MarksAndButtons, AHerosMarkCanBeChanged) {
    player.Take(R"({"units":{"upserted":[{"srl":1,"unit_id":1100001,"is_favorite":"N"}]}})");
    auto& mark = *Util::InstantiateOnUIRoot<UnitFavoriteUI>(PrefabsLib::GetPrefab("Prefabs/UI/Favorite"));
    int changes = 0;
    mark.OnClickHandler = [&](UnitFavoriteUI&) { ++changes; };
    // No hero is set yet, so this click must not count as a change. The handler is already
    // attached and would notice it, which the final count of 1 rules out.
    mark.OnClick();
    mark.SetUserUnit((*player.mine.units)[1]);
    player.app.Step();
    // The tap marks the hero at once, before the server has answered.
    player.app.Tap(mark.object());
    EXPECT_TRUE(mark.object().Find("OutSelected")->IsActive());
    mark.OnClick();
    EXPECT_EQ(changes, 1) << "the server hasn't answered the first change yet";
}

TEST_F(MarksAndButtons, GiftsPayOutOneAfterTheOther) {
    // The reply is laid ready before the button exists, so that it is there whenever the button
    // asks. One history entry carries an index and the other is empty.
    player.replies["/cashshop/getRankupGiftHistories"] =
        R"({"success":true,"cashshopItemInfo":{},"cashshopItemPurchased":true,"rankupGiftHistories":[{"rankupgift_index":0},{}]})";
    engine::Object& button = Make(R"(<object><LordGiftButton rankupGiftId="9900002"/><object name="newtag"/>
        <object name="iconText"><UILabelLocalized/></object></object>)");
    auto& gift = *button.Get<LordGiftButton>();
    player.app.Step();
    EXPECT_EQ(TextOf(button, "iconText"), "군주의 선물");
    ASSERT_TRUE(player.app.StepUntil([&] { return !button.Find("newtag")->IsActive(); }))
        << "the player's level is too low for the others";
    // The optional tells "no answer yet" from an answer of false; a plain bool could not. The
    // value comes from cashshopItemPurchased in the reply above.
    std::optional<bool> isPurchased;
    gift.Refresh([&](bool answer) { isPurchased = answer; });
    ASSERT_TRUE(player.app.StepUntil([&] { return isPurchased.has_value(); }));
    EXPECT_TRUE(*isPurchased);
    // Once both rewards have been taken, the button moves on to the next gift and shows that one's
    // name.
    gift.SetGotReward(1);
    gift.SetGotReward(2);
    EXPECT_EQ(TextOf(button, "iconText"), "큰 군주의 선물");
}

TEST_F(MarksAndButtons, BoxesTellWhatTheyCanGive) {
    // The second argument names the kinds of item to leave out; an empty list leaves out nothing.
    const TreasureBook::ObtainableTreasure all({1, 2, 3}, {}),
        noArmor({1, 2, 3}, {EnumData::ItemSlotType::ARMOR_TREASURE});
    const auto items = all.GetObtainableItems(0);
    EXPECT_GE(items.size(), noArmor.GetObtainableItems(0).size());
    // Tab 0 holds everything, and tabs 1 to 3 divide it up. Equal sums mean that no item is
    // dropped or counted in two tabs.
    std::size_t sum = 0;
    for (int tab = 1; tab <= 3; ++tab) sum += all.GetObtainableItems(tab).size();
    EXPECT_EQ(sum, items.size());
    // Tab 2 is the one for armor, so leaving out armor treasures empties it.
    EXPECT_THAT(noArmor.GetObtainableItems(2), testing::IsEmpty());
    EXPECT_THAT(TreasureBook::ObtainableUniqueInBoxShop(0).GetObtainableItems(0), testing::IsEmpty());
}
