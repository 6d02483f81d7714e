/*
 * Keeps the mission labels of a battle visible at the right moments and up to date. In story
 * battles and instances LabelMissions listens to the battle's events: a change of status sets
 * whether it is shown, and the others only mark the text as old, which OnUpdate then has
 * MissionInfoUI draw anew. The label for the scenario menu has no such events and draws when it is
 * enabled.
 */
#include "social/missions/label_missions.h"

#include "battle/field/battle_missions.h"
#include "battle/flow/control_flow.h"
#include "battle/record/battle_recorder.h"
#include "core/battle/scene_data_pipe.h"
#include "engine/widgets/panel.h"
#include "player/user_data.h"
#include "social/missions/mission_info_ui.h"
#include "ui/ui_components.h"

COMPONENT(LabelMissions)
COMPONENT(LabelMissionsScenarioMenu)

void LabelMissions::OnStarted() {
    // Hidden until a status change shows it. In other modes nothing is subscribed, so no handler
    // here brings it back.
    object().SetActive(false);
    const SceneDataPipe& battle = TheBattle();
    if (!battle.isScenarioMode() && !battle.isInstanceMode()) return;
    ControlFlow& flow = Turns();
    flow.OnStatusChanged.Add({this, &LabelMissions::OnStatusChangedHandler});
    // These handlers only set m_isOld, so several events between two updates lead to a single
    // redraw.
    for (engine::Event<>* const event :
         {&BattleMissions::instance().OnMissionStateChecked, &flow.OnActionReverted, &flow.OnTurnReverted,
          &flow.OnBattleStart, &BattleRecorder::Manager::OnTimelineChange})
        event->Add({this, &LabelMissions::UpdateMissionUI});
}
void LabelMissions::OnDestroyed() {
    BattleRecorder::Manager::OnTimelineChange.Remove({this, &LabelMissions::UpdateMissionUI});
}

// The argument is ignored in favour of the status in runningBattle. While a spell is used or the
// arena is set up, or when no status is present, the label stays as it was.
void LabelMissions::OnStatusChangedHandler(ControlStatus) {
    const ControlStatus status = runningBattle.controlStatus.value_or(ControlStatus::ARENA_SETTING);
    if (status == ControlStatus::USER_SPELL || status == ControlStatus::ARENA_SETTING) return;
    object().SetActive(!UserData::GetMissionIds().empty() &&
                       (status == ControlStatus::IDLE ||
                        runningBattle.currentTurnOwner != Zorvik::UnitSide::OWN ||
                        runningBattle.isEntrust()));
}

void LabelMissions::OnUpdate() {
    // The kinds of tiles are listed in the same place.
    object().Get<engine::Panel>()->alpha = UIComponents::instance().IsActiveSelf("TileInfo") ? 0 : 1;
    // The mark is cleared as it is read, so an event that comes later causes another redraw. It
    // starts as true, which makes the first update draw.
    if (std::exchange(m_isOld, false)) object().Get<MissionInfoUI>()->ShowCurrentMissions();
}

// ---- LabelMissionsScenarioMenu

void LabelMissionsScenarioMenu::Toggle(bool isOn) {
    UIComponents& screens = UIComponents::instance();
    if (screens.IsExist("Missions_ScenarioMenu")) screens.SetVisible("Missions_ScenarioMenu", isOn);
}
void LabelMissionsScenarioMenu::OnEnabled() {
    // Without missions the object switches itself off again, even if Toggle has just turned it on.
    if (UserData::GetMissionIds().empty())
        object().SetActive(false);
    else
        object().Get<MissionInfoUI>()->ShowCurrentMissions();
}
