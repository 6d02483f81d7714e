// The steps of MultiplayManager between finding an opponent and the battle: each player picks heroes, bans
// some of the opponent's, places the others and sets their order, and the server passes each choice on.

#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "player/my_user_data.h"
#include "pvp/competition/draft_clock.h"
#include "pvp/competition/popup_competition_friendly_await.h"
#include "pvp/competition/popup_match_making.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/battle_play_manager.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/match_records.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/popups/panel_popup_center_text.h"

using BattlePlay::BattlePlayData;
using BattlePlay::BattleUser;
using Multiplay::Step;

// ---- The kind of match

void MultiplayManager::SetMode(Mode mode) {
    // exchange hands back the old mode, so setting the same one again tells nobody. runningMatch
    // is updated before the event, because listeners may read it.
    if (std::exchange(m_mode, mode) == mode) return;
    TellRunningMatch();
    OnMultiplayModeChanged.Raise();
}
void MultiplayManager::SetFriendly(bool friendly) {
    if (std::exchange(m_isFriendly, friendly) == friendly) return;
    TellRunningMatch();
    OnMultiplayModeChanged.Raise();
}
void MultiplayManager::InitMode(Mode mode, bool friendly) {
    // Whatever was left from watching is dropped first, including the routine in m_lostWatch.
    isWatchBattleLoading = willFinishWatch = false;
    m_lostWatch.Stop();
    SetMode(mode);
    SetFriendly(friendly);
    // Told once more, because both setters return early when nothing changed, and the flags
    // cleared above would then not reach runningMatch.
    TellRunningMatch();
}

void MultiplayManager::InitBattlePlayData(int battleId) {
    InitMode(Mode::Normal, false);
    BattlePlayManager::instance().InitControls();
    battlePlayData = std::make_shared<BattlePlayData>(battleId, *Mine().info);
    // InitMode has told runningMatch about the former record, so the new one has to be told as
    // well.
    TellRunningMatch();
}
void MultiplayManager::InitFriendlyBattlePlayData(int battleId) {
    InitMode(Mode::Normal, true);
    BattlePlayManager::instance().InitControls();
    battlePlayData = std::make_shared<BattlePlayData>(battleId, *Mine().info);
    // The manager and the record each keep this mark, and both are set for a friendly match.
    battlePlayData->friendly = true;
    TellRunningMatch();
}
void MultiplayManager::SetBattlePlayData(std::shared_ptr<BattlePlayData> record) {
    // The new record reaches runningMatch through GoToStep at the end, which also throws if the
    // steps found in it are out of range.
    battlePlayData = std::move(record);
    // Who comes into a match that goes on isn't shown what was said before.
    if (!isReplayBattle())
        for (BattlePlay::BattleSticker& sticker : battlePlayData->stickers) sticker.applied = true;
    const Step host = battlePlayData->host()->step, opponent = battlePlayData->opponent()->step;
    // The match goes on from the earlier step of the two, at most Step::Battle, so that nobody
    // skips a choice: a host at Ready and an opponent at Order resume at Order. A host at
    // Formation decides alone, since that step waits for nobody else.
    GoToStep(host == Step::Formation ? host : std::min({host, opponent, Step::Battle}));
}

// Copies the match's state to runningMatch, where the rest of the game reads it.
void MultiplayManager::TellRunningMatch() {
    // Emptied first, so that nothing of an earlier match survives, even when one of the returns
    // below leaves the rest unfilled.
    runningMatch = {};
    runningMatch.isNormalBattle = isNormalBattle();
    runningMatch.isFriendlyBattle = m_isFriendly;
    runningMatch.isReplayBattle = isReplayBattle();
    runningMatch.isWatchingBattle = isWatchingBattle();
    runningMatch.willFinishWatch = willFinishWatch;
    // Pending covers the time from a found opponent until the battle starts.
    runningMatch.isPending = IsStepGTE(Step::Match) && m_step < Step::Battle;
    runningMatch.isContinuedBattle = isContinuedBattle();
    runningMatch.isLoadingBattleForWatching = isWatchingBattle() && isWatchBattleLoading;
    if (!battlePlayData || !battlePlayData->host()) return;
    runningMatch.hostUid = battlePlayData->host()->uid;
    // With the host alone, his uid is known but the tables of both players stay empty.
    if (!battlePlayData->opponent()) return;
    runningMatch.opponentUid = battlePlayData->opponent()->uid;
    for (const BattleUser& user : battlePlayData->users()) {
        runningMatch.camps[user.uid] = user.slot;
        runningMatch.nationNames[user.uid] = user.nationName;
        runningMatch.unitRelations[user.uid] = user.unitRelations;
        if (m_step == Step::None) continue;  // after the match the player's own research counts
        // Creates the player's entry even if he has no techs, which differs from the missing entry
        // after the match.
        auto& techs = runningMatch.techs[user.uid];
        for (const BattlePlay::BattleTech& tech : user.techs) techs[tech.id] = tech.level;
    }
}

// ---- Steps

bool MultiplayManager::IsStepComplete(Step step) const {
    // A step that IsStep denies counts as incomplete, as does a match without a record.
    if (!IsStep(step) || !battlePlayData) return false;
    const auto& users = battlePlayData->users();
    const auto all = [&](auto isDone) { return std::ranges::all_of(users, isDone); };
    const bool isAnnihilation = TheBattle().isCompetitionAnnihilationMode();
    switch (step) {
        case Step::Match:
            return std::ssize(users) == playerCount;
        case Step::Pick:
            return all([&](const BattleUser& user) { return std::ssize(user.pickedUnits) == pickCount; });
        case Step::Ban:
            return all([&](const BattleUser& user) { return std::ssize(user.bannedUnitIds) == banCount; });
        case Step::Formation:
            // The one step that depends on the host alone; the opponent's formation isn't waited
            // for.
            return battlePlayData->host() && battlePlayData->host()->formation.Count() == battleUnitCount;
        case Step::Order:
            // In annihilation mode an order without gaps isn't enough: each formation must also
            // hold battleUnitCount heroes.
            return all([&](const BattleUser& user) {
                return !user.GetEmptyOrder() &&
                       (!isAnnihilation || user.formation.Count() == battleUnitCount);
            });
        case Step::Ready:
            return all(&BattleUser::readyToBattle);
        case Step::Battle:
            // Step::None is ruled out separately, so that a player without a step doesn't count as
            // having arrived in the battle.
            return all(
                [](const BattleUser& user) { return user.step >= Step::Battle && user.step != Step::None; });
        case Step::Result:
            return all([](const BattleUser& user) { return !user.pickedUnits.empty(); });
        default:
            return false;
    }
}

void MultiplayManager::SetStep(Step step) {
    // The pending mark and the techs in runningMatch depend on the step, so it is told after each
    // change.
    m_step = step;
    TellRunningMatch();
}
void MultiplayManager::GoToStep(Step step) {
    // Thrown before anything is changed, so a wrong step leaves the match as it was.
    if (step < Step::Match || step > Step::Result) throw std::out_of_range("no such step of a match");
    if (step == Step::Ready) {  // the battle begins, or begins again
        m_opponentTurnIdx = -1;
        // On the battle map runningBattle is in use and is kept; elsewhere it may still describe
        // the last battle.
        if (!LoadedSceneCheckUtil::isBattleMap()) runningBattle = {};
    }
    SetStep(step);
    // What follows is for a player entering Step::Pick, whose deck is his choice of heroes.
    // Viewers choose nothing.
    if (step != Step::Pick || isWatchingBattle() || !battlePlayData || !battlePlayData->host()) return;
    // Before PickUnits, because TellStep sends what the host's record holds at that moment.
    CompetitionBattle::SetDeck(*battlePlayData->host());
    PickUnits();
}

// Cancels the match when its record is missing, because nothing can go on without it.
bool MultiplayManager::IsRecordThere() {
    if (!isStepInvalid()) return true;
    SendCancelMatchmaking(true, false);
    return false;
}

// ---- The player's choices

// A player who was reconnected repeats earlier choices; that doesn't set the step back.
static void Reach(BattleUser& user, Step step) {
    // A player at Order who repeats his bans stays at Order, while one at None takes whatever step
    // comes first.
    if (user.step == Step::None || user.step < step) user.step = step;
}
// The common path of the player's choices: the step is noted on the host, then the choice is read
// from the record and sent under the given event and member name. The choice must therefore be in
// the record before the call. Viewers send nothing.
void MultiplayManager::TellStep(Step step, const char* event, const char* member) {
    if (!m_registered || isWatchingBattle() || !IsRecordThere()) return;
    BattleUser *const host = battlePlayData->host(), *const opponent = battlePlayData->opponent();
    // Bans are stored with the opponent, whose heroes they are about.
    const BattleUser* const told = step == Step::Ban ? opponent : host;
    // For a ban the opponent has to be known; other choices can be sent without him, with 0 as his
    // uid.
    if (!host || !told) return;
    Reach(*host, step);  // at once, because not every server sends the choice back
    RequestArguments data{{"battleKey", battlePlayData->battleKey}};
    if (step < Step::Ready) data.emplace_back("opponent", opponent ? opponent->uid : 0);
    data.emplace_back(member, told->Tell(step));
    // This is the match's current step, which may be later than the choice itself when
    // RepeatChoices sends an earlier one again.
    data.emplace_back("step", ToInt(m_step));
    data.emplace_back("didComplete", IsStepComplete(step));
    EmitSocketMessage(event, data);
}
void MultiplayManager::PickUnits() { TellStep(Step::Pick, "pickUnits", "units"); }
void MultiplayManager::SelectBan() { TellStep(Step::Ban, "selectBan", "bannedUnits"); }
void MultiplayManager::SetFormation() { TellStep(Step::Formation, "setFormation", "formation"); }
void MultiplayManager::SetOrder() { TellStep(Step::Order, "setOrder", "order"); }
void MultiplayManager::SetReady() {
    didEmitControl = false;
    // Set before TellStep, so that both the message and its didComplete already count this player
    // as ready.
    if (battlePlayData && battlePlayData->host()) battlePlayData->host()->readyToBattle = true;
    TellStep(Step::Ready, "setReady", "ready");
}
void MultiplayManager::StartBattle() {
    didEmitControl = false;
    // Also set before sending, because the message reads it from the record.
    if (battlePlayData && battlePlayData->host()) battlePlayData->host()->startBattle = true;
    TellStep(Step::Battle, "startBattle", "startBattle");
}

// Choices get lost when either player's line breaks. One that did arrive changes nothing when repeated.
void MultiplayManager::RepeatChoices() {
    // Beyond Step::Ready the battle has its heroes, and ReadStep would ignore earlier choices on
    // the other side anyway.
    if (!isMyActiveBattle() || !IsStepGTE(Step::Pick) || m_step > Step::Ready || !battlePlayData) return;
    const BattleUser *const host = battlePlayData->host(), *const opponent = battlePlayData->opponent();
    if (!host || !opponent) return;
    // An opponent past Step::Pick has moved on from the picks, so they needn't be sent again.
    // Step::None is excluded, as it says nothing about progress.
    const bool hasSeenPicks = opponent->step > Step::Pick && opponent->step != Step::None;
    if (!hasSeenPicks) PickUnits();
    // Without the first test, a match with no bans would compare 0 with 0 and send an empty ban. A
    // ban that is still incomplete isn't repeated either.
    if (banCount > 0 && std::ssize(opponent->bannedUnitIds) == banCount) SelectBan();
    // A half-filled formation stays with the player until he has placed battleUnitCount heroes;
    // the order below likewise waits until it has no gap.
    if (host->formation.Count() == battleUnitCount) SetFormation();
    if (!host->GetEmptyOrder()) SetOrder();
}

// ---- The opponent's choices

// Takes over what the opponent has chosen in a step. The player's own choices may come back, too, and
// are ignored.
void MultiplayManager::ReadStep(Step step, const JsonObject& data, const engine::Event<>& heard) {
    // Without a record this viewer has missed the match's beginning, and asks the watched player for it.
    if (isWatchingBattle() && isStepInvalid()) return RequestStep(watchingHostUid, 1);
    if (!IsRecordThere()) return;
    const auto uid = data.Get("uid", std::uint64_t{0});
    // In a ban, uid names the player whose heroes are banned and senderUid the one who bans. If
    // player 7 bans heroes of player 3, the bans go into 3's record and the step is noted for 7.
    // In other steps uid is both.
    BattleUser* const sender =
        (*battlePlayData)[step == Step::Ban ? data.Get("senderUid", std::uint64_t{0}) : uid];
    BattleUser* const user = (*battlePlayData)[uid];
    // The opponent's bans concern the host's heroes, so the host is the one expected to change
    // then. A player's own choices that come back fail this comparison; a viewer takes those of
    // both sides.
    const BattleUser* const expected =
        step == Step::Ban ? battlePlayData->host() : battlePlayData->opponent();
    // The battle holds on to the heroes with whom it was entered.
    const bool isSettled = m_step >= Step::Ready && step < Step::Ready;
    if (user && !isSettled && (isWatchingBattle() || user == expected)) {
        // The message is read into a copy which replaces the record at the end, so an exception
        // halfway doesn't leave a mixture of old and new choices.
        BattleUser changed = *user;
        if (step == Step::Pick || step == Step::Formation || step == Step::Order) changed.ReadUnits(data);
        if (step == Step::Pick) changed.ReadTechs(data);
        if (step == Step::Ban) changed.ReadBannedUnits(data);
        if (step == Step::Formation || step == Step::Order) {
            changed.ReadFormation(data);
            changed.ReadOrder(data);
        }
        if (step == Step::Ready) data.Read("readyToBattle", changed.readyToBattle);
        if (step == Step::Ready || step == Step::Battle) data.Read("startBattle", changed.startBattle);
        *user = std::move(changed);
    }
    // The step counts even when the choice itself was ignored above, and Reach never takes it
    // back.
    if (sender) Reach(*sender, step);
    // Before the event, so that its listeners find the new choices in runningMatch.
    TellRunningMatch();
    heard.Raise();
}
void MultiplayManager::OnReadySet(const JsonObject& data) {
    didEmitControl = false;
    // Sent before the message is read, so the stepComplete it carries describes the record without
    // the news in this message.
    CheckMultiplayState();
    ReadStep(Step::Ready, data, OnReadySetCallback);
}
void MultiplayManager::OnBattleStart(const JsonObject& data) {
    didEmitControl = false;
    ReadStep(Step::Battle, data, OnBattleStartCallback);
}
void MultiplayManager::OnStartBattleRequested(const JsonObject& data) {
    didEmitControl = false;
    if (!IsRecordThere()) return;
    // Answers the opponent's request by starting the battle on this side, too. A request that
    // carries any other uid, such as the player's own, is ignored; without an opponent the match
    // is cancelled.
    const BattleUser* const opponent = battlePlayData->opponent();
    if (!opponent)
        SendCancelMatchmaking(true, false);
    else if (data.Get("uid", std::uint64_t{0}) == opponent->uid)
        StartBattle();
}

bool MultiplayManager::IsBannedUnit(std::uint64_t uid, int unitId) const {
    // An unknown player or a missing record means that nothing is banned.
    const BattleUser* const user = battlePlayData ? (*battlePlayData)[uid] : nullptr;
    return user && user->IsBanned(unitId);
}

// ---- The players' connections

void MultiplayManager::CheckMultiplayState() {
    // Sends the step and whether it is complete; the server's answer is handled in
    // OnCheckMultiplayState. Viewers don't ask.
    if (!m_registered || !isMyActiveBattle() || !IsRecordThere()) return;
    EmitSocketMessage("checkMultiplayState",
                      {{"step", ToInt(m_step)}, {"stepComplete", IsStepComplete(m_step)}});
}
void MultiplayManager::OnCheckMultiplayState(const JsonObject& data) {
    using enum EnumData::MultiplayState;
    if (!IsStep(Step::Result)) MultiplayIndicator::Off(true);  // whatever waited for the opponent goes on
    // A message without a state counts as NoMatchingInfo, and its uid then tells whose absence
    // ends the match.
    const auto state = Multiplay::Told(data, "state", NoMatchingInfo);
    // The message tells who has left a match before its battle.
    const bool hasLeftHimself = data.Get("uid", std::uint64_t{0}) == Mine().info->uid;
    if (state == NoMatchingInfo && hasLeftHimself) EndMatch("알림", "너무 오래 자리를 비웠습니다.");
    if (state == NoMatchingInfo && !hasLeftHimself) SetBattleEndByOpponentDisconnected();
    if (state == InvalidBattlePlayData) {
        // On the battle map the cancelling is left out, and EndMatch alone closes the match.
        if (!LoadedSceneCheckUtil::isBattleMap()) SendCancelMatchmaking(true, false);
        EndMatch("알림", "서버와의 연결이 끊어졌습니다.");
    }
    // The state tells whose result this is, and EndByResult turns the opponent's round.
    const Result result = data.Get("data", Result::None);
    if (state == MyBattleEnd || state == OpponentBattleEnd) EndByResult(result, state == OpponentBattleEnd);
}

// Without a delay the request goes out at once. With one, a request that is already waiting stands
// for the new one, so a burst of messages in ReadStep leads to a single question.
void MultiplayManager::RequestStep(std::uint64_t hostUid, float delay) {
    if (!m_registered) return;
    if (delay <= 0)
        EmitSocketMessage("requestStep", {{"hostUid", hostUid}});
    else if (!m_stepRequest.IsRunning())
        m_stepRequest = StartRoutine(RequestStepLater(hostUid, delay));
}
engine::Routine MultiplayManager::RequestStepLater(std::uint64_t hostUid, float delay) {
    co_await engine::RealSeconds(delay);
    // The viewer may have left during the wait, so this is tested again before asking.
    if (isWatchingBattle()) RequestStep(hostUid);
}
void MultiplayManager::OnStepRequested(const JsonObject& data) {
    if (!m_registered) return;
    // m_step stays at Battle when the battle has ended here, so whoever asks is told Result
    // instead.
    const bool isOver = m_step == Step::Battle && runningBattle.isEndBattle;
    const Step step = isOver ? Step::Result : m_step;
    json::object info{{"step", ToInt(step)}};
    if (step >= Step::Pick && step <= Step::Battle && battlePlayData)
        info["battleKey"] = battlePlayData->battleKey;
    // Sent for the steps from Ban to Order, so that the one who asks can join the running
    // countdown.
    if (step >= Step::Ban && step <= Step::Order) info["remainingTime"] = DraftClock::remainingTime();
    EmitSocketMessage("responseStep",
                      {{"targetUid", data.Get("targetUid", std::uint64_t{0})}, {"stepInfo", ToJson(info)}});
}
void MultiplayManager::OnStepResponsed(const JsonObject& data) {
    // A message without a step is passed on as Step::None. Those who don't watch ignore the
    // answer.
    if (isWatchingBattle()) OnStepResponsedCallback.Raise(data.Get("step", Step::None), data);
}

void MultiplayManager::SetState(UserState state) {
    // Like the two methods below, this drops the message when the player isn't registered; nothing
    // is kept to be sent later.
    if (m_registered) EmitSocketMessage("setState", {{"state", ToInt(state)}});
}
void MultiplayManager::UpdateTierPoint(int point, int tierGrade) {
    if (m_registered) EmitSocketMessage("updateTierPoint", {{"point", point}, {"tierGrade", tierGrade}});
}
void MultiplayManager::RequestRoomInfo(std::uint64_t uid) {
    if (m_registered) EmitSocketMessage("roomInfo", {{"uid", uid}});
}

bool MultiplayManager::isOpponentOnBattle() const {
    const BattleUser* const opponent = battlePlayData ? battlePlayData->opponent() : nullptr;
    return opponent && opponent->multiplayUserState == UserState::Battle;
}
bool MultiplayManager::isOpponentDisconnected() const {
    const BattleUser* const opponent = battlePlayData ? battlePlayData->opponent() : nullptr;
    // A missing opponent counts as disconnected here, whereas isOpponentOnBattle answers false for
    // him.
    return !opponent || opponent->multiplayUserState == UserState::Unstable ||
           opponent->multiplayUserState == UserState::Offline;
}

bool MultiplayManager::hasOpponentLeft() const {
    const BattleUser* const opponent = battlePlayData ? battlePlayData->opponent() : nullptr;
    // Limited to the player's own match, so a viewer never gets true from this.
    return isMyActiveBattle() && opponent && opponent->hasLeft;
}
bool MultiplayManager::isBusy() const {
    // A search, a match from its first step on, and either of the two waiting popups each keep the
    // player busy.
    return m_search || IsStepGTE(Step::Match) || PopupMatchMaking::isAlive() ||
           PopupCompetitionFriendlyAwait::isAlive();
}

void MultiplayManager::OnMultiplayRoomStateChanged(const JsonObject& data) {
    const auto uid = data.Get("uid", std::uint64_t{0});
    const UserState state = data.Get("state", UserState::Offline);
    BattleUser* const user = battlePlayData ? (*battlePlayData)[uid] : nullptr;
    // Kept even when the uid belongs to neither player, so the count is known before there is a
    // record.
    lastMemberCnt = data.Get("memberCnt", 0);
    // Compares the stored state with the new one, so it has to be worked out before the state is
    // overwritten below. The notice appears on the change from Battle to Unstable or Offline;
    // going from Unstable to Offline doesn't repeat it.
    const bool hasGone = user && user->multiplayUserState == UserState::Battle &&
                         (state == UserState::Unstable || state == UserState::Offline);
    if (hasGone && user == battlePlayData->opponent() && isMyActiveBattle() &&
        LoadedSceneCheckUtil::isBattleMap() && !runningBattle.isEndBattle)
        PanelPopupCenterText::Show("상대방의 연결이 끊어졌습니다.\n곧 돌아올 수 있습니다.", 3);
    // Also needs the old value: the notice is shown the first time the server says that the
    // opponent has left, not with each later message.
    const bool willLeave = user && !user->hasLeft && data.Get("hasLeft", false);
    if (willLeave && user == battlePlayData->opponent() && isMyActiveBattle() &&
        LoadedSceneCheckUtil::isBattleMap() && !runningBattle.isEndBattle)
        PanelPopupCenterText::Show("상대방이 전투를 떠났습니다.\n이제 퇴각해도 승리합니다.", 4);
    if (user) {
        user->multiplayUserState = state;
        user->memberCnt = lastMemberCnt;
        user->hasLeft = data.Get("hasLeft", false);
    }
    // From here on it is about the opponent in the player's own match. Offline ends the match
    // during its preparation, any state but Unstable means that he is back, and Unstable shows the
    // waiting popup in the competition scene.
    if (user && user == battlePlayData->opponent() && IsStepGTE(Step::Pick) && isMyActiveBattle()) {
        if (state == UserState::Offline) {
            // Once the order is complete, an opponent's absence is left to the battle.
            if (m_step < Step::Order || (m_step == Step::Order && !IsStepComplete(Step::Order)))
                SetBattleEndByOpponentDisconnected();
        } else if (state != UserState::Unstable) {
            MultiplayUserStatusPopup::Off();
            // exchange clears the mark while reading it, so the choices are repeated once for each
            // absence and not with every change of state.
            if (std::exchange(m_mayOpponentMiss, false)) RepeatChoices();
        } else if (LoadedSceneCheckUtil::isCompetitionScene()) {
            MultiplayUserStatusPopup::On("");
        }
        // Remembers that messages may be lost from now on. It reads the state stored above, so it
        // holds for Unstable and Offline alike.
        if (isOpponentDisconnected()) m_mayOpponentMiss = true;
    }
    // Raised for unknown players, too, because listeners may follow people outside this match.
    OnMultiplayUserStateChanged.Raise(uid, state);
}
