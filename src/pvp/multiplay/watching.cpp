// Watching the matches of others. MultiplayManager asks the match server for a player, follows the choices of
// both players, catches up with their battle, and then sees it live. Watching goes on with the player's next
// match.

#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/build.h"
#include "core/loaded_scene_check_util.h"
#include "core/zorvik_load_indicator.h"
#include "engine/application.h"
#include "engine/drawing/text.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/popup_competition_friendly_await.h"
#include "pvp/competition/popup_watch_waiting.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/battle_play_manager.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/match_records.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/multiplay/replay.h"
#include "pvp/voice/match_voices.h"
#include "social/chat/chatting.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"

using BattlePlay::BattlePlayData;

// ---- Entering a match

void MultiplayManager::RequestWatch(std::uint64_t hostUid, const std::string& battleKey,
                                    bool willJoinOnBattleOnly) {
    // One request at a time, and none during a watching. The next match of the same player goes
    // through GoOnWatching, which doesn't ask whether a watching is on.
    if (m_watching.IsRunning() || isWatchingBattle()) return;
    if (!m_isFriendly) MatchVoices::Leave();
    m_watching = StartRoutine(AskToWatch(hostUid, battleKey, willJoinOnBattleOnly));
}
void MultiplayManager::GoOnWatching() {
    if (!m_watching.IsRunning()) m_watching = StartRoutine(AskToWatch(watchingHostUid, {}, false));
}
// The key is taken by value, because the routine can wait 15 seconds for the registration and the
// caller's string may be gone by then. The server answers later through OnWatchMultiplay or
// OnWatchRequestFailed.
engine::Routine MultiplayManager::AskToWatch(std::uint64_t hostUid, std::string battleKey,
                                             bool willJoinOnBattleOnly) {
    if (!co_await WaitForRegistration()) {
        PanelPopupCenterText::Show("관전할 수 없는 상태입니다.", 2);
        // A viewer between two matches would otherwise wait on for a match that was never asked
        // for.
        if (isWatchingBattle()) StopWatching();
        co_return;
    }
    // OnWatchMultiplay fills the name in again. Until then its emptiness tells
    // OnWatchRequestFailed that the request was never accepted.
    watchingHostNationName.clear();
    EmitSocketMessage("requestWatch", {{"hostUid", hostUid},
                                       {"battleKey", battleKey},
                                       {"willJoinOnBattleOnly", willJoinOnBattleOnly},
                                       {"isOnFriendlyMatching", m_isFriendly}});
}

void MultiplayManager::OnWatchMultiplay(const JsonObject& data) {
    const auto state = data.Get("state", UserState::Online);
    MultiplayIndicator::Off();
    // Read before the state is judged, because LeaveWatch names this uid to the server.
    data.Read("hostUid", watchingHostUid);
    data.Read("nationName", watchingHostNationName);
    if (state == UserState::Offline || state == UserState::Unstable || state == UserState::FriendlyWaiting) {
        PanelPopupCenterText::Show("대상이 관전할 수 없는 상태입니다.", 3);
        // The end of a watching reopens the friends' room, which would ask again at once.
        return isWatchingBattle() ? StopWatching() : LeaveWatch();
    }
    // Only the first of several matches stores the scene. For a later one the active scene can be
    // the lobby or the battle, and the way back to where the watching began would be lost.
    // InitMode has to come after this test, because it turns the watching on.
    if (!isWatchingBattle()) lastScene = engine::Application::instance().activeScene();
    InitMode(Mode::Watch, m_isFriendly);
    MatchVoices::JoinHost();
    OnWatchMultiplayCallback.Raise();
    if (state == UserState::Battle)
        LoadWatchedBattle(data.Get("battleKey", ""));
    else if (LoadedSceneCheckUtil::isCompetitionScene())
        PopupWatchWaiting::Show(state);
    else
        GoToCompetitionLobby();  // the lobby continues the watching
}
void MultiplayManager::OnWatchRequestFailed(const JsonObject& data) {
    constexpr const char* reasons[] = {
        "비허용으로 변경되었습니다.",
        "관전할 수 없는 상태입니다.",
        "이미 종료된 대전입니다.",
        "현재 관전자 수가 최대치입니다.",
        "현재 관전 중입니다.",
        "현재 친선전 중입니다.\n시작 전에 대기실에 들어와야 관전할 수 있습니다.",
        "대상이 현재 다른 국가를 관전 중입니다."};
    // The enumerator serves as an index, so the texts have to keep the order of the enum. Seven
    // texts allow 0 to 6; 7 or a value below zero, which the cast makes huge, is ignored.
    const auto reason =
        static_cast<std::size_t>(Multiplay::Told(data, "reason", EnumData::MultiplayWatchUnableReason{}));
    MultiplayIndicator::Off();
    if (reason >= std::size(reasons)) return;
    // Reason 1 with a known name means that the server had accepted this watching before, so the
    // player reads that it has ended instead of that it is impossible.
    const bool wasThere = reason == 1 && !watchingHostNationName.empty();
    PanelPopupCenterText::Show(wasThere ? "관전이 종료되었습니다." : reasons[reason], 2);
    if (isWatchingBattle()) StopWatching();
    OnWatchRequestFailedCallback.Raise();
}

// The watched player has found an opponent. In other scenes this is ignored: the viewer is on the way to the
// lobby, which asks for the match again.
void MultiplayManager::OnMatchedOnWatch(const JsonObject& data) {
    if (!isWatchingBattle() || !LoadedSceneCheckUtil::isCompetitionScene() ||
        ZorvikLoadIndicator::instance().isLoading() || !ReadWatchedMatch(data.Object("battlePlayData")))
        return;
    PopupWatchWaiting::Close();
    PopupWatchPreBattle::Show();
}
// False if the map is refused or the record can't be read. The watched player's uid goes where a
// replay passes its uid, so that player's side is shown as the own one.
bool MultiplayManager::ReadWatchedMatch(const JsonObject& record) {
    return CompetitionBattle::SetBattleMapInfo(record.Get("key", "")) &&
           engine::Guard("a match to watch", [&] {
               BattlePlayManager::instance().InitControls();
               SetBattlePlayData(std::make_shared<BattlePlayData>(watchingHostUid, record));
           });
}

// OnWatchMultiplay can call this because AskToWatch ends with its message, which frees m_watching
// before the answer comes.
void MultiplayManager::LoadWatchedBattle(const std::string& battleKey) {
    if (!m_watching.IsRunning()) m_watching = StartRoutine(GoToWatchedBattle(battleKey));
}
engine::Routine MultiplayManager::GoToWatchedBattle(std::string battleKey) {
    co_await CompetitionBattle::LearnFairRules();
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/multiplay/getBattlePlayDataForWatch",
        {{"hostUid", watchingHostUid}, {"battleKey", battleKey}, {"revision", Util::GetRevisionNumber()}});
    if (!isWatchingBattle()) co_return;
    if (reply.packet().Find("battleResult")) {
        PanelPopupCenterText::Show("이미 종료된 전투 입니다.", 2);
        co_return LeaveWatch();
    }
    if (!reply.success() || CompetitionManager::ShowResponseError(reply.packet()) ||
        !ReadWatchedMatch(reply.packet().Object("battlePlayData"))) {
        PanelPopupCenterText::Show("관전할 수 없는 대전입니다.", 2);
        co_return LeaveWatch();
    }
    PopupWatchWaiting::Close();
    // A match still in its preparations is shown in the lobby: one at Formation opens the popup.
    // Once Order is complete, or outside the lobby, the way leads to the battle map.
    if (m_step < Step::Ready && !IsStepComplete(Step::Order) && LoadedSceneCheckUtil::isCompetitionScene())
        co_return PopupWatchPreBattle::Show();
    MultiplayIndicator::On("대전을 불러오는 중입니다.");
    co_await CompetitionBattle::GotoBattleMap();
}
// Asks every five seconds whether the battle is still on, until FinishWatchLoading clears the
// flag; OnBattleStepOnWatchLoading takes the answer. A lost registration only skips the question,
// so the asking resumes after a reconnect.
engine::Routine MultiplayManager::CheckBattleStepOnWatchLoading() {
    while (isWatchingBattle() && isWatchBattleLoading) {
        if (isStepInvalid()) co_return LeaveWatch();
        if (m_registered)
            EmitSocketMessage("checkBattleStepOnWatchLoading", {{"step", ToInt(m_step)},
                                                                {"hostUid", watchingHostUid},
                                                                {"battleKey", battlePlayData->battleKey}});
        co_await engine::RealSeconds(5);
    }
}
// Leaves a battle without a visible end.
static engine::Routine LeaveAfterLoading() {
    co_await engine::While([] { return runningMatch.isLoadingBattleForWatching; });
    if (!runningBattle.isEndBattle) Match().LeaveWatch();
}
// The watched battle is over while it is being loaded: the remaining controls are skipped.
void MultiplayManager::OnBattleStepOnWatchLoading(const JsonObject& data) {
    // A message without isOnBattle counts as a running battle, so controls are skipped only on a
    // plain false.
    if (data.Get("isOnBattle", true) || !isWatchingBattle() || !isWatchBattleLoading || !battlePlayData ||
        !LoadedSceneCheckUtil::isBattleMap())
        return;
    battlePlayData->CompleteControls();
    StartRoutine(LeaveAfterLoading());
}
void MultiplayManager::FinishWatchLoading() {
    isWatchBattleLoading = false;
    TellRunningMatch();
    MatchVoices::JoinHost();  // the watched player may have begun to speak meanwhile
    if (m_registered && battlePlayData)
        EmitSocketMessage("requestTurnInfoOnWatch", {{"hostUid", watchingHostUid},
                                                     {"battleKey", battlePlayData->battleKey},
                                                     {"step", ToInt(m_step)}});
}

// ---- Leaving a match

void MultiplayManager::LeaveWatch() {
    // The server answers leaveWatch by ending the watching.
    if (m_registered)
        EmitSocketMessage("leaveWatch", {{"hostUid", watchingHostUid}});
    else
        StopWatching();
}
void MultiplayManager::LeaveWatchByHand() {
    LeaveWatch();
    if (!m_isFriendly) return;
    // Outside a battle the end is done at once, as the room is left in the same moment. In a
    // battle it comes with the server's answer.
    if (!LoadedSceneCheckUtil::isBattleMap()) StopWatching();
    PopupCompetitionFriendlyAwait::LeaveRoom();
}
void MultiplayManager::OnFinishWatch(const JsonObject& data) {
    const std::string& name = watchingHostNationName;
    const LocalizedText over = "관전이 종료되었습니다.";
    const auto about = [&](const char* text) {
        return name.empty() ? over : LocalizedText(text, text::AsWritten(name));
    };
    // Indexed by the enumerator, like the texts of OnWatchRequestFailed. Empty data gives index 0,
    // the plain ending, on which LeaveUnlessKnown relies.
    const LocalizedText reasons[] = {
        over,
        "대전자들의 접속이 종료되었습니다.",
        "관전이 비허용으로 변경되었습니다.",
        about("{0}님의 접속이 종료되었습니다."),
        about("{0}님이 경쟁전을 종료하였습니다."),
        "전투 정보의 불일치가 발견되어 관전을 중단합니다.\n다시 입장해 주시길 바랍니다.",
        "대상이 친선전에 참가하였습니다.\n관전을 종료합니다.",
        "대상이 다른 전투를 관전하기 시작했습니다.\n관전을 종료합니다."};
    const auto reason =
        static_cast<std::size_t>(Multiplay::Told(data, "reason", EnumData::MultiplayWatchEndReason{}));
    if (!isWatchingBattle() || willFinishWatch || reason >= std::size(reasons)) return;
    // Only the first ending counts: set before the routine starts, this makes a further message
    // return at the test above.
    willFinishWatch = true;
    TellRunningMatch();
    StartRoutine(EndWatch(reasons[reason]));
}
// Ends the watching, after a match that is being loaded has opened.
engine::Routine MultiplayManager::EndWatch(LocalizedText why) {
    co_await engine::While(
        [this] { return m_watching.IsRunning() || ZorvikLoadIndicator::instance().isLoading(); });
    if (!isWatchingBattle() || (LoadedSceneCheckUtil::isBattleMap() && runningBattle.isEndBattle)) co_return;
    if (LoadedSceneCheckUtil::isBattleMap()) runningBattle.isEndBattle = true;
    PanelPopup1BtnConfirm::ShowUrgentPopup("관전 종료", std::move(why),
                                           {this, &MultiplayManager::StopWatching});
}
// A server can forget viewers whose line was lost. Their battle would stand still for ever.
engine::Routine MultiplayManager::LeaveUnlessKnown() {
    constexpr float patience = 20;
    co_await engine::RealSeconds(patience);
    // Without a registration nothing is done here, because the next OnRegistered starts the wait
    // anew.
    if (!m_registered || !IsStep(Step::Battle) || willFinishWatch || runningBattle.isEndBattle) co_return;
    LeaveWatch();
    // Ends the watching here without the server's word, which may never come from one that has
    // forgotten the viewer. Should it still come, willFinishWatch makes OnFinishWatch ignore it.
    OnFinishWatch({});
}
void MultiplayManager::StopWatching() {
    if (Chatting::HasInstance()) Chatting::instance().LeaveFromMultiplayWatchChannel();
    MatchVoices::Leave();
    watchingHostUid = 0;
    const bool isInBattle = LoadedSceneCheckUtil::isBattleMap();
    // Opened on the world map and now waiting in the lobby, the viewer is elsewhere, and
    // LeaveReplay loads the world map and resets mode and state itself. Opened in the lobby and
    // still there, no scene has to change and the lines below do the reset. Only they raise
    // OnWatchFinishedCallback.
    const bool isElsewhere = isWatchingBattle() && lastScene != engine::Application::instance().activeScene();
    if (!m_isFriendly && (isInBattle || isElsewhere)) return Multiplay::LeaveReplay();
    InitMode(Mode::Normal, m_isFriendly);
    InitBattleStep();
    SetState(UserState::Online);
    OnWatchFinishedCallback.Raise();
    if (isInBattle) GoToCompetitionLobby();  // the friends' room is in the lobby
}
