/*
 * Words the question for a general retreat and carries the retreat out on yes. Explain picks the
 * text from the mode, the opponent's absence and the reason for an extra loss of points, and keeps
 * the last two in m_isVictory and m_reason. Retreat compares them with the present state before it
 * acts. With a current match it leaves through that match; otherwise it ends the battle here and
 * opens the finish panel.
 */
#include "battle/hud/panel_popup_battle_retreat.h"

#include "battle/flow/battle_match.h"
#include "battle/hud/popup_finish.h"
#include "battle/time_controller.h"
#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/texts.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/navigation/tutorial_ui_controller.h"
#include "ui/ui_components.h"

COMPONENT(PanelPopupBattleRetreat)

using Reason = EnumData::MultiplayEarlyRetreatReason;

// Outside a normal battle the answer is None, and Explain then warns of no extra loss of points.
static Reason WhyEarly() {
    return runningMatch.isNormalBattle ? Competition().GetEarlyRetreatReason() : Reason::None;
}

// Whoever leaves a match after the opponent wins it.
static bool IsVictory() { return BattleMatch::Current() && Match().hasOpponentLeft(); }

void PanelPopupBattleRetreat::ShowPanelImpl() {
    Explain();
    OnYes.Add({this, &PanelPopupBattleRetreat::Retreat});
    PanelPopup2Buttons::ShowPanelImpl();
}

void PanelPopupBattleRetreat::Explain() {
    const SceneDataPipe& battle = TheBattle();
    const StringDefine* const usual = Rows<StringDefine>()[9010036];
    m_isVictory = IsVictory();
    m_reason = battle.isMultiplayMode() && !m_isVictory ? WhyEarly() : Reason::None;
    SetTitle(battle.isArenaMode() ? "무장전 종료" : m_reason != Reason::None ? "총 퇴각 경고" : "총 퇴각");
    // The sign is dropped because the text itself says that the points fall: -15 is shown as 15.
    const int penalty = std::abs(Competition().earlyRetreatPenalty);
    if (battle.isArenaMode())
        SetLabel2("전투에서 퇴각하고 무장전을 종료합니다.\n보상 화면으로 이어집니다.");
    else if (m_isVictory)
        SetLabel2("상대방이 전투를 떠났습니다.\n지금 나가면 전투에서 승리합니다.");
    else if (m_reason == Reason::Turn)
        SetLabel2(
            {"전투가 시작된 지 얼마 지나지 않아 총 퇴각 시 승점이 [FF0000]{0}[FFFFFF]점 추가로 하락합니다. "
             "정말 총 퇴각 하시겠습니까?",
             penalty});
    else if (m_reason == Reason::UnitDead)
        SetLabel2(
            {"대부분의 장수가 생존해 있어 총 퇴각 시 승점이 [FF0000]{0}[FFFFFF]점 추가로 하락합니다. 정말 "
             "총 퇴각 하시겠습니까?",
             penalty});
    else if (battle.isMultiplayMode())
        SetLabel2("총 퇴각 시 전투에서 패배하게 됩니다.");
    else if (usual)
        SetLabel2(usual->txt);
    SetYes(battle.isArenaMode() ? "총퇴각" : "예");
}

PopupState PanelPopupBattleRetreat::Retreat() {
    if (BattleMatch* const match = BattleMatch::Current()) {
        if (m_isSent) return PopupState::KeepOpen;
        // The battle may have gone on while the question was open: leaving costs something else then.
        const bool isAsAsked = IsVictory() == m_isVictory && (m_isVictory || WhyEarly() == m_reason);
        // If the question was opened with Turn and the reason is None by now, the new text is
        // shown, and the next yes is measured against the new answers. A battle that has already
        // ended skips this check.
        if (!runningBattle.isEndBattle && !isAsAsked) {
            Explain();
            return PopupState::KeepOpen;
        }
        m_isSent = true;
        match->Leave();
        return PopupState::Close;
    }
    // The exchange returns the old value and sets the flag in one step, so a second yes stops
    // here.
    if (std::exchange(m_isSent, true)) return PopupState::KeepOpen;
    engine::Object* const found = UIComponents::instance().Item("VictoryPanel");
    auto* const finish = found ? found->Get<PopupFinish>() : nullptr;
    if (!finish) return PopupState::Close;
    ClosePanel();  // so that time runs again
    // A player who leaves the first lesson is not sent back into it at the next start.
    if (TheBattle().isTutorialMode()) TutorialUIController::SkipTutorialBattle();
    TheBattle().isRestartBattle = true;
    TimeController::instance().SetSpeed(0);
    runningBattle.isEndBattle = true;
    finish->ShowFinishPanel(false);
    // ClosePanel has already run above, so the answer asks for no second closing.
    return PopupState::KeepOpen;
}
