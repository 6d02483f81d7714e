/*
 * Fills two popups with cells for a treasure's enhancement effects. The list to read rebuilds its
 * cells from the possible effects whenever a tab changes, and a tap there opens a tooltip. The
 * list to choose from is built once for a single place. Its taps move a selected flag in cell data
 * that the popup and the grid share, and its button passes the chosen effect to
 * PopupTreasureEffectResult, which reports back through a callback. Both Show functions store
 * their arguments before ShowPanel, because filling the panel reads them.
 */
#include "heroes/treasures/popup_treasure_enhance_passive_list.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "data/tables/treasures.h"
#include "data/treasure_passives.h"
#include "heroes/treasures/popup_treasure_effect_result.h"
#include "player/goods/user_item.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/price.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(TreasureEnhancePassiveCell)
COMPONENT(PopupTreasureEnhancePassiveList)
COMPONENT(PopupSelectTreasurePassive)

using Cell = std::shared_ptr<TreasureEnhancePassiveCellData>;

// Name, value and selection mark are written on each call, so a cell that receives other data
// keeps nothing of its former line.
void TreasureEnhancePassiveCell::UpdateData(const Cell& data) {
    m_data = data;
    const auto& line = *data->combinedData;
    if (auto* const icon = object().GetInChildren<EnhancePassiveUI>(true)) {
        icon->UpdateUI(line.TreasureEnhancePassiveId());
        icon->SetClickHandler({});
    }
    Util::SetUILabel(object().Find("Name"), line.GetName());
    // The list to choose from sets useMaxOnly and gets the text for the maximum; the list to read
    // leaves it false and gets the ordinary description.
    Util::SetUILabel(object().Find("Value"), data->useMaxOnly ? line.GetMaxDesc(false) : line.GetDesc());
    Util::SetObjectVisible(object().Find("Select"), data->selected);
}

// ---- The list to read

void PopupTreasureEnhancePassiveList::Show(const Item& treasure) {
    // The popup keeps the address of the item and reads it again at each tab change, so the item
    // has to outlive the popup. A temporary Item must not be passed.
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupTreasureEnhancePassiveList>(PrefabsLib::treasureEnahncePassiveList());
    if (!popup) return;
    popup->m_item = &treasure;
    popup->ShowPanel();
}
void PopupTreasureEnhancePassiveList::ShowPanelImpl() {
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true);
    if (!tabs) return;
    // A tab's sibling index serves as the place number, both for the unlock level here and for the
    // effects in OnTabChanged. Reordering the tabs in the template therefore changes which place
    // each one stands for.
    for (ZorvikButton* const tab : tabs->buttons())
        Util::SetUILabel(
            tab->object().Find("Label"),
            {"LV {0} {1}", Util::GetTreasurePassiveUnlockLevel(tab->object().siblingIndex()), "강화 효과"});
    // Subscribed before the first tab is selected, so that this selection already fills the list.
    tabs->OnTabChanged.Add({this, &PopupTreasureEnhancePassiveList::OnTabChanged});
    tabs->SelectTab(0);
}
void PopupTreasureEnhancePassiveList::OnTabChanged(ZorvikButton& button) {
    std::vector<Cell> cells;
    for (const auto& line : EnhancePassives::GetPossible(*m_item, button.object().siblingIndex())) {
        // The reference is to the shared cell data, not to the vector's slot, so it stays valid
        // when the vector grows.
        auto& cell = *cells.emplace_back(std::make_shared<TreasureEnhancePassiveCellData>());
        cell.combinedData = line;
        // Captures the shared pointer by value: the loop variable is gone by the time of a tap.
        // The cell index is ignored, since the line is already known.
        cell.OnClickHandler = [line](int) {
            if (auto* const tooltip = Util::ShowTooltip(PrefabsLib::passiveTooltip()))
                tooltip->UpdatePassiveTooltip(line->passiveList());
        };
    }
    auto* const grid = object().GetInChildren<UIReuseGrid>(true);
    if (!grid) return;
    grid->ChangeItem(std::move(cells));
    grid->SetPostion(0);
}

// ---- The list to choose from

void PopupSelectTreasurePassive::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnSelectButton", &PopupSelectTreasurePassive::OnSelectButton);
}
void PopupSelectTreasurePassive::Show(std::shared_ptr<UserItem> treasure, int place,
                                      engine::Callback<void()> completed) {
    // With no treasure, or with a place other than 0 or 1, no popup opens and the callback does
    // not run. The check also guards m_place, which later indexes the ticket costs.
    if (!treasure || (place != 0 && place != 1)) return;
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupSelectTreasurePassive>(PrefabsLib::popupTreasureSelectPassive());
    if (!popup) return;
    popup->m_treasure = std::move(treasure);
    popup->m_place = place;
    popup->m_completed = std::move(completed);
    popup->ShowPanel();
}

void PopupSelectTreasurePassive::ShowPanelImpl() {
    Util::SetUILabel(object().Find("SubTitle"),
                     {"원하는 LV.{0} 강화 효과를 선택하세요.", Util::GetTreasurePassiveUnlockLevel(m_place)});
    Price::OfItem(ClientConst::treasureEnhancePassiveTicketId,
                  ClientConst::treasureEnhancePassiveSetCostTicket[m_place])
        .ShowWithOwned(object().Find("btn_purchase/Icon"));
    m_cells.clear();
    for (const auto& line : EnhancePassives::GetSelectable(*m_treasure->itemInfo, m_place)) {
        auto& cell = *m_cells.emplace_back(std::make_shared<TreasureEnhancePassiveCellData>());
        cell.combinedData = line;
        cell.useMaxOnly = true;
        // The size already counts the cell just added: it is 1 for the first, which is marked, and
        // 2 for the second, which is not. This agrees with m_selected starting at 0.
        cell.selected = m_cells.size() == 1;
        cell.OnClickHandler = {this, &PopupSelectTreasurePassive::Select};
    }
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(m_cells);
}
// Marks exactly one cell: with three cells, index 2 gives false, false, true. Only the data
// changes in the loop, so the grid must be refreshed to show it.
void PopupSelectTreasurePassive::Select(int index) {
    m_selected = index;
    for (std::size_t i = 0; i < m_cells.size(); ++i) m_cells[i]->selected = static_cast<int>(i) == index;
    object().GetInChildren<UIReuseGrid>(true)->Refresh();
}

// Compares by content rather than by id, so two rows with the same passive, trigger rate and value
// can count as the same effect. A place whose id leads to no row holds nothing to compare with,
// and the answer is false.
bool PopupSelectTreasurePassive::CheckSamePassive(const PassiveList& list) const {
    const TreasureEnhancePassive* const row =
        Rows<TreasureEnhancePassive>()[m_treasure->GetDBEnhancePassiveId(m_place)];
    const PassiveList* const current = row ? Rows<PassiveList>()[row->passiveListId] : nullptr;
    if (!current || current->passive != list.passive || current->triggerRateValue != list.triggerRateValue ||
        current->val != list.val)
        return false;
    constexpr int byCondition = 2;
    // Conditions matter only for passives grouped by condition, with at least two values and
    // equally many on both sides. There {1, 5} against {1, 7} is a different effect, while {3}
    // against {4} still counts as the same.
    return Rows<Passive>()[list.passive]->groupingCriterion != byCondition || list.conditionVal.size() < 2 ||
           list.conditionVal.size() != current->conditionVal.size() ||
           std::ranges::equal(list.conditionVal, current->conditionVal);
}

void PopupSelectTreasurePassive::OnSelectButton() {
    // An empty list leaves m_selected at 0 with no cells, and the button then does nothing.
    if (m_selected >= static_cast<int>(m_cells.size())) return;
    const auto line = m_cells[static_cast<std::size_t>(m_selected)]->combinedData;
    if (CheckSamePassive(line->passiveList())) {
        PanelPopupConfirm::ShowPopup(
            "강화 효과 선택 확인",
            "선택하신 효과는 이미 사용하고 있는 효과입니다.\n다른 효과를 선택해주세요.");
        return;
    }
    // This popup stays open behind the offer until the callback arrives. The callback copies
    // m_completed to a local before ClosePanel, so that it can still be called if closing destroys
    // the popup and its members.
    PopupTreasureEffectResult::Offer(m_treasure, m_place, line, {this, [this] {
                                                                     const auto completed = m_completed;
                                                                     ClosePanel();
                                                                     completed();
                                                                 }});
}
