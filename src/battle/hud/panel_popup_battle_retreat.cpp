#include "battle/hud/panel_popup_battle_retreat.h"

#include "battle/hud/popup_finish.h"
#include "battle/time_controller.h"
#include "core/running_battle.h"
#include "core/scene_data_pipe.h"
#include "data/permanent_data.h"
#include "data/tables/texts.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/ui_components.h"

COMPONENT(PanelPopupBattleRetreat)

void PanelPopupBattleRetreat::ShowPanelImpl() {
    const SceneDataPipe& battle = SceneDataPipe::instance();
    const StringDefine* const usual = PermanentData::instance().stringDefines[9010036];
    SetTitle(battle.isArenaMode() ? "무장전 종료" : "총 퇴각");
    if (battle.isArenaMode())
        SetLabel2("전투에서 퇴각하고 무장전을 종료합니다.\n보상 화면으로 이어집니다.");
    else if (battle.isMultiplayMode())
        SetLabel2("총 퇴각 시 전투에서 패배하게 됩니다.");
    else if (usual)
        SetLabel2(usual->txt);
    SetYes(battle.isArenaMode() ? "총퇴각" : "예");
    OnYes.Add({this, &PanelPopupBattleRetreat::Retreat});
    PanelPopup2Buttons::ShowPanelImpl();
}

PopupState PanelPopupBattleRetreat::Retreat() {
    if (std::exchange(m_isSent, true)) return PopupState::KeepOpen;
    if (SceneDataPipe::instance().isMultiplayMode()) {
        MultiplayManager::instance().Retreat();
        return PopupState::Close;
    }
    engine::Object* const found = UIComponents::instance().Item("VictoryPanel");
    auto* const finish = found ? found->Get<PopupFinish>() : nullptr;
    if (!finish) return PopupState::Close;
    ClosePanel();  // so that time runs again
    SceneDataPipe::instance().isRestartBattle = true;
    TimeController::instance().SetSpeed(0);
    runningBattle.isEndBattle = true;
    finish->ShowFinishPanel(false);
    return PopupState::KeepOpen;
}
