// Treasures on the local game server, as the player sees them.
#include <gmock/gmock.h>

#include "core/client_const.h"
#include "core/game_time.h"
#include "data/tables/items.h"
#include "data/treasure_workshop.h"
#include "heroes/treasures/panel_treasure_book.h"
#include "heroes/treasures/panel_treasure_craft.h"
#include "heroes/treasures/popup_obtainable_treasure_book.h"
#include "heroes/treasures/popup_treasure_craft_result.h"
#include "heroes/treasures/popup_treasure_select.h"
#include "heroes/treasures/treasure_book_cell.h"
#include "heroes/treasures/treasure_catalogue.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/goods/user_treasures.h"
#include "player/my_user_data.h"
#include "player/units/fair_rule.h"
#include "server/game_server.h"
#include "support/device_zone.h"
#include "support/lord_at_home.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widgets/goods/item_ui.h"
#include "world/entered_world_map.h"

using Tab = PanelTreasureCraft::TreasureCraftType;

namespace {

// Press takes this path as it is, while app.Get is given "UI Root/" in front of it.
const std::string workshop = "TreasureCreComp/";
constexpr int silverThread = 3043631;

// Opens the workshop and finds treasures in its lists. Pressing, answering, asking the server and
// setting items come from LordAtHome, as does the lord's own data in mine.
struct Treasures : LordAtHome {
    void Open(Tab tab) {
        PanelTreasureCraft::Show(tab);
        app.Step(30);
    }
    // Asks the grid for the cell of an index instead of counting children, whose order need not be
    // that of the items.
    ItemUI* CellOf(const std::string& list, int index) {
        auto* const grid = app.Get("UI Root/" + workshop + list + "/Scroll View/Grid").Get<UIReuseGrid>();
        return grid->CellOf(index)->GetInChildren<ItemUI>(true);
    }
    // Puts a treasure of the list on the workshop's page.
    std::uint64_t Choose(int index) {
        auto* const icon = CellOf("Left/List", index);
        // Taken before the presses, because the icon may show another treasure once this one has
        // been registered.
        const std::uint64_t srl = icon->userItem()->srl;
        Press(*icon->object().Find("iconFrame"));
        Press("Tooltip_Item_Register/Contents/Tail/RegisterButtons/BtnUse");
        return srl;
    }
    // The lord owns treasures from the start, so tests compare this with an earlier count.
    int CountTreasures() { return mine.items->Count(&UserItem::isTreasure); }
    // Takes the highest srl for the latest item, so it holds only while new items get higher
    // numbers than old ones. The lord must own something, since the result is dereferenced
    // unchecked.
    std::shared_ptr<UserItem> Newest() {
        return *std::ranges::max_element(*mine.items, {}, [](const auto& item) { return item->srl; });
    }
};

}  // namespace

// After each change of place or source the catalogue selects an item by itself, and the test
// follows that selection.
TEST_F(Treasures, TheBookTellsWhatThereIs) {
    PanelTreasureBook::ShowAsPopup();
    app.Step(30);
    app.SavePicture("treasure_book");
    const auto* const catalogue = app.Get("UI Root/TreasureBookPanel/Catalogue").Get<TreasureCatalogue>();
    EXPECT_EQ(catalogue->selectedItemId(), 3020010);
    Press("TreasureBookPanel/Places/BtnKit");
    EXPECT_EQ(catalogue->selectedItemId(), 3020009);
    Press("TreasureBookPanel/Sources/BtnCraftTreasure");
    // Place and source work together: the kit chosen before still holds, no crafted treasure is
    // one, and so nothing is selected. BtnAll then lifts the place and keeps the source.
    EXPECT_EQ(catalogue->selectedItemId(), 0);
    Press("TreasureBookPanel/Places/BtnAll");
    EXPECT_EQ(catalogue->selectedItemId(), 3020101);
    app.SavePicture("treasure_book_crafted");
    Press("TreasureBookPanel/Close");

    // The description is handed over to the popup for good; the test keeps no pointer to it.
    PopupObtainableTreasureBook::Show(std::make_unique<TreasureBook::ObtainableTreasure>(
        std::vector{2, 3}, std::vector{EnumData::ItemSlotType::ARMOR_TREASURE}));
    app.Step(30);
    app.SavePicture("obtainable_treasures");
}

// Follows one count of treasures through a craft, a second try and the making from pieces.
TEST_F(Treasures, AreMadeOfMaterialsByChance) {
    Open(Tab::Craft);
    // Silver thread has run out: it is crafted first.
    SetItems({{silverThread, 1}});
    app.Step(20);
    app.SavePicture("workshop_craft");
    const int treasures = CountTreasures();
    // Pressing a kind leaves it out. With armour and kit gone, a weapon is the one result that the
    // check below accepts.
    Press(workshop + "Right/Setting/ARMOR_TREASURE");
    Press(workshop + "Right/Setting/KIT_TREASURE");
    Press(workshop + "Right/Buttons/BtnCreate");
    app.SavePicture("workshop_craft_question");
    Answer("2btn/btn_yes");
    // The count changes when the server's answer has come, so it is awaited before the result is
    // looked at.
    ASSERT_TRUE(app.WaitUntil([&] { return CountTreasures() == treasures + 1; }));
    app.Step(40);
    app.SavePicture("workshop_craft_result");
    EXPECT_EQ(Util::GetItemCount(silverThread), 0);
    const auto made = Newest();
    EXPECT_EQ(made->itemInfo->slot, ToInt(EnumData::ItemSlotType::WEAPON_TREASURE))
        << "the player has left out all other kinds";

    Press("PopupTreasureCreComp/Results/Result/RetryCheck");
    // The lock is set by a direct request, behind the back of the open popup. The popup has to
    // notice it by itself when Retry is pressed.
    Ask("/item/lock", {{"itemSrl", made->srl}, {"locked", 1}});
    Press("PopupTreasureCreComp/Retry");
    EXPECT_FALSE(app.stage().Find("UI Root/Common_popup_btn2")) << "what is locked stays";
    Ask("/item/lock", {{"itemSrl", made->srl}, {"locked", 0}});
    Press("PopupTreasureCreComp/Retry");
    Answer("2btn/btn_yes");
    // The second try takes the first treasure away, and its srl finds nothing then. The shared
    // pointer in made keeps the old item alive, so its tier can still be compared below.
    ASSERT_TRUE(app.WaitUntil([&] { return !(*mine.items)[made->srl]; }));
    app.Step(40);
    EXPECT_EQ(Newest()->itemInfo->tier, made->itemInfo->tier);
    EXPECT_FALSE(app.stage().Find("UI Root/PopupTreasureCreComp/Retry"))
        << "a treasure can be made again only once";
    Press("PopupTreasureCreComp/Close");

    Press(workshop + "TabButtons/BtnPiece");
    app.SavePicture("workshop_piece");
    Press(workshop + "Right/Setting/Count");
    // One tap on plus raises the count from one to two.
    Press("Common_popup_btn2/Bg/Slider/BtnControl/Btn_plus");
    app.SavePicture("workshop_count");
    Answer("2btn/btn_yes");
    Press(workshop + "Right/Buttons/BtnCreate");
    Answer("2btn/btn_yes");
    // The first craft added one, the second try replaced it without changing the number, and the
    // pieces bring two more: 1 + 2 = 3.
    EXPECT_TRUE(app.WaitUntil([&] { return CountTreasures() == treasures + 3; }));
}

TEST_F(Treasures, AreComposedAndExchanged) {
    Open(Tab::Compose);
    Press(workshop + "Right/Page/Compose/BtnAutoSelect");
    // Choosing automatically brings up a notice with a single button, which has to be closed
    // before the workshop can be used again.
    Answer("1btn/btn");
    app.SavePicture("workshop_compose");
    const int treasures = CountTreasures();
    Press(workshop + "Right/Buttons/BtnCreate");
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return CountTreasures() == treasures - 5; }))
        << "ten treasures became five";
    app.Step(40);
    app.SavePicture("workshop_compose_result");
    EXPECT_EQ(Newest()->itemInfo->tier, 2);
    Press("PopupTreasureCreComp/Close");

    Press(workshop + "TabButtons/BtnChange");
    app.Step(10);
    // The srl is kept because the exchange is told by the loss of this very treasure: one goes and
    // something else comes, so a count would prove little.
    const auto chosen = Choose(0);
    app.SavePicture("workshop_change");
    Press(workshop + "Right/Chances/2/Items/0");
    app.SavePicture("workshop_change_item");
    app.Get("UI Root/Tooltip_Item_new2").Get<TooltipContentsGenerator>()->ClosePanel();
    app.Step(10);
    Press(workshop + "Right/Buttons/BtnCreate");
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return !(*mine.items)[chosen]; }));
    app.Step(40);
    app.SavePicture("workshop_change_result");
    Press("PopupTreasureCreComp/Close");

    // Fourteen treasures can become fifteen things.
    std::vector<PopupTreasureCraftResult::Result> results;
    // Nothing is exchanged here. Treasures that the lord already owns stand in for results, at
    // most fifteen of them, because only the layout of the popup is looked at.
    for (const auto& item : *mine.items)
        if (item->isTreasure() && results.size() < 15) results.push_back({item->srl});
    PopupTreasureCraftResult::Show("보물 변환", results);
    app.Step(40);
    app.SavePicture("workshop_change_many");
    // Adds half a height to the middle of an object; a negative half gives the lower edge instead.
    // With the icon's middle at 100 its top is 150, and with the title's middle at 200 its lower
    // edge is 170, so the icon stands clear of it.
    const auto topOf = [&](const engine::Object& object, float half) { return object.position().y + half; };
    const engine::Object& made = app.Get("UI Root/PopupTreasureCreComp/Results");
    EXPECT_LT(topOf(made.Child(0)->GetInChildren<ItemUI>(true)->object(), 50),
              topOf(app.Get("UI Root/PopupTreasureCreComp/Title"), -30))
        << "the first line stands below the title";
}

TEST_F(Treasures, AreEnhancedAndGetEffects) {
    Open(Tab::Enhance);
    // The same item is watched through the whole test, so the later waits see the server's changes
    // in it.
    const auto treasure = (*mine.items)[Choose(0)];
    EXPECT_EQ(treasure->EnhanceLevel(), 11);
    treasure->UpdateFairRule(true, {.treasureEnhance = 6});  // the workshop goes by the treasure's own level
    app.Step(120);
    app.SavePicture("workshop_enhance");
    // The guarantee has a question of its own, apart from the one that BtnCreate asks. With it the
    // level has to rise from 11 to 12 in one try.
    Press(workshop + "Right/Page/Enhance/Guarantee");
    Answer("2btn/btn_yes");
    app.SavePicture("workshop_enhance_sure");
    Press(workshop + "Right/Buttons/BtnCreate");
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return treasure->EnhanceLevel() == 12; }));
    app.Step(40);
    app.SavePicture("workshop_enhance_result");
    Press("PopupTreasureReinforced/Close");

    Press(workshop + "TabButtons/BtnReinforceChange");
    app.Step(10);
    Choose(0);
    app.Step(120);
    // Effects count from zero: this is the second place, which is index 1 in the treasure's data
    // as well.
    Press(workshop + "Right/Page/EnhancePassiveChange/Effects/1");
    app.SavePicture("workshop_effects");
    Press(workshop + "Right/Buttons/BtnCreate");
    Answer("2btn/btn_yes");
    // A new effect is first only suggested. The treasure keeps the old one until Confirm is
    // pressed, so the two steps are awaited apart.
    ASSERT_TRUE(app.WaitUntil([&] { return treasure->suggestedEnhancePassiveIndex == 1; }));
    app.Step(40);
    app.SavePicture("workshop_effects_result");
    // Read before Confirm, since the suggestion is cleared once it has been decided; the index is
    // negative then.
    const int drawn = treasure->suggestedEnhancePassiveIDs[0];
    Press("PopupTreasurePassiveChanged/Confirm");
    ASSERT_TRUE(app.WaitUntil([&] { return treasure->GetEnhancePassiveId(1) == drawn; }));
    app.Step(40);
    EXPECT_LT(treasure->suggestedEnhancePassiveIndex, 0);
    Press(workshop + "Right/Page/EnhancePassiveChange/Effects/1");
    app.SavePicture("workshop_effects_told");
    app.Get("UI Root/Tooltip_passive_new").Get<TooltipContentsGenerator>()->ClosePanel();
    app.Step(30);
    Press(workshop + "Right/Page/EnhancePassiveChange/BtnTreasurePassiveList");
    app.SavePicture("workshop_effects_list");
    Press("Popup_TreasureEnchantPassiveList/Close");
    // Just as many tickets as one choice costs. The label shows both numbers, and the last check
    // expects none to be left.
    SetItems({{ClientConst::treasureEnhancePassiveTicketId, 96}});
    Press(workshop + "Right/Page/EnhancePassiveChange/Effects/0");
    EXPECT_EQ(
        app.Get("UI Root/" + workshop + "Right/Buttons/BtnTicket/Price0/Label").Get<engine::Label>()->text(),
        "96 / 96");
    app.SavePicture("workshop_effects_tickets");
    Press(workshop + "Right/Buttons/BtnTicket");
    // With tickets the player picks the effect from a list instead of having it drawn. Cell 1 is
    // the second one.
    Press(*app.Get("UI Root/Popup_CraftTreasurePassiveSelect").GetInChildren<UIReuseGrid>()->CellOf(1));
    app.SavePicture("workshop_effects_choice");
    Press("Popup_CraftTreasurePassiveSelect/btn_purchase");
    app.SavePicture("workshop_effects_chosen");
    Press("PopupTreasurePassiveChanged/Confirm");
    EXPECT_TRUE(
        app.WaitUntil([&] { return Util::GetItemCount(ClientConst::treasureEnhancePassiveTicketId) == 0; }));
}

// Makes a treasure by a recipe and then gives a treasure an effect in its socket.
TEST_F(Treasures, AreMadeForOneHero) {
    Open(Tab::TreasureCreate);
    Press(workshop + "Right/Page/CraftTreasure/RecipeTabs/BtnOwned");
    const engine::Object& icon = CellOf("Right/Page/CraftTreasure/Recipes", 0)->object();
    // The name lies in the same row as the icon, so the way goes up from the icon to the row and
    // down again to the name.
    Press(*icon.GetInParents<TreasureRecipeListItem>()->object().Find("Name"));
    app.SavePicture("workshop_recipe");
    EXPECT_EQ(app.stage().FindComponents<TooltipContentsGenerator>().size(), 1u) << "a tap counts once";
    Press("Tooltip_Item_Register/Contents/Tail/RegisterButtons/BtnUse");
    // The recipe is given two treasures. Each call looks up index 0 afresh, so the second one
    // takes whatever stands first in the list by then.
    Choose(0);
    app.Step(30);
    Choose(0);
    app.Step(120);
    app.SavePicture("workshop_create");
    Press(workshop + "Right/Buttons/BtnCreate");
    Answer("2btn/btn_yes");
    // The same id that the book selects among the crafted treasures.
    ASSERT_TRUE(app.WaitUntil([&] { return Newest()->id == 3020101; }));
    app.Step(40);
    app.SavePicture("workshop_create_result");
    Press("PopupTreasureCreComp/Close");

    Press(workshop + "TabButtons/BtnSocketPassive");
    app.Step(10);
    const auto treasure = Choose(0);
    app.Step(120);
    Press(workshop + "Right/Buttons/BtnCreate");
    app.SavePicture("workshop_socket_question");
    Answer("2btn/btn_purchase");
    // The first request creates the socket's entry; the effect gets into it only after Confirm.
    // The next wait uses the entry without a check for null, so this one has to come first.
    ASSERT_TRUE(app.WaitUntil([&] { return mine.treasureSockets->GetSocketByItemSrl(treasure) != nullptr; }));
    app.Step(40);
    Press("PopupTreasurePassiveChanged/Confirm");
    EXPECT_TRUE(
        app.WaitUntil([&] { return mine.treasureSockets->GetSocketByItemSrl(treasure)->passiveId > 0; }));
    app.Step(40);
    app.SavePicture("workshop_socket");
}

TEST_F(Treasures, CanBeChosenFromBoxes) {
    int chosen = 0;
    // The popup reports the choice through the callback and is still open afterwards, so the test
    // closes it by the reference it got.
    const engine::Ref popup = PopupTreasureSelect::Show(3, 3, [&](int itemId) { chosen = itemId; });
    app.Step(30);
    app.SavePicture("treasure_choice");
    Press("PopupTreasureSelect/Tabs/2");
    Press("PopupTreasureSelect/Select");
    // The row is looked up with what the callback wrote. The second tab has to lead to armour.
    EXPECT_EQ(Rows<Item>()[chosen]->slot, ToInt(EnumData::ItemSlotType::ARMOR_TREASURE));
    popup->ClosePanel();

    // The lord already has every treasure that this ticket can bring.
    bool bringsSomething = true;
    // The flag starts as true, so the false expected below can come only from the callback.
    const engine::Ref ticket = PopupTreasureSelect::Show(EnumData::ItemType::TICKET_RAND_UNIQUE, 183,
                                                         [&](bool isNew) { bringsSomething = isNew; });
    app.Step(30);
    app.SavePicture("treasure_ticket");
    Press("PopupTreasureSelect/Select");
    EXPECT_FALSE(bringsSomething);
    ticket->ClosePanel();

    PopupTreasureSelectDirect::Show(std::vector{3020210, 3020271});
    app.Step(30);
    app.SavePicture("treasures_received");
    Press("PopupTreasureSelectDirect/Close");
    Open(Tab::Craft);
    Press(workshop + "Right/BtnEventEx");
    app.SavePicture("workshop_explained");
}

// Sends requests straight to the server, as no screen would, and compares the errors it answers
// with.
TEST_F(Treasures, TheServerKeepsToTheRules) {
    const auto refusal = [&](const char* path, RequestArguments arguments) {
        return Ask(path, std::move(arguments)).errorType();
    };
    const int today = static_cast<int>(Util::CalcDayOfWeek(ServerTime::Now()));
    // The day wraps around at the end of the week: for day 6, today + 1 is 7, and 7 % 7 is 0.
    const auto recipe = [&](EnumData::TreasureMixType type, int tier, int day) {
        return TreasureWorkshop::GetRecipe(type, tier, DayOfWeek{day % 7})->id;
    };
    using enum EnumData::TreasureMixType;
    const auto craft = [&](int id, int count, const char* exclude) {
        return refusal("/item/craftTreasure",
                       {{"treasureMixId", id}, {"craftCount", count}, {"exclude", std::string(exclude)}});
    };
    // Each of these three calls breaks one rule: a recipe of tomorrow, eight pieces at once, and
    // slots 4, 5 and 6 all left out so that no kind remains.
    EXPECT_EQ(craft(recipe(Craft, 1, today + 1), 1, "[]"), "Invalid weekday");
    EXPECT_EQ(craft(recipe(Craft, 1, today), 8, "[]"), "invalid count");
    EXPECT_EQ(craft(recipe(Craft, 1, today), 1, "[4,5,6]"), "invalid slot");

    // Both searches have to find something, since the results are dereferenced below. The sample
    // lord must therefore wear a treasure and also own a 3020210 that nobody wears.
    const auto worn =
        mine.items->First([](const UserItem& item) { return item.isTreasure() && item.IsEquipped(); });
    const auto plain =
        mine.items->First([](const UserItem& item) { return item.id == 3020210 && !item.IsEquipped(); });
    // The recipe is one of today, so the refusals below are about the two treasures: first the
    // same one given twice, then one that a hero is wearing.
    const auto compose = [&](std::uint64_t first, std::uint64_t second) {
        return refusal("/item/composeTreasure", {{"treasureMixId", recipe(Compose, 2, today)},
                                                 {"craftCount", 1},
                                                 {"exclude", std::string("[]")},
                                                 {"srls", Format("[{0},{1}]", first, second)}});
    };
    EXPECT_EQ(compose(plain->srl, plain->srl), "invalid materials");
    EXPECT_EQ(compose(plain->srl, worn->srl), "worn item");
    EXPECT_EQ(
        refusal("/item/decidePassiveChange",
                {{"srl", plain->srl}, {"passiveIndex", 0}, {"selectedPassiveId", 3300001}, {"selectNew", 1}}),
        "invalid place");
    // The request itself names the level to reach, so the server has to judge it by the treasure
    // and cannot take it as given.
    EXPECT_EQ(refusal("/Item/enhanceTreasure",
                      {{"srl", plain->srl}, {"tryLevel", 12}, {"fixedIncreaseLevel", 12}, {"useTicket", 1}}),
              "invalid level");
}

// The time zone stands in a base of its own because bases are built in the order they are listed.
// DeviceInSeoul comes first, so the zone is set before the application starts and is given back
// after it has gone.
struct DeviceInSeoul {
    const DeviceZone zone{"Asia/Seoul"};
};
struct TreasuresInSeoul : DeviceInSeoul, Treasures {};
// The server's day says what can be made, though the device's day begins earlier.
TEST_F(TreasuresInSeoul, AreMadeByTheServersDay) {
    Open(Tab::Craft);
    const int treasures = CountTreasures();
    // The day for which the open workshop shows its recipes and chances.
    const DayOfWeek day = Util::CalcDayOfWeek(ServerTime::Now());
    // Moves the server to one o'clock on the next day. At 15:00, for example, 24 - 15 + 1 = 10
    // hours pass. The workshop stays open meanwhile and still shows the old day.
    app.server().Visit([](World& world) {
        world.PassTime(TimeSpan::FromDays(1) - world.Now().timeOfDay() + TimeSpan::FromHours(1));
    });
    Press(workshop + "Right/Buttons/BtnCreate");
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return Util::CalcDayOfWeek(ServerTime::Now()) != day; }))
        << "the chances on the screen are those of the day before";
    app.Step(40);
    app.SavePicture("workshop_next_day");
    // Closes the notice that follows the attempt with yesterday's recipe. Only then can the player
    // try again with the new ones.
    Answer("1btn/btn");
    Press(workshop + "Right/Buttons/BtnCreate");
    Answer("2btn/btn_yes");
    // Just one treasure more after two attempts: the first one made nothing.
    EXPECT_TRUE(app.WaitUntil([&] { return CountTreasures() == treasures + 1; }));
}

struct TreasuresOnTheMap : EnteredWorldMap {};
TEST_F(TreasuresOnTheMap, AreReachedFromTheMenus) {
    Enter();
    // Waits for input first and steps on for 40 afterwards, so that each menu has opened or closed
    // before the next press.
    const auto press = [&](const char* path) {
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Tap(path);
        app.Step(40);
    };
    press("Btn_Management");
    press("BtnTreasure");
    app.SavePicture("map_treasure_book");
    press("UI Root/TreasureBookPanel/Close");
    press("Btn_TreasureCraft");
    app.SavePicture("map_workshop");
    press("UI Root/TreasureCreComp/TabButtons/BtnPiece");
    app.SavePicture("map_workshop_pieces");
    press("UI Root/TreasureCreComp/Close");
    // Pressed right after closing, to see that the workshop leaves nothing behind that would keep
    // it shut.
    press("Btn_TreasureCraft");
    EXPECT_TRUE(app.stage().Find("UI Root/TreasureCreComp")) << "the workshop opens again at once";

    // From the book a crafted treasure leads to the workshop, which was open below.
    press("UI Root/TreasureCreComp/BtnTreasurePopup");
    press("UI Root/TreasureBookPanel/Sources/BtnCraftTreasure");
    press(
        "UI Root/TreasureBookPanel/Catalogue/Tooltip_Item_InTreasureBook/Contents/Tail/ItemButtons/"
        "BtnCraftTreasure");
    // The book has to close by itself, and the workshop below it has to turn to the page for
    // crafted treasures.
    EXPECT_FALSE(app.stage().Find("UI Root/TreasureBookPanel"));
    EXPECT_TRUE(app.stage().Find("UI Root/TreasureCreComp/Right/Page/CraftTreasure"));
    app.SavePicture("map_workshop_from_book");
}
