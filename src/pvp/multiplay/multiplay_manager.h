// The player's session with the match server: one connection for the whole run, over which opponents are
// found, whom each sends is agreed on, and the decisions of a battle travel. Screens hear of it by the events
// below.
//
//     match.OnMatchedCallback.Add({this, &PopupMatching::ShowOpponent});
//     match.RequestMatchmaking(competitionId, mmr, point, streak, tierGrade);
//
// The match itself is told by battlePlayData, and by core/battle/running_match.h to the rest of the game.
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
    engine::RoutineOf<bool> WaitForRegistration();  // … and waits; false when the server takes too long
    void GetServerInfo();
    bool isConnected() const;
    bool registered() const { return m_registered; }  // the server knows who this is
    void Disconnect();                                // for good
    void Register();
    void WillDisconnect();    // before the player leaves for the map
    void DisconnectByQuit();  // tells that the player has given up
    // Nothing is sent for a player who has gone offline: the connection ends then.
    void EmitSocketMessage(std::string_view event, const RequestArguments& data);

    engine::Event<> OnConnectedCallback, OnUserRegisteredCallback, OnSocketErrorCallback;
    engine::Event<> OnDisconnectedCallback;  // it is lost; a new one is on its way
    void ClearCallbacks();

    // ---- Which match it is

    Mode mode() const { return m_mode; }
    void SetMode(Mode mode);
    bool isFriendly() const { return m_isFriendly; }
    void SetFriendly(bool friendly);
    void InitMode(Mode mode, bool friendly);
    static inline engine::Event<> OnMultiplayModeChanged;  // another kind of match, or against a friend
    bool isMyActiveBattle() const { return m_mode == Mode::Normal; }
    bool isNormalBattle() const { return m_mode == Mode::Normal && !m_isFriendly; }
    bool isContinuedBattle() const { return m_mode == Mode::Continue; }
    bool isReplayBattle() const { return m_mode == Mode::Replay; }
    bool isWatchingBattle() const { return m_mode == Mode::Watch; }

    std::shared_ptr<BattlePlay::BattlePlayData> battlePlayData;  // none before the first
    void InitBattlePlayData(int battleId);
    void InitFriendlyBattlePlayData(int battleId);
    void SetBattlePlayData(std::shared_ptr<BattlePlay::BattlePlayData> record);  // goes on where that stands
    // So many play, and each picks, bans and sends so many. The competition tells it before a match.
    int playerCount = 2, pickCount = 0, battleUnitCount = 0, banCount = 0;

    // ---- How far it has come

    Step step() const { return m_step; }  // None while there is no match
    bool IsStep(Step step) const { return m_step != Step::None && m_step == step; }
    bool IsStepGTE(Step step) const { return m_step != Step::None && m_step >= step; }
    bool IsStepComplete(Step step) const;  // all players have done what it asks for
    bool isStepInvalid() const { return m_step == Step::None || !battlePlayData; }
    void GoToStep(Step step);
    void InitBattleStep() { SetStep(Step::None); }

    // What the player has chosen stands in the record's host, or as bans in its opponent.
    void PickUnits();
    void SelectBan();
    void SetFormation();
    void SetOrder();
    void SetReady();
    void StartBattle();
    // The same of the opponent, or of those who are watched, has come.
    engine::Event<> OnUnitsPickedCallback, OnBanSelectedCallback, OnFormationSetCallback, OnOrderSetCallback,
        OnReadySetCallback, OnBattleStartCallback;
    bool IsBannedUnit(std::uint64_t uid, int unitId) const;

    void CheckMultiplayState();  // whether the server still knows of the match
    void SetState(UserState state);
    void UpdateTierPoint(int point, int tierGrade);
    void RequestRoomInfo(std::uint64_t uid);
    // Whoever watches the player asks how far the match has come, at once or after some seconds. The answer
    // tells its "battleKey", too, and the "remainingTime" for a decision.
    void RequestStep(std::uint64_t hostUid, float delay = 0);
    engine::Event<Step, const JsonObject&> OnStepResponsedCallback;
    bool isOpponentOnBattle() const;
    bool isOpponentDisconnected() const;
    engine::Event<std::uint64_t, UserState> OnMultiplayUserStateChanged;  // somebody has come or gone
    int lastMemberCnt = 0;  // who watch the player whom that was about

    // ---- The search for an opponent

    void RequestMatchmaking(int battleId, int mmr, int point, int streak, int tierGrade);
    std::vector<std::uint64_t> prevOpponents;  // who shouldn't be found again at once
    bool CheckMatchmaking();                  // asks whether it still goes on; false when that can't be asked
    PanelPopup2Buttons* CancelMatchmaking();  // asks the player
    void SendCancelMatchmaking(bool noGame, bool dodge);
    engine::Event<> OnMatchedCallback, OnMatchmakingCanceledCallback;
    engine::Event<bool> OnCheckMatchmakingCallback;
    // Whoever leaves a match that was made can't search for a while.
    DateTime dodgePaneltyTime;
    bool isOnDodgePanelty() const;
    engine::Event<> OnDodgePaneltyChanged;

    // ---- Rooms for friendly matches (friendly_rooms.cpp). CompetitionManager knows the one the player is
    // in.

    using Room = std::shared_ptr<FriendlyMatchingRoom>;
    // Without a registration these only ask for one.
    void CreateFriendlyMatchingRoom(int battleId);
    void JoinFriendlyMatchingRoom(const std::string& roomId, bool byInvitation);
    void RequestFriendlyMatchingRoomInfo(const std::string& roomId);
    void SetComeBackToLobbyOnFriendlyMatching(const std::string& roomId);
    void LeaveFriendlyMatchingRoom(const std::string& roomId);
    void StartFriendlyBattle(const std::string& roomId);
    // Something that a member does. It happens when the server tells it to all, the sender included.
    void FriendlyMatchUpdate(const RequestArguments& message);
    engine::Event<Room> OnFriendlyMatchingRoomCreatedCallback, OnFriendlyMatchingRoomUpdatedCallback;
    engine::Event<const JsonObject&> OnFriendlyMatchingCallback;
    engine::Event<EnumData::FriendlyMatchingError, const JsonObject&> OnErrorOnFriendlyMatchingCallback;

    // Whoever has refused an invitation isn't asked again for a while.
    class DeniedInvitingInfo {
    public:
        void StoreDeniedInfo(std::uint64_t uid);
        bool CheckDeniedInvitingTime(std::uint64_t uid) const;  // whether that is over
        DateTime GetDeniedInvitingTime(std::uint64_t uid) const;

    private:
        std::map<std::uint64_t, DateTime> m_deniedTimes;
    };
    void InviteFriendlyMatch(const std::string& roomId, std::uint64_t targetId);
    void DenyInvitedFriendlyMatch(const std::string& roomId);  // the player doesn't want to
    void DenyInvitedFriendlyMatch(std::uint64_t targetId, EnumData::MultiplayInviteUnableReason reason,
                                  const std::string& roomId);
    bool CheckDeniedInvitingTime(std::uint64_t targetId) const;
    DateTime GetAbledInvitingTime(std::uint64_t targetId) const;
    std::uint64_t invitingFriendlyMatchUid = 0;  // whom the player has invited last, or who invites him
    engine::Event<const std::string& /*nationName*/, const std::string& /*roomId*/>
        OnInvitedFriendlyMatchCallback;
    engine::Event<> OnResponsedInviteFriendlyMatchCallback;  // the question stands on the other's screen
    engine::Event<EnumData::MultiplayInviteUnableReason> OnInviteRequestFailedCallback;

    // ---- While the battle goes on

    bool didEmitControl = false;  // something that the player has decided is on its way
    int timeOverDesync = 60;      // seconds after which a unit's turn is compared on both sides
    // For developers: the next report tells something else than this client sees.
    bool generateControlFlowDesync = false, generateUnitDesync = false;

    bool isProcessingControl() const;
    bool EmitControl(const BattlePlay::BattleControl& control);
    void EmitRequestMissedControl(int controlIdx);
    void RequestStartBattle();
    void ContinueBattle();  // the player is where the others are
    void EmitTurnStart(int turnIdx);
    bool IsOpponentInTurn(int turnIdx) const;  // … or in a later one, as far as it has told
    void EmitCheatChangeTurnTime(const std::string& turnTimes);  // for developers: seconds, between commas
    void EmitBattleState(const std::string& state, bool timeOver);
    void EmitSticker(const BattlePlay::BattleSticker& sticker);

    // ---- The end

    void EndBattle(bool win);  // tells how it has ended here
    void ShowDecidedBattle();  // to a player who has come back into one that ended meanwhile
    void Retreat();
    void SetWin() { EndHere(true, {}, {}); }
    void SetLose() { EndHere(false, {}, {}); }
    void SetWinByOpponentRetreat() { EndHere(true, "전투 승리", "상대방이 전투를 포기하였습니다."); }
    engine::Event<std::uint64_t> OnOpponentRetreatCallback;
    void SetBattleEndByOpponentDisconnected();
    engine::Routine GoToLobbyWithDelay(LocalizedText title, LocalizedText message,
                                       engine::Callback<void()> callback);
    void GoToCompetitionLobby();
    void GoToWorldMap();

    // ---- Others who watch, or are watched

    bool allowWatch = true;  // others may
    void SetAllowWatch(bool allow);
    engine::Event<> OnAllowWatchChanged;
    std::string lastScene;  // where watching, or a replay, began
    bool willFinishWatch = false, isWatchBattleLoading = false;
    std::uint64_t watchingHostUid = 0;
    std::string watchingHostNationName;
    // The player's next match will do as well, unless only that battle is wanted.
    void RequestWatch(std::uint64_t hostUid, const std::string& battleKey = {},
                      bool willJoinOnBattleOnly = false);
    void GoOnWatching();                                   // the same player, who may have the next match
    void LoadWatchedBattle(const std::string& battleKey);  // or what comes before it
    engine::Routine CheckBattleStepOnWatchLoading();       // whether it still goes on, until then:
    void FinishWatchLoading();                             // the player sees what the others see
    void LeaveWatch();
    void LeaveWatchByHand();  // friends who watch each other leave their room, too
    engine::Event<> OnWatchMultiplayCallback, OnWatchRequestFailedCallback;
    engine::Event<> OnWatchFinishedCallback;  // before a battle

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

    // The end
    void EndHere(bool win, LocalizedText title, LocalizedText message);
    void EndByResult(Result result, bool ofOpponent);
    // For a notice that leads on by itself. Its text tells how many seconds are left.
    static engine::Routine CountDown(engine::Ref<PanelPopup2Buttons> popup,
                                     engine::Callback<LocalizedText(int)> text);
    void OnOpponentRetreat(const JsonObject& data);
    void OnInvitedVoiceChat(const JsonObject& data);
    void OnEndedVoiceChat(const JsonObject& data);

    // Watching
    engine::Routine AskToWatch(std::uint64_t hostUid, std::string battleKey, bool willJoinOnBattleOnly);
    engine::Routine GoToWatchedBattle(std::string battleKey);
    engine::Routine EndWatch(LocalizedText why);
    void StopWatching();
    void OnWatchMultiplay(const JsonObject& data);
    void OnWatchRequestFailed(const JsonObject& data);
    void OnMatchedOnWatch(const JsonObject& data);
    bool ReadWatchedMatch(const JsonObject& record);
    void OnBattleStepOnWatchLoading(const JsonObject& data);
    void OnFinishWatch(const JsonObject& data);
    engine::RoutineHandle m_watching;  // the way there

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
    DeniedInvitingInfo m_myDeniedInvitingInfo, m_otherDeniedInvitingInfo;  // whom he has refused, who him

    // The search
    void SearchAgain();
    void OnMatched(const JsonObject& data);
    void OnMatchmakingCanceled(const JsonObject& data);
    void OnCheckMatchmaking(const JsonObject& data);
    void EndByLostMatch();

    engine::Ref<SocketIoClient> m_socket;
    engine::RoutineHandle m_connecting;
    std::string m_address, m_authKey;
    std::string m_network;  // over which the connection goes
    bool m_registered = false;

    Mode m_mode = Mode::Normal;
    bool m_isFriendly = false;
    Step m_step = Step::None;
    struct Search {
        int battleId, mmr, point, streak, tierGrade;
    };
    std::optional<Search> m_search;  // waits for the registration
};

inline MultiplayManager& Match() { return MultiplayManager::instance(); }

inline BattlePlay::BattlePlayData* MatchRecord() {
    return Match().battlePlayData.get();
}  // none between matches
