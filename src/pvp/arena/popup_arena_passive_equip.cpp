/*
 * Lets the player put one of the run's passives into a certain place of a hero, or clear that
 * place. Show stores the hero and the place, InitUI gathers the passives and preselects one, and
 * UpdateUI draws the list and the details of the selection. The two buttons in the details start a
 * routine that asks the player where needed, and SendEquip then passes the change to the server.
 * Without a hero the popup is a mere list, with both buttons disabled. Only one request runs at a
 * time.
 */
#include "pvp/arena/popup_arena_passive_equip.h"

#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/passive_util.h"
#include "data/tables/arena.h"
#include "data/tables/passives.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "player/contests/user_arena_units.h"
#include "player/my_user_data.h"
#include "pvp/arena/arena_util.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_question.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(PopupArenaPassiveEquip)

using EnumData::ArenaLockState;
using EnumData::ArenaPassiveType;

// Null if the table has no such passive; callers must check this before they use the row.
static const ArenaPassiveList* RowOf(const UserArenaPassive& passive) {
    return Rows<ArenaPassiveList>()[passive.passiveId];
}

// The place is an index into the hero's passives and must be valid if there is a hero, since
// InitUI reads it with at(). The hero may be null.
void PopupArenaPassiveEquip::Show(std::shared_ptr<UserArenaUnit> unit, int place) {
    // Once a battle outside the arena has started, passives can't be changed; before its start,
    // and in arena battles, the popup opens.
    if (LoadedSceneCheckUtil::isBattleState() && runningBattle.isBattleStart && !TheBattle().isArenaMode())
        return PanelPopupCenterText::Show("전투 중에는 장수효과 변경이 불가능 합니다.", 1.6f,
                                          PanelPopupCenterText::Color::red);
    auto* const popup = Util::InstantiateOnUIRoot<PopupArenaPassiveEquip>(
        PrefabsLib::popupArenaPassiveEquip(), {.targetName = "ArenaPassiveEquipPopup"});
    if (!popup) return;
    // Hero and place must be set before InitUI, which uses both for the filter and the
    // preselection.
    popup->m_userArenaUnit = std::move(unit);
    popup->m_index = place;
    popup->ShowPanel();
    popup->InitUI();
}

// Lists the passives of the run, except those that are bound to other heroes.
void PopupArenaPassiveEquip::InitUI() {
    const int unitId = m_userArenaUnit ? m_userArenaUnit->unitId : 0;
    for (const PassivePointer& passive : *Mine().userArenaPassives) {
        // A passive that is locked but has no owner yet isn't bound, and is offered to everyone.
        // One owned by unit 7 is listed only for that hero. Without a hero unitId is 0, so bound
        // passives are left out altogether.
        const bool isBound = passive->lockState != ArenaLockState::Unlock && passive->ownerUnit != 0;
        if (!passive->deleted && (!isBound || passive->ownerUnit == unitId))
            m_arenaPassives.push_back(passive);
    }
    if (m_arenaPassives.empty()) {
        PanelPopupCenterText::Show("효과 목록에 표시할 효과가 없습니다.", 1.5f);
        return ClosePanel();
    }
    // The passive that already sits in the place is preselected; if there is none, the first of
    // the list is taken, which exists because an empty list has closed the popup above.
    if (m_userArenaUnit)
        m_selected =
            (*Mine().userArenaPassives)[m_userArenaUnit->passives.at(static_cast<std::size_t>(m_index))];
    if (!m_selected) m_selected = m_arenaPassives.front();
    UpdateUI();
}

// Rebuilds the whole list and the details; each click on an item stores the selection and comes
// back here.
void PopupArenaPassiveEquip::UpdateUI() {
    engine::Object* const grid = object().Find("LeftList/Scroll View/Grid");
    if (grid) Extensions::DeleteChild(*grid);
    for (const PassivePointer& passive : m_arenaPassives) {
        const ArenaPassiveList* const row = RowOf(*passive);
        const Passive* const shown = row ? Rows<Passive>()[row->passive] : nullptr;
        engine::Object* const item =
            shown ? Util::InstantiateOn(
                        PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/Multiplay/Arena/ArenaPassiveItem"), grid)
                  : nullptr;
        // Passives without a table row get no item, but stay in m_arenaPassives.
        if (!item) continue;
        // The pointer is captured by value, so the handler keeps its own passive after the loop
        // has gone on.
        const auto select = [this, passive] { m_selected = passive, UpdateUI(); };
        Util::SetUILabel(item->Find("Name"), Util::GetPassiveName(shown, row->value));
        // Looks for the hero who wears the passive now; without one the item is marked as
        // available.
        const auto& wearer =
            (*Mine().userArenaUnits)[Mine().userArenaUnits->GetEquippedUnitPassive(passive->srl)];
        const Unit* const unit = wearer ? Rows<Unit>()[wearer->unitId] : nullptr;
        if (auto* const icon = item->GetInChildren<PassiveUI>(true)) {
            icon->SetShowMinusVal(true);
            icon->SetPassive(shown, row->value);
            icon->SetEquipStateType(unit ? SpecialStateUI::EquipStateType::Equipped
                                         : SpecialStateUI::EquipStateType::None);
            icon->OnClickCallback = {this, [select](SpecialStateUI&) { select(); }};
        }
        Util::SetUILabel(item->Find("Wearer"), unit ? LocalizedText(unit->name) : "착용가능");
        Util::SetObjectVisible(item->Find("Focus"), passive == m_selected);
        // The icon and the item around it take clicks separately, so both get the same handler.
        Util::ReplaceButtonClick(item, {this, select});
    }
    if (auto* const layout = grid ? grid->Get<engine::Grid>() : nullptr) layout->Reposition();
    auto* const details = object().GetInChildren<TooltipContentsGenerator>(true);
    const ArenaPassiveList* const row = m_selected ? RowOf(*m_selected) : nullptr;
    if (!details || !row) return;
    details->Embed();
    // Only the sign of the value chooses the frame: -10 gives Handicap, while 0 and 10 give None.
    const auto frame = row->value < 0 ? ArenaPassiveType::Handicap : ArenaPassiveType::None;
    details->UpdateTooltip({.type = TooltipSubject::Type::ArenaPassive,
                            .id = row->passive,
                            .buttons = {{"BtnClear", {this, &PopupArenaPassiveEquip::ClearPassive}, false},
                                        {"BtnChange", {this, &PopupArenaPassiveEquip::EquipPassive}, false}},
                            .passive = Util::InUse(*row),
                            .arenaPassive = m_selected,
                            .arenaUnit = m_userArenaUnit,
                            .arenaPlace = m_index,
                            .arenaPassiveType = frame});
    if (m_userArenaUnit) return;  // without a hero the passives can only be looked at
    // The handlers behind these buttons use the hero without a null check, so the buttons must
    // stay disabled when there is none.
    for (const char* const button : {"BtnClear", "BtnChange"})
        Util::SetButtonEnable(details->object().Find(std::string("Contents/Tail/PassiveButtons/") + button),
                              false);
}

// A serial of 0 stands for no passive and empties the place. While a request or one of its
// questions is pending, further clicks are ignored.
void PopupArenaPassiveEquip::ClearPassive() {
    if (!m_request.IsRunning()) m_request = StartRoutine(SendEquip(0));
}
void PopupArenaPassiveEquip::EquipPassive() {
    if (!m_request.IsRunning() && m_selected) m_request = StartRoutine(AskAndEquip());
}

// Equips the selected passive. A hero can have only one of a kind that doesn't accumulate, and a bound
// passive stays with its first owner; the player is asked before either.
engine::Routine PopupArenaPassiveEquip::AskAndEquip() {
    // The routine holds on to this passive, because m_selected may change while a question is
    // open.
    const PassivePointer passive = m_selected;
    const ArenaPassiveList* const row = RowOf(*passive);
    const Passive* const kind = row ? Rows<Passive>()[row->passive] : nullptr;
    if (!kind) co_return;
    // The loop is skipped entirely for kinds that accumulate. Otherwise it looks in the hero's
    // other places for the same kind, compared by the passive's id and not by the serial, as two
    // passives of the run can share a kind.
    for (std::size_t i = 0; i < m_userArenaUnit->passives.size() && !kind->accumulate; ++i) {
        const auto& other = (*Mine().userArenaPassives)[m_userArenaUnit->passives[i]];
        const ArenaPassiveList* const otherRow = other ? RowOf(*other) : nullptr;
        // The target place is about to be overwritten and the passive itself is only being moved,
        // so neither counts as a conflict.
        if (static_cast<int>(i) == m_index || other == passive || !otherRow ||
            otherRow->passive != row->passive)
            continue;
        // A completely locked passive can't give way, so the player is told and nothing is sent.
        if (other->lockState == ArenaLockState::CompleteLock) {
            PanelPopup1BtnConfirm::ShowPopup("효과 사용 불가",
                                             "기본 효과와 중첩하여 사용할 수 없는 효과입니다.");
            co_return;
        }
        if (!co_await PopupQuestion::Ask(
                {.title = "효과 교체",
                 .text = "해당 효과는 중복하여 사용할 수 없습니다.\n효과를 교체하시겠습니까?",
                 .yes = "교체"}))
            co_return;
        // One consent is enough; the request itself names only the new passive and its place, not
        // the one that conflicts.
        break;
    }
    // This concerns a lockable passive without an owner: using it binds it to the hero. For one
    // that already has an owner the question isn't repeated.
    if (passive->lockState != ArenaLockState::Unlock && passive->ownerUnit == 0 &&
        !co_await PopupQuestion::Ask({.title = "귀속 효과",
                                      .text = "해당 효과를 사용할 경우, 해당 장수에게 귀속되어 다른 장수가 "
                                              "사용할 수 없는 상태가 됩니다.",
                                      .yes = "사용"}))
        co_return;
    co_await SendEquip(passive->srl);
}

// Puts the passive into the chosen place, or empties it if the serial is 0. The request also names
// the hero who wears the passive so far and the place where he has it.
engine::Routine PopupArenaPassiveEquip::SendEquip(std::uint64_t passiveSrl) {
    const UserArenaUnits& units = *Mine().userArenaUnits;
    const auto& wearer = units[passiveSrl != 0 ? units.GetEquippedUnitPassive(passiveSrl) : 0];
    // Stays -1 if nobody wears the passive. If the wearer's places hold 11, 14 and 25, the serial
    // 25 gives place 2.
    int wearerPlace = -1;
    for (std::size_t i = 0; wearer && i < wearer->passives.size(); ++i)
        if (wearer->passives[i] == passiveSrl) wearerPlace = static_cast<int>(i);
    const Reply reply =
        co_await HttpRequest::SendAndWait("/arena/EquipPassive", {{"unitSrl", m_userArenaUnit->srl},
                                                                  {"passiveIndex", m_index},
                                                                  {"passiveSrl", passiveSrl},
                                                                  {"prevUnitSrl", wearer ? wearer->srl : 0},
                                                                  {"prevUnitPassiveIndex", wearerPlace}});
    // After a refusal the popup stays open, and the player can choose again unless he has to leave
    // the arena.
    if (!ArenaUtil::CheckHttpResponse(reply)) co_return;
    // The message follows the server's answer and not the request: a serial of 0, or none at all,
    // means that the passive was taken off.
    const bool isPutOn = reply.body().Get("passiveSrl", std::uint64_t{0}) != 0;
    PanelPopupCenterText::Show(isPutOn ? "효과를 변경하였습니다" : "효과를 해제하였습니다", 1.6f);
    ClosePanel();
}
