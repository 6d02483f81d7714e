/*
 * Shows the player's runes as a list with details and a quantity slider, and hands the chosen
 * pieces to a popup for decomposing. Changes of the inventory just mark the page as old; the next
 * late update rebuilds the list in UpdateDecomposeGrid, which finds a selection and passes it to
 * Select. Select fills the details and sets the slider, whose handler records the quantity for
 * OnBtnDecomposition. The bulk path ignores the selection and gathers whole stacks with a filter
 * of its own.
 */
#include "heroes/runes/rune_decomposition_page.h"

#include "core/looks/sounds_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/runes.h"
#include "engine/device/sound.h"
#include "heroes/runes/popup_rune_decomposition.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/tooltips/tooltip.h"

COMPONENT(RuneDecompositionPage)

using EnumData::RuneFilterMode;

// The uid is part of the key, so accounts on one device keep separate switches.
static std::string KeyOfFilter() { return Format("RuneFilterDecompOn_{0}", Mine().info->uid); }

void RuneDecompositionPage::Describe(engine::ComponentClass& type) {
    type.Operation("OnBtnDecomposition", &RuneDecompositionPage::OnBtnDecomposition);
    type.Operation("OnBtnDecompositionAll", &RuneDecompositionPage::OnBtnDecompositionAll);
    type.Operation("OnFilterPress", &RuneDecompositionPage::OnFilterPress);
}

void RuneDecompositionPage::OnEnabled() {
    Mine().userRuneItems->deserializeCallback.Add({this, &RuneDecompositionPage::Invalidate});
    // Both are needed: a filter that loads and a stored switch that is on.
    m_turnOnFilter = m_filter.Load(RuneFilterMode::Decomposition) && engine::Stored().GetBool(KeyOfFilter());
    UpdateDecomposeGrid();
}
void RuneDecompositionPage::OnDisabled() {
    Mine().userRuneItems->deserializeCallback.Remove({this, &RuneDecompositionPage::Invalidate});
}
void RuneDecompositionPage::OnLateUpdate() {
    // Several inventory changes in one frame cost one rebuild. The flag is cleared first, so a
    // change reported during the rebuild isn't lost.
    if (std::exchange(m_isOld, false)) UpdateDecomposeGrid();
}

// ---- The list of runes

void RuneDecompositionPage::UpdateDecomposeGrid() {
    Util::ShowFilterButton(object().Find("Filter"), m_turnOnFilter);
    Util::SetUILabel(object().Find("Amount"), {"({0}/{1})", Mine().userRuneItems->TotalAmount(),
                                               UserOptions::instance().runeInvenMaxAmount});
    std::vector<RuneCell::Pointer> cells;
    RuneCell::Pointer selected;
    for (const auto& rune : RuneUtil::GetSortedRunes(false)) {
        if (m_turnOnFilter && !m_filter.IsCheckedFilter(*rune)) continue;
        auto& cell = *cells.emplace_back(std::make_shared<RuneCell>());
        cell.rune = rune;
        cell.OnClickHandler = {this, &RuneDecompositionPage::Select};
        // The cells are new objects, so the old selection is recognized by the rune it holds.
        if (m_selected && m_selected->rune == rune) selected = cells.back();
    }
    if (!selected && !cells.empty()) {
        // When the last rune of its kind is gone, the next one in the list takes its place.
        const auto place = static_cast<std::size_t>(std::ranges::find(m_cells, m_selected) - m_cells.begin());
        // One cell fewer is taken as one used-up stack. With the third of five cells gone, place
        // is 2 and the former fourth cell is chosen; with the fifth gone, place 4 is cut to 3, the
        // new last cell. Any other change in size selects the first cell.
        selected =
            cells.size() + 1 == m_cells.size() ? cells[std::min(place, cells.size() - 1)] : cells.front();
    }
    // Stays null if the list is empty, which makes OnBtnDecomposition do nothing.
    m_selected = nullptr;
    // A copy, as the vector itself is moved into the grid below.
    m_cells = cells;
    Util::SetObjectVisible(object().Find("Details"), selected != nullptr);
    Util::SetObjectVisible(object().Find("Empty"), cells.empty());
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(cells));
    if (selected) Select(selected);
}

void RuneDecompositionPage::Select(const RuneCell::Pointer& cell) {
    if (m_selected) m_selected->isSelected = false;
    m_selected = cell;
    cell->isSelected = true;
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->Refresh();
    if (auto* const details = object().GetInChildren<TooltipContentsGenerator>(true)) {
        details->Embed();
        details->UpdateTooltip(
            {.type = TooltipSubject::Type::Rune, .id = cell->rune->id, .runeItem = cell->rune});
    }
    if (auto* const slider = object().GetInChildren<QuantitySlider>(true)) {
        // Attached after m_selected is set and before the range, so a change that the slider
        // reports while being set is already computed for the new rune.
        slider->OnChanged = {this, &RuneDecompositionPage::CalcDecompositionResult};
        slider->Set({.min = 1, .max = cell->rune->amount, .value = 1});
    }
}
void RuneDecompositionPage::CalcDecompositionResult(int amount) {
    m_selectedNum = amount;
    // Needs a selection; Select installs this handler after setting one. The row exists because
    // GetSortedRunes leaves out runes without one.
    const Rune& rune = *m_selected->rune->runeInfo();
    Util::SetUILabel(object().Find("Details/Count"), {"{0}/{1}", amount, m_selected->rune->amount});
    engine::Object* const gain = object().Find("Details/BtnDecomposition/Icon");
    Price::OfItem(rune.decomposeType, 0).Show(gain);
    // Written after Show, so the total is what the label ends up with: decomposeAmount 20 with 3
    // pieces gives 60.
    Util::SetUILabel(gain ? gain->Find("Label") : nullptr, Util::payable,
                     {"{0} 획득", Util::Commify(rune.decomposeAmount * amount)});
}

// ---- Decomposing

void RuneDecompositionPage::OnBtnDecomposition() {
    if (m_selected)
        PopupRuneDecomposition::Show({{m_selected->rune->srl, m_selectedNum}},
                                     {this, &RuneDecompositionPage::CheckAbledDecomposition});
}

void RuneDecompositionPage::OnBtnDecompositionAll() {
    auto* const popup = PanelPopupRuneListFilter::Create(RuneFilterMode::Bundle);
    if (!popup) return;
    m_filterPopup = popup;
    popup->onClickConfirm = {this, &RuneDecompositionPage::DecomposeAll};
    popup->ShowPanel();
}
void RuneDecompositionPage::DecomposeAll(const RuneListFilter& filter) {
    std::vector<PopupRuneDecomposition::Pile> piles;
    // Goes through the whole inventory, not just the cells on the page. Runes for which
    // IsMaxRuneTier holds are left out, whatever the filter lets through.
    for (const auto& rune : RuneUtil::GetSortedRunes(false))
        if (filter.IsCheckedFilter(*rune) && !PermanentDataUtil::IsMaxRuneTier(rune->runeInfo()->tier))
            piles.push_back({rune->srl, rune->amount});
    if (piles.empty()) {
        PanelPopup1BtnConfirm::ShowPopup(
            "보패 일괄 분해 불가", "조건에 해당하는 보패가 존재하지 않아 일괄 분해를 진행할 수 없습니다.");
        return;
    }
    PopupRuneDecomposition::Show(std::move(piles), {this, [this] {
                                                        if (m_filterPopup) m_filterPopup->ClosePanel();
                                                        CheckAbledDecomposition();
                                                    }});
}

void RuneDecompositionPage::CheckAbledDecomposition() const {
    // With runes left there is nothing to do; otherwise confirming the message closes the popup
    // that encloses this page.
    if (Mine().userRuneItems->TotalAmount() > 0) return;
    auto* const panel = object().GetInParents<ZorvikUIModalPopup>();
    PanelPopup1BtnConfirm::ShowPopup("보패 미보유", "보패를 보유하고 있지 않아 보패 상자로 이동합니다.",
                                     {.onConfirm = {panel, [panel] { panel->ClosePanel(); }}});
}

void RuneDecompositionPage::OnFilterPress() {
    SetFilter(!m_turnOnFilter);
    // Switching off needs no options. When switching on, the list is already rebuilt with every
    // option chosen, and is narrowed once the popup confirms.
    if (!m_turnOnFilter) return;
    auto* const popup = PanelPopupRuneListFilter::Create(RuneFilterMode::Decomposition);
    if (!popup) return;
    popup->onClickConfirm = {this, [this](const RuneListFilter& filter) {
                                 m_filter = filter;
                                 UpdateDecomposeGrid();
                             }};
    // Cancelling undoes the switch made above, including its stored value.
    popup->onCancel = {this, [this] { SetFilter(false); }};
    popup->ShowPanel();
}
void RuneDecompositionPage::SetFilter(bool isOn) {
    m_turnOnFilter = isOn;
    // all options are chosen until the player confirms the filter
    m_filter.InitData(RuneFilterMode::Decomposition);
    engine::Stored().SetBool(KeyOfFilter(), isOn);
    engine::SoundManager::PlaySE(isOn ? SoundsLib::m_audioclip_confirm() : SoundsLib::m_audioclip_cancel());
    UpdateDecomposeGrid();
}
