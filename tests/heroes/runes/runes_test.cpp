// Runes, as the lord of a whole land has them: worn, replaced, strengthened, taken apart and made anew.
#include "data/tables/runes.h"
#include "commerce/boxes/panel_popup_box_shop.h"
#include "engine/widgets/label.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "heroes/runes/panel_popup_rune_shop.h"
#include "heroes/runes/rune_box_page.h"
#include "heroes/runes/rune_list_filter.h"
#include "heroes/runes/rune_list_item.h"
#include "player/goods/user_items.h"
#include "player/goods/user_runes.h"
#include "player/units/user_units.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widgets/goods/icon.h"
#include "world/entered_world_map.h"

namespace {

// Tap waits for input but not for the object, so a path must be on the stage when it is used.
// Pages count from zero in the player's data but from one on the buttons.
struct Runes : EnteredWorldMap {
    void Tap(const std::string& path) {
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); })) << "a request is on its way";
        app.Tap(path);
        app.Step(12);
    }
    // Waits a second time after the yes, until input is allowed again. The tests rely on this when
    // they check the player's data right after an answer.
    void Answer() {
        Tap("Common_popup_btn2/Bg/2btn/btn_yes");
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Step(12);
    }
    void Picture(const char* name) {
        app.Step(12);
        app.SavePicture(name);
    }
    // Counts the rune items on the whole stage, from zero, and gives the icon frame inside the
    // item, which is what gets tapped. The reference belongs to the stage, so look it up again
    // after the list has changed.
    const engine::Object& Cell(std::size_t number) {
        return app.stage()
            .FindComponents<RuneListItem>()
            .at(number)
            ->object()
            .GetInChildren<IconFrame>()
            ->object();
    }
    // Gives null both when the hero has no such page and when the place is empty. The tests ask
    // anew after each change and keep only the rune's id, not the pointer.
    const RuneItemSlot* Worn(int page, int place) {
        const auto& runes = player.userRuneSlots->GetPage(hero, page);
        return runes ? runes->GetEquippedRune(place) : nullptr;
    }
    const int hero = 1100001;
    // Ends with a slash, so that a test can append a place such as "1" or a part such as
    // "Pages/3".
    const std::string page = "HeroInfo/Page/Below/Rune/";
    const std::string list = "Popup_RuneEquipList/Tooltip_Rune_InPanel/Contents/Tail/RuneButtons/";
};

}  // namespace

TEST_F(Runes, AreWornReplacedAndStrengthened) {
    Enter("lord");
    PanelUnitTreeInfo::ShowPopup(player.units->GetUserUnitFromID(hero), {},
                                 PanelUnitTreeInfo::UnitInfo::Rune);
    Picture("rune_page");
    // The third page is index 2 for Worn. It starts empty, so whatever is found there later was
    // put on by this test.
    Tap(page + "Pages/3");
    Picture("rune_page_empty");
    Tap(page + "1");
    Picture("rune_equip");
    // No cell is tapped before this, so the list has to offer a rune by itself.
    Tap(list + "BtnEquip");
    Answer();
    ASSERT_TRUE(Worn(2, 1));
    const int first = Worn(2, 1)->id();

    Tap(page + "1");
    Picture("rune_tooltip");
    Tap("Tooltip_Rune/Contents/Tail/RuneButtons/BtnReinforce");
    Picture("rune_reinforce");
    Tap("Popup_RuneUpgrade/Buttons/Pay");
    // Paying here brings no question, so the wait that Answer would do is written out.
    ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
    app.Step(12);
    EXPECT_EQ(Worn(2, 1)->level, 2);
    Picture("rune_reinforced");
    Tap("Popup_RuneUpgrade/Close");

    Tap(page + "1");
    Tap("Tooltip_Rune/Contents/Tail/RuneButtons/BtnChange");
    // The fourth rune of the list. The fixture's Tap takes paths only, so this goes straight to
    // the app and without a wait for input.
    app.Tap(Cell(3));
    app.Step(10);
    Tap(list + "BtnKeep");
    Picture("rune_change");
    Tap("Popup_RuneEquipChange/BtnEquip");
    Answer();
    EXPECT_NE(Worn(2, 1)->id(), first);
    EXPECT_GT(Worn(2, 1)->exp, 0) << "the old rune's experience goes into the new one";
    Tap(page + "1/inst_rune_passive/Passive/Slot");
    Picture("rune_passive");
    Tap("Tooltip_passive_new/Contents/Tail/PassiveButtons/BtnConfirm");
    Tap(page + "Set/BtnSets");
    Picture("rune_sets");
    // The loop below expects no notice on the stage, so one that is still showing gets time to go.
    app.Step(100);
    const auto& user = player.units->GetUserUnitFromID(hero);
    // Escape closes one popup after another until the hero's page index becomes 2. The look for
    // HeroInfo ends the loop when the page is closed but the index has not changed yet; the wait
    // after it covers that case.
    while (user->runeSlotIndex() != 2 && app.stage().Find("HeroInfo")) {
        EXPECT_FALSE(app.stage().FindComponent<PanelPopupCenterText>());
        app.PressKey(engine::Key::Escape);
        app.Step(12);
    }
    ASSERT_TRUE(app.WaitUntil([&] { return user->runeSlotIndex() == 2; }));
    const auto* const toast = app.stage().FindComponent<PanelPopupCenterText>();
    ASSERT_TRUE(toast) << "the hero uses the page seen last now";
    // The text counts from one: index 2 is "page 3".
    EXPECT_THAT(toast->object().Find("BG/Text")->Get<engine::Label>()->text(), testing::HasSubstr("page 3"));
}

TEST_F(Runes, ComeFromBoxesAndAreDecomposedAndCombined) {
    constexpr int souls = 3100042;
    Enter("lord");
    PanelPopupBoxShop::ShowTab(PanelPopupBoxShop::TabMenu::RUNE_BOX);
    app.Step(12);
    Tap("Common_popup_btn2/Bg/1btn/btn");  // closes the notice that nothing can be bought for money here
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().FindComponent<RuneBoxItem>() != nullptr; }));
    Picture("rune_boxes");
    // Both numbers are taken before the purchase, and all later totals are told relative to them,
    // so the test does not depend on what the lord owns at the start.
    const int before = player.items->GetItemCount(souls), runes = player.userRuneItems->TotalAmount();
    // Eleven boxes for 300 souls means 30 for each of the ten that are paid.
    app.Tap(*app.stage().FindComponent<RuneBoxItem>()->object().Find("Eleven"));
    app.Step(12);
    Answer();
    Picture("rune_new");
    EXPECT_EQ(player.items->GetItemCount(souls), before - 300) << "eleven boxes cost as much as ten";
    EXPECT_EQ(player.userRuneItems->TotalAmount(), runes + 11);
    const engine::Object& box = app.stage().FindComponent<RuneBoxItem>()->object();
    EXPECT_EQ(box.Find("Gauge/Value")->Get<engine::Label>()->text(), "11/40");
    Tap("TreasureBoxOpen/BtnOpenAll");
    app.Step(100);
    Picture("rune_cards");
    Tap("TreasureBoxOpen/BtnClose");

    Tap("BoxShop/RuneBoxes/BtnDecomposition");
    Picture("rune_decompose");
    Tap("Popup_Rune/BtnChances");
    EXPECT_TRUE(app.stage().FindComponent<PanelPopupCenterText>()) << "a notice tells that no page is set";
    Tap("Popup_Rune/Decomposition/Details/BtnDecomposition");
    Picture("rune_souls");
    Tap("Popup_RuneDecomposition/BtnDecomposition");
    // One rune is taken apart, so ten of the eleven new ones remain in the count.
    ASSERT_TRUE(app.WaitUntil([&] { return player.userRuneItems->TotalAmount() == runes + 10; }));
    app.Step(12);
    Tap("Popup_Rune/Decomposition/BtnAll");
    Picture("rune_many");
    // Cancelling leaves the runes as they are; the count at the end of the test relies on it.
    Tap("PopupRuneFilter/Cancel");

    Tap("Popup_Rune/TabButtons/BtnCombine");
    // Three runes go into the mixture. Each tap opens a tooltip, whose button does the choosing.
    for (const std::size_t piece : {0, 1, 2}) {
        app.Tap(Cell(piece));
        app.Step(12);
        Tap("Tooltip_Rune/Contents/Tail/RuneButtons/BtnSelect");
    }
    Tap("Popup_Rune/Combine/Targets/Mp/inst_rune");
    Picture("rune_compose");
    // Read just before combining, so that the difference is the price of this step alone.
    const int silver = player.info->silver();
    Tap("Popup_Rune/Combine/BtnCombine");
    Answer();
    Picture("rune_composed");
    EXPECT_EQ(player.info->silver(), silver - 1'000'000);
    // Eleven came, one was taken apart, three were used up and one was made: 11 - 1 - 3 + 1 = 8.
    EXPECT_EQ(player.userRuneItems->TotalAmount(), runes + 8);
}

// Checks the rules without a map or a server. The data and the application are not used by name,
// but they have to live as long as the test.
TEST(RuneRules, GoByWholePercentagesAndSpareTheBest) {
    const SampleData data;
    const TestApplication app;
    using namespace PermanentDataUtil;
    constexpr int dull = 13000001, bright = 13000003, otherBeast = 13001003;
    // Sixty per cent of 100 is exactly 60. A product of fractions that lands a hair above it would
    // be rounded up to 61, which this line rules out.
    EXPECT_EQ(GetRuneRestoreExp(dull, bright, 100), 60) << "rounding up adds no point to a whole number";
    EXPECT_EQ(GetRuneRestoreExp(dull, otherBeast, 101), 31) << "30.3 is rounded up";
    // With 1 as the second id the result is zero and not a failure.
    EXPECT_EQ(GetRuneRestoreExp(dull, 1, 100), 0);

    RuneListFilter filter;
    UserRuneItem good, common;
    good.id = 13000004;
    common.id = dull;
    filter.Load(RuneListFilter::Mode::Equip);
    EXPECT_TRUE(filter.IsCheckedFilter(good));
    filter.Load(RuneListFilter::Mode::Bundle);
    EXPECT_FALSE(filter.IsCheckedFilter(common)) << "the player has to choose tiers first";
    // Choices within a category add up: after the loop tiers 1, 2 and 3 all pass. The good rune is
    // still left out, so its tier is not among them.
    for (const int tier : {1, 2, 3}) filter.Choose(EnumData::RuneFilterType::Tier, tier, true);
    EXPECT_TRUE(filter.IsCheckedFilter(common));
    EXPECT_FALSE(filter.IsCheckedFilter(good));
    // Clearing the whole category first leaves set 1 as the only choice. The tiers chosen above
    // still hold, so a rune has to pass both categories.
    filter.Choose(EnumData::RuneFilterType::Craft, RuneListFilter::all, false);
    filter.Choose(EnumData::RuneFilterType::Craft, 1, true);
    EXPECT_FALSE(filter.IsCheckedFilter(common)) << "runes of the chosen set need a higher tier";
}
