// The connection of MultiplayManager: the server's address and a key from the game server, then the socket,
// then the registration. After a loss all of it is repeated.

#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/time_controller.h"
#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/outside_pages.h"
#include "core/restart.h"
#include "core/texts/format.h"
#include "core/zorvik_load_indicator.h"
#include "engine/application.h"
#include "engine/device/device.h"
#include "net/socket_io_client.h"
#include "player/my_user_data.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/popup_match_making.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/voice/match_voices.h"
#include "ui/application_popups.h"
#include "ui/popups/firm_question.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

using Multiplay::Step;

COMPONENT(MultiplayManager)

const std::vector<MultiplayManager::ServerEvent> MultiplayManager::serverEvents = {
    {"connect", &MultiplayManager::OnConnected},
    {"disconnect", &MultiplayManager::OnDisconnected},
    {"willDisconnect", &MultiplayManager::OnWillDisconnect},
    {"authFailed", &MultiplayManager::OnAuthFailed},
    {"registered", &MultiplayManager::OnRegistered},
    {"maintenance", &MultiplayManager::OnMaintenance},
    {"error", &MultiplayManager::OnError},
    {"needToUpdate", &MultiplayManager::OnNeedToUpdate},

    {"matched", &MultiplayManager::OnMatched},
    {"matchmakingCanceled", &MultiplayManager::OnMatchmakingCanceled},
    {"checkMatchmaking", &MultiplayManager::OnCheckMatchmaking},

    {"friendlyMatchingRoomCreated", &MultiplayManager::OnFriendlyMatchingRoomCreated},
    {"friendlyMatchingRoomUpdated", &MultiplayManager::OnFriendlyMatchingRoomUpdated},
    {"errorOnFriendlyMatching", &MultiplayManager::OnErrorOnFriendlyMatching},
    {"friendlyMatchUpdate", &MultiplayManager::OnFriendlyMatching},
    {"continueFriendlyBattle", &MultiplayManager::OnContinueFriendlyBattle},
    {"friendlyBattleEnd", &MultiplayManager::OnFriendlyBattleEnd},
    {"matchedOnFriendlyBattle", &MultiplayManager::OnMatchedOnFriendlyBattle},
    {"invitedFriendlyMatch", &MultiplayManager::OnInvitedFriendlyMatch},
    {"responsedInviteFriendlyMatch", &MultiplayManager::OnResponsedInviteFriendlyMatch},
    {"inviteRequestFailed", &MultiplayManager::OnInviteFailed},

    {"unitsPicked", &MultiplayManager::OnUnitsPicked},
    {"banSelected", &MultiplayManager::OnBanSelected},
    {"formationSet", &MultiplayManager::OnFormationSet},
    {"orderSet", &MultiplayManager::OnOrderSet},
    {"readySet", &MultiplayManager::OnReadySet},
    {"battleStart", &MultiplayManager::OnBattleStart},
    {"startBattleRequested", &MultiplayManager::OnStartBattleRequested},
    {"multiplayRoomStateChanged", &MultiplayManager::OnMultiplayRoomStateChanged},
    {"checkMultiplayState", &MultiplayManager::OnCheckMultiplayState},
    {"stepRequested", &MultiplayManager::OnStepRequested},
    {"stepResponsed", &MultiplayManager::OnStepResponsed},

    {"control", &MultiplayManager::OnControl},
    {"missedControls", &MultiplayManager::OnMissedControls},
    {"controlIgnored", &MultiplayManager::OnControlIgnored},
    {"turnStart", &MultiplayManager::OnTurnStart},
    {"turnInfoRequested", &MultiplayManager::OnTurnInfoRequested},
    {"turnInfo", &MultiplayManager::OnTurnInfo},
    {"turnInfoRequestedOnWatch", &MultiplayManager::OnTurnInfoRequestedOnWatch},
    {"turnTimeChanged", &MultiplayManager::OnTurnTimeChanged},
    {"randomListChanged", &MultiplayManager::OnRandomListChanged},
    {"battleDesynced", &MultiplayManager::OnBattleDesynced},
    {"sticker", &MultiplayManager::OnSticker},
    {"opponentRetreat", &MultiplayManager::OnOpponentRetreat},

    {"watchMultiplay", &MultiplayManager::OnWatchMultiplay},
    {"watchRequestFailed", &MultiplayManager::OnWatchRequestFailed},
    {"matchedOnWatch", &MultiplayManager::OnMatchedOnWatch},
    {"battleStepOnWatchLoading", &MultiplayManager::OnBattleStepOnWatchLoading},
    {"finishWatch", &MultiplayManager::OnFinishWatch},
    {"invitedVoiceChat", &MultiplayManager::OnInvitedVoiceChat},
    {"endedVoiceChat", &MultiplayManager::OnEndedVoiceChat},
};

static RequestOptions Quiet() { return {.showNetworkIndicator = false}; }

void MultiplayManager::OnCreated() {
    CentralTimer::instance().AddTimer(CentralTimer::HOUR, {this, &MultiplayManager::RequestMultiplayAuthKey});
    CentralTimer::instance().AddTimer(CentralTimer::SEC, {this, &MultiplayManager::CheckNetwork});
}
void MultiplayManager::OnDestroyed() {
    // Neither runningMatch nor Competition() belongs to this object, so what they hold of this
    // player has to be cleared by hand.
    runningMatch = {};
    Competition() = {};  // the next player has another competition
}

// ---- Sending

bool MultiplayManager::isConnected() const { return m_socket && m_socket->IsConnected(); }

// Gives the state of the registration after at most about 15 seconds. False means that the time
// ran out; the attempt to connect isn't stopped and may still succeed later.
engine::RoutineOf<bool> MultiplayManager::WaitForRegistration() {
    constexpr double patience = 15;
    if (!m_registered) ConnectToMultiplayServer();
    // A reference, because the lambda needs the running clock: begun at 100, the wait ends once
    // sinceStart passes 115, which a copy would never reach.
    const engine::Time& time = engine::Application::instance().time();
    const double end = time.sinceStart + patience;
    co_await engine::Until([this, &time, end] { return m_registered || time.sinceStart > end; });
    co_return m_registered;
}

// Disconnects, network changes and the retry button all lead here, so a call is ignored while an
// attempt is running. Two at once would each open a socket.
void MultiplayManager::GetServerInfo() {
    if (!m_connecting.IsRunning()) m_connecting = StartRoutine(ConnectInOrder());
}

// Each stage needs the one before: the address, then the key, then the socket, whose registration
// sends that key. A dropped reply ends the attempt silently, while a failed one shows the retry
// popup.
engine::Routine MultiplayManager::ConnectInOrder() {
    const Reply info = co_await HttpRequest::SendAndWait("/multiplay/getServerInfo", {}, Quiet());
    if (info.wasDropped()) co_return;
    const bool isRead = engine::Guard("the match server's address", [&] {
        const JsonObject server = info.packet().Object("multiplayServerInfo");
        // An answer without an ip leaves m_address as it was, so a reconnect can go on with the
        // address learnt earlier. Only if none is known does the test for emptiness below fail the
        // attempt.
        if (server.Find("ip")) m_address = Format("{0}:{1}", server.Get("ip", ""), server.Get("port", 0));
    });
    if (!info.success() || !isRead || m_address.empty()) co_return ShowRetryConnectPopup();
    const Reply key = co_await GetAuthKey();
    if (key.wasDropped()) co_return;
    if (!key.success() || !key.packet().Find("authKey")) co_return ShowRetryConnectPopup();
    Connect();
}

// Sends the key held so far, or a fixed word if there is none yet, and stores the one in the
// reply. A failed request leaves m_authKey alone.
engine::RoutineOf<Reply> MultiplayManager::GetAuthKey() {
    constexpr const char* none = "nullauthkey";
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/multiplay/getAuthKey", {{"authKey", m_authKey.empty() ? none : m_authKey}}, Quiet());
    const bool isRead = engine::Guard("the match server's key", [&] {
        if (reply.success()) reply.packet().Read("authKey", m_authKey);
    });
    co_return isRead ? reply : Reply();
}
// Connecting asks for a key by itself, and would lose its own request to an equal one that is under way.
engine::Routine MultiplayManager::RefreshAuthKey() {
    if (!m_connecting.IsRunning()) co_await GetAuthKey();
}

// The lobby opens once the player is registered.
static bool IsLobbyWaiting() {
    return ZorvikLoadIndicator::instance().isLoading() &&
           ZorvikLoadIndicator::ActiveSceneName == "Competition";
}

// An interrupted match is being offered, which asks by itself and leads to the map.
static bool IsMatchOffered() { return Match().isContinuedBattle() && Match().isStepInvalid(); }

void MultiplayManager::ShowRetryConnectPopup() {
    if (IsMatchOffered()) return;
    // A loading screen that waits for the registration would otherwise stay, as the attempt has
    // just ended.
    if (ZorvikLoadIndicator::instance().isLoading()) ZorvikLoadIndicator::instance().DestroyLoadingUI();
    auto* const popup = PanelPopup2Buttons::CreateInstance<FirmQuestion>();
    if (!popup) return;
    popup->SetTitle("알림");
    popup->SetLabel2("멀티플레이 서버 정보를 가져오는데 실패하였습니다.");
    popup->SetYes("재시도");
    popup->SetCancel("취소");
    popup->OnYes.Add({this, &MultiplayManager::GetServerInfo});
    popup->OnCancel.Add({this, &MultiplayManager::GoToWorldMap});
    popup->DepthGrade = DepthManager::Grade::Urgent1st;
    popup->ShowPanel();
}

// Opens the socket, which retries by itself until there is a connection.
void MultiplayManager::Connect() {
    // Removes an earlier socket, so that one event can't be handled twice, and clears m_registered
    // until the new socket has registered.
    Disconnect();
    m_socket = object().Add<SocketIoClient>();
    m_socket->reconnectDelay = ClientConst::MultiplayReconnectDelaySec;
    // The handlers are attached before the socket connects, so that the first events find them.
    // Each entry holds a pointer to a member function, which the lambda calls on this manager; a
    // new event needs just its handler and an entry in serverEvents.
    for (const ServerEvent& event : serverEvents) {
        const auto handler = event.handler;
        m_socket->On(event.name, {this, [this, handler](const JsonObject& data) { (this->*handler)(data); }});
    }
    m_socket->Connect(m_address);
    // CheckNetwork compares with this value, so it has to be taken anew for each socket.
    m_network = engine::GetNetwork();
}
// Reconnects when the device has changed its network: a socket hears nothing any more on the old one.
void MultiplayManager::CheckNetwork() {
    if (!isConnected()) return;
    const std::string network = engine::GetNetwork();
    // An empty name isn't taken as a change. Going from A to none and back to A keeps the socket,
    // while going from A to B replaces it.
    if (network.empty() || network == m_network) return;
    // After this isConnected is false, so the check of the next second doesn't start over.
    Disconnect();
    GetServerInfo();
}

// May be called without a socket, as happens when Connect follows a handler that has closed it
// already. The flag goes first, so routines that test m_registered stop sending at once.
void MultiplayManager::Disconnect() {
    m_registered = didEmitControl = false;
    if (SocketIoClient* const socket = m_socket) {
        socket->Close();
        socket->Destroy();
    }
    m_socket = nullptr;
}

void MultiplayManager::LeaveServer() {
    // The farewell needs the open socket, so it goes before Disconnect.
    if (isConnected()) WillDisconnect();
    // A running attempt would otherwise open a new socket after the player has left.
    m_connecting.Stop();
    Disconnect();
}

// Sending also enforces the player's state: with no player data, or with a player who isn't
// online, the connection is closed instead. With no socket the message is dropped without a word,
// so callers such as LeaveWatch test m_registered first.
void MultiplayManager::EmitSocketMessage(std::string_view event, const RequestArguments& data) {
    if (!MyUserData::hasInstance() || !Mine().online) {
        if (isConnected()) Disconnect();
    } else if (m_socket) {
        m_socket->Emit(event, data);
    }
}

static std::uint64_t registeredUid = 0;  // the player of the latest registration

// Runs after each connect event, and needs the key that ConnectInOrder stored. The server answers
// with registered or authFailed; until the former comes, m_registered stays false.
void MultiplayManager::Register() {
    const UserInfo& player = *Mine().info;
    registeredUid = player.uid;
    EmitSocketMessage("register", {{"uid", player.uid},
                                   {"nationName", player.nationName},
                                   {"faceUnitID", player.VisibleFaceUnitID()},
                                   {"skinItemID", player.SkinItemID},
                                   {"level", player.level()},
                                   {"authKey", m_authKey},
                                   {"revision", Util::GetRevisionNumber()}});
}
void MultiplayManager::WillDisconnect() { EmitSocketMessage("willDisconnect", {{"uid", Mine().info->uid}}); }
void MultiplayManager::DisconnectByQuit() {
    EmitSocketMessage("disconnectByQuit", {{"uid", Mine().info->uid}});
}

// Events without arguments share one type and go through the loop; those with arguments differ in
// type and are cleared one by one. A new event has to be added here, or its listeners stay
// attached after this call.
void MultiplayManager::ClearCallbacks() {
    for (engine::Event<>* const event :
         {&OnConnectedCallback, &OnUserRegisteredCallback, &OnSocketErrorCallback, &OnUnitsPickedCallback,
          &OnBanSelectedCallback, &OnFormationSetCallback, &OnOrderSetCallback, &OnReadySetCallback,
          &OnBattleStartCallback, &OnMatchedCallback, &OnMatchmakingCanceledCallback, &OnDodgePaneltyChanged,
          &OnAllowWatchChanged, &OnWatchMultiplayCallback, &OnWatchRequestFailedCallback,
          &OnWatchFinishedCallback, &OnDisconnectedCallback})
        event->Clear();
    OnOpponentRetreatCallback.Clear();
    OnCheckMatchmakingCallback.Clear();
    OnFriendlyMatchingRoomCreatedCallback.Clear();
    OnFriendlyMatchingRoomUpdatedCallback.Clear();
    OnFriendlyMatchingCallback.Clear();
    OnErrorOnFriendlyMatchingCallback.Clear();
    OnInvitedFriendlyMatchCallback.Clear();
    OnInviteRequestFailedCallback.Clear();
    OnMultiplayUserStateChanged.Clear();
    OnStepResponsedCallback.Clear();
}

// ---- Receiving

void MultiplayManager::OnConnected(const JsonObject&) {
    OnConnectedCallback.Raise();
    Register();
}
// Asks for the server's address and the key again, because both may have changed.
void MultiplayManager::OnDisconnected(const JsonObject&) {
    // Closes the socket, so that its own retries don't compete with the new one that GetServerInfo
    // leads to.
    Disconnect();
    GetServerInfo();
    OnDisconnectedCallback.Raise();
}
// Unlike OnDisconnected this doesn't try again by itself, as the key was refused. In a battle the
// player gets an error, in a waiting lobby the choice to retry, and elsewhere the connection just
// stays closed.
void MultiplayManager::OnAuthFailed(const JsonObject&) {
    Disconnect();
    if (LoadedSceneCheckUtil::isBattleMap())
        Util::ShowDisconnectedErrorPopup();
    else if (IsLobbyWaiting())
        ShowRetryConnectPopup();
}

// Without the field, the value stays and the listeners aren't told.
void MultiplayManager::ReadDodgePenalty(const JsonObject& data) {
    if (!data.Find("dodgePaneltyTime")) return;
    data.Read("dodgePaneltyTime", dodgePaneltyTime);
    OnDodgePaneltyChanged.Raise();
}
// Setting m_registered ends WaitForRegistration. What follows brings the server's settings up to
// date and then takes up what a lost connection interrupted: the search, the choices before a
// battle, or the battle itself.
void MultiplayManager::OnRegistered(const JsonObject& data) {
    m_registered = true;
    didEmitControl = false;
    ReadDodgePenalty(data);
    // The greeting has told how often the server really speaks.
    m_socket->pingInterval = std::max(m_socket->pingInterval, data.Get("pingInterval", 0) / 1000.0);
    // The message tells milliseconds and the socket keeps seconds. Taking the larger value means
    // this can only lengthen a limit: 25000 against 10 gives 25, and a missing field counts as 0
    // and leaves 10.
    m_socket->pingTimeout = std::max(m_socket->pingTimeout, data.Get("pingTimeout", 0) / 1000.0);
    if (data.Find("allowWatch")) {
        data.Read("allowWatch", allowWatch);
        OnAllowWatchChanged.Raise();
    }
    data.Read("TimeOverDesync", timeOverDesync);
    SearchAgain();
    RepeatChoices();
    m_mayOpponentMiss = IsStepGTE(Step::Pick);  // the opponent may be away, too
    // This covers Pick, Ban, Formation and Order, which stand before Ready in Step.
    if (IsStepGTE(Step::Pick) && m_step < Step::Ready) CheckMultiplayState();
    if (IsStep(Step::Battle) && battlePlayData && !runningBattle.isEndBattle &&
        !isReplayBattle()) {  // asks for everything that was missed
        EmitRequestMissedControl(battlePlayData->controlIdx());
        if (battlePlayData->opponent()) RequestRoomInfo(battlePlayData->opponent()->uid);
        if (ControlFlow::hasInstance()) EmitTurnStart(UnitTurns().currentUnitTurnIdx);
        if (isWatchingBattle()) {
            // A second loss within the wait would leave two routines, and the older one would
            // judge too early.
            m_lostWatch.Stop();
            m_lostWatch = StartRoutine(LeaveUnlessKnown());
        }
    }
    // Raised last, so that listeners find the settings read and the requests already sent.
    OnUserRegisteredCallback.Raise();
}

void MultiplayManager::OnInvitedVoiceChat(const JsonObject& data) { MatchVoices::OnInvited(data); }
void MultiplayManager::OnEndedVoiceChat(const JsonObject& data) { MatchVoices::OnEnded(data); }

void MultiplayManager::OnMaintenance(const JsonObject&) {
    const LocalizedText title = "점검중", text = "멀티플레이 서버 점검중입니다.";
    MultiplayIndicator::Off();
    Disconnect();
    // From Pick on a match can't go on without the server, so it is ended. A result on show or a
    // replay needs no server, and gets only the popup below.
    if (IsStepGTE(Step::Pick) && !IsStep(Step::Result) && !isReplayBattle()) return EndMatch(title, text);
    if (IsLobbyWaiting()) ZorvikLoadIndicator::instance().DestroyLoadingUI();
    PanelPopup1BtnConfirm::ShowPopup(
        title, text, {.depthGrade = DepthManager::Grade::Urgent1st, .ignoreTappingOutside = true});
}
void MultiplayManager::OnError(const JsonObject&) {
    if (!IsStep(Step::Result)) MultiplayIndicator::Off(true);
    OnSocketErrorCallback.Raise();
    if (!IsLobbyWaiting()) return;  // the socket tries again
    Disconnect();
    ShowRetryConnectPopup();
}
void MultiplayManager::OnNeedToUpdate(const JsonObject&) {
    Disconnect();
    PopupMatchMaking::Close();
    if (IsLobbyWaiting()) ZorvikLoadIndicator::instance().DestroyLoadingUI();
    auto* const popup = PanelPopup2Buttons::CreateInstance<FirmQuestion>();
    if (!popup) return;
    popup->SetTitle("알림");
    popup->SetLabel2("최신 버전으로 업데이트가 필요합니다.");
    popup->SetYes("스토어로 이동");
    popup->SetCancel("월드맵으로 이동");
    popup->OnYes.Add([] {
        Util::GoToAppStore();
        // The player may come back from the store without the update, and still has to find the
        // popup.
        return PopupState::KeepOpen;
    });
    if (!IsMatchOffered()) popup->OnCancel.Add({this, &MultiplayManager::GoToWorldMap});
    popup->DepthGrade = DepthManager::Grade::Urgent1st;
    popup->ShowPanel();
}

// ---- The application

// A battle that lost its connection while the client was in the background can't catch up: the client
// restarts, and offers to continue the match.
void MultiplayManager::OnApplicationPause(bool paused) {
    if (paused || isConnected() || isStepInvalid() || !LoadedSceneCheckUtil::isBattleMap() ||
        !TheBattle().isMultiplayMode() || isReplayBattle())
        return;
    // Stops the socket's retries, so that the battle isn't resumed behind the popup.
    Disconnect();
    TimeController::instance().Pause();
    const auto restart = [] {
        // Undoes the pause from above, so that it can't reach into the restarted client.
        TimeController::instance().Resume();
        Util::Restart();
    };
    // Urgent, because the wait for the battle's start closes the input.
    PanelPopup1BtnConfirm::ShowUrgentPopup("접속 불안정", "접속 상태가 불안정 하여 앱을 다시 시작합니다.",
                                           restart);
}
void MultiplayManager::OnApplicationQuit() {
    // The player's data goes before this manager, so EmitSocketMessage would say nothing any more.
    if (isConnected()) m_socket->Emit("disconnectByQuit", {{"uid", registeredUid}});
    Singleton::OnApplicationQuit();
}
