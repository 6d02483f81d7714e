/*
 * Tests the icons for items, goods and seal rewards by reading back the sprite names, label texts
 * and child objects they show. The fixture fills a known player from JSON, and the tests make
 * their widgets from prefabs under the UI root. Later calls of player.Take change the same data,
 * which shows whether an icon follows its item. Settings stay on an icon from one call to the
 * next, so the order of steps within a test matters. Delays are counted in engine steps, fifty to
 * the second.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/items.h"
#include "engine/widgets/sprite.h"
#include "player/goods/user_items.h"
#include "player/goods/user_treasures.h"
#include "player/units/user_units.h"
#include "support/known_player.h"
#include "ui/construction.h"
#include "ui/widgets/goods/good_ui.h"
#include "ui/widgets/goods/goods_ui.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/goods/seal_reward_grid_item.h"
#include "ui/widgets/heroes/skill_ui.h"
#include "ui/widgets/heroes/unit_ui.h"

using EnumData::GoodsType;

namespace {

struct Icons : testing::Test {
    Icons() {
        player.app.MakeUIRoot();
        // Hero 1 wears item 13 through weapon_tr, while hero 2 wears nothing. Tests refer to items
        // and heroes by srl, not by item_id or unit_id.
        player.Take(R"({"user":{"user_id":7},
            "items":{"upserted":[{"srl":11,"item_id":3010011,"exp":0}, {"srl":12,"item_id":3000396,"amount":3},
                                 {"srl":13,"item_id":3020001}, {"srl":14,"item_id":3020008}]},
            "units":{"upserted":[{"srl":1,"user_id":7,"unit_id":1100001,"weapon_tr":"13"},
                                 {"srl":2,"user_id":7,"unit_id":1100004}]}})");
    }

    template <class T>
    T& Make(const engine::Object* prefab) {
        // The step gives the new object a frame to start up before a test touches it. The prefab
        // must hold a T, as the result is dereferenced.
        engine::Object* const object = Util::InstantiateOnUIRoot(prefab);
        player.app.Step();
        return *object->GetInChildren<T>();
    }
    static std::string TextOf(const engine::Component& icon, std::string_view path) {
        // The path must lead to a label. A hidden label and an empty one both give "", so a look
        // without an amount ends in a bare space.
        const auto* const label = Util::GetSpecificComponent<engine::Label>(&icon.object(), path);
        return label->object().IsActive() ? label->text() : "";
    }
    static std::string FrameOf(const engine::Component& icon) {
        return Util::GetSpecificComponent<engine::Sprite>(&icon.object(), "iconFrame")->sprite();
    }
    auto Item(std::uint64_t srl) { return (*player.mine.items)[srl]; }
    auto Hero(std::uint64_t srl) { return (*player.mine.units)[srl]; }

    KnownPlayer player;
};

}  // namespace

TEST_F(Icons, TellWhatAnItemIsWorth) {
    ItemUI& icon = Make<ItemUI>(PrefabsLib::itemUI());
    const auto look = [&] { return FrameOf(icon) + ' ' + TextOf(icon, "desc"); };

    icon.SetItem(3000396, 1234);
    EXPECT_EQ(look(), "itembox_n x1,234");
    icon.SetItem(3000396);
    EXPECT_EQ(look(), "itembox_n ");
    icon.SetItem(3090006, 1234);
    EXPECT_EQ(look(), "itembox_n 1,234") << "experience has no \"x\"";
    icon.SetItem(3070001);
    EXPECT_EQ(look(), "itembox_Skin_n ");
    icon.SetItem(0);
    EXPECT_EQ(look(), "itembox_n_noitem ");
    icon.SetItem(3020101);
    EXPECT_EQ(look(), "itembox_C_treasure_n ");
    // The icon still remembers the treasure 3020101 from the call before, which is why the default
    // picture gets a treasure frame.
    icon.SetDefaultEquip(EnumData::ItemType::SWORD);
    EXPECT_EQ(look(), "itembox_treasure_n ") << "the place is still one for treasures";

    icon.SetUserItem(Item(11));
    EXPECT_EQ(look(), "itembox_n LV.1");
    // These are plain fields, so they are set before SetItem draws the icon. The player owns a
    // 3010011 as srl 11, and the frame becomes itembox_d.
    icon.checkIsOwned = icon.IsCountable = true;
    icon.SetItem(3010011, 2);
    EXPECT_EQ(look(), "itembox_d x2");

    icon.checkIsOwned = false;
    // Equal bounds give one certain amount, x3. The range 3 to 5 further down comes without any
    // amount.
    RewardInfo reward{.id = 3000396, .min = 3, .max = 3};
    icon.SetReward(reward);
    EXPECT_EQ(look(), "itembox_n x3");
    reward.max = 5;
    reward.guildJopType = EnumData::GuildJopType::General;
    icon.SetReward(reward);
    EXPECT_EQ(look(), "itembox_green_n ");
    icon.SetReward({.type = RewardInfo::Type::TimeBox, .id = 13900001, .count = 1});
    EXPECT_EQ(look(), "itembox_treasure_n ");
    EXPECT_THROW(icon.SetReward({.type = RewardInfo::Type::Good}), std::invalid_argument);
}

TEST_F(Icons, FollowTheirItem) {
    ItemUI& icon = Make<ItemUI>(PrefabsLib::itemUI());
    int updates = 0;
    icon.itemUpdatedCallback = [&] { ++updates; };
    icon.SetUserItem(Item(12));
    // Giving the same item twice must not cut the link to it: the update below still has to reach
    // the icon.
    icon.SetUserItem(Item(12));
    player.Take(R"({"items":{"upserted":[{"srl":12,"amount":8}]}})");
    EXPECT_EQ(TextOf(icon, "desc"), "x8");
    EXPECT_GT(updates, 0);
    icon.SetItem(3010011);
    // Cleared after SetItem, so that a callback from the switch itself isn't taken for one from
    // the update of item 12.
    updates = 0;
    player.Take(R"({"items":{"upserted":[{"srl":12,"amount":9}]}})");
    EXPECT_EQ(updates, 0) << "the icon shows another item";
}

TEST_F(Icons, TellWhoWearsAnItem) {
    ItemUI& icon = Make<ItemUI>(PrefabsLib::itemUI());
    const auto mark = [&] {
        const engine::Object& badge = *icon.object().Find("WearNow");
        return badge.IsActive() ? badge.Get<engine::Sprite>()->sprite() + ' ' + TextOf(icon, "WearNow/Label")
                                : "";
    };
    icon.SetUserItem(Item(13));
    // Hero 1 has 13 in weapon_tr and gets deck_defense_bg. Hero 2 doesn't wear it, so the badge
    // has the other background with the same words.
    icon.SetShowEquippedInfo(Hero(1), true, false);
    EXPECT_EQ(mark(), "deck_defense_bg 착용중");
    icon.SetShowEquippedInfo(Hero(2), true, false);
    EXPECT_EQ(mark(), "deck_defensesub_bg 착용중");
    icon.HideEquippedInfo();
    EXPECT_EQ(mark(), "");
    icon.isOwned = true;
    icon.SetUserItem(Item(11));
    EXPECT_EQ(mark(), "deck_defensesub_bg 귀속");

    // Both sets hold item 13 and belong to job_type 1210001, with deck_id 1 and 3. For hero 2 the
    // number stays empty, yet isEquippedQuickSlot is true.
    player.Take(R"({"treasureQuickSlots":{"upserted":[{"srl":1,"job_type":1210001,"deck_id":1,"weapon_tr":13},
                                                      {"srl":2,"job_type":1210001,"deck_id":3,"weapon_tr":13}]}})");
    icon.SetUserItem(Item(13));
    icon.ShowQuickSlotInfo(Hero(1));
    EXPECT_EQ(TextOf(icon, "SelectedQuickEquip/Number"), "13");
    icon.ShowQuickSlotInfo(Hero(2));
    EXPECT_TRUE(icon.isEquippedQuickSlot());
    EXPECT_EQ(TextOf(icon, "SelectedQuickEquip/Number"), "") << "the item's sets are for another class";
}

TEST_F(Icons, CallBackWhenTheyAreTouched) {
    ItemUI& icon = Make<ItemUI>(PrefabsLib::itemUI());
    std::string touches;
    icon.OnClickHandler = [&](ItemUI&) { touches += "click "; };
    icon.OnSelectHandler = [&](ItemUI&) { touches += "select "; };
    icon.OnPressHandler = [&](ItemUI&) { touches += "press "; };
    icon.OnReleaseHandler = [&](ItemUI&) { touches += "release "; };
    icon.OnClickNoCheckValidHandler = [&](ItemUI&) { touches += "any"; };
    const engine::Object& frame = *icon.object().Find("iconFrame");

    player.app.Tap(frame);
    // std::exchange empties the record while reading it, so the next tap starts afresh. Without an
    // item only OnClickNoCheckValidHandler is called.
    EXPECT_EQ(std::exchange(touches, ""), "any") << "the icon is empty";
    // The flag is set on the player's own item before the icon takes it. The tap must then clear
    // both the badge and the flag, or the item would be marked as new again.
    Item(12)->isAdded = true;
    icon.SetUserItem(Item(12));
    EXPECT_TRUE(frame.Find("new")->IsActive());
    player.app.Tap(frame);
    EXPECT_EQ(touches, "press release click any");
    EXPECT_FALSE(frame.Find("new")->IsActive());
    EXPECT_FALSE(Item(12)->isAdded);
}

TEST_F(Icons, FlickerWhenAnItemIsPutOn) {
    ItemUI& icon = Make<ItemUI>(PrefabsLib::itemUI());
    icon.SetUserItemWithFlicker(Item(13), Hero(1));
    EXPECT_TRUE(icon.object().Find("iconFrame/itemEquipFx"));
    // Thirty steps are 0.6 seconds, by which time the effect must have removed itself and left the
    // picture enabled.
    player.app.Step(30);
    EXPECT_FALSE(icon.object().Find("iconFrame/itemEquipFx"));
    EXPECT_TRUE(icon.object().Find("iconFrame/icon")->Get<engine::TextureView>()->IsEnabled());
    icon.SetUserItemWithFlicker(Item(13), Hero(1));
    EXPECT_FALSE(icon.object().Find("iconFrame/itemEquipFx")) << "the icon showed the item already";
}

TEST_F(Icons, ARotatorShowsItemsInTurn) {
    ItemUI& icon = Make<ItemUI>(PrefabsLib::itemUI());
    auto* const rotator = icon.object().parent()->Add<ItemUIRotator>();
    rotator->interval = 1;
    rotator->SetItemIds({});
    EXPECT_FALSE(icon.itemData());
    rotator->SetItemIds(std::array{3000396, 3000397});
    std::vector<int> shown;
    // The id is noted before each wait. 51 steps are just over the interval of one second, so the
    // notes fall at 0, 1.02 and 2.04 seconds: first item, second, and the first again.
    for (int i = 0; i < 3; ++i, player.app.Step(51)) shown.push_back(icon.itemData()->id);
    EXPECT_THAT(shown, testing::ElementsAre(3000396, 3000397, 3000396));
}

TEST_F(Icons, GoodsRunToTheirNewAmount) {
    GoodsUI& goods = Make<GoodsUI>(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/Goods"));
    const auto bar = [&] { return goods.object().Find("Bar")->Get<engine::Sprite>()->fillAmount; };
    goods.Init(1000, 4000, 1, true);
    EXPECT_EQ(TextOf(goods, "value"), "1,000/4,000");
    EXPECT_FLOAT_EQ(bar(), 0.25f);
    // The maximum of 4000 is kept. After 25 steps, half a second, the amount has run from 1000 to
    // about 2000, so the bar is at 0.5; 30 steps more take it past the end.
    goods.SetValue(3000);
    player.app.Step(25);
    EXPECT_NEAR(bar(), 0.5f, 0.02f);
    EXPECT_NE(TextOf(goods, "value"), "3,000/4,000");
    player.app.Step(30);
    EXPECT_EQ(TextOf(goods, "value"), "3,000/4,000");

    // A maximum of zero must give an empty bar; the result of 0/0 as a fraction would not compare
    // equal to 0.
    goods.SetValue(0, 0);
    goods.object().SetActive(false);
    goods.object().SetActive(true);
    EXPECT_EQ(TextOf(goods, "value"), "0/0") << "an icon that is hidden jumps to its last value";
    EXPECT_EQ(bar(), 0);
    goods.SetUnknown();
    EXPECT_EQ(TextOf(goods, "value"), "??");
    // The amount is the same as before SetUnknown, but it still has to replace the question marks.
    goods.SetValue(0, 0);
    player.app.Step(60);
    EXPECT_EQ(TextOf(goods, "value"), "0/0");
}

// All icons in one picture, without a warning: have a look at build/pictures when you change one.
TEST_F(Icons, StandTogether) {
    engine::LogCapture log;
    engine::Object* const sheet = Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/UI/Window"));
    int count = 0;
    const auto place = [&](engine::Component& icon) {
        // Make returns a component that may lie deep in its prefab, so this climbs to the object
        // directly below the UI root and moves the whole instance. Place each icon once:
        // afterwards the climb would end at the sheet itself.
        engine::Object* shown = &icon.object();
        while (shown->parent() != Util::GetUIRoot()) shown = shown->parent();
        shown->SetParent(sheet);
        // Ten icons fill a row. For count 12 the column is 2 and the row 1, which gives x = -470 +
        // 208 = -262 and y = 200 - 104 = 96.
        shown->SetLocalPosition({-470 + 104.0f * static_cast<float>(count % 10),
                                 200 - 104.0f * static_cast<float>(count / 10), 0});
        ++count;
    };
    for (const int id :
         {3010012, 3010024, 3010033, 3010041, 3010052, 3010063, 3010074, 3010081, 3010093, 3010103,
          3010124, 3020001, 3020002, 3020003, 3020101, 3000396, 3100028, 3043605, 3070001, 3060001}) {
        ItemUI& icon = Make<ItemUI>(PrefabsLib::itemUI());
        icon.SetItem(id, 12);
        place(icon);
    }
    for (const std::uint64_t srl : {11, 12, 13}) {
        ItemUI& icon = Make<ItemUI>(PrefabsLib::itemUI());
        Item(srl)->isAdded = true;
        Item(srl)->locked = true;
        icon.SetUserItem(Item(srl));
        icon.SetShowEquippedInfo(Hero(1), true, false);
        icon.SetIsSelected(srl == 12);
        place(icon);
    }
    for (const auto type : {EnumData::ItemType::SWORD, EnumData::ItemType::ARMOR, EnumData::ItemType::NONE}) {
        ItemUI& icon = Make<ItemUI>(PrefabsLib::itemUI());
        icon.SetDefaultEquip(type);
        place(icon);
    }
    for (const auto type :
         {GoodsType::Food, GoodsType::Silver, GoodsType::Gold, GoodsType::Stamp, GoodsType::Fame}) {
        GoodUI& icon = Make<GoodUI>(PrefabsLib::goodUI());
        icon.SetGoods(type, 12500);
        place(icon);
    }
    for (const int id : {1100001, 1100002, 1100004, 1100006, 1100009, 1100012}) {
        UnitUI& icon = Make<UnitUI>(PrefabsLib::unitUI());
        icon.SetUnit(id, 0, id == 1100002);
        place(icon);
    }
    player.app.Step(5);
    player.app.SavePicture("icons");
    // Checked last, so that warnings from making, stepping and drawing the icons are all caught.
    EXPECT_THAT(log.lines(), testing::IsEmpty());
}

TEST_F(Icons, ASealRewardTellsHowManySealsItTakes) {
    auto& cell = Make<SealRewardGridItem>(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/SealRewardGridItem"));
    cell.UpdateUI({.id = 3000396}, 12);
    player.app.SavePicture("seal_reward");
    EXPECT_EQ(TextOf(cell, "text"), "12");
    EXPECT_TRUE(cell.object().Find("Stamp")->IsActive());
    EXPECT_EQ(cell.object().GetInChildren<ItemUI>()->itemData()->id, 3000396);
    // A price of 0 hides the stamp, while a reward without an id is refused with an exception.
    cell.UpdateUI({.id = 3010011}, 0);
    EXPECT_FALSE(cell.object().Find("Stamp")->IsActive());
    EXPECT_THROW(cell.UpdateUI({}, 1), std::runtime_error);
}
