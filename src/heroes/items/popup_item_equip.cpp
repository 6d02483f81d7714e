/*
 * Lists the items that fit one slot and puts the chosen one on the hero or, when a deck id other
 * than 0 is given, into a treasure set. ShowPopup fills in the owner, the hero, the slot and the
 * deck id; showing the panel then builds the cells once, and the tabs merely filter them. The two
 * modes meet in wornSrl, which reads what is in the slot, and in Equip, which changes it. The hero
 * may be null: then the list can be looked at, but nothing can be put on.
 */
#include "heroes/items/popup_item_equip.h"

#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "heroes/items/equipping.h"
#include "player/goods/user_items.h"
#include "player/goods/user_treasures.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PopupItemEquip)

using EnumData::ItemSlotType;
using Toast = PanelPopupCenterText;

// Both ends belong to the range, so tier 0 falls under the second button and tier 1 and up under
// the third. The names must match the tab objects, and the first entry is the one that
// ShowPanelImpl selects.
const PopupItemEquip::TierRange PopupItemEquip::ranges[] = {
    {"BtnAll", 0, INT32_MAX}, {"BtnScenario", 0, 0}, {"BtnStrategy", 1, INT32_MAX}};

void PopupItemEquip::ShowPopup(UnitPointer userUnit, ItemSlotType slotType, int quickSlotDeckId) {
    const SceneDataPipe& battle = TheBattle();
    // Refused once a battle has begun outside the arena. On a battle map before the start, or in
    // the arena, the popup still opens, but ShowSelected leaves out the buttons.
    if (LoadedSceneCheckUtil::isBattleMap() && !battle.isArenaMode() && runningBattle.isBattleStart)
        return Toast::Show("전투 중에는 아이템 착용이 불가능 합니다.", Toast::toRead, Toast::Color::red);
    auto* const popup = Util::InstantiateOnUIRoot<PopupItemEquip>(PrefabsLib::itemEquipPopup());
    if (!popup) return;
    // Taken before the pointer is moved into the popup, as userUnit is empty after that. All four
    // fields have to be set before ShowPanel, because ShowPanelImpl builds the list from them.
    popup->m_owner = &Equipping::OwnerOf(userUnit.get());
    popup->m_userUnit = std::move(userUnit);
    popup->m_slotType = slotType;
    popup->m_quickSlotDeckId = quickSlotDeckId;
    popup->ShowPanel();
    // Whether there is anything to list is known after ShowPanelImpl has run, so an empty popup is
    // closed again and a toast takes its place.
    if (!popup->m_cells.empty()) return;
    popup->ClosePanel();
    battle.isArenaMode() ? Toast::Show("보물 목록에 표시할 보물이 없습니다.", Toast::toRead)
                         : Toast::Show("착용 가능한 아이템이 없습니다.", Toast::toRead, Toast::Color::red);
}

void PopupItemEquip::OnCreated() {
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tiers"))
        tabs->OnTabChanged.Add({this, &PopupItemEquip::OnTabChanged});
}
void PopupItemEquip::ShowPanelImpl() {
    Util::SetUILabel(object().Find("Title/Label"), Util::GetItemSlotTypeDesc(m_slotType));
    InitItems();
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tiers")) {
        tabs->object().SetActive(m_slotType == ItemSlotType::ALL || Util::IsTreasure(m_slotType));
        // The grid gets its cells in OnTabChanged, so this is what fills it the first time. It has
        // to follow InitItems, and it runs even when the tabs are hidden.
        tabs->SelectTab(ranges[0].button);
    }
    UpdateUI();
}

// ---- The list of items

// The item worn by the hero, or the one in the treasure set that is being filled; 0: none.
std::uint64_t PopupItemEquip::wornSrl() const {
    if (!m_userUnit) return 0;
    if (m_quickSlotDeckId != 0) {
        // In this mode the gear on the hero doesn't matter: the set is found by the hero's job
        // type and the deck id, and a set that doesn't exist counts as an empty slot.
        const auto& set = m_owner->treasureQuickSlots->GetQuickSlot(m_userUnit->jobType(), m_quickSlotDeckId);
        return set ? set->GetEquippedItemSrl(m_slotType) : 0;
    }
    const auto& worn = m_userUnit->GetEquippedEquipment(m_slotType);
    return worn ? worn->srl : 0;
}

void PopupItemEquip::InitItems() {
    std::vector<std::uint64_t> srls = m_owner->GetInventoryItems(m_slotType, m_userUnit.get(), false);
    const std::uint64_t worn = wornSrl();
    // a worn item that was made for another hero isn't listed otherwise
    if (worn != 0 && std::ranges::count(srls, worn) == 0) srls.push_back(worn);
    for (const std::uint64_t srl : srls) {
        const auto& item = (*m_owner->items)[srl];
        // Applies to the worn item added above as well. Without a hero there is nothing to fit,
        // and whatever has an item behind its srl is listed.
        if (!item || (m_userUnit && !Util::IsAvailableItemWithItemId(*m_userUnit, item->id))) continue;
        auto& cell = *m_cells.emplace_back(std::make_shared<TreasureListItem::CellData>());
        cell.itemSrl = srl;
        cell.userData = m_owner;
        cell.userUnit = m_userUnit;
        cell.quickSlotMode = m_quickSlotDeckId != 0;
        cell.OnClickHandler = {this, &PopupItemEquip::OnSelectItem};
        cell.OnDoubleClickHandler = {this, &PopupItemEquip::OnDoubleClickItem};
        // Comes after the fields above are set, as a new cell has nothing else to work from.
        cell.UpdateEquipInfo();
        cell.UpdateOwnedInfo();
        if (srl == worn) m_selected = m_cells.back();
    }
    SortItemDatas();
    // Follows the sort, so the item chosen when none is worn is the first one shown. After this
    // m_selected is empty just when the list is, and OnSelectItem relies on that.
    if (!m_selected && !m_cells.empty()) m_selected = m_cells.front();
    if (m_selected) m_selected->isSelected = true;
}

// Items in the treasure sets of the hero's class come first, then the best ones. Equal items are ordered by
// whether a hero wears them, then by the wearer's place in the deck.
void PopupItemEquip::SortItemDatas() {
    // Has to be greater than the deck ids, or items outside the sets would not come after those
    // inside.
    constexpr int inNoSet = 7;
    const auto setOf = [this](std::uint64_t srl) {
        if (m_quickSlotDeckId == 0) return 0;
        const auto sets = m_owner->treasureQuickSlots->GetQuickSlotsByItem(srl);
        // Looks at the first of the item's sets alone. If that is set 2 of the hero's class the
        // key is 2; a set of another class gives the same key as no set.
        return !sets.empty() && sets.front()->jobType == m_userUnit->jobType() ? sets.front()->deckId
                                                                               : inNoSet;
    };
    const auto placeOf = [this](const TreasureListItem::CellData& cell) {
        const UserUnit* const wearer = cell.isEquipped ? m_owner->units->WearerOf(cell.itemSrl) : nullptr;
        // A wearer who isn't in the deck goes behind all who are. The 0 of an unworn item doesn't
        // mix with these places, since the key compares isEquipped first, and unworn comes before
        // worn.
        return wearer ? TheBattle().GetBFIndex(wearer->srl).value_or(INT32_MAX) : 0;
    };
    using Key = std::tuple<int, int, int, int, int, bool, int>;
    std::vector<std::pair<Key, Cell>> keys;
    keys.reserve(m_cells.size());
    for (Cell& cell : m_cells) {
        const UserItem& item = *cell->item();
        // Negated so that an ascending sort puts the greater value first: tiers 3 and 1 become -3
        // and -1. The ids are left as they are, and so ascend.
        keys.push_back({{setOf(item.srl), -item.itemInfo->tresureType, -item.itemInfo->tier,
                         -item.dbEnhanceLevel(), item.id, cell->isEquipped, placeOf(*cell)},
                        std::move(cell)});
    }
    std::ranges::stable_sort(keys, {}, &std::pair<Key, Cell>::first);
    // The loop above has moved the pointers out of m_cells, so each place must be filled again;
    // there is exactly one key per cell.
    for (std::size_t i = 0; i < keys.size(); ++i) m_cells[i] = std::move(keys[i].second);
}

void PopupItemEquip::OnTabChanged(ZorvikButton& tab) {
    const auto* const range = std::ranges::find(ranges, tab.object().name(), &TierRange::button);
    // A tab that isn't in the table leaves the present range as it is.
    if (range == std::end(ranges)) return;
    m_range = range;
    UpdateGridItems();
}
// Narrows what the grid shows, while m_cells and the selection stay. The detail can therefore
// belong to an item that the present tab hides.
void PopupItemEquip::UpdateGridItems() {
    auto* const grid = object().GetInChildren<UIReuseGrid>(true);
    if (!grid) return;
    std::vector<Cell> seen;
    std::ranges::copy_if(m_cells, std::back_inserter(seen), [this](const Cell& cell) {
        return cell->tier() >= m_range->least && cell->tier() <= m_range->most;
    });
    Util::SetObjectVisible(object().Find("Empty"), seen.empty());
    grid->ChangeItem(std::move(seen));
    grid->SetPostion(0);
}

// ---- The selected item

void PopupItemEquip::UpdateUI() {
    // Putting an item on changes the state of others too, so all cells are brought up to date.
    // They aren't sorted again and keep their places under the player's finger.
    for (const Cell& cell : m_cells) cell->UpdateEquipInfo();
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->Refresh();
    ShowSelected();
}

void PopupItemEquip::ShowSelected() {
    auto* const details = object().GetInChildren<TooltipContentsGenerator>(true);
    const auto item = m_selected ? m_selected->item() : nullptr;
    if (!details || !item) return;
    const std::uint64_t worn = wornSrl();
    const auto& wornItem = (*m_owner->items)[worn];
    TooltipSubject subject{.id = item->id, .userUnit = m_userUnit, .userItem = item};
    if (wornItem && wornItem != item) subject.comparedStat = wornItem->stat();
    // With no hero, or on a battle map, the item can just be looked at.
    if (m_userUnit && !LoadedSceneCheckUtil::isBattleMap())
        subject.buttons = {
            item->srl == worn ? TooltipButton{"BtnClear", {this, &PopupItemEquip::TakeOffSelectedItem}, false}
                              : TooltipButton{"BtnWear", {this, &PopupItemEquip::EquipSelectedItem}, false}};
    details->Embed();
    details->UpdateTooltip(std::move(subject));
}

void PopupItemEquip::OnSelectItem(const Cell& cell) {
    // The tap comes from a cell, so the list isn't empty and InitItems has set m_selected.
    m_selected->isSelected = false;
    m_selected = cell;
    m_selected->isSelected = true;
    UpdateUI();
}
void PopupItemEquip::OnDoubleClickItem(const Cell& cell) {
    // The popup can be open on a battle map, where the buttons are left out; a double tap would
    // get round that without this check.
    if (LoadedSceneCheckUtil::isBattleMap()) return Toast::Show("전투 중에는 장비를 교체할 수 없습니다.", 1);
    // Both actions below work on m_selected, so the tapped cell has to become the selection first.
    OnSelectItem(cell);
    cell->itemSrl == wornSrl() ? TakeOffSelectedItem() : EquipSelectedItem();
}

void PopupItemEquip::EquipSelectedItem() {
    const auto item = m_selected->item();
    if (!item || !m_userUnit || item->srl == wornSrl()) return;
    // A classic stage dictates a level for the battle; what heroes can wear depends on their own.
    const int level = m_owner == &Mine() ? m_userUnit->realLevel() : m_userUnit->level();
    if (item->itemInfo->unitLv > level)
        return Toast::Show({"LV.{0} 부터 착용할 수 있습니다.", item->itemInfo->unitLv}, Toast::toRead,
                           Toast::Color::red);
    Equip(item->srl);
}
void PopupItemEquip::TakeOffSelectedItem() {
    // An srl of 0 empties the slot, whichever item is selected.
    if (m_userUnit) Equip(0);
}
void PopupItemEquip::Equip(std::uint64_t itemSrl) {
    // Filling a set closes the popup when it is done, while a change on the hero keeps it open and
    // redraws it.
    if (m_quickSlotDeckId != 0)
        return Equipping::EquipToQuickSlot(*m_userUnit, m_quickSlotDeckId, m_slotType, itemSrl,
                                           {this, &PopupItemEquip::ClosePanel});
    Equipping::Equip(m_userUnit, m_slotType, itemSrl, {this, &PopupItemEquip::UpdateUI});
}
