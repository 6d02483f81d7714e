// How a match ends for its players: by the battle itself, because a player gives up, or because the server
// says so.

#include "battle/hud/popup_finish.h"
#include "battle/time_controller.h"
#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/zorvik_load_indicator.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/loading_ui.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"

using BattlePlay::BattleUser;

// Reports the result to the server and changes nothing in the battle here. The connection is
// tested first, because IsRecordThere cancels the matchmaking when the record is missing.
void MultiplayManager::EndBattle(bool win) {
    if (!m_registered || !IsRecordThere()) return;
    EmitSocketMessage("endBattle",
                      {{"battleKey", battlePlayData->battleKey}, {"win", win}, {"step", ToInt(m_step)}});
}
// Giving up is a request as well: the battle isn't ended in this method. Unlike EndBattle, it
// tells the player when there is no connection to send it over.
void MultiplayManager::Retreat() {
    if (!m_registered) return PanelPopupCenterText::Show("서버와의 연결이 끊어졌습니다.", 2);
    if (!IsRecordThere()) return;
    EmitSocketMessage("retreat", {{"battleKey", battlePlayData->battleKey}, {"step", ToInt(m_step)}});
}

static void ShowFinish(bool win) {
    engine::Object* const panel = UIComponents::instance().Item("VictoryPanel");
    auto* const finish = panel ? panel->Get<PopupFinish>() : nullptr;
    // An active panel means that the finish is already on screen, so a second call changes
    // nothing.
    if (!finish || panel->IsActiveSelf()) return;
    // The battle is stopped once the panel is certain to be there; without one it keeps its speed.
    TimeController::instance().SetSpeed(0);
    finish->ShowFinishPanel(win);
}

// For a battle that was being continued when its result arrived. InitMode drops the continued mode
// but keeps the match friendly if it was, and the loading screens are closed so that they don't
// cover the result.
void MultiplayManager::ShowDecidedBattle() {
    if (!isContinuedBattle()) return;
    InitMode(Mode::Normal, m_isFriendly);
    if (LoadingUI* const screen = LoadingUI::instance()) screen->SetLoadingPercentage(1, true);
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
}

// Ends the battle on this client. People who watch it are told the result, and wait for the player's next
// match.
void MultiplayManager::EndHere(bool win, LocalizedText title, LocalizedText message) {
    // Set before anything else, because OnOpponentRetreat and EndByResult test it to keep a second
    // message from ending the battle again.
    runningBattle.isEndBattle = true;
    if (isWatchingBattle()) {
        const auto set = [](BattleUser* user, Result result) {
            if (user) user->result = result;
        };
        // When the turns have run out without a win, both players are marked as losers. With a
        // limit of 30, turn 30 and win false give Lose and Lose; at turn 12 the same call gives
        // Lose for the host and Win for the opponent.
        const bool hasRunOut = runningBattle.currentTurn >= runningBattle.turnLimitation();
        if (battlePlayData) {
            set(battlePlayData->host(), win ? Result::Win : Result::Lose);
            set(battlePlayData->opponent(), win || hasRunOut ? Result::Lose : Result::Win);
        }
        const BattleUser* const winner = battlePlayData ? battlePlayData->GetWinner() : nullptr;
        StartRoutine(GoToLobbyWithDelay(
            "관전 종료",
            winner ? LocalizedText("{0} 국이 승리하였습니다.", text::AsWritten(winner->nationName))
            : hasRunOut ? "제한 턴이 종료되어 승자가 없습니다."
                        : "경쟁전 로비로 이동합니다.",
            {this, &MultiplayManager::GoToCompetitionLobby}));
        return;
    }
    ShowDecidedBattle();
    StartRoutine(ShowEnd(win, std::move(title), std::move(message)));
}
// The page of the result is there once the battle has opened.
engine::Routine MultiplayManager::ShowEnd(bool win, LocalizedText title, LocalizedText message) {
    // The map may still be loading when the result arrives, so the rest waits. If another scene is
    // there afterwards, nothing is shown.
    co_await OpenScene();
    if (!LoadedSceneCheckUtil::isBattleMap()) co_return;
    // Set once more, because GoToStep clears runningBattle when it reaches Step::Ready before the
    // battle map is loaded, and the mark from EndHere would be lost.
    runningBattle.isEndBattle = true;
    ShowFinish(win);
    // An empty title means that the finish panel says enough; the message is then dropped, too.
    if (!title.IsEmpty()) PanelPopup1BtnConfirm::ShowUrgentPopup(title, message, {});
}

// The battle is shown, or on its way.
static bool IsInBattle() {
    return LoadedSceneCheckUtil::isBattleMap() || (ZorvikLoadIndicator::instance().isLoading() &&
                                                   ZorvikLoadIndicator::ActiveSceneName == "BattleMap");
}

static engine::Routine AfterCatchingUp(engine::Callback<void()> then) {
    // Waits on the copy in runningMatch, which TellRunningMatch also clears when the viewer stops
    // watching, so the wait ends in that case as well.
    co_await engine::While([] { return runningMatch.isLoadingBattleForWatching; });
    then();
}
void MultiplayManager::OnOpponentRetreat(const JsonObject& data) {
    m_lostWatch.Stop();
    const auto uid = data.Get("retreat", std::uint64_t{0});
    // May run much later, so it keeps the uid by value and tests the record, the result and the
    // scene again at that time.
    const auto end = [this, uid] {
        if (isStepInvalid() || runningBattle.isEndBattle || !IsInBattle()) return;
        // The uid names who gave up: the host's means a loss, any other a win through the
        // opponent's retreat.
        if (battlePlayData->host() && uid == battlePlayData->host()->uid)
            SetLose();
        else
            SetWinByOpponentRetreat();
    };
    if (isWatchingBattle() && isWatchBattleLoading) {
        StartRoutine(AfterCatchingUp({this, end}));  // the fights before the retreat are still shown
        return;
    }
    // A viewer who isn't in the battle has no result to see, so watching simply finishes.
    if (isWatchingBattle() && !LoadedSceneCheckUtil::isBattleMap()) return OnFinishWatch(data);
    // A match declared void goes first, as it has no winner even if the battle is on screen. After
    // that a battle is decided by who retreated, and a match still in its preparation just ends
    // with a message.
    if (data.Get("noGame", false) && !isWatchingBattle() && !isStepInvalid())
        EndMatch("알림", "무효 처리된 대전입니다.");
    else if (IsInBattle())
        end();
    else if (isMyActiveBattle() && IsStepGTE(Step::Pick))
        EndMatch("알림", "상대방이 전투를 포기하였습니다.");
    OnOpponentRetreatCallback.Raise(uid);
}

// Ends the match by a result that the server already knows: the player's, or the opponent's.
void MultiplayManager::EndByResult(Result result, bool ofOpponent) {
    // Nobody is in a battle that could show a result, so what remains of the match is cancelled
    // and the listeners are told.
    if (!IsInBattle()) {
        SendCancelMatchmaking(true, false);
        OnMatchmakingCanceledCallback.Raise();
        return;
    }
    if (runningBattle.isEndBattle) {
        if (isMyActiveBattle()) return;  // the player knows
        PanelPopup1BtnConfirm::ShowPopup("알림", "전투 결과가 이미 처리 되었습니다.",
                                         {.onConfirm = {this, &MultiplayManager::GoToCompetitionLobby}});
        return;
    }
    // The result belongs to the player whom the message is about, so the opponent's is turned
    // round: Win with ofOpponent becomes SetLose, and Retreat with ofOpponent becomes a win.
    switch (result) {
        case Result::None:
        case Result::NoGame:
            return EndMatch("알림", "오류가 발생하여 로비로 돌아갑니다.");
        case Result::Win:
            return ofOpponent ? SetLose() : SetWin();
        case Result::Lose:
            return ofOpponent ? SetWin() : SetLose();
        case Result::Retreat:
            return ofOpponent ? SetWinByOpponentRetreat() : SetLose();
        // A lost connection also decides the match, but with a text of its own, so it goes to
        // EndHere directly.
        case Result::Disconnected:
            return ofOpponent ? EndHere(true, "전투 승리", "상대방의 연결이 끊어졌습니다.")
                              : EndHere(false, "전투 패배", "서버와의 연결이 끊어졌습니다.");
    }
}
