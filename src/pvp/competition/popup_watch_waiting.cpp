/*
 * Follows a watched player outside a battle until the viewer can join one or the watching ends.
 * PopupWatchWaiting shows that player's state and asks for the step of the match; a reply from Ban
 * to Battle with a battle key loads the watched battle. PopupWatchPreBattle redraws both players'
 * choices as they arrive, then loads the battle, leaves, or goes back to the waiting popup. Both
 * read what they show from Match(), send their questions with AskForStep and get the replies in
 * OnStepResponsed, so their handlers are added before the first question.
 */
#include "pvp/competition/popup_watch_waiting.h"

#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "engine/drawing/text.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/draft_clock.h"
#include "pvp/competition/friendly_matching_room.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(LabelWatchMemeberCount)
COMPONENT(PopupWatchWaiting)
COMPONENT(PopupWatchPreBattle)

using BattlePlay::BattleUser;
using EnumData::MultiplayUserState;
using Multiplay::Step;

// ---- The number of watchers

void LabelWatchMemeberCount::SetHostUid(std::uint64_t uid) {
    // Set before the request because the handler compares the uid of each event with it. Removing
    // the handler before adding it keeps a single registration when the label is given another
    // player.
    m_hostUid = uid;
    auto& changed = Match().OnMultiplayUserStateChanged;
    changed.Remove({this, &LabelWatchMemeberCount::OnMultiplayUserStateChanged});
    changed.Add({this, &LabelWatchMemeberCount::OnMultiplayUserStateChanged});
    Match().RequestRoomInfo(uid);
}
void LabelWatchMemeberCount::OnMultiplayUserStateChanged(std::uint64_t uid, MultiplayUserState) {
    // The event doesn't carry the number of watchers. It is read from lastMemberCnt, and only on
    // events about this label's player.
    if (uid == m_hostUid) Util::SetUILabel(&object(), Util::Commify(Match().lastMemberCnt));
}

void LabelWatchMemeberCount::SetFriendlyMatchingRoomId(const std::string& roomId) {
    auto& updated = Match().OnFriendlyMatchingRoomUpdatedCallback;
    updated.Remove({this, &LabelWatchMemeberCount::OnFriendlyMatchingRoomUpdated});
    updated.Add({this, &LabelWatchMemeberCount::OnFriendlyMatchingRoomUpdated});
    Match().RequestFriendlyMatchingRoomInfo(roomId);
}
void LabelWatchMemeberCount::OnFriendlyMatchingRoomUpdated(std::shared_ptr<FriendlyMatchingRoom> room) {
    // Counts the members whose isPlayer is false: with two players and five others in the room,
    // the label shows 5. The room is compared with the one that Competition() names, not with the
    // id given to SetFriendlyMatchingRoomId, so both must be the same room for the label to
    // change.
    if (room && room->roomId == Competition().friendlyMatchingRoomId())
        Util::SetUILabel(&object(), Util::Commify(std::ranges::count(room->members, false,
                                                                     &FriendlyMatchingRoomMember::isPlayer)));
}

// ---- Waiting for an opponent

void PopupWatchWaiting::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    // The operation "LeaveWatch" is bound to OnBtnLeave, which calls LeaveWatchByHand. The method
    // LeaveWatch is for the cases in which the popup itself ends the watching.
    type.Operation("LeaveWatch", &PopupWatchWaiting::OnBtnLeave);
}
// The popup opened last, kept here so that the static Show and Close can reach it.
static engine::Ref<PopupWatchWaiting> waiting;
void PopupWatchWaiting::Show(MultiplayUserState state) {
    Close();
    waiting = Util::InstantiateOnUIRoot<PopupWatchWaiting>(PrefabsLib::watchWatingPopup());
    // If the popup can't be created, the watching ends instead of going on with nothing on the
    // screen to follow it.
    if (!waiting) return Match().LeaveWatch();
    waiting->DepthGrade = DepthManager::Grade::Urgent5th;
    waiting->ShowPanel();
    waiting->ShowState(state);
}
void PopupWatchWaiting::Close() {
    if (waiting) waiting->ClosePanel();
}
void PopupWatchWaiting::ShowPanelImpl() {
    Util::SetUILabel(object().Find("Host"),
                     Match().isFriendly() ? LocalizedText("친선전을 관전 하고 있습니다.")
                                          : LocalizedText("{0} 님을 관전 하고 있습니다.",
                                                          text::AsWritten(Match().watchingHostNationName)));
    // These handlers come before AskForStep so that its reply finds OnStepResponsed registered.
    Match().OnMultiplayUserStateChanged.Add({this, &PopupWatchWaiting::OnStateChanged});
    Match().OnWatchFinishedCallback.Add({this, &PopupWatchWaiting::ClosePanel});
    Match().OnStepResponsedCallback.Add({this, &PopupWatchWaiting::OnStepResponsed});
    Match().OnUserRegisteredCallback.Add({this, &PopupWatchWaiting::AskForStep});
    AskForStep();
}
void PopupWatchWaiting::ShowState(MultiplayUserState state) {
    // Kept as well as shown, because OnStepResponsed decides by it whether a reply counts.
    m_state = state;
    constexpr std::pair<MultiplayUserState, const char*> states[] = {
        {MultiplayUserState::Online, "현재 대기 중입니다."},
        {MultiplayUserState::Offline, ""},
        {MultiplayUserState::Matching, "현재 상대를 찾는 중입니다."},
        {MultiplayUserState::Battle, "현재 전투 진행 중입니다."},
        {MultiplayUserState::Watching, "현재 관전 중입니다."},
        {MultiplayUserState::Replay, "현재 복기 중입니다."},
        {MultiplayUserState::FriendlyWaiting, "현재 친선전 준비 중입니다."}};
    // A state that isn't in the table leaves the label's former text, though m_state has changed.
    for (const auto& [each, text] : states)
        if (each == state) Util::SetUILabel(object().Find("State"), text);
}
void PopupWatchWaiting::OnStateChanged(std::uint64_t uid, MultiplayUserState state) {
    if (uid != Match().watchingHostUid) return;
    ShowState(state);
    // The state event has no battle key, so the battle can't be loaded from here. The step is
    // asked for, and OnStepResponsed loads the battle from the reply.
    if (state == MultiplayUserState::Battle) AskForStep();
    if (state == MultiplayUserState::Offline) LeaveWatch();
}
void PopupWatchWaiting::AskForStep() { Match().RequestStep(Match().watchingHostUid); }
// The match server tells viewers when there is an opponent. In case the message was missed, the watched
// player is asked, too, whose client may need some seconds to get there.
void PopupWatchWaiting::OnStepResponsed(Step step, const JsonObject& info) {
    constexpr int mostOfFriends = 3, most = 5;
    // While the watched player watches or replays another match, a reply neither loads a battle
    // nor uses up a retry.
    if (m_state == MultiplayUserState::Watching || m_state == MultiplayUserState::Replay) return;
    if (const std::string key = info.Get("battleKey", ""); step >= Step::Ban && step <= Step::Battle) {
        if (!key.empty()) Match().LoadWatchedBattle(key);
    } else if (step == Step::Pick || (step == Step::Match && Match().isFriendly())) {
        // Counts the repeated questions of this popup, with one counter for both steps. At Pick,
        // five replies each lead to a new question and the sixth leaves; at Match in a friendly
        // match, three do and the fourth leaves.
        if (m_retries++ < (step == Step::Pick ? most : mostOfFriends))
            Match().RequestStep(Match().watchingHostUid, 1);
        else
            LeaveWatch();
    }
}
void PopupWatchWaiting::LeaveWatch() { Match().LeaveWatch(); }
void PopupWatchWaiting::OnBtnLeave() { Match().LeaveWatchByHand(); }

// ---- The players' choices

void PopupWatchPreBattle::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("LeaveWatch", &PopupWatchPreBattle::OnBtnLeave);
}
static engine::Ref<PopupWatchPreBattle> preBattle;
void PopupWatchPreBattle::Show() {
    if (preBattle) preBattle->ClosePanel();
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupWatchPreBattle>(PrefabsLib::watchReplayPreBattlePopup());
    if (!popup) return Match().LeaveWatch();
    preBattle = popup;
    popup->DepthGrade = DepthManager::Grade::Urgent5th;
    popup->ShowPanel();
}
void PopupWatchPreBattle::ShowPanelImpl() {
    // These events have no arguments, so one handler serves them all: UpdateUI redraws everything
    // from battlePlayData, whichever choice was made.
    for (engine::Event<>* const event :
         {&Match().OnUnitsPickedCallback, &Match().OnBanSelectedCallback, &Match().OnFormationSetCallback,
          &Match().OnOrderSetCallback, &Match().OnReadySetCallback})
        event->Add({this, &PopupWatchPreBattle::UpdateUI});
    Match().OnBattleStartCallback.Add({this, &PopupWatchPreBattle::OnBattleStart});
    Match().OnMatchmakingCanceledCallback.Add({this, &PopupWatchPreBattle::OnMatchmakingCanceled});
    Match().OnWatchFinishedCallback.Add({this, &PopupWatchPreBattle::ClosePanel});
    Match().OnStepResponsedCallback.Add({this, &PopupWatchPreBattle::OnStepResponsed});
    Match().OnUserRegisteredCallback.Add({this, &PopupWatchPreBattle::AskForStep});
    if (auto* const count = object().GetInChildren<LabelWatchMemeberCount>(true)) {
        if (Match().isFriendly())
            count->SetFriendlyMatchingRoomId(Competition().friendlyMatchingRoomId());
        else
            count->SetHostUid(Match().watchingHostUid);
    }
    // Shows the choices made before the popup opened, for which no event will come.
    UpdateUI();
}

void PopupWatchPreBattle::UpdateUI() {
    // Leaves before battlePlayData is used below; the step isn't asked for either in this case.
    if (Match().isStepInvalid()) return;
    const auto& users = Match().battlePlayData->users();
    const bool isBrawl = TheBattle().isCompetitionBrawlMode();
    const auto haveAll = [&](auto hasDecided) { return std::ranges::all_of(users, hasDecided); };
    // True once both players have all their bans. With a banCount of 2, bans of 2 and 1 keep every
    // unit unmarked, so the first player's bans aren't given away early.
    const bool areBanned =
        haveAll([](const BattleUser& user) { return std::ssize(user.bannedUnitIds) >= Match().banCount; });
    // A player has finished the order when GetEmptyOrder finds no free place.
    const bool areOrdered = haveAll([](const BattleUser& user) { return !user.GetEmptyOrder(); });
    const auto show = [&](const char* place, const BattleUser& player) {
        Util::SetUILabel(object().Find(std::string(place) + "Name"),
                         {"{0}", text::AsWritten(player.nationName)});
        for (const auto& unit : ShowUnits(place, player))
            unit->SetBanned(areBanned && player.IsBanned(unit->unitId()));
    };
    show("Own", *Match().battlePlayData->host());
    show("Opponents", *Match().battlePlayData->opponent());
    // UpdateUI runs again on later events, so the flag lets ShowTurns start only once. It is set
    // only when areOrdered holds, as the exchange isn't evaluated before that.
    if (areOrdered && !std::exchange(m_areTurnsShown, true)) StartRoutine(ShowTurns());
    // The player who is further behind decides the text. If one is at Ban and the other still at
    // Pick, the minimum is Pick and the text is about choosing bans. In brawl mode the ban and
    // formation texts are skipped, so the same step gives the text about the order.
    const Step step = std::ranges::min(users, {}, &BattleUser::step).step;
    Say(step < Step::Pick                    ? "출진할 부대를 고르고 있습니다."
        : step < Step::Ban && !isBrawl       ? "출진 금지할 부대를 선택하고 있습니다."
        : step < Step::Formation && !isBrawl ? "출진 부대를 배치하고 있습니다."
        : step < Step::Order                 ? "각 부대의 순서를 정하고 있습니다."
                                             : "곧 전투가 시작됩니다.");
    // Each redraw asks again, so that the clock follows the new step. The reply doesn't call
    // UpdateUI, so this makes no loop.
    AskForStep();
}
void PopupWatchPreBattle::AskForStep() { Match().RequestStep(Match().watchingHostUid); }
// Shows the time that the watched player has for the step. If the message about the begin or the end of the
// battle was missed, the viewer joins the battle or leaves.
void PopupWatchPreBattle::OnStepResponsed(Step step, const JsonObject& info) {
    if (step == Step::Battle) return OnBattleStart();
    if (step >= Step::Result) return LeaveWatch();
    // A missing time counts as 0, which hides the clock. The clock gets Step::None and an empty
    // callback because it only displays here: when it runs out, nothing is decided for the viewer.
    const int remainingTime = info.Get("remainingTime", 0);
    auto* const clock = object().GetInChildren<DraftClock>(true);
    if (!clock) return;
    clock->object().SetActive(remainingTime > 0);
    clock->Begin(Step::None, static_cast<float>(remainingTime), [] {});
}
void PopupWatchPreBattle::LeaveWatch() { Match().LeaveWatch(); }
void PopupWatchPreBattle::OnBtnLeave() { Match().LeaveWatchByHand(); }
void PopupWatchPreBattle::OnBattleStart() {
    // Reached from the start event and from a step reply of Battle. Without battlePlayData there
    // is no key to load with, and the popup just closes.
    if (Match().battlePlayData) Match().LoadWatchedBattle(Match().battlePlayData->battleKey);
    ClosePanel();
}
// The viewer waits with the watched player for the next opponent.
void PopupWatchPreBattle::OnMatchmakingCanceled() {
    ClosePanel();
    // Only a match that isn't friendly leads back to the waiting popup. Online gives it the idle
    // text until an event reports another state of the watched player.
    if (Match().isFriendly())
        Match().LeaveWatch();
    else
        PopupWatchWaiting::Show(MultiplayUserState::Online);
}
