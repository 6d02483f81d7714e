/*
 * Lets the player choose how far to go back and pays for it. ShowPanelImpl takes the recorder's
 * timelines and makes a slot for each usable action; SelectHand switches the battle to the
 * timeline of the chosen one and shows its price; UnDoPanel pays. m_isPaid tells ClosePanelImpl
 * whether the undo stands or has to be cancelled.
 */
#include "battle/hud/panel_turn_undo1_action_info.h"

#include "battle/flow/control_flow.h"
#include "battle/hud/unit_slot.h"
#include "battle/record/undo.h"
#include "battle/units/unit_data.h"
#include "core/features.h"
#include "core/scene_util.h"
#include "engine/widgets/grid.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/price.h"
#include "ui/widget_util.h"

COMPONENT(PanelTurnUnDo1ActionInfo)

using namespace BattleRecorder;

void PanelTurnUnDo1ActionInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIPanel::Describe(type);
    type.Operation("UnDoPanel", &PanelTurnUnDo1ActionInfo::UnDoPanel);
    type.Operation("CancelUndo", &PanelTurnUnDo1ActionInfo::ClosePanel);
}

void PanelTurnUnDo1ActionInfo::ShowPanelImpl() {
    Manager::OnOpenUI();
    m_hands.clear();
    m_selected = -1;
    m_isPaid = false;
    engine::Object* const grid = object().Find("UnitSlot/Scroll View/Grid");
    if (!grid) return;
    Extensions::DeleteChild(*grid);
    for (const Timeline& hand : Manager::GetTimelines()) {
        const UnitData* const actor = hand.marker && hand.completion ? hand.completion->GetActor() : nullptr;
        const int place = static_cast<int>(m_hands.size());
        // An action is stored only when its slot was made, so that child i of the grid and
        // m_hands[i] stay the same action. If the creation fails, the next action takes the same
        // place number.
        if (actor && UnitSlot::Create(*grid, *actor, {this, [this, place] { SelectHand(place); }}))
            m_hands.push_back(hand);
    }
    if (auto* const cells = grid->Get<engine::Grid>()) cells->Reposition();
    // Starts with the last action. Without one the place is -1, SelectHand returns at once and
    // UnDoPanel has nothing to pay for.
    SelectHand(static_cast<int>(m_hands.size()) - 1);
}

void PanelTurnUnDo1ActionInfo::SelectHand(int place) {
    if (place < 0 || place == m_selected) return;
    const Timeline& hand = m_hands[static_cast<std::size_t>(place)];
    const int undone = Manager::NumUndoActions(hand.marker), left = ControlFlow::lastUndoActionCount();
    // With 3 actions to take back and 2 left, a message appears and the earlier choice stays, as
    // m_selected has not changed yet.
    if (undone > left)
        return PanelPopupCenterText::Show(
            {"한 전투에 {0} 수 까지 무를 수 있습니다.", Features::Manager::GetValue("한수무르기(한도)")}, 1);
    const engine::Object& grid = *object().Find("UnitSlot/Scroll View/Grid");
    m_selected = place;
    for (int i = 0; i < grid.childCount(); ++i) {
        UnitSlot::SetFocus(grid.Child(i), i == place);
        UnitSlot::SetDone(grid.Child(i), i < place);  // units from the chosen action on can act again
    }
    Manager::ChangeTimeline(hand.marker);
    if (UnitData* const actor = hand.completion->GetActor()) {
        UnitSlot::ShowDetails(object(), *actor);
        if (BattleView* const view = Turns().view) view->MoveCamera(*actor);
    }
    Util::SetUILabel(object().Find("Turn"), {"{0}/{1} 수 가능", undone, left});
    Price(EnumData::GoodsType::Food, Manager::UndoCost()).Show(object().Find("Price"));
}

void PanelTurnUnDo1ActionInfo::UnDoPanel() {
    const auto leave = [this] {
        // Set before ClosePanel, since ClosePanelImpl reads it and would otherwise cancel the undo
        // just paid for.
        m_isPaid = true;
        ClosePanel();
    };
    // The end of the battle's time can close the panel while the undo is being paid for.
    if (m_selected >= 0) Turns().StartRoutine(Manager::PayUndoCost({this, leave}));
}

void PanelTurnUnDo1ActionInfo::ClosePanelImpl() {
    if (!std::exchange(m_isPaid, false)) Manager::OnCancelUndo();
    if (engine::Object* const grid = object().Find("UnitSlot/Scroll View/Grid"))
        Extensions::DeleteChild(*grid);
}
