/*
 * Checks the small windows that tell about money, goods and items: which one opens for a given
 * kind, what its labels and buttons say, and whether it fits on the screen. Each test starts with
 * a UI root and a player fed with JSON, opens a tooltip through a static Show or a tap, and then
 * looks the window up by its path on the stage. Because the lookup goes by name, tests that open
 * several tooltips in a row get rid of the old one first, by a tap beside it or with DestroyNow.
 */
#include "ui/tooltips/goods_tooltips.h"

#include <gtest/gtest.h>

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "engine/objects/stage.h"
#include "engine/widgets/button.h"
#include "player/goods/reward_info.h"
#include "player/units/user_units.h"
#include "support/known_player.h"
#include "ui/construction.h"
#include "ui/price.h"
#include "ui/ui_components.h"
#include "ui/ui_label_localized.h"
#include "ui/widgets/goods/top_goods_info.h"

using EnumData::GoodsType;

namespace {

// The UI root is made before the player's data arrives and before a tooltip is shown. The
// 9,000,000 silver is on purpose more than the player has room for.
struct GoodsTooltips : testing::Test {
    GoodsTooltips() {
        player.app.MakeUIRoot();
        player.Take(R"({"user":{"user_id":7,"silver":9000000,"food":500}})");
    }
    engine::Object& Find(std::string_view path) { return player.app.Get(path); }
    // How far the window's edges are inside the screen: left, right, bottom.
    std::array<float, 3> RoomAround(std::string_view path) {
        const engine::Object& frame = Find(path);
        const engine::Vec2 size = frame.Get<engine::Widget>()->size();
        const engine::Vec3 place = frame.localPosition();
        // The screen is 1280 by 720 with its origin in the middle, hence 640 and 360. The window's
        // x is its middle but its y is its top edge, so the bottom lies a whole height lower. A
        // window 200 wide at x = 500 leaves 640 - 500 - 100 = 40 on the right; a negative number
        // means that it sticks out.
        return {place.x - size.x / 2 + 640, 640 - place.x - size.x / 2, place.y - size.y + 360};
    }

    KnownPlayer player;
};

}  // namespace

TEST_F(GoodsTooltips, TellWhatThereIsAndHowMuchRoom) {
    PanelTooltipMoney::Show(GoodsType::Silver, {});
    player.app.Step();
    // The reference is kept while new data comes in, so the checks after Take prove that the open
    // tooltip follows the player's silver without another Show.
    const auto& current = *Find("Tooltip_money/BG/current").Get<UILabelLocalized>();
    EXPECT_EQ(current.text(), "9,000,000");
    EXPECT_EQ(current.color(), Util::lacking) << "the player has more than there is room for";
    player.Take(R"({"user":{"user_id":7,"silver":12}})");
    EXPECT_EQ(current.text(), "12");
    EXPECT_EQ(current.color(), Util::payable);
    player.app.Tap({10, 700});
    EXPECT_FALSE(player.app.stage().Find("Tooltip_money"));
    // Gold has no such tooltip, so Show must leave the stage as it was.
    PanelTooltipMoney::Show(GoodsType::Gold, {});
    EXPECT_FALSE(player.app.stage().Find("Tooltip_money"));
}

TEST_F(GoodsTooltips, CloseWhenOtherGoodsAreTapped) {
    Util::InstantiateOnUIRoot<TopGoodsInfo>(PrefabsLib::GetPrefab("Prefabs/UI/TopGoodsInfo"));
    player.app.Step();
    const auto tap = [this](const std::string& goods) {
        player.app.Tap(Find("UI Root/TopGoodsInfo/" + goods + "/Goods/Bg"));
        player.app.Step(2);
    };
    tap("SilverUI");
    EXPECT_TRUE(player.app.stage().Find("Tooltip_money"));
    tap("HonorUI");
    EXPECT_FALSE(player.app.stage().Find("Tooltip_money"));
    EXPECT_TRUE(player.app.stage().Find("Tooltip_Goods"));
    player.app.SavePicture("tooltip_honour");
}

TEST_F(GoodsTooltips, StayOnTheScreen) {
    // The points lie to the left, to the right and below the middle, one for each edge that
    // RoomAround measures.
    for (const engine::Vec3 touched : {engine::Vec3{-9, 0, 0}, {9, 0, 0}, {0, -3.5f, 0}}) {
        PopupTooltipGoods::Show(6220027, touched);
        player.app.Step();
        for (const float room : RoomAround("Tooltip_Goods/BG")) EXPECT_GE(room, 0);
        // Removed at once, so that the next round measures its own window and not this one.
        UIComponents::instance().Item("Tooltip_Goods")->DestroyNow();
    }
}

TEST_F(GoodsTooltips, OfferTheWaysThatTheGameDataTells) {
    // Rows 1 to 4 differ in quickFlag alone, which works as two bits: 1 brings Btn2, 2 brings Btn1
    // and 3 brings both. Row 5 has the flag 3 too, but its goodsType is 0. The rows end before
    // shortcutId1, which stays without a value.
    const SampleData data{{"ItemLockers",
                           "id:int\titemtype:int\tquickFlag:int\tgoodsType:int\tshortcutId1:int\n"
                           "1\t0\t0\t6\n2\t0\t1\t6\n3\t0\t2\t6\n4\t0\t3\t6\n5\t0\t3\t0"}};
    // Gives the name of each button followed by a space. An empty string thus means a tooltip
    // without buttons, while "nothing" means that no tooltip opened.
    const auto buttonsFor = [&](int locker) {
        PopupTooltipGoods::Show(locker, {});
        player.app.Step();
        std::string buttons;
        if (engine::Object* const tooltip = player.app.stage().Find("Tooltip_Goods")) {
            for (const auto* const button : tooltip->GetAllInChildren<engine::Button>())
                buttons += button->object().name() + ' ';
            tooltip->DestroyNow();
        } else {
            buttons = "nothing";
        }
        return buttons;
    };
    EXPECT_EQ(buttonsFor(1), "");
    EXPECT_EQ(buttonsFor(2), "Btn2 ");
    EXPECT_EQ(buttonsFor(3), "Btn1 ");
    EXPECT_EQ(buttonsFor(4), "Btn1 Btn2 ");
    EXPECT_EQ(buttonsFor(5), "nothing") << "the item is neither goods nor a material of raids";
    // The table has no row 6, and an unknown id must not open a window either.
    EXPECT_EQ(buttonsFor(6), "nothing");
}

TEST_F(GoodsTooltips, TellWhatAHeroWears) {
    // The hero's weapon field holds the item_id 3010011, not the srl 3 of the player's own piece.
    player.Take(R"({"items":{"upserted":[{"srl":3,"item_id":3010011,"exp":80}]},
                    "units":{"upserted":[{"srl":1,"user_id":7,"unit_id":1100001,"weapon":3010011}]}})");
    const auto& hero = *(*player.mine.units)[1];
    PanelTooltipItem::Show(hero, EnumData::ItemSlotType::ARMOR);
    EXPECT_FALSE(player.app.stage().Find("Tooltip_Item")) << "the hero wears no armour";
    PanelTooltipItem::Show(hero, EnumData::ItemSlotType::WEAPON);
    const engine::Object& frame = Find("Tooltip_Item/BG");
    EXPECT_EQ(frame.Find("specificate")->Get<UILabelLocalized>()->text(), "효과\n공격 : 12 (레벨당 +2)\n");
    EXPECT_TRUE(frame.Find("Equip_icon/Bar")->IsActive());
    player.app.Tap({10, 700});
    // A reward is described by an id and a count instead of a piece the player owns, and the label
    // named exp then shows the count.
    PanelTooltipItem::Show(RewardInfo::CreateItemInfo(3000396, 3));
    EXPECT_EQ(Find("Tooltip_Item/BG/exp").Get<UILabelLocalized>()->text(), "x3");
}
