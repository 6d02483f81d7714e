// The search for an opponent, and every way in which a match ends before its battle.

#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/zorvik_load_indicator.h"
#include "engine/application.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "social/chat/chatting.h"
#include "ui/loading_ui.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"

using BattlePlay::BattleUser;
using Multiplay::Step;

// ---- The search

// Without a registration the search is kept, and sent once the server knows the player.
void MultiplayManager::RequestMatchmaking(int battleId, int mmr, int point, int streak, int tierGrade) {
    if (!m_registered) {
        m_search = {battleId, mmr, point, streak, tierGrade};
        // With a connection only Register is missing, while GetServerInfo starts from the
        // beginning and makes the connection first.
        if (isConnected())
            Register();
        else
            GetServerInfo();
        return;
    }
    // A search that is sent directly replaces one that was kept, which SearchAgain would otherwise
    // send as well.
    m_search.reset();
    CompetitionBattle::SetBattleMapInfo(battleId);
    // The record has to exist before its host is dereferenced below. GoToStep comes before the
    // message, whose "step" is read from m_step.
    InitBattlePlayData(battleId);
    BattleUser& host = *battlePlayData->host();
    host.mmr = mmr;
    GoToStep(Step::Match);
    EmitSocketMessage("matchmaking", {{"battleId", battleId},
                                      {"mmr", mmr},
                                      {"point", point},
                                      {"streak", streak},
                                      {"tierGrade", tierGrade},
                                      {"step", ToInt(m_step)},
                                      {"fairRule", host.fairRule.ToString()},
                                      {"prevOpponents", prevOpponents}});
}
void MultiplayManager::SearchAgain() {
    // m_search is emptied before the call, not after it: if the registration is gone again,
    // RequestMatchmaking stores the search anew, and a later reset would lose it.
    if (const auto search = std::exchange(m_search, std::nullopt))
        RequestMatchmaking(search->battleId, search->mmr, search->point, search->streak, search->tierGrade);
}

// True means only that there is a registered connection. From Step::Pick on nothing is asked, yet
// the result is still true. IsStepGTE is false for Step::None, so the question is sent without a
// match, too.
bool MultiplayManager::CheckMatchmaking() {
    if (!isConnected() || !m_registered) return false;
    if (!IsStepGTE(Step::Pick)) EmitSocketMessage("checkMatchmaking", {{"step", ToInt(m_step)}});
    return true;
}
void MultiplayManager::OnCheckMatchmaking(const JsonObject& data) {
    // An answer that arrives after an opponent was found is dropped. One without
    // "isRunningMatchmaking" counts as a search that goes on.
    if (!IsStepGTE(Step::Pick)) OnCheckMatchmakingCallback.Raise(data.Get("isRunningMatchmaking", true));
}

void MultiplayManager::OnMatched(const JsonObject& data) {
    if (isWatchingBattle()) return;
    // A friendly match has no RequestMatchmaking before it, so its record is made here, before
    // IsRecordThere asks for it. The map is set inside the condition, and only for friendly
    // matches.
    if (m_isFriendly && CompetitionBattle::SetBattleMapInfoForFriendlyMatch()) {
        InitFriendlyBattlePlayData(Competition().friendlyMatchId());
        GoToStep(Step::Match);
    }
    if (!IsRecordThere()) return;
    // The data is read before anyone is told, so that listeners find the opponent in the record.
    battlePlayData->Read(data);
    TellRunningMatch();
    OnMatchedCallback.Raise();
}

// ---- Leaving a match before its battle

PanelPopup2Buttons* MultiplayManager::CancelMatchmaking() {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return nullptr;
    // Without a record the match counts as one with a penalty. The lambda below keeps this value,
    // so what is sent agrees with the warning that the player has read, even if the record changes
    // while the popup is open.
    const bool isFree = battlePlayData && battlePlayData->friendly;
    popup->SetTitle("나가기");
    popup->SetLabel4(isFree ? "현재 화면에서 나가시겠습니까?"
                            : "현재 화면에서 나가시겠습니까?\n나가면 패배 처리되며\n일정 시간 동안 등급전에 "
                              "참여할 수 없습니다.");
    popup->SetYes("나가기");
    popup->SetCancel("취소");
    popup->OnYes.Add({this, [this, isFree] { SendCancelMatchmaking(false, !isFree); }});
    popup->ShowPanel();
    return popup;
}

void MultiplayManager::SendCancelMatchmaking(bool noGame, bool dodge) {
    // This comes before the checks, because a search that still waits for the registration must be
    // dropped even though there is nothing to cancel on the server. Step and record aren't touched
    // here; OnMatchmakingCanceled resets the step.
    m_search.reset();
    if (!m_registered || isContinuedBattle() || isWatchingBattle()) return;
    RequestArguments data;
    // At Step::Match the key is left out; it is sent from Step::Pick on, and only with an opponent
    // in the record.
    if (IsStepGTE(Step::Pick) && battlePlayData && battlePlayData->opponent())
        data.emplace_back("battleKey", battlePlayData->battleKey);
    data.emplace_back("noGame", noGame);
    data.emplace_back("dodge", dodge);
    data.emplace_back("step", ToInt(m_step));
    EmitSocketMessage("cancelMatchmaking", data);
}

// The time is compared with the server's clock, and at the very moment of dodgePaneltyTime the ban
// is already over.
bool MultiplayManager::isOnDodgePanelty() const { return dodgePaneltyTime > ServerTime::Now(); }

void MultiplayManager::OnMatchmakingCanceled(const JsonObject& data) {
    // Both covers go before any return below, so that none stays on the screen whichever way the
    // cancellation is handled.
    MultiplayIndicator::Off();
    MultiplayUserStatusPopup::Off();
    const auto uid = data.Get("uid", std::uint64_t{0});
    // The player's own ban is read even if the match is already gone here, hence before the next
    // check. That check relies on isStepInvalid to stop at a missing record before host() is
    // called.
    if (uid == Mine().info->uid) ReadDodgePenalty(data);
    if (isStepInvalid() || isReplayBattle() || !battlePlayData->host()) return;
    const bool isInLobby =
        !LoadedSceneCheckUtil::isBattleMap() && !ZorvikLoadIndicator::instance().isLoading();
    // Without an opponent only a search has ended: no notice is shown, and the step is reset
    // below.
    if (const BattleUser* const opponent = battlePlayData->opponent()) {
        // A uid that isn't in the record belongs to another match, whose end mustn't stop this
        // one.
        if (!(*battlePlayData)[uid]) return;
        // For a viewer neither player is the opponent, so he gets the neutral text.
        const bool isOpponents = uid == opponent->uid && !isWatchingBattle();
        if (!isInLobby && isWatchingBattle()) {
            StartRoutine(GoToLobbyWithDelay("관전 종료", "경쟁전 로비로 이동합니다.",
                                            {this, &MultiplayManager::GoToCompetitionLobby}));
            return;
        }
        // On the map or during loading, EndMatch resets the step and leads out. The lines after
        // this are for the lobby, where a short text is enough and no scene changes.
        if (!isInLobby)
            return isOpponents ? SetBattleEndByOpponentDisconnected()
                               : EndMatch("알림", "매칭이 취소되었습니다.");
        PanelPopupCenterText::Show(isOpponents ? "상대가 매칭을 취소했습니다." : "매칭이 취소되었습니다.", 3);
    }
    // The step is reset first, so listeners already see that there is no match.
    InitBattleStep();
    OnMatchmakingCanceledCallback.Raise();
}

void MultiplayManager::SetBattleEndByOpponentDisconnected() {
    EndMatch("알림", isWatchingBattle() ? "전투가 종료되었습니다." : "상대방의 연결이 끊어졌습니다.");
}

// ---- Back to the lobby or the map

// Scenes change one at a time: a battle that is being loaded opens first. The gauge of one that is caught up
// with wouldn't be full before its end.
engine::Routine MultiplayManager::OpenScene() {
    ZorvikLoadIndicator& loader = ZorvikLoadIndicator::instance();
    // If nothing is being loaded, the caller goes on without losing a frame. Otherwise both calls
    // are repeated in each frame until the loader has finished.
    while (loader.isLoading()) {
        loader.DestroyLoadingUI();
        LoadingUI* const screen = LoadingUI::instance();
        if (screen && LoadedSceneCheckUtil::isBattleMap()) screen->SetLoadingPercentage(1, true);
        co_await engine::NextFrame();
    }
}

void MultiplayManager::EndMatch(LocalizedText title, LocalizedText why) {
    const bool isOnMap = LoadedSceneCheckUtil::isBattleMap() && TheBattle().isMultiplayMode();
    // On a multiplay map the player still needs a way out, even at Step::None. In the lobby,
    // Step::None means that there is nothing to end, and only the covers are removed.
    const bool isOver = (isStepInvalid() && !isOnMap) || isReplayBattle();
    if (isOnMap && isMyActiveBattle() && runningBattle.isEndBattle) return;  // the result is shown
    MultiplayIndicator::Off();
    MultiplayUserStatusPopup::Off();
    if (isOver) return;
    InitBattleStep();
    // One way out runs at a time: a second reason that arrives while the notice is open doesn't
    // open another.
    if (!m_wayOut.IsRunning()) m_wayOut = StartRoutine(TellAndLeave(std::move(title), std::move(why)));
}
// The texts are taken by value, since the routine still needs them after EndMatch has returned.
engine::Routine MultiplayManager::TellAndLeave(LocalizedText title, LocalizedText why) {
    co_await OpenScene();
    // With this flag set, a further EndMatch in the player's own battle returns early.
    if (LoadedSceneCheckUtil::isBattleMap()) runningBattle.isEndBattle = true;
    co_await WaitForAnswer(PanelPopup1BtnConfirm::ShowPopup(
        title, why, {.depthGrade = DepthManager::Grade::Urgent5th, .ignoreTappingOutside = true}));
    if (m_step == Step::None) co_await LeaveForLobby();  // friends may have begun another match meanwhile
}

engine::Routine MultiplayManager::CountDown(engine::Ref<PanelPopup2Buttons> popup,
                                            engine::Callback<LocalizedText(int)> text) {
    constexpr int seconds = ClientConst::competitionResponseInvitingWaitSec;
    const double begin = engine::Application::instance().time().sinceStart;
    // The time is measured from begin in each round, so late frames don't add up. With a limit of
    // 10, the first text says 10 and the one after 0.2 seconds says 9, because 9.8 is cut off. A
    // popup that is closed early ends the loop, too.
    for (double passed = 0; popup && passed < seconds;
         passed = engine::Application::instance().time().sinceStart - begin) {
        popup->SetLabel2(text(static_cast<int>(seconds - passed)));
        co_await engine::RealSeconds(0.2f);
    }
    if (popup) popup->ClosePanel();
}
engine::Routine MultiplayManager::GoToLobbyWithDelay(LocalizedText title, LocalizedText message,
                                                     engine::Callback<void()> callback) {
    if (LoadedSceneCheckUtil::isBattleMap()) runningBattle.isEndBattle = true;
    while (ZorvikLoadIndicator::instance().isLoading()) co_await engine::RealSeconds(0.2f);
    co_await CountDown(
        PanelPopup1BtnConfirm::ShowPopup(
            title, {}, {.depthGrade = DepthManager::Grade::Urgent5th, .ignoreTappingOutside = true}),
        [message](int left) {
            return LocalizedText("{0}\n({1}초 후 자동으로 이동합니다.)", message.Build(), left);
        });
    // This is decided after the countdown, so a change during it still counts. The first branch
    // gives up watching; the other stays in Mode::Watch for the player's next match.
    if (willFinishWatch || m_isFriendly) {
        // The mode is asked before InitMode sets it to Normal.
        if (isWatchingBattle() && !willFinishWatch) LeaveWatch();
        if (Chatting::HasInstance()) Chatting::instance().LeaveFromMultiplayWatchChannel();
        watchingHostUid = 0;
        InitMode(Mode::Normal, m_isFriendly);
        InitBattleStep();
    } else {
        SetMode(Mode::Watch);
    }
    // The callback runs last because it may depend on the mode: LeaveForLobby treats a viewer
    // differently.
    callback();
}

void MultiplayManager::GoToCompetitionLobby() {
    // EndMatch uses the same handle. While its notice is open this call does nothing, and
    // TellAndLeave itself goes on to the lobby.
    if (!m_wayOut.IsRunning()) m_wayOut = StartRoutine(LeaveForLobby());
}
engine::Routine MultiplayManager::LeaveForLobby() {
    // The step is reset before the wait, so the match already counts as over while a scene is
    // still loading.
    InitBattleStep();
    co_await OpenScene();
    // In the competition scene there is nothing to load, and the event lets its screens return. A
    // viewer gets the scene loaded anew.
    if (LoadedSceneCheckUtil::isCompetitionScene() && !isWatchingBattle())
        co_return OnMatchmakingCanceledCallback.Raise();
    TheBattle().ClearInfo(false);
    ZorvikLoadIndicator::instance().LoadScene("Competition");
}
// Unlike the way to the lobby, this gives up the room and the connection as well. Its routine
// isn't kept in m_wayOut, so a way out that is under way doesn't hold it back.
void MultiplayManager::GoToWorldMap() {
    Competition().friendlyMatchingRoom = nullptr;
    InitBattleStep();
    ClearCallbacks();
    LeaveServer();
    StartRoutine(LeaveForWorldMap());
}
engine::Routine MultiplayManager::LeaveForWorldMap() {
    co_await OpenScene();
    ZorvikLoadIndicator::instance().LoadScene("WorldMap");
}

void MultiplayManager::SetAllowWatch(bool allow) {
    // Without a registration the wish is dropped, so that the field doesn't change without the
    // server being told.
    if (!m_registered) return;
    allowWatch = allow;
    EmitSocketMessage("allowWatch", {{"allowWatch", allow}});
}
