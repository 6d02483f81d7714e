/*
 * Shows the player's heroes, the gear of the focused one and the inventory for the chosen tab, and
 * lets items be put on and taken off. A new hero or tab goes through UpdateUI, which rebuilds the
 * lists and then decides which item stays selected. A tap on an item goes through SelectItem
 * alone, which moves the highlights and refills the detail. Changes of gear go out through
 * Equipping::Equip, whose callback ends in OnChanged and so in UpdateUI again. Nearly all of it
 * reads m_focusedUnit, which OnCreated sets.
 */
#include "heroes/items/panel_my_item.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/localization.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "heroes/growth/level_plus_popups.h"
#include "heroes/items/equipping.h"
#include "heroes/lists/hero_list_item.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/auto_equip_best_item.h"
#include "player/units/user_units.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/heroes/equip_ui.h"
#include "ui/widgets/heroes/stat_meters.h"

COMPONENT(PanelMyItem)

using EnumData::ItemSlotType;
using EnumData::ItemType;
using Toast = PanelPopupCenterText;

void PanelMyItem::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("AutoEquipItem", &PanelMyItem::AutoEquipItem);
    type.Operation("ToggleStats", &PanelMyItem::ToggleStats);
}

void PanelMyItem::Show() {
    // OnCreated dereferences the first unit, so the popup must not be built for a player who has
    // none.
    if (Mine().units->size() == 0) return;
    if (auto* const panel = Util::InstantiateOnUIRoot<PanelMyItem>(PrefabsLib::GetPrefab("Prefabs/MyItem")))
        panel->ShowPanel();
}

void PanelMyItem::OnCreated() {
    m_focusedUnit = *Mine().units->begin();
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true)) {
        // Selected before the handler is attached, so that this first selection can't reach
        // OnTabChanged. The first UpdateUI comes from ShowPanelImpl instead.
        tabs->SelectTab(EnumName(m_currentTab));
        tabs->OnTabChanged.Add({this, &PanelMyItem::OnTabChanged});
    }
    for (const char* const strip : {"Equip", "Treasures"})
        if (const auto* const worn = Util::GetSpecificComponent<EquipUI>(&object(), strip))
            worn->SetOnClickHandler({this, [this](ItemUI& icon) { SelectItem(icon.userItem()); }});
}

// The hero's stats take the place of the inventory, and the other way round.
void PanelMyItem::ToggleStats() {
    engine::Object* const stats = object().Find("Stats");
    if (!stats) return;
    const bool shows = !stats->IsActiveSelf();
    stats->SetActive(shows);
    for (const char* const part : {"Tabs", "Items"}) Util::SetObjectVisible(object().Find(part), !shows);
    // The notice belongs to the inventory, so it is hidden along with it. UpdateInventory applies
    // the same condition, as the cells can change while the stats are open.
    Util::SetObjectVisible(object().Find("Empty"), !shows && m_cells.empty());
    Util::SetUILabel(object().Find("BtnStats/Label"), shows ? "장비" : "능력");
    UpdateUnitInfo();
}

void PanelMyItem::SelectUnit(UserUnit& unit) {
    // The list hands over a plain reference, while the panel keeps a shared pointer, so the unit
    // is looked up again by its srl.
    m_focusedUnit = (*Mine().units)[unit.srl];
    UpdateUI();
}
void PanelMyItem::OnTabChanged(ZorvikButton& tab) {
    // The tab objects are named after the enum's values: OnCreated turns the value into a name to
    // select a tab, and this turns the name back. A name that is no slot type falls back to ALL.
    m_currentTab = ParseEnum<ItemSlotType>(tab.object().name()).value_or(ItemSlotType::ALL);
    UpdateUI();
    // A new tab starts at the top of its list. SelectUnit doesn't do this, so a change of hero
    // asks for no jump.
    if (auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Items/Scroll View/Grid"))
        grid->SetPostion(0);
}
void PanelMyItem::SelectItem(std::shared_ptr<UserItem> item) {
    m_focusedItem = std::move(item);
    // Items are compared by pointer, so the focus has to be the very object that the inventory or
    // the hero holds, not an equal one. The flags are set before the grid is refreshed, as it
    // draws from the cells.
    for (const Cell& cell : m_cells) cell->isSelected = cell->item() == m_focusedItem;
    if (auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Items/Scroll View/Grid"))
        grid->Refresh();
    for (const char* const strip : {"Equip", "Treasures"})
        for (const ItemSlotType slot : EnumData::gearSlots) {
            const auto* const worn = Util::GetSpecificComponent<EquipUI>(&object(), strip);
            // The test for a focused item comes first because a null focus would otherwise match
            // an icon that has no item, and light up an empty slot.
            if (ItemUI* const icon = worn ? worn->GetItemUIByType(slot) : nullptr)
                icon->SetIsSelected(m_focusedItem && icon->userItem() == m_focusedItem);
        }
    UpdateItemDetail();
}

// ---- Display

void PanelMyItem::UpdateUI() {
    UpdateUnitList();
    UpdateUnitInfo();
    // Has to come before the selection below, which may take the first of the new cells and marks
    // its choice in them.
    UpdateInventory();
    // The selected item stays selected unless another hero wears it. What this hero wears takes its place.
    const auto isFree = [](const std::shared_ptr<UserItem>& item) {
        // Comparing the pointers also drops an item that has left the player's list, or whose srl
        // now belongs to a new object.
        return (*Mine().items)[item->srl] == item && !Mine().units->IsEquippedItem(item->srl);
    };
    auto item = m_focusedItem;
    // Say hero A wears the focused sword and hero B is chosen: B doesn't wear it and it isn't
    // free, so B's own weapon is focused, or nothing if B has none.
    if (item && !IsWorn(*item) && !isFree(item))
        item = m_focusedUnit->GetEquippedEquipment(ItemSlotType{item->itemInfo->slot});
    // With no item left, the first cell is taken, which is a wearable one if there is any, thanks
    // to the order made in UpdateInventory. With no cells either, the selection becomes null and
    // the detail is hidden.
    SelectItem(item || m_cells.empty() ? item : m_cells.front()->item());
}

void PanelMyItem::UpdateUnitList() {
    auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Heroes/Scroll View/Grid");
    if (!grid) return;
    // One settings object is shared by all the cells of the list. It holds the selected hero, so a
    // new one is made at each update.
    const auto settings =
        std::make_shared<HeroListSettings>(HeroListSettings{.deckType = BattleDeck::Type::UnitManage,
                                                            .useCost = false,
                                                            .selected = m_focusedUnit.get(),
                                                            .OnSelect = {this, &PanelMyItem::SelectUnit}});
    std::vector<UnitCellData> heroes;
    for (const auto& unit : *Mine().units)
        if (unit->persist) heroes.push_back({.list = settings, .userUnit = unit});
    grid->ChangeItem(std::move(heroes));
}

void PanelMyItem::UpdateUnitInfo() {
    Util::SetUILabel(object().Find("Name"), m_focusedUnit->unitInfo()->name);
    std::string kinds;
    if (const Job* const job = Rows<Job>()[m_focusedUnit->jobID()])
        for (const int type : job->itemType) {
            // With kinds 0, 3, 12 and 5, just 3 and 5 are named, joined by a slash. A job without
            // kinds of its own leaves an empty pair of brackets.
            if (type == 0 || (type >= 12 && type <= 31)) continue;  // kinds that every class can wear
            if (!kinds.empty()) kinds += '/';
            kinds += Localization::Get(Util::GetItemTypeDesc(ItemType{type}));
        }
    Util::SetUILabel(object().Find("Kinds"), {"({0})", kinds});
    if (auto* const worn = Util::GetSpecificComponent<EquipUI>(&object(), "Equip"))
        worn->SetUserUnit(m_focusedUnit);
    if (auto* const worn = Util::GetSpecificComponent<EquipUI>(&object(), "Treasures"))
        worn->SetUserUnitForTresureEquip(m_focusedUnit);
    const UserUnit& unit = *m_focusedUnit;
    if (auto* const meter = object().GetInChildren<UnitStatMeter>()) meter->SetUserUnit(&unit);
    if (auto* const meter = object().GetInChildren<TroopsStatMeter>()) meter->SetUserUnitStat(unit);
    // Weapon, armour and kit alone decide: the button is enabled while at least one of them is
    // missing, whatever the other slots hold.
    Util::SetButtonEnable(object().Find("BtnAutoWear"), !unit.weapon() || !unit.armor() || !unit.kit());
}

// Items that the hero can't wear are dark and come last.
void PanelMyItem::UpdateInventory() {
    // New cells carry no selection, so SelectItem has to run after this; UpdateUI sees to it.
    m_cells.clear();
    for (const std::uint64_t srl : Mine().GetInventoryItems(m_currentTab, m_focusedUnit.get(), true)) {
        auto& cell = *m_cells.emplace_back(std::make_shared<TreasureListItem::CellData>());
        cell.userUnit = m_focusedUnit;
        cell.itemSrl = srl;
        cell.userData = &Mine();
        // The cell is new, so item() has nothing to go by but the fields set above; they must be
        // filled in first.
        const Item& item = *cell.item()->itemInfo;
        cell.isUseless = ItemSlotType{item.slot} == ItemSlotType::CONSUMABLE ||
                         !Util::IsAvailableItemWithItemId(*m_focusedUnit, item.id);
        cell.OnClickHandler = {this, [this](const Cell& chosen) { SelectItem(chosen->item()); }};
        cell.OnDoubleClickHandler = {this, [this](const Cell& chosen) {
                                         // EquipFocusedItem acts on the focused item, not on the
                                         // tapped cell, so the cell has to be selected first.
                                         SelectItem(chosen->item());
                                         EquipFocusedItem();
                                     }};
    }
    // Stable, so both groups keep the order of GetInventoryItems: wearable a, useless x, wearable
    // b become a, b, x.
    std::ranges::stable_partition(m_cells, [](const Cell& cell) { return !cell->isUseless; });
    const engine::Object* const stats = object().Find("Stats");
    Util::SetObjectVisible(object().Find("Empty"), m_cells.empty() && !(stats && stats->IsActiveSelf()));
    if (auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Items/Scroll View/Grid"))
        grid->ChangeItem(m_cells);
}

void PanelMyItem::UpdateItemDetail() {
    auto* const details = object().GetInChildren<TooltipContentsGenerator>(true);
    const auto& item = m_focusedItem;
    if (!details) return;
    details->object().SetActive(item != nullptr);
    if (!item) return;
    TooltipSubject subject{.id = item->id, .userUnit = m_focusedUnit, .userItem = item};
    const auto& worn = m_focusedUnit->GetEquippedEquipment(ItemSlotType{item->itemInfo->slot});
    // An item is compared with the one it would replace, and not with itself when it is the worn
    // one.
    if (worn && worn != item) subject.comparedStat = worn->stat();
    const bool isWorn = IsWorn(*item);
    // Both buttons lead to the same handler, which asks IsWorn again at the tap and so does the
    // right one of the two.
    subject.buttons = {{isWorn ? "BtnClear" : "BtnWear", {this, &PanelMyItem::EquipFocusedItem}, false}};
    if (isWorn && item->isBattleItem() && !item->isTreasure()) {
        // The lambda holds its own share of the item, so the button stays with this item even if
        // the focus moves. The hero is read at the tap.
        const auto enhance = [this, item] { PopupItemLevelPlus::Show(m_focusedUnit->srl, item); };
        subject.buttons.push_back({"BtnReinforce", {this, enhance}, false});
    }
    details->Embed();
    details->UpdateTooltip(std::move(subject));
}

// ---- Putting items on

static double Now() { return engine::Application::instance().time().sinceStart; }

bool PanelMyItem::IsWorn(const UserItem& item) const {
    // Compares addresses, so another item with the same id and strength doesn't count as worn.
    return m_focusedUnit->GetEquippedEquipment(ItemSlotType{item.itemInfo->slot}).get() == &item;
}

void PanelMyItem::EquipFocusedItem() {
    // The second tap of a double tap would undo what the first has done.
    constexpr double doubleTap = 0.35;
    // Time runs from the finished change, which OnChanged records, not from the tap. After a
    // change at 10.0 a tap at 10.2 is ignored and one at 10.4 counts.
    if (Now() - m_changedAt < doubleTap) return;
    const auto item = m_focusedItem;
    if (!item) return Toast::Show("장비를 먼저 선택하세요", 1);
    const bool isWorn = IsWorn(*item);
    // Both checks apply to putting on. A worn item skips them, so it can come off even if the hero
    // doesn't meet its conditions.
    if (!isWorn && !Util::IsAvailableItemWithItemId(*m_focusedUnit, item->id))
        return Toast::Show("착용 불가능한 물품입니다", 1);
    if (!isWorn && item->itemInfo->unitLv > m_focusedUnit->realLevel())
        return Toast::Show({"LV.{0} 부터 착용할 수 있습니다.", item->itemInfo->unitLv}, 1.6f);
    const ItemSlotType slot{item->itemInfo->slot};
    if (isWorn)
        TakeOff(slot, item);
    else
        PutOn(slot, item->srl);
}
void PanelMyItem::TakeOff(ItemSlotType slot, const std::shared_ptr<UserItem>& item) {
    // An srl of 0 stands for an empty slot.
    Equipping::Equip(m_focusedUnit, slot, 0,
                     {this, [this, item] {
                          // Weapon, armour and kit come back as others of their kind.
                          const auto isLike = [&](const UserItem& each) {
                              return each.id == item->id && each.exp() == item->exp();
                          };
                          // A treasure stays in focus itself. For other items the first with the
                          // same id and exp takes its place; which of several equal ones it is
                          // makes no difference to the player.
                          OnChanged(item->isTreasure() ? item : Mine().items->First(isLike));
                      }});
}
void PanelMyItem::PutOn(ItemSlotType slot, std::uint64_t itemSrl) {
    // The item is read back from the slot once the change is done, so that the focus is the object
    // the hero wears by then, as IsWorn compares pointers.
    Equipping::Equip(m_focusedUnit, slot, itemSrl,
                     {this, [this, slot] { OnChanged(m_focusedUnit->GetEquippedEquipment(slot)); }});
}
void PanelMyItem::OnChanged(std::shared_ptr<UserItem> item) {
    m_changedAt = Now();
    // Set directly and not through SelectItem, because the cells are still the old ones; UpdateUI
    // rebuilds them and selects the item at its end.
    m_focusedItem = std::move(item);
    UpdateUI();
}

void PanelMyItem::AutoEquipItem() {
    bool isBetter = false;
    // An srl of 0 means there is nothing to change in that slot. Each other slot gets its own
    // PutOn, and each that finishes moves the focus to its item, so the last one to finish stays
    // selected.
    for (const ItemSlotType place : EnumData::gearSlots)
        if (const std::uint64_t best = AutoEquipBestItem::GetItem(*m_focusedUnit, place)) {
            isBetter = true;
            PutOn(place, best);
        }
    if (!isBetter) Toast::Show("더 좋은 장비가 없습니다.", 1.6f);
}
