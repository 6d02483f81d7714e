/*
 * Runs the workshop popup, in which each tab has a page that decides what is listed, what is
 * offered and what a press of the button does. The panel keeps what the pages share: the count,
 * the excluded slots, the filter and the running routine, which blocks tab changes and further
 * actions until it ends. Pages are created when their tab is first selected and are kept
 * afterwards. Changes mostly just call Invalidate; OnLateUpdate then redraws everything in one go,
 * beginning with the page, because the list, prices and buttons depend on what is still chosen.
 */
#include "heroes/treasures/panel_treasure_craft.h"

#include "core/game_time.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/obtainable_items.h"
#include "data/tables/items.h"
#include "data/treasure_workshop.h"
#include "engine/device/sound.h"
#include "engine/widgets/anchor.h"
#include "engine/widgets/grid.h"
#include "heroes/treasures/panel_popup_treasure_list_filter.h"
#include "heroes/treasures/panel_treasure_book.h"
#include "heroes/treasures/popup_obtainable_treasure_book.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/tooltips/tooltip.h"
#include "ui/ui_components.h"
#include "ui/widgets/buttons/button_dim.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PanelTreasureCraft)
COMPONENT(TreasureTierList)
COMPONENT(PopupTreasureCraftEventEx)

using EnumData::ItemSlotType;
using Type = PanelTreasureCraft::TreasureCraftType;

namespace {

// A tab and the page that belongs to it. Without isEnabled the tab is always open. It points to a
// member of UserOptions, so the option is read when the tab is checked and not when the table is
// built.
struct Tab {
    Type type;
    const char* button;
    PrefabsLib::Prefab page;
    const char* placement = "";  // the shop offers that are shown with this tab
    bool UserOptions::*isEnabled = nullptr;
};
// The button names must match the objects in the strip, since OnTabChanged finds the row by the
// name of the pressed button. Enhance and PassiveChange share one option and so open and close
// together.
constexpr Tab tabs[] = {
    {Type::Craft, "BtnCreate", PrefabsLib::treasureCreCompCreate},
    {Type::Piece, "BtnPiece", PrefabsLib::treasureCreCompPiece, "treasure_fragments",
     &UserOptions::treasurePieceEnabled},
    {Type::Compose, "BtnCompose", PrefabsLib::treasureCreCompCompose, "",
     &UserOptions::treasureComposeEnabled},
    {Type::Change, "BtnChange", PrefabsLib::treasureCreCompChange, "treasure_change",
     &UserOptions::treasureChangeEnabled},
    {Type::Enhance, "BtnReinforce", PrefabsLib::treasureCreCompReinforce, "treasure_enchant",
     &UserOptions::treasureEnhanceEnabled},
    {Type::PassiveChange, "BtnReinforceChange", PrefabsLib::treasureCreCompPassiveChange, "treasure_effect",
     &UserOptions::treasureEnhanceEnabled},
    {Type::TreasureCreate, "BtnCraftTreasure", PrefabsLib::treasureCreCompTreasureCreate},
    {Type::TreasureSocketPassive, "BtnSocketPassive",
     PrefabsLib::Prefab{"Prefabs/GUIPrefabs/TreasureCreComp/SocketPassive"}},
};
const Tab* Find(Type type) {
    const auto* const tab = std::ranges::find(tabs, type, &Tab::type);
    return tab == std::end(tabs) ? nullptr : tab;
}

// The key holds the mode and the player's uid, so accounts on the same device keep separate
// switches, one for each mode.
std::string FilterOnKey(TreasureListFilter::Mode mode) {
    return Format("TreasureTurnOnFilter_{0}_{1}", EnumName(mode), Mine().info->uid);
}

// Gathered once per sort, so that the sort needs just a set lookup per item instead of a search
// through all heroes.
std::unordered_set<std::uint64_t> WornTreasures() {
    using enum UserUnit::EquipSlot;
    std::unordered_set<std::uint64_t> worn;
    for (const auto& hero : *Mine().units)
        for (const auto slot : {WeaponTreasure, ArmorTreasure, KitTreasure})
            worn.insert(hero->EquippedTreasureSrl(slot));
    return worn;
}

// Sorts by enhancement level, then slot, type and id, with unworn treasures before worn ones, as
// false is less than true. For bestFirst the level is negated: levels 5 and 9 become -5 and -9, so
// 9 comes first. The index at the end of each entry keeps otherwise equal items in their former
// order.
void Sort(UserItems::List& items, bool bestFirst) {
    const auto worn = WornTreasures();
    using Key = std::tuple<int, int, int, int, bool>;
    std::vector<std::pair<Key, std::size_t>> keys;
    keys.reserve(items.size());
    for (std::size_t i = 0; i < items.size(); ++i) {
        const UserItem& item = *items[i];
        keys.push_back({{bestFirst ? -item.dbEnhanceLevel() : item.dbEnhanceLevel(), item.itemInfo->slot,
                         item.itemInfo->itemType, item.id, worn.contains(item.srl)},
                        i});
    }
    std::ranges::sort(keys);
    UserItems::List sorted;
    sorted.reserve(items.size());
    // Each index occurs once in the keys, so no pointer is moved from twice.
    for (const auto& [key, i] : keys) sorted.push_back(std::move(items[i]));
    items = std::move(sorted);
}

}  // namespace

void TreasureTierList::Show(const std::vector<LocalizedText>& tiers, std::size_t current,
                            engine::Callback<void(int)> choose) {
    std::vector<Choice> choices;
    // The size before the push is the number of the choice, so the numbers run 0, 1, 2 and equal
    // the indices in tiers. ShowItemTierList relies on this when it stores the number as the
    // page's tier.
    for (const LocalizedText& tier : tiers) choices.push_back({static_cast<int>(choices.size()), tier});
    ShowChoices(choices, static_cast<int>(current), choose);
}

void PanelTreasureCraft::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ShowItemTierList", &PanelTreasureCraft::ShowItemTierList);
    type.Operation("OnClickFilter", &PanelTreasureCraft::OnClickFilter);
    type.Operation("ShowCraftCountList", &PanelTreasureCraft::ShowCraftCountList);
    type.Operation("CraftTreasure", &PanelTreasureCraft::CraftTreasure);
    type.Operation("CraftByTicket", &PanelTreasureCraft::CraftByTicket);
    type.Operation("ShowObtainableTreasure", &PanelTreasureCraft::ShowObtainableTreasure);
    type.Operation("ShowTreasureBook", &PanelTreasureCraft::ShowTreasureBook);
    type.Operation("ShowCreCompEventEx", &PanelTreasureCraft::ShowCreCompEventEx);
}

static bool IsOpen(const Tab& tab) { return !tab.isEnabled || UserOptions::instance().*tab.isEnabled; }

// Null as long as no workshop is registered. Show then creates one, while Refresh does nothing.
static PanelTreasureCraft* FindWorkshop() {
    const engine::Object* const known = UIComponents::instance().Item("TreasureCreComp");
    return known ? known->Get<PanelTreasureCraft>() : nullptr;
}
void PanelTreasureCraft::Show(TreasureCraftType craftType) {
    PanelTreasureCraft* workshop = FindWorkshop();
    if (!workshop) workshop = Util::InstantiateOnUIRoot<PanelTreasureCraft>(PrefabsLib::treasureCraftPopup());
    if (!workshop) return;
    // A workshop that is already open with a page isn't shown anew, since ShowPanelImpl would
    // clear the treasures chosen there.
    if (!workshop->object().IsActive() || !workshop->Page()) workshop->ShowPanel();
    const Tab* tab = Find(craftType);
    // If the wanted tab is closed, a workshop that has a page stays on its tab. Without a page it
    // falls back to Craft, which has no option and is always open. For example, with
    // treasureEnhanceEnabled off, Show(Enhance) on a new workshop opens Craft.
    if (!tab || !IsOpen(*tab)) tab = workshop->Page() ? nullptr : Find(Type::Craft);
    if (tab)
        Util::GetSpecificComponent<ZorvikTabButtons>(&workshop->object(), "TabButtons")
            ->SelectTab(tab->button);
}
void PanelTreasureCraft::Refresh() {
    if (PanelTreasureCraft* const workshop = FindWorkshop()) workshop->Invalidate();
}

void PanelTreasureCraft::OnCreated() {
    auto* const strip = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "TabButtons");
    if (!strip) return;
    for (const Tab& tab : tabs)
        if (ZorvikButton* const button = strip->GetButton(tab.button))
            button->object().SetActive(IsOpen(tab));
    // A running routine belongs to the current page, so the tab must not change until it has
    // ended.
    strip->OnCheckTabChange = {this, [this](ZorvikButton&) { return !m_work.IsRunning(); }};
    strip->OnTabChanged.Add({this, &PanelTreasureCraft::OnTabChanged});
    // The boxes are named after the enum values of the slots; UpdateSettings finds them by the
    // same names.
    for (const ItemSlotType slot : TreasureWorkshop::slots)
        Util::SetButtonClick(object().Find("Right/Setting/" + std::string(EnumName(slot))),
                             {this, [this, slot] { ToggleExclude(slot); }});
}

void PanelTreasureCraft::ShowPanelImpl() {
    // Redraws when the player's items are loaded again. ClosePanelImpl removes the same pair of
    // object and method, so the two must stay alike.
    Mine().items->deserializeCallback.Add({this, &PanelTreasureCraft::Invalidate});
    // On the first showing there is no page yet; it comes with the tab that Show selects
    // afterwards.
    if (WorkshopPage* const page = Page()) page->Clear();
    m_beginsAnew = true;
    Invalidate();
}
void PanelTreasureCraft::ClosePanelImpl() {
    Mine().items->deserializeCallback.Remove({this, &PanelTreasureCraft::Invalidate});
}

// ---- The player's settings

void PanelTreasureCraft::OnTabChanged(ZorvikButton& button) {
    const auto* const tab = std::ranges::find(tabs, button.object().name(), &Tab::button);
    if (tab == std::end(tabs)) return;
    // Must come before m_craftType changes, while Page() still gives the page of the old tab.
    if (Page()) Page()->object().SetActive(false);
    m_craftType = tab->type;
    // A reference into the array, so that a page created below is kept for the next visit to the
    // tab.
    auto& page = m_pages[static_cast<std::size_t>(ToInt(m_craftType))];
    if (!page)
        page = Util::InstantiateOn<WorkshopPage>(tab->page(), object().Find("Right/Page"),
                                                 {.preserveLocalPosition = true});
    if (!page) return;
    page->object().SetActive(true);
    page->Clear();
    if (*tab->placement) PluginManager::ShowPlacementContent(tab->placement);

    const auto mode = page->GetFilterMode();
    // The filter is on only if the page has a mode, a filter could be loaded for it and the player
    // left it switched on. Load comes before the stored switch, so m_filter may be filled even
    // though the filter stays off.
    m_turnOnFilter = mode && m_filter.Load(*mode) && engine::Stored().GetBool(FilterOnKey(*mode));
    m_beginsAnew = true;
    SetCount(1);
}

// Also drops the excluded slots and asks for a redraw. ShowItemTierList calls it with the
// unchanged count for just these effects.
void PanelTreasureCraft::SetCount(int count) {
    m_count = count;
    m_exclude.clear();
    Invalidate();
}
void PanelTreasureCraft::ShowCraftCountList() {
    constexpr int most = 7;
    const bool isCraft = m_craftType == Type::Craft;
    PanelPopup2Buttons* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return;
    popup->SetTitle(isCraft ? "보물 생성" : "조각 조합");
    popup->SetSlider({.min = 1, .max = most, .value = m_count}, 1, most,
                     isCraft ? "원하는 보물 생성 개수를 선택하세요." : "원하는 조각 조합 개수를 선택하세요.");
    popup->SetYes("확인");
    popup->SetCancel("취소");
    // The slider is read when the player confirms, so cancelling leaves the count and the excluded
    // slots as they were.
    popup->OnYes.Add({this, [this, popup] { SetCount(popup->GetSliderValue()); }});
    popup->ShowPanel();
}

// Excludes the slot, or allows it again if it was excluded. At least one place must remain for the
// result, so when the limit is reached the slot excluded longest ago makes room. With three places
// and A and B excluded, a press on C leaves B and C.
void PanelTreasureCraft::ToggleExclude(ItemSlotType slot) {
    constexpr std::size_t most = TreasureWorkshop::places - 1;
    if (std::erase(m_exclude, slot) == 0) {
        if (m_exclude.size() == most) m_exclude.erase(m_exclude.begin());
        m_exclude.push_back(slot);
    }
    UpdateChoice();
}

void PanelTreasureCraft::ShowItemTierList() {
    auto* const list = Util::GetSpecificComponent<TreasureTierList>(&object(), "Tiers");
    if (!list || !Page()) return;
    // The new tier is set before the page is cleared and the list rebuilt, as chosen treasures of
    // the old tier don't fit the new one. The count stays, but the excluded slots are dropped by
    // SetCount.
    list->Show(Page()->GetTiers(), Page()->tier, {this, [this, list](int tier) {
                                                      Page()->tier = static_cast<std::size_t>(tier);
                                                      Page()->Clear();
                                                      m_beginsAnew = true;
                                                      SetCount(m_count);
                                                      list->Close();
                                                  }});
}

// With the filter on, a press just switches it off. With the filter off, it opens the popup, and
// confirming there switches it on.
void PanelTreasureCraft::OnClickFilter() {
    const auto mode = Page()->GetFilterMode();
    if (!mode) return;
    if (m_turnOnFilter) return SetFilter(false);
    auto* const popup = PanelPopupTreasureListFilter::Create(*mode);
    if (!popup) return;
    popup->onClickConfirm = {this, [this](const TreasureListFilter& filter) {
                                 // Stored before SetFilter, whose redraw lists the items by
                                 // m_filter.
                                 m_filter = filter;
                                 SetFilter(true);
                             }};
    popup->onCancel = {this, [this] { SetFilter(false); }};
    popup->ShowPanel();
}
// Needs a page with a filter mode, because the optional is dereferenced unchecked; OnClickFilter
// returns early without one. The switch is stored, so OnTabChanged finds it at the next visit.
void PanelTreasureCraft::SetFilter(bool isOn) {
    m_turnOnFilter = isOn;
    engine::Stored().SetBool(FilterOnKey(*Page()->GetFilterMode()), isOn);
    engine::SoundManager::PlaySE(isOn ? SoundsLib::m_audioclip_confirm() : SoundsLib::m_audioclip_close());
    m_beginsAnew = true;
    Invalidate();
}

void PanelTreasureCraft::Run(bool withTickets) {
    // Shares m_work with the choice of treasures, so a second press, or a press during a choice,
    // is ignored.
    if (!m_work.IsRunning() && Page()) m_work = StartRoutine(Page()->Run(withTickets));
}

void PanelTreasureCraft::ShowObtainableTreasure() {
    const TreasureMix* const recipe = Page() ? Page()->GetRecipe() : nullptr;
    if (!recipe) return;
    std::vector<int> obtainable;
    // Both ends count: a recipe with tiers 2 to 4 gives 2, 3 and 4.
    for (int tier = recipe->tierMin; tier <= recipe->tierMax; ++tier) obtainable.push_back(tier);
    PopupObtainableTreasureBook::Show(
        std::make_unique<TreasureBook::ObtainableTreasure>(obtainable, m_exclude));
}
void PanelTreasureCraft::ShowTreasureBook() { PanelTreasureBook::ShowAsPopup(); }

void PanelTreasureCraft::ShowCreCompEventEx() {
    if (auto* const popup =
            Util::InstantiateOnUIRoot<PopupTreasureCraftEventEx>(PrefabsLib::treasureCreCompTutorial()))
        popup->ShowPanel();
}

// ---- Display

void PanelTreasureCraft::OnLateUpdate() {
    WorkshopPage* const page = Page();
    // The page is tested first, so without one m_isOld stays set and the first frame with a page
    // still draws. The flag is cleared before drawing, so a change made during the redraw can ask
    // for another.
    if (!page || !std::exchange(m_isOld, false)) return;
    // Taken before the settings are drawn, since the event tags there look up the recipes of this
    // day.
    m_day = Util::CalcDayOfWeek(ServerTime::Now());
    page->UpdateUI();  // may remove chosen treasures that are gone
    UpdateList(*page);
    Util::SetUILabel(object().Find("Right/Description"), page->GetDescription());
    UpdateChances(*page);
    UpdateSettings(*page);
    UpdateButtons(*page);
}

// Rebuilds the cells if the list itself is old. Otherwise it just renews the marks of the chosen
// items in the existing cells, which spares the sorting and keeps the scroll position.
void PanelTreasureCraft::UpdateList(const WorkshopPage& page) {
    auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Left/List/Scroll View/Grid");
    if (!grid) return;
    if (!std::exchange(m_isListOld, false)) {
        for (const auto& cell : m_cells) cell->isFocused = page.IsChosen(cell->itemSrl);
        return grid->Refresh();
    }
    const std::vector<LocalizedText> tiers = page.GetTiers();
    const auto mode = page.GetFilterMode();
    // The title and the tier picker exclude each other: a page without tiers shows the title.
    Util::SetObjectVisible(object().Find("Left/Title"), tiers.empty());
    Util::SetUILabel(object().Find("Left/Title"), page.GetListTitle());
    Util::SetObjectVisible(object().Find("Left/Tier"), !tiers.empty());
    // The check also covers pages without tiers, where tier 0 is not less than size 0.
    if (page.tier < tiers.size()) Util::SetUILabel(object().Find("Left/Tier/Label"), tiers[page.tier]);
    Util::SetObjectVisible(object().Find("Left/Filter"), mode.has_value());
    Util::ShowFilterButton(object().Find("Left/Filter"), m_turnOnFilter);

    UserItems::List items = page.GetItems();
    // Materials keep the order in which the page gives them.
    if (page.TakesTreasures()) Sort(items, page.ListsBestFirst());
    m_cells.clear();
    for (const auto& item : items) {
        if (m_turnOnFilter && !m_filter.IsCheckedFilter(*item)) continue;
        auto& cell = *m_cells.emplace_back(std::make_shared<TreasureBookCellData>());
        cell.itemSrl = item->srl;
        cell.isFocused = page.IsChosen(item->srl);
        cell.showReinforceInfo = true;
        cell.showEquippedInfo = page.TakesTreasures();
        cell.OnClickHandler = {this, &PanelTreasureCraft::OnSelectItem};
    }
    grid->ChangeItem(m_cells);
    // Scrolls to the top once after a change of tab, tier or filter. Other rebuilds, such as after
    // new item data, leave the position alone.
    if (std::exchange(m_beginsAnew, false)) grid->SetPostion(0);
    // Comes after the scroll to the top, so the followed treasure wins if both are asked for.
    // Resetting the serial to 0 keeps later rebuilds from jumping there again. A treasure that the
    // filter hides is not found, and the position stays.
    const auto followed = std::ranges::find(m_cells, std::exchange(m_followedSrl, 0),
                                            [](const auto& cell) { return cell->itemSrl; });
    if (followed != m_cells.end()) grid->SetPostion(static_cast<int>(followed - m_cells.begin()));
    Util::SetObjectVisible(object().Find("Left/Empty"), m_cells.empty());
    Util::SetUILabel(object().Find("Left/Empty"),
                     page.TakesTreasures() ? "해당하는 보물이 없습니다." : "보유한 재료가 없습니다.");
}

// The listed items in the order shown, after the filter. Cells hold just serials, so an item that
// has gone since the list was built is looked up in vain and left out.
std::vector<std::shared_ptr<UserItem>> PanelTreasureCraft::GetListed() const {
    std::vector<std::shared_ptr<UserItem>> listed;
    for (const auto& cell : m_cells)
        if (const auto& item = (*Mine().items)[cell->itemSrl]) listed.push_back(item);
    return listed;
}

void PanelTreasureCraft::OnSelectItem(const TreasureBookCellData::Pointer& cell) {
    const auto& item = (*Mine().items)[cell->itemSrl];
    // The cell can outlast its item until the list is rebuilt.
    if (!item) return;
    if (Page()->TakesTreasures()) return ShowRegisterTooltip(item);
    Util::ShowTooltip(PrefabsLib::itemTooltip(), {.id = item->id, .userItem = item});
}
void PanelTreasureCraft::ShowRegisterTooltip(std::shared_ptr<UserItem> treasure) {
    if (!treasure || m_work.IsRunning()) return;
    const auto choose = [this, treasure] {
        // Checked again here, since a routine may have started while the tooltip was open. The
        // captured pointer keeps the treasure alive until then.
        if (!m_work.IsRunning()) m_work = StartRoutine(Page()->Choose(treasure));
    };
    Util::ShowTooltip(
        PrefabsLib::itemRegisterTooltip(),
        {.id = treasure->id,
         .buttons = {{Page()->IsChosen(treasure->srl) ? "BtnCancelUse" : "BtnUse", {this, choose}}},
         .userItem = treasure});
}

void PanelTreasureCraft::UpdateChances(const WorkshopPage& page) const {
    const engine::Object* const row = object().Find("Right/Chances");
    if (!row) return;
    const auto chances = page.GetChances();
    // The row has a fixed number of places. Unused ones are hidden, and chances beyond the last
    // place aren't shown.
    for (int i = 0; i < row->childCount(); ++i) {
        const auto at = static_cast<std::size_t>(i);
        row->Child(i)->SetActive(at < chances.size());
        if (at >= chances.size()) continue;
        Util::SetUILabel(row->Child(i)->Find("Label"), chances[at].what);
        const auto& items = chances[at].items;
        // items are shown by their pictures
        Util::SetObjectVisible(row->Child(i)->Find("Label"), items.empty());
        Util::SetUILabel(row->Child(i)->Find("Value"), {"{0}%", chances[at].percent});
        engine::Object* const pictures = row->Child(i)->Find("Items");
        for (int k = 0; pictures && k < pictures->childCount(); ++k) {
            engine::Object& picture = *pictures->Child(k);
            const bool isUsed = k < std::ssize(items);
            picture.SetActive(isUsed);
            if (!isUsed) continue;
            const auto [itemId, count] = items[static_cast<std::size_t>(k)];
            Util::SetUITexture(picture.Find("Icon"), SpritesLib::GetItemTexture(Rows<Item>()[itemId]));
            Util::SetUILabel(picture.Find("Count"), {"x{0}", count});
            // Replaces the click instead of adding one, because each redraw passes here again and
            // the picture may now stand for another item. The id is copied, as the handler
            // outlives this loop.
            Util::ReplaceButtonClick(
                &picture, [id = itemId] { Util::ShowTooltip(PrefabsLib::itemTooltip(), {.id = id}); });
        }
        // Done after the pictures are switched on or off, so that the grid is laid out for those
        // now in use.
        if (pictures) pictures->Get<engine::Grid>()->Reposition();
    }
    row->Get<engine::Grid>()->Reposition();
}

void PanelTreasureCraft::UpdateSettings(const WorkshopPage& page) const {
    // True if the recipe for m_day has the event ribbon; a missing recipe counts as no event.
    const auto isFeast = [this](EnumData::TreasureMixType type, int tierMin) {
        const TreasureMix* const row = TreasureWorkshop::GetRecipe(type, tierMin, m_day);
        return row && row->eventRibbon == 1;
    };
    Util::SetObjectVisible(object().Find("TabButtons/BtnCreate/Tag"),
                           isFeast(EnumData::TreasureMixType::Craft, 1));
    // Composing yields the next tier, so its recipes begin at tier 2. With five tiers the loop
    // checks 2 to 5, and one event among them is enough for the tag.
    bool isComposeFeast = false;
    for (int tier = 2; tier <= TreasureWorkshop::tiers; ++tier)
        isComposeFeast |= isFeast(EnumData::TreasureMixType::Compose, tier);
    Util::SetObjectVisible(object().Find("TabButtons/BtnCompose/Tag"), isComposeFeast);
    // The tab can be used only if the player has a HERO_OWNED treasure of the last tier.
    if (auto* const tab = Util::GetSpecificComponent<ZorvikButton>(&object(), "TabButtons/BtnSocketPassive"))
        tab->SetEnabled(
            !Mine()
                 .items->GetItemWithTreasureType(EnumData::TreasureType::HERO_OWNED, TreasureWorkshop::tiers)
                 .empty());
    const TreasureMix* const recipe = page.GetRecipe();
    Util::SetObjectVisible(object().Find("Right/BtnEventEx"),
                           m_craftType == Type::Craft || m_craftType == Type::Compose);
    const LocalizedText countLabel = page.GetCountLabel();
    Util::SetObjectVisible(object().Find("Right/Setting"), recipe);
    Util::SetObjectVisible(object().Find("Right/Buttons/BtnShowList"), recipe);
    // The tags on the tabs above don't depend on the page and are renewed in any case; the
    // settings below need a recipe.
    if (!recipe) return;
    for (const ItemSlotType slot : TreasureWorkshop::slots) {
        const engine::Object* const box = object().Find("Right/Setting/" + std::string(EnumName(slot)));
        if (!box) continue;
        Util::SetObjectVisible(box->Find("Box/Mark"), std::ranges::count(m_exclude, slot) > 0);
        // Excluding a slot is priced for the whole count: with setGold 100 and a count of 3, the
        // box shows 300.
        Price(EnumData::GoodsType::Gold, recipe->setGold * m_count).Show(box->Find("Icon"));
    }
    Util::SetObjectVisible(object().Find("Right/Setting/Count"), !countLabel.IsEmpty());
    Util::SetUILabel(object().Find("Right/Setting/Count/Label"), countLabel);
}

// Fills a button with an offer of up to two prices; further ones aren't shown. A button without
// prices uses LabelOnly in place of Label, so one of the two is always hidden.
static void ShowOffer(engine::Object* button, const WorkshopPage::Offer& offer) {
    if (!button) return;
    engine::Object* const label = button->Find("Label");
    engine::Object* const labelOnly = button->Find("LabelOnly");
    Util::SetObjectVisible(label, !offer.prices.empty());
    Util::SetObjectVisible(labelOnly, offer.prices.empty());
    Util::SetUILabel(offer.prices.empty() ? labelOnly : label, offer.label);
    for (std::size_t i = 0; i < 2; ++i) {
        engine::Object* const price = button->Find("Price" + std::to_string(i));
        Util::SetObjectVisible(price, i < offer.prices.size());
        if (i < offer.prices.size()) offer.prices[i].ShowWithOwned(price);
    }
    engine::Object* const price = button->Find("Price0");
    auto* const place = label ? label->Get<engine::Anchor>() : nullptr;
    // Applies just to buttons with room for two prices. Both layouts are set explicitly, since the
    // same button serves all pages: after a single price, an offer of two must move Price0 back
    // from 30 to -36 and narrow the label from 0.52 to 0.34.
    if (price && place && button->Find("Price1")) {  // a single price takes the room of two
        const bool isSingle = offer.prices.size() == 1;
        price->SetLocalPosition({isSingle ? 30.0f : -36.0f, 0, 0});
        place->max.x = isSingle ? 0.52f : 0.34f;
        place->Apply();
    }
    ButtonDim::Toggle(button, !offer.isEnabled);
}
void PanelTreasureCraft::UpdateButtons(const WorkshopPage& page) const {
    ShowOffer(object().Find("Right/Buttons/BtnCreate"), page.GetOffer());
    // Empty for pages that can't be paid with tickets; the button is then hidden and its old
    // contents stay untouched.
    const auto ticketOffer = page.GetTicketOffer();
    engine::Object* const ticketButton = object().Find("Right/Buttons/BtnTicket");
    Util::SetObjectVisible(ticketButton, ticketOffer.has_value());
    if (ticketOffer) ShowOffer(ticketButton, *ticketOffer);
}
