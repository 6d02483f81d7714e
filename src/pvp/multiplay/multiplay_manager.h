// The player's session with the match server: one connection for the whole run, over which opponents are
// found, heroes are chosen, and the orders of a battle travel. Screens listen to its events.
//
//     match.OnMatchedCallback.Add({this, &PopupMatching::ShowOpponent});
//     match.RequestMatchmaking(competitionId, mmr, point, streak, tierGrade);
//
// The record of the match is battlePlayData; the rest of the game reads core/battle/running_match.h.
#pragma once

#include <map>
#include <optional>

#include "core/date_time.h"
#include "core/enums/modes.h"
#include "core/singleton.h"
#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"
#include "net/http_request.h"
#include "pvp/multiplay/steps.h"

class FriendlyMatchingRoom;
class PanelPopup2Buttons;
class SocketIoClient;
namespace BattlePlay {
class BattlePlayData;
class BattleUser;
struct BattleControl;
struct BattleSticker;
}  // namespace BattlePlay

class MultiplayManager : public Singleton<MultiplayManager> {
public:
    using Step = Multiplay::Step;
    using Mode = Multiplay::MultiplayMode;
    using UserState = EnumData::MultiplayUserState;
    using Result = EnumData::MultiplayBattleResult;

    void OnCreated() override;
    void OnDestroyed() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

    // ---- The connection

    void ConnectToMultiplayServer() { GetServerInfo(); }
    // Connects if necessary; false when the server takes too long.
    engine::RoutineOf<bool> WaitForRegistration();
    void GetServerInfo();
    bool isConnected() const;
    bool registered() const { return m_registered; }  // the server knows who the player is
    void Disconnect();                                // without a new attempt
    void Register();
    void LeaveServer();       // the player goes elsewhere: ends a connection that is being made, too
    void WillDisconnect();    // tells the server that the player goes elsewhere
    void DisconnectByQuit();  // tells the server that the player has quit the game
    // Sends a message to the match server. If the player has gone offline, nothing is sent and the connection
    // ends.
    void EmitSocketMessage(std::string_view event, const RequestArguments& data);

    engine::Event<> OnConnectedCallback, OnUserRegisteredCallback, OnSocketErrorCallback;
    engine::Event<> OnDisconnectedCallback;  // the connection is lost; a new one is on its way
    void ClearCallbacks();

    // ---- The kind of match

    Mode mode() const { return m_mode; }
    void SetMode(Mode mode);
    bool isFriendly() const { return m_isFriendly; }
    void SetFriendly(bool friendly);
    void InitMode(Mode mode, bool friendly);
    // The mode has changed, or whether the match is friendly.
    static inline engine::Event<> OnMultiplayModeChanged;
    bool isMyActiveBattle() const { return m_mode == Mode::Normal; }
    bool isNormalBattle() const { return m_mode == Mode::Normal && !m_isFriendly; }
    bool isContinuedBattle() const { return m_mode == Mode::Continue; }
    bool isReplayBattle() const { return m_mode == Mode::Replay; }
    bool isWatchingBattle() const { return m_mode == Mode::Watch; }

    std::shared_ptr<BattlePlay::BattlePlayData> battlePlayData;  // none before the first match
    void InitBattlePlayData(int battleId);
    void InitFriendlyBattlePlayData(int battleId);
    // Continues at the record's step.
    void SetBattlePlayData(std::shared_ptr<BattlePlay::BattlePlayData> record);
    // The numbers of players, and of heroes that each player picks, sends into battle and bans. The
    // competition sets them before a match.
    int playerCount = 2, pickCount = 0, battleUnitCount = 0, banCount = 0;

    // ---- Steps

    Step step() const { return m_step; }  // None while there is no match
    bool IsStep(Step step) const { return m_step != Step::None && m_step == step; }
    bool IsStepGTE(Step step) const { return m_step != Step::None && m_step >= step; }
    bool IsStepComplete(Step step) const;  // all players have done what the step asks for
    bool isStepInvalid() const { return m_step == Step::None || !battlePlayData; }
    void GoToStep(Step step);
    void InitBattleStep() { SetStep(Step::None); }

    // These functions send the player's choices to the server: they read them from the host in
    // battlePlayData, and bans from its opponent.
    void PickUnits();
    void SelectBan();
    void SetFormation();
    void SetOrder();
    void SetReady();
    void StartBattle();
    // The opponent, or a watched player, has made the choice.
    engine::Event<> OnUnitsPickedCallback, OnBanSelectedCallback, OnFormationSetCallback, OnOrderSetCallback,
        OnReadySetCallback, OnBattleStartCallback;
    bool IsBannedUnit(std::uint64_t uid, int unitId) const;

    void CheckMultiplayState();  // asks whether the server still knows of the match
    void SetState(UserState state);
    void UpdateTierPoint(int point, int tierGrade);
    void RequestRoomInfo(std::uint64_t uid);
    // Asks a watched player how far the match has come, at once or after delay seconds. The answer also
    // contains its "battleKey", and the "remainingTime" for a decision.
    void RequestStep(std::uint64_t hostUid, float delay = 0);
    engine::Event<Step, const JsonObject&> OnStepResponsedCallback;
    bool isOpponentOnBattle() const;
    bool isOpponentDisconnected() const;
    bool hasOpponentLeft() const;  // for so long that the player wins by leaving, too
    // The player has a match, looks for an opponent, or waits in a room for friends: nothing else can be
    // seen.
    bool isBusy() const;
    // A player's connection or activity has changed.
    engine::Event<std::uint64_t, UserState> OnMultiplayUserStateChanged;
    int lastMemberCnt = 0;  // number of people who watch the player of the last OnMultiplayUserStateChanged

    // ---- The search for an opponent

    void RequestMatchmaking(int battleId, int mmr, int point, int streak, int tierGrade);
    std::vector<std::uint64_t> prevOpponents;  // players who shouldn't be found again at once
    bool CheckMatchmaking();  // asks the server whether the search goes on; false without a connection
    PanelPopup2Buttons* CancelMatchmaking();  // asks the player for confirmation
    void SendCancelMatchmaking(bool noGame, bool dodge);
    engine::Event<> OnMatchedCallback, OnMatchmakingCanceledCallback;
    engine::Event<bool> OnCheckMatchmakingCallback;
    // The end of the ban for leaving a match before its battle. Until then the player can't search for an
    // opponent.
    DateTime dodgePaneltyTime;
    bool isOnDodgePanelty() const;
    engine::Event<> OnDodgePaneltyChanged;

    // ---- Rooms for friendly matches (friendly_rooms.cpp). CompetitionManager::friendlyMatchingRoom is the
    // player's own.

    using Room = std::shared_ptr<FriendlyMatchingRoom>;
    // Without a registration, creating or joining a room only asks for one.
    void CreateFriendlyMatchingRoom(int battleId);
    void JoinFriendlyMatchingRoom(const std::string& roomId, bool byInvitation);
    void RequestFriendlyMatchingRoomInfo(const std::string& roomId);
    void SetComeBackToLobbyOnFriendlyMatching(const std::string& roomId);
    void LeaveFriendlyMatchingRoom(const std::string& roomId);
    void StartFriendlyBattle(const std::string& roomId);
    // Sends a change that the player makes to the room. The change happens when the server tells it to all
    // members, the sender included.
    void FriendlyMatchUpdate(const RequestArguments& message);
    engine::Event<Room> OnFriendlyMatchingRoomCreatedCallback, OnFriendlyMatchingRoomUpdatedCallback;
    engine::Event<const JsonObject&> OnFriendlyMatchingCallback;
    engine::Event<EnumData::FriendlyMatchingError, const JsonObject&> OnErrorOnFriendlyMatchingCallback;

    // Players who have refused an invitation aren't asked again for a while.
    class DeniedInvitingInfo {
    public:
        void StoreDeniedInfo(std::uint64_t uid);
        bool CheckDeniedInvitingTime(std::uint64_t uid) const;  // whether the player can be invited again
        DateTime GetDeniedInvitingTime(std::uint64_t uid) const;

    private:
        std::map<std::uint64_t, DateTime> m_deniedTimes;
    };
    void InviteFriendlyMatch(const std::string& roomId, std::uint64_t targetId);
    void DenyInvitedFriendlyMatch(const std::string& roomId);  // the player refuses the invitation
    void DenyInvitedFriendlyMatch(std::uint64_t targetId, EnumData::MultiplayInviteUnableReason reason,
                                  const std::string& roomId);
    bool CheckDeniedInvitingTime(std::uint64_t targetId) const;
    DateTime GetAbledInvitingTime(std::uint64_t targetId) const;
    std::uint64_t invitingFriendlyMatchUid = 0;  // the player who was invited last, or who invites this one
    engine::Event<const std::string& /*nationName*/, const std::string& /*roomId*/>
        OnInvitedFriendlyMatchCallback;
    engine::Event<> OnResponsedInviteFriendlyMatchCallback;  // the invited player is being asked
    engine::Event<EnumData::MultiplayInviteUnableReason> OnInviteRequestFailedCallback;

    // ---- While the battle goes on

    bool didEmitControl = false;  // a control of the player is on its way to the server
    int timeOverDesync = 60;      // seconds after which the two clients' states of a unit's turn are compared
    // For developers: the next report to the server contains a wrong state, as if the clients had drifted
    // apart.
    bool generateControlFlowDesync = false, generateUnitDesync = false;

    bool isProcessingControl() const;
    bool EmitControl(const BattlePlay::BattleControl& control);
    void EmitRequestMissedControl(int controlIdx);
    void RequestStartBattle();
    void ContinueBattle();  // tells the opponent that the player has caught up with the battle
    void EmitTurnStart(int turnIdx);
    // Whether the opponent has reached that unit turn, or a later one.
    bool IsOpponentInTurn(int turnIdx) const;
    void EmitCheatChangeTurnTime(const std::string& turnTimes);  // for developers: seconds, between commas
    void EmitBattleState(const std::string& state, bool timeOver);
    void EmitSticker(const BattlePlay::BattleSticker& sticker);

    // ---- The end

    void EndBattle(bool win);  // tells the server how the battle has ended on this client
    void ShowDecidedBattle();  // ends the loading of a continued battle that is already decided
    void Retreat();
    void SetWin() { EndHere(true, {}, {}); }
    void SetLose() { EndHere(false, {}, {}); }
    void SetWinByOpponentRetreat() { EndHere(true, "전투 승리", "상대방이 전투를 포기하였습니다."); }
    engine::Event<std::uint64_t> OnOpponentRetreatCallback;
    void SetBattleEndByOpponentDisconnected();
    // Ends a match that can't go on: tells the player why, wherever he is, and leads him to the lobby.
    void EndMatch(LocalizedText title, LocalizedText why);
    engine::Routine GoToLobbyWithDelay(LocalizedText title, LocalizedText message,
                                       engine::Callback<void()> callback);
    // The way out of every match and replay. In the lobby itself, its screens return.
    void GoToCompetitionLobby();
    void GoToWorldMap();

    // ---- Watching, and being watched

    bool allowWatch = true;  // whether others may watch the player
    void SetAllowWatch(bool allow);
    engine::Event<> OnAllowWatchChanged;
    std::string lastScene;  // the scene in which watching or a replay began
    bool willFinishWatch = false, isWatchBattleLoading = false;
    std::uint64_t watchingHostUid = 0;
    std::string watchingHostNationName;
    // Asks to watch a player. With willJoinOnBattleOnly only the battle battleKey is watched, not the
    // player's next match.
    void RequestWatch(std::uint64_t hostUid, const std::string& battleKey = {},
                      bool willJoinOnBattleOnly = false);
    void GoOnWatching();  // watches the same player's next match
    // or the choices before the battle, if it hasn't begun
    void LoadWatchedBattle(const std::string& battleKey);
    // Asks whether the battle goes on, until FinishWatchLoading is called.
    engine::Routine CheckBattleStepOnWatchLoading();
    void FinishWatchLoading();  // the viewer has caught up with the battle
    void LeaveWatch();
    void LeaveWatchByHand();  // in a friendly match the player leaves the room, too
    engine::Event<> OnWatchMultiplayCallback, OnWatchRequestFailedCallback;
    engine::Event<> OnWatchFinishedCallback;  // watching has ended, and the player stays in the competition

private:
    struct ServerEvent {
        const char* name;
        void (MultiplayManager::*handler)(const JsonObject& data);
    };
    static const std::vector<ServerEvent> serverEvents;

    // The connection
    engine::Routine ConnectInOrder();
    engine::RoutineOf<Reply> GetAuthKey();
    engine::Routine RefreshAuthKey();
    void RequestMultiplayAuthKey() { StartRoutine(RefreshAuthKey()); }
    void Connect();
    void CheckNetwork();
    void ShowRetryConnectPopup();
    void OnConnected(const JsonObject&);
    void OnDisconnected(const JsonObject&);
    void OnWillDisconnect(const JsonObject&) { Disconnect(); }
    void OnAuthFailed(const JsonObject&);
    void OnRegistered(const JsonObject& data);
    void OnMaintenance(const JsonObject&);
    void OnError(const JsonObject&);
    void OnNeedToUpdate(const JsonObject&);
    void ReadDodgePenalty(const JsonObject& data);

    // The steps
    void SetStep(Step step);
    void TellRunningMatch();
    bool IsRecordThere();
    void TellStep(Step step, const char* event, const char* member);
    void RepeatChoices();
    bool m_mayOpponentMiss = false;  // a line was broken: the opponent may not know all choices
    void ReadStep(Step step, const JsonObject& data, const engine::Event<>& heard);
    void OnUnitsPicked(const JsonObject& data) { ReadStep(Step::Pick, data, OnUnitsPickedCallback); }
    void OnBanSelected(const JsonObject& data) { ReadStep(Step::Ban, data, OnBanSelectedCallback); }
    void OnFormationSet(const JsonObject& data) { ReadStep(Step::Formation, data, OnFormationSetCallback); }
    void OnOrderSet(const JsonObject& data) { ReadStep(Step::Order, data, OnOrderSetCallback); }
    void OnReadySet(const JsonObject& data);
    void OnBattleStart(const JsonObject& data);
    void OnStartBattleRequested(const JsonObject& data);
    void OnMultiplayRoomStateChanged(const JsonObject& data);
    void OnCheckMultiplayState(const JsonObject& data);
    void OnStepRequested(const JsonObject& data);
    void OnStepResponsed(const JsonObject& data);
    engine::Routine RequestStepLater(std::uint64_t hostUid, float delay);
    engine::RoutineHandle m_stepRequest;

    // The battle
    void OnControl(const JsonObject& data);
    void OnMissedControls(const JsonObject& data);
    void OnControlIgnored(const JsonObject&);
    void ForgetOldOrder();
    void OnTurnStart(const JsonObject& data);
    void EmitTurnInfo(std::uint64_t uid);
    void OnTurnInfoRequested(const JsonObject&);
    void OnTurnInfoRequestedOnWatch(const JsonObject& data) {
        EmitTurnInfo(data.Get("uid", std::uint64_t{0}));
    }
    void OnTurnTimeChanged(const JsonObject& data);
    void OnTurnInfo(const JsonObject& data);
    void OnRandomListChanged(const JsonObject& data);
    void OnBattleDesynced(const JsonObject& data);
    void OnSticker(const JsonObject& data);
    engine::Routine RollbackBattle(int turnIdx);
    engine::RoutineHandle m_rollback;
    int m_opponentTurnIdx = -1;
    double m_orderedAt = 0;

    // The end
    void EndHere(bool win, LocalizedText title, LocalizedText message);
    engine::Routine ShowEnd(bool win, LocalizedText title, LocalizedText message);
    static engine::Routine OpenScene();
    engine::Routine TellAndLeave(LocalizedText title, LocalizedText why);
    engine::Routine LeaveForLobby();
    engine::Routine LeaveForWorldMap();
    engine::RoutineHandle m_wayOut;
    void EndByResult(Result result, bool ofOpponent);
    // Shows the seconds that are left in a notice, and closes it when they are over.
    static engine::Routine CountDown(engine::Ref<PanelPopup2Buttons> popup,
                                     engine::Callback<LocalizedText(int)> text);
    void OnOpponentRetreat(const JsonObject& data);
    void OnInvitedVoiceChat(const JsonObject& data);
    void OnEndedVoiceChat(const JsonObject& data);

    // Watching
    engine::Routine AskToWatch(std::uint64_t hostUid, std::string battleKey, bool willJoinOnBattleOnly);
    engine::Routine GoToWatchedBattle(std::string battleKey);
    engine::Routine EndWatch(LocalizedText why);
    engine::Routine LeaveUnlessKnown();
    void StopWatching();
    void OnWatchMultiplay(const JsonObject& data);
    void OnWatchRequestFailed(const JsonObject& data);
    void OnMatchedOnWatch(const JsonObject& data);
    bool ReadWatchedMatch(const JsonObject& record);
    void OnBattleStepOnWatchLoading(const JsonObject& data);
    void OnFinishWatch(const JsonObject& data);
    engine::RoutineHandle m_watching;   // the way into the watched match
    engine::RoutineHandle m_lostWatch;  // waits for a word about the battle after a gap in the line

    // Friendly matches
    bool IsRegisteredOrAsks();
    void TellRoom(const char* event, const std::string& roomId);
    void OnFriendlyMatchingRoomCreated(const JsonObject& data);
    void OnFriendlyMatchingRoomUpdated(const JsonObject& data);
    void OnErrorOnFriendlyMatching(const JsonObject& data);
    void OnFriendlyMatching(const JsonObject& data);
    void OnContinueFriendlyBattle(const JsonObject& data);
    void OnFriendlyBattleEnd(const JsonObject& data);
    void OnMatchedOnFriendlyBattle(const JsonObject& data);
    void OnInvitedFriendlyMatch(const JsonObject& data);
    void OnResponsedInviteFriendlyMatch(const JsonObject& data);
    void OnInviteFailed(const JsonObject& data);
    // Inviters whom the player has refused; players who have refused him.
    DeniedInvitingInfo m_myDeniedInvitingInfo, m_otherDeniedInvitingInfo;

    // The search
    void SearchAgain();
    void OnMatched(const JsonObject& data);
    void OnMatchmakingCanceled(const JsonObject& data);
    void OnCheckMatchmaking(const JsonObject& data);

    engine::Ref<SocketIoClient> m_socket;
    engine::RoutineHandle m_connecting;
    std::string m_address, m_authKey;
    std::string m_network;  // the network over which the connection goes
    bool m_registered = false;

    Mode m_mode = Mode::Normal;
    bool m_isFriendly = false;
    Step m_step = Step::None;
    struct Search {
        int battleId, mmr, point, streak, tierGrade;
    };
    std::optional<Search> m_search;  // a search that waits for the registration
};

inline MultiplayManager& Match() { return MultiplayManager::instance(); }

inline BattlePlay::BattlePlayData* MatchRecord() {
    return Match().battlePlayData.get();
}  // none before the first match
