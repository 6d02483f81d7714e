// Tests of items that heroes wear and players craft, on the local game server, as the player sees them.
#include <gmock/gmock.h>

#include "core/zorvik_load_indicator.h"
#include "data/tables/items.h"
#include "engine/widgets/label.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "heroes/items/panel_my_item.h"
#include "heroes/items/popup_item_craft.h"
#include "heroes/items/popup_item_equip.h"
#include "heroes/items/popup_item_place.h"
#include "heroes/treasures/popup_quick_equip.h"
#include "heroes/treasures/treasure_list_item.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/goods/user_treasures.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "support/lord_at_home.h"
#include "ui/widgets/goods/item_ui.h"

using EnumData::ItemSlotType;

namespace {

// Paths given to these helpers and to Press leave out the leading "UI Root/", while calls on app
// and its stage need it.
struct ItemPopups : LordAtHome {
    // Worn pieces don't count, so taking one off raises the number by one without the player
    // gaining anything.
    int Owned(int itemId) { return mine.items->GetItemCountNotEquipped(itemId); }
    std::string Text(const std::string& path) {
        return app.Get("UI Root/" + path).Get<engine::Label>()->text();
    }
    // Finds the icon's frame somewhere below the path, which is what a player would tap. There
    // must be an ItemUI below it, as the result is dereferenced unchecked.
    engine::Object& IconOf(const std::string& path) {
        return *app.Get("UI Root/" + path).GetInChildren<ItemUI>(true)->object().Find("iconFrame");
    }

    const int sword = 3010012, oldSword = 3010011, iron = 3043600,
              hammer = 3043603;  // a sword takes 2 old swords, 10 iron, 4 hammers
};

}  // namespace

TEST_F(ItemPopups, HeroesAreEquippedOnOneScreen) {
    const UserUnits::Pointer hero = *mine.units->begin();
    // Training the weapon gives it experience. That later tells this very weapon from an untrained
    // one of the same kind, when BtnAutoWear has to pick the better.
    Ask("/unit/reinforceUnitItem", {{"unitSrl", hero->srl}, {"slot", 1}, {"targetLevel", 3}});
    const int trained = hero->weapon_exp();
    ASSERT_GT(trained, 0);
    const std::string buttons = "MyItem/Details/Contents/Tail/ItemButtons/";
    // Reads the three slots anew at each call, so it can serve as the condition of a wait. A slot
    // holding 0 is empty.
    const auto pieces = [&] { return std::vector{hero->weapon(), hero->armor(), hero->kit()}; };
    // Power and bag count are taken while everything is still worn, because both are compared
    // after the pieces are off.
    const int power = hero->combatPower(), weapon = hero->weapon(), weapons = Owned(weapon);
    PanelMyItem::Show();
    app.Step(30);
    // BtnClear works on the piece in focus, so each icon is pressed before it.
    for (const char* const piece : {"weapon", "armor", "kit"}) {
        Press(IconOf(std::string("MyItem/Equip/") + piece));
        Press(buttons + "BtnClear");
    }
    ASSERT_TRUE(app.WaitUntil([&] { return pieces() == std::vector({0, 0, 0}); }));
    app.Step(100);
    app.SavePicture("my_item_auto");
    EXPECT_EQ(Owned(weapon), weapons + 1);
    EXPECT_LT(hero->combatPower(), power);
    using Page = PanelUnitTreeInfo::UnitInfo;
    // These pages are drawn while all three slots are 0. Each panel is closed before the next one
    // opens, so every page starts afresh.
    for (const Page page : {Page::Info, Page::Training, Page::Reinforce}) {
        PanelUnitTreeInfo::ShowPopup(hero, {}, page);
        app.Step(40);
        app.SavePicture("hero_without_equipment_" + std::string(EnumName(page)));
        PanelUnitTreeInfo::instance()->ClosePanel();
        app.Step(20);
    }
    Press("MyItem/BtnAutoWear");
    // No zero among the three means that one press filled weapon, armor and kit together.
    ASSERT_TRUE(app.WaitUntil([&] { return std::ranges::count(pieces(), 0) == 0; }));
    app.Step(100);
    app.SavePicture("my_item_best");
    EXPECT_EQ(hero->weapon_exp(), trained) << "the trained weapon is better than a new one of its kind";

    // The weapon that BtnAutoWear chose is remembered, since the next choice is made by hand and
    // must replace it.
    const int best = hero->weapon();
    Press("MyItem/Tabs/WEAPON");
    Press(*app.Get("UI Root/MyItem/Items/Scroll View/Grid").Child(0));
    // The wait ends as soon as the weapon differs, and the tap on BtnClear follows before the long
    // Step. It therefore arrives while the panel has only just changed, as a hasty player's second
    // tap does.
    app.Tap("UI Root/" + buttons + "BtnWear");
    EXPECT_TRUE(app.WaitUntil([&] { return hero->weapon() != best; }))
        << "the player can put on another weapon than the best";
    app.Tap("UI Root/" + buttons + "BtnClear");  // the second tap of a double tap
    app.Step(100);
    // A weapon is still worn, so the second tap didn't take it off again.
    EXPECT_NE(hero->weapon(), 0);
    // Looks the icon up at each call, because the strip may show another weapon, or another
    // hero's, by then.
    const auto isInFocus = [&] {
        return app.Get("UI Root/MyItem/Equip/weapon").GetInChildren<ItemUI>(true)->isSelected();
    };
    EXPECT_TRUE(isInFocus()) << "a second tap puts on nothing else";
    EXPECT_FALSE(app.stage().Find("UI Root/" + buttons + "BtnWear"));

    // The strip's weapon shows its card, though it isn't in the bag.
    Press(IconOf("MyItem/Equip/weapon"));
    EXPECT_TRUE(app.Get("UI Root/MyItem/Details").IsActive());
    EXPECT_TRUE(app.stage().Find("UI Root/" + buttons + "BtnReinforce"));
    app.SavePicture("my_item_worn");

    // Treasures can be taken off, too.
    Press("MyItem/Tabs/ALL");
    // Stays 0 until a treasure is found, and so also marks that the search is still on.
    std::uint64_t treasure = 0;
    for (const TreasureListItem* const cell : app.stage().FindComponents<TreasureListItem>()) {
        const auto* const icon = cell->object().GetInChildren<ItemUI>(true);
        // After the first hit all other cells are skipped, so just one is pressed. The item is
        // tested for null before its table row is read, since a cell may be without one, and a
        // tresureType of 0 is no treasure.
        if (treasure != 0 || !icon->userItem() || icon->userItem()->itemInfo->tresureType == 0) continue;
        treasure = icon->userItem()->srl;
        Press(cell->object());
    }
    Press(buttons + "BtnWear");
    // WearerOf gives the hero who wears this one piece, or null, so both putting on and taking off
    // can be awaited through it.
    ASSERT_TRUE(app.WaitUntil([&] { return mine.units->WearerOf(treasure) == hero.get(); }));
    app.Step(100);
    Press(buttons + "BtnClear");
    EXPECT_TRUE(app.WaitUntil([&] { return !mine.units->WearerOf(treasure); }));
    app.Step(100);
    EXPECT_EQ(app.Get("UI Root/MyItem/Details").GetInChildren<ItemUI>(true)->userItem()->srl, treasure)
        << "what was taken off stays in focus";

    // Scrolls to the last entry. Cells exist just for part of the list, and the missing cell 0
    // proves that the top is out of view; without that, finding it after the tab change would show
    // nothing.
    auto* const bag = app.Get("UI Root/MyItem/Items/Scroll View/Grid").Get<UIReuseGrid>();
    bag->SetPostion(bag->MaxCellData() - 1);
    ASSERT_FALSE(bag->CellOf(0));
    Press("MyItem/Tabs/WEAPON");
    EXPECT_TRUE(bag->CellOf(0)) << "another tab's list begins at its top";

    const std::string name = Text("MyItem/Name");
    Press(*app.Get("UI Root/MyItem/Heroes/Scroll View/Grid").Child(1));
    EXPECT_NE(Text("MyItem/Name"), name);
    Press(IconOf("MyItem/Equip/weapon"));
    // The focus was set on the second hero's weapon. Back at the first hero, the strip must mark
    // that hero's weapon as selected without another press.
    Press(*app.Get("UI Root/MyItem/Heroes/Scroll View/Grid").Child(0));
    EXPECT_TRUE(isInFocus()) << "each hero's own weapon";
}

TEST_F(ItemPopups, TreasuresChangeHands) {
    const UserUnits::Pointer first = (*mine.units)[1], second = (*mine.units)[2];
    // The slot must be filled at the start, or the wait for 0 after BtnClear would pass at once.
    const std::uint64_t worn = first->weaponTre();
    ASSERT_NE(worn, 0u);
    PanelUnitTreeInfo::ShowPopup(first);
    app.Step(30);
    Press(IconOf("HeroInfo/Page/Equipment/Treasures/weapon"));
    Press("Tooltip_Item_new2/Contents/Tail/ItemButtons/BtnChange");
    app.SavePicture("item_equip");
    const std::string popup = "PopupItemEquip/";
    const std::string tail = popup + "Details/Contents/Tail/ItemButtons/";

    Press(tail + "BtnClear");
    ASSERT_TRUE(app.WaitUntil([&] { return first->weaponTre() == 0; }));
    app.Step(100);
    // The treasure stays in the details after it was taken off, and the button there now offers to
    // put it on.
    EXPECT_TRUE(app.Get("UI Root/" + tail + "BtnWear").IsActive());

    // A treasure that another hero wears is taken from that hero.
    const std::uint64_t others = second->weaponTre();
    auto* const grid = app.Get("UI Root/" + popup + "LongList/Scroll View/Grid").Get<UIReuseGrid>();
    ItemUI* icon = nullptr;
    // An entry that has no cell at the moment gives null and is passed over, as is a cell without
    // an item. The loop stops at the first icon that holds the other hero's treasure.
    for (int i = 0; i < grid->MaxCellData() && !icon; ++i) {
        auto* const each = grid->CellOf(i) ? grid->CellOf(i)->GetInChildren<ItemUI>(true) : nullptr;
        if (each && each->userItem() && each->userItem()->srl == others) icon = each;
    }
    if (icon) {
        Press(*icon->object().Find("iconFrame"));
        Press(tail + "BtnWear");
        ASSERT_TRUE(app.WaitUntil([&] { return first->weaponTre() == others; }));
        // A treasure has one wearer, so putting it on the first hero must empty the second one's
        // slot.
        EXPECT_EQ(second->weaponTre(), 0u);
    }
    app.SavePicture("item_equip_changed");
}

TEST_F(ItemPopups, TreasureSetsAreBoughtFilledAndPutOn) {
    const UserUnits::Pointer hero = (*mine.units)[1];
    // The popup's callback counts here by reference. The total is checked after the whole run of
    // buying, naming, filling and putting on.
    int changes = 0;
    PopupQuickEquip::Show(hero, [&] { ++changes; });
    app.Step(20);
    app.SavePicture("quick_equip");
    const int gold = Util::GetOwnedGoods(EnumData::GoodsType::Gold);
    // Sets belong to a job type and a number, not to a single hero. The lookup is repeated at each
    // call and gives null until the set has been bought.
    const auto setOf = [&](int deckId) {
        return mine.treasureQuickSlots->GetQuickSlot(hero->jobType(), deckId);
    };
    Press("Popup_QuickEquip/Rows/3/BtnBuy");
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return setOf(3) != nullptr; }));
    // The gold was read after the popup opened and before the purchase, so the difference is the
    // set's price of 500.
    EXPECT_EQ(Util::GetOwnedGoods(EnumData::GoodsType::Gold), gold - 500);
    app.Step(20);

    Press("Popup_QuickEquip/Rows/3/Name");
    app.Type("Siege");
    app.PressKey(engine::Key::Return);
    ASSERT_TRUE(app.WaitUntil([&] { return setOf(3)->name == "Siege"; }));

    // Opened from a set's icon, the same popup fills the set instead of dressing the hero. The
    // hero's own weapon treasure is still another one afterwards, as the ASSERT_NE below requires.
    Press(IconOf("Popup_QuickEquip/Rows/3/Equip/weapon"));
    Press("PopupItemEquip/Details/Contents/Tail/ItemButtons/BtnWear");
    ASSERT_TRUE(app.WaitUntil([&] { return setOf(3)->weapon != 0; }));
    app.Step(100);
    app.SavePicture("quick_equip_filled");
    // The set has just its weapon filled in this test. The kit is noted so that putting on the set
    // can be shown to leave that slot alone.
    const std::uint64_t kit = hero->kitTre();
    ASSERT_NE(hero->weaponTre(), setOf(3)->weapon);
    Press("Popup_QuickEquip/Rows/3/BtnEquip");
    ASSERT_TRUE(app.WaitUntil([&] { return hero->weaponTre() == setOf(3)->weapon; }));
    EXPECT_TRUE(kit != 0 && hero->kitTre() == kit) << "what the set leaves open stays as it is";
    app.Step(5);
    EXPECT_FALSE(app.stage().Find("UI Root/Popup_QuickEquip"));
    // Compares addresses: it has to be the very set that was put on, not one with equal contents.
    EXPECT_EQ(PopupQuickEquip::LastEquipped(*hero), setOf(3).get())
        << "the deck offers the set that was put on last";
    EXPECT_EQ(changes, 3);
}

TEST_F(ItemPopups, MissingMaterialsAreCraftedOnTheWay) {
    // Fixes the stock so that the sums are exact. Two missing swords take 4 of the 6 old ones,
    // which leaves 2, and 20 iron and 8 hammers; the last step takes 15 iron and 6 hammers more,
    // well within 60 and 30.
    SetItems({{sword, 0}, {oldSword, 6}, {iron, 60}, {hammer, 30}, {3010013, 0}});
    PopupItemCraft::Show(*Rows<Item>()[3010013]);  // takes two swords, 15 iron, 6 hammers
    app.Step(20);
    app.SavePicture("item_craft");
    EXPECT_EQ(Text("PopupItemCraft/Materials/0/Count"), "(0/2)");
    EXPECT_EQ(Text("PopupItemCraft/Materials/0/Hint"), "조합 가능");

    Press("PopupItemCraft/BtnComposeAll");
    Answer("2btn/btn_yes");
    app.Step(20);
    // Catches the moment between the steps, when both swords exist but haven't gone into the final
    // item yet. The count falls back to 0 after that.
    ASSERT_TRUE(app.WaitUntil([&] { return Owned(sword) == 2; }));
    app.SavePicture("item_craft_automatic");
    ASSERT_TRUE(app.WaitUntil([&] { return Owned(3010013) == 1; }));
    EXPECT_EQ(Owned(sword), 0);
    EXPECT_EQ(Owned(oldSword), 2);
    EXPECT_TRUE(app.WaitUntil([&] { return !app.stage().Find("UI Root/PopupItemCraft"); }))
        << "the popup closes after the last step";
}

TEST_F(ItemPopups, CraftingGoesStepByStepOrAtOnce) {
    // Exactly enough old swords for two final items: these take four swords, and each of those
    // takes 2 of the 8. Iron comes to 4 * 10 + 2 * 15 = 70 of 90, hammers to 4 * 4 + 2 * 6 = 28 of
    // 60.
    SetItems({{sword, 0}, {oldSword, 8}, {iron, 90}, {hammer, 60}, {3010013, 0}});
    const int silver = Util::GetOwnedGoods(EnumData::GoodsType::Silver);
    PopupItemCraft::Show(*Rows<Item>()[3010013]);
    app.Step(20);
    // Pressing a material turns the popup to that material's own recipe, here the sword's.
    Press(IconOf("PopupItemCraft/Materials/0"));
    EXPECT_EQ(Text("PopupItemCraft/Name"), std::string(Rows<Item>()[sword]->name));
    Press("PopupItemCraft/Amount/Plus");
    // Plus raised the amount to 2, and two swords need 4 old ones, of which 8 are there.
    EXPECT_EQ(Text("PopupItemCraft/Materials/0/Count"), "(8/4)");
    Press("PopupItemCraft/BtnCompose");
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return Owned(sword) == 2; }));
    app.Step(100);
    EXPECT_EQ(Text("PopupItemCraft/Name"), std::string(Rows<Item>()[3010013]->name))
        << "the popup shows the first item again";
    EXPECT_EQ(Util::GetOwnedGoods(EnumData::GoodsType::Silver), silver - 2 * Rows<Mix>()[sword]->price);

    // Two of the final item need four swords, and two are there from before. The other two are
    // made on the way from the remaining 4 old swords, which brings these to 0.
    Press("PopupItemCraft/Amount/Plus");
    Press("PopupItemCraft/BtnComposeNow");
    app.SavePicture("item_craft_at_once");
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return Owned(3010013) == 2; }));
    EXPECT_EQ(Owned(oldSword), 0);
}

TEST_F(ItemPopups, ThePlacesOfAnItemLeadToTheirBattles) {
    // The second argument is the number wanted, shown behind the slash with a thousands separator.
    // The 500 before it is what the lord owns, as this test sets no items.
    PopupItemPlace::Show(*Rows<Item>()[iron], 5000);
    app.Step(20);
    app.SavePicture("item_places_material");
    EXPECT_EQ(Text("PopupItemSource/Count"), "(500/5,000)");
    Press("PopupItemSource/Close");

    // A story gives its treasure once, and the lord has had it.
    const Item& treasure = *Rows<Item>()[3020009];
    PopupItemPlace::Show(treasure);
    app.Step(20);
    EXPECT_TRUE(app.Get("UI Root/PopupItemSource/EmptyList").IsActive());
    Press("PopupItemSource/Close");

    constexpr int hasHadTreasure = 3009;  // SaveFlags id
    // With the flag gone, the story counts as not yet played for its treasure, so the popup,
    // opened anew, has a place to list where it was empty before.
    mine.saveflags->UnregisterSaveFlag(hasHadTreasure);
    PopupItemPlace::Show(treasure);
    app.Step(20);
    auto* const grid = app.Get("UI Root/PopupItemSource/List/Scroll View/Grid").Get<UIReuseGrid>();
    app.SavePicture("item_places");
    ASSERT_TRUE(grid->CellOf(0));
    Press(*grid->CellOf(0));
    Press("PopupItemSource/BtnConfirm");
    // Confirming the chosen place closes the circle from item to battle: the game moves to the
    // scene where stages are picked.
    EXPECT_EQ(ZorvikLoadIndicator::ActiveSceneName, "StageSelect");
}
