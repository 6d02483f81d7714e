/*
 * Lets the player pick a rune for one place of a hero and equip it there, or replace or take back
 * the rune that the place holds. Show checks whether the popup may open, UpdateUI builds the list,
 * and Select shows the details of a rune with the buttons that suit the place. The actions work on
 * m_selected. UpdateUI makes new cells each time it runs, such as after a change of the filter, so
 * the selection is carried over by the rune's id and passive and not by its cell.
 */
#include "heroes/runes/popup_rune_equip.h"

#include "core/battle/running_battle.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/sounds_lib.h"
#include "engine/device/sound.h"
#include "heroes/runes/popup_rune_equip_change.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/user_options.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/tooltip.h"

COMPONENT(PopupRuneEquip)

using EnumData::RuneEquipType;
using EnumData::RuneFilterMode;

// The user's id is in the key, so each account on a device has its own switch. Changing the text,
// even its spelling, would lose the settings already stored.
static std::string FilterOnKey() { return Format("RuneFilterEuipOn_{0}", Mine().info->uid); }

void PopupRuneEquip::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnFilterPress", &PopupRuneEquip::OnFilterPress);
}

void PopupRuneEquip::Show(const RuneUtil::Place& place) {
    constexpr auto red = EnumData::PanelPopupCenterTextColor::red;
    // For a hero of somebody else nothing opens and no message appears.
    if (!place.hero->isMyUnit()) return;
    // On the battle map runes are refused only once the battle has started.
    if (LoadedSceneCheckUtil::isBattleMap() && runningBattle.isBattleStart)
        return PanelPopupCenterText::Show("전투중에는 보패 착용이 불가능 합니다.", 1.6f, red);
    if (Mine().userRuneItems->TotalAmount() < 1)
        return PanelPopupCenterText::Show("보유하고 있는 보패가 없습니다.", 1.6f, red);
    auto* const popup = Util::InstantiateOnUIRoot<PopupRuneEquip>(PrefabsLib::popupRuneEquip());
    if (!popup) return;
    popup->m_place = place;
    popup->ShowPanel();
}

void PopupRuneEquip::ShowPanelImpl() {
    // Load stands first so that it runs whatever the stored switch says. The filter is on only if
    // both agree.
    m_turnOnFilter = m_filter.Load(RuneFilterMode::Equip) && engine::Stored().GetBool(FilterOnKey());
    UpdateUI();
}

// ---- The list. The hero's present rune comes first.

void PopupRuneEquip::UpdateUI() {
    Util::ShowFilterButton(object().Find("Filter"), m_turnOnFilter);
    const RuneItemSlot* const worn = m_place.rune();
    std::vector<RuneCell::Pointer> cells;
    const auto add = [&](std::shared_ptr<UserRuneItem> rune, bool wearing) {
        auto cell = std::make_shared<RuneCell>();
        cell->rune = std::move(rune);
        cell->wearing = wearing;
        cell->OnClickHandler = {this, &PopupRuneEquip::Select};
        // A double tap equips at once, but only into an empty place. Select has to come first,
        // because equipping takes the rune from m_selected.
        cell->OnDoubleClickHandler = {this, [this](const RuneCell::Pointer& chosen) {
                                          Select(chosen);
                                          if (!m_place.rune() && RuneUtil::CanChangeRunes()) Equip();
                                      }};
        // The worn rune goes to the front; the others keep the order of GetSortedRunes.
        cells.insert(wearing ? cells.begin() : cells.end(), std::move(cell));
    };
    // With an empty place there is no worn rune to look for, so this starts as true and no cell is
    // added for one below.
    bool hasWorn = !worn;
    for (const auto& rune : RuneUtil::GetSortedRunes(true)) {
        const bool isLikeWorn = worn && rune->id == worn->id() && rune->passiveId == worn->passiveId();
        hasWorn = hasWorn || isLikeWorn;
        // Owned runes that equal the worn one in id and passive are shown as worn, and they pass
        // even if the filter would drop them.
        if (isLikeWorn || !m_turnOnFilter || m_filter.IsCheckedFilter(*rune)) add(rune, isLikeWorn);
    }
    // The worn rune needn't have an equal among the runes owned. Then a cell is made for it from
    // its id and passive, so that it still heads the list.
    if (!hasWorn) {
        auto rune = std::make_shared<UserRuneItem>();
        rune->id = worn->id();
        rune->passiveId = worn->passiveId();
        add(std::move(rune), true);
    }
    Util::SetObjectVisible(object().Find("Empty"), cells.empty());
    // This has to read the cells before they are moved into the grid on the next line.
    const RuneCell::Pointer chosen = ChooseAgain(cells);
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(cells));
    // Select refreshes the grid, so it comes after the grid has received the new cells.
    if (chosen) Select(chosen);

    const bool isFull = Mine().userRuneItems->isInvenMaxAmount(0);
    // Arguments 2 and 3 are colour codes around the amount. With 48 of 50 the number stays white;
    // when the stock is full it turns red, and the second code turns the rest white again.
    Util::SetUILabel(object().Find("Amount"), {"({2}{0}{3}/{1})", Mine().userRuneItems->TotalAmount(),
                                               UserOptions::instance().runeInvenMaxAmount,
                                               isFull ? "[FF0000]" : "[FFFFFF]", "[FFFFFF]"});
}

// The selected rune stays selected even if the filter removes it from the list.
RuneCell::Pointer PopupRuneEquip::ChooseAgain(const std::vector<RuneCell::Pointer>& cells) const {
    if (m_selected) {
        const auto same = std::ranges::find_if(cells, [this](const RuneCell::Pointer& cell) {
            return cell->rune->id == m_selected->rune->id &&
                   cell->rune->passiveId == m_selected->rune->passiveId;
        });
        // The new cell is preferred, since the grid now holds the new ones and the mark must be
        // set there. The old cell stays in use only when the list has no equal rune.
        return same == cells.end() ? m_selected : *same;
    }
    // Without a selection the first cell is taken. If the filter leaves none, the first rune owned
    // is chosen anyway, so that the details have something to show; null remains only when there
    // are no runes.
    if (!cells.empty()) return cells.front();
    const auto all = RuneUtil::GetSortedRunes(true);
    if (all.empty()) return nullptr;
    auto hidden = std::make_shared<RuneCell>();
    hidden->rune = all.front();
    return hidden;
}

void PopupRuneEquip::Select(const RuneCell::Pointer& cell) {
    // The old mark is cleared before the new one is set, so selecting the same cell again leaves
    // it marked.
    if (m_selected) m_selected->isSelected = false;
    m_selected = cell;
    cell->isSelected = true;
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->Refresh();
    auto* const details = object().GetInChildren<TooltipContentsGenerator>(true);
    if (!details) return;
    std::vector<TooltipButton> buttons;
    if (!RuneUtil::CanChangeRunes()) {  // runes can't be changed now, only looked at
    } else if (!m_place.rune()) {
        buttons = {{"BtnEquip", {this, &PopupRuneEquip::Equip}, false}};
    } else {
        buttons = {{"BtnKeep", {this, [this] { Change(RuneEquipType::Change); }}, false},
                   {"BtnRemove", {this, [this] { Change(RuneEquipType::Restore); }}, false}};
    }
    details->Embed();
    details->UpdateTooltip({.type = TooltipSubject::Type::Rune,
                            .id = cell->rune->id,
                            .userUnit = m_place.hero,
                            .buttons = std::move(buttons),
                            .runeItem = cell->rune});
}

void PopupRuneEquip::OnFilterPress() {
    // Switching off ends here. Switching on already takes effect with all options before the
    // filter popup opens, and cancelling that popup switches the filter off again.
    SetFilter(!m_turnOnFilter);
    if (!m_turnOnFilter) return;
    auto* const popup = PanelPopupRuneListFilter::Create(RuneFilterMode::Equip);
    if (!popup) return;
    popup->onClickConfirm = {this, [this](const RuneListFilter& filter) {
                                 m_filter = filter;
                                 UpdateUI();
                             }};
    popup->onCancel = {this, [this] { SetFilter(false); }};
    popup->ShowPanel();
}
void PopupRuneEquip::SetFilter(bool isOn) {
    m_turnOnFilter = isOn;
    m_filter.InitData(RuneFilterMode::Equip);  // all options are chosen until the player confirms the filter
    engine::Stored().SetBool(FilterOnKey(), isOn);
    engine::SoundManager::PlaySE(isOn ? SoundsLib::m_audioclip_confirm() : SoundsLib::m_audioclip_cancel());
    UpdateUI();
}

// ---- Equipping and changing

engine::Routine PopupRuneEquip::RunEquipping() {
    // The serial is taken before the question, because the selection could change while the
    // routine waits for the answer.
    const std::uint64_t srl = m_selected->rune->srl;
    const engine::Ref question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle("보패 착용");
    question->SetLabel2(
        {"착용한 보패는 {0}을(를) 사용하여 회수할 수 있습니다.\n정말 착용하시겠습니까?", "위패"});
    question->SetYes("착용");
    question->SetCancel("취소");
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return;
    // The popup closes only after a successful request; otherwise it stays open for another try.
    if (co_await RuneUtil::EquipRune(m_place, srl, RuneEquipType::Base, 0)) ClosePanel();
}

void PopupRuneEquip::Change(RuneEquipType type) {
    // The place is looked up again on the tap, since its rune can be gone since the buttons were
    // made.
    const RuneItemSlot* const worn = m_place.rune();
    if (!worn) return;
    const UserRuneItem& chosen = *m_selected->rune;
    // Only replacing compares the runes. Taking back ignores the selection, which often is the
    // worn rune itself, as that one heads the list.
    if (type == RuneEquipType::Change && chosen.id == worn->id() && chosen.passiveId == worn->passiveId())
        return PanelPopupCenterText::Show("같은 보패로 승계할 수 없습니다.", 1);
    // A rune that is taken back needs room in the stock, so the check is made with 1, where
    // UpdateUI passes 0 for the plain display.
    if (type == RuneEquipType::Restore && Mine().userRuneItems->isInvenMaxAmount(1)) {
        PanelPopup1BtnConfirm::ShowPopup("보유 보패 최대치 도달",
                                         "보유 중인 보패가 최대치에 도달하여\n보패를 회수할 수 없습니다.\n"
                                         "불필요한 보패를 분해한 후에 다시 시도해주세요.");
        return;
    }
    // Without a rune the next popup is about taking back; with one it is about replacing. It gets
    // ClosePanel as its callback, so that this popup can be closed from there.
    PopupRuneEquipChange::Show(m_place, type == RuneEquipType::Restore ? nullptr : m_selected->rune,
                               {this, &PopupRuneEquip::ClosePanel});
}
