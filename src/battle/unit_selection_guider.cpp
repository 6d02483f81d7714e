/*
 * Waits for the player to be idle for a set time, then moves the camera to a unit that can act and
 * makes it flicker. The only state is m_since, the moment the wait began; while it is empty,
 * OnUpdate does nothing. CheckUnitSelectionGuiderState begins or ends the wait, and OnUpdate ends
 * it when the time is up.
 */
#include "battle/unit_selection_guider.h"

#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "engine/application.h"
#include "engine/objects/tween.h"
#include "ui/ui_components.h"

using Zorvik::UnitSide;

static double Now() { return engine::Application::instance().time().sinceStart; }

void UnitSelectionGuider::CheckUnitSelectionGuiderState() {
    const UIComponents& screens = UIComponents::instance();
    const bool isBusy = runningBattle.controlStatus != ControlStatus::IDLE || !runningBattle.isUserMode() ||
                        screens.IsActiveSelf("OwnTroopPanel") || screens.IsActiveSelf("TurnUnDo1ActionPanel");
    isBusy ? StopCheckTime() : StartCheckTime();
}
void UnitSelectionGuider::StartCheckTime() { m_since = Now(); }
// Restarts a wait that is running but never begins one, so a stopped guider stays stopped.
void UnitSelectionGuider::Reset() {
    if (m_since) m_since = Now();
}

void UnitSelectionGuider::OnUpdate() {
    constexpr double patience = ClientConst::UNIT_SELECT_GUIDE_TIME;
    if (!m_since || (TheBattle().isMultiplayMode() && runningBattle.currentTurnOwner != UnitSide::OWN))
        return;
    // Moves the start along while the notice shows, so the full wait counts from its end.
    if (Turns().unitTurnNotificationing()) return Reset();
    if (Now() - *m_since <= patience) return;
    // Cleared before the guide starts, so one wait guides at most once and a new one needs
    // StartCheckTime.
    m_since.reset();
    if (runningBattle.controlStatus == ControlStatus::IDLE && runningBattle.isUserMode()) StartGuide();
}

// In multiplay the unit whose turn it is gets chosen, otherwise the first in the troop's order
// that can still act. Null means there is nobody to point at.
UnitData* UnitSelectionGuider::FindOwnOneUnit() {
    if (TheBattle().isMultiplayMode()) return UnitTurns().unitTurnOwner();
    for (UnitData* const unit : TroopMan::instance().GetUnitsBySide(UnitSide::OWN))
        if (unit->isActive() && unit->isAlive() && !unit->isExtraTile() && !unit->isCompleteAction())
            return unit;
    return nullptr;
}

void UnitSelectionGuider::StartGuide() {
    const UnitData* const unit = FindOwnOneUnit();
    if (!unit || !unit->figure) return;
    if (auto* const camera = BattleCameraController::Main())
        engine::Tween::MoveTo(camera->object(), camera->ClampPosition(unit->figure->object().position().xy()),
                              {.time = 0.5f});
    unit->figure->SetFlickering(true);
}
