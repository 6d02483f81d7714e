/*
 * Takes the player from the search for an opponent to the first decision before the battle. A
 * search begins in StartMatchmaking, while a match that is already known enters through
 * ShowMatched; both paths meet in UpdateOpponentInfo, which shows the two players and starts GoOn.
 * The server's answers arrive through callbacks of Match(), and m_isFound and m_isCanceling decide
 * what a late one may still do. The callbacks have to be added before the request for a match goes
 * out.
 */
#include "pvp/competition/popup_match_making.h"

#include "core/battle/scene_data_pipe.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/looks/vibrations_lib.h"
#include "engine/application.h"
#include "player/contests/user_competition_stats.h"
#include "player/goods/user_time_boxes.h"
#include "player/my_user_data.h"
#include "player/own_nation_name.h"
#include "player/user_info.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/panel_competition_lobby.h"
#include "pvp/competition/popup_draft.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(PopupMatchMaking)

using Multiplay::Step;

void PopupMatchMaking::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("CancelMatchmaking", &PopupMatchMaking::CancelMatchmaking);
}

// Closes the former popup first, so s_open refers to one popup at a time. Returns null if the
// prefab gives no popup, which both callers check.
PopupMatchMaking* PopupMatchMaking::Create() {
    Close();
    s_open = Util::InstantiateOnUIRoot<PopupMatchMaking>(PrefabsLib::matchmakingPopup());
    if (!s_open) return nullptr;
    // Added here and not in StartMatchmaking, because a popup opened by ShowMatched has to close
    // on a cancellation, too.
    Match().OnMatchmakingCanceledCallback.Add({s_open.get(), &PopupMatchMaking::OnCanceled});
    s_open->DepthGrade = DepthManager::Grade::Urgent5th;
    s_open->ShowPanel();
    return s_open;
}
void PopupMatchMaking::Show() {
    if (PopupMatchMaking* const popup = Create()) popup->StartMatchmaking();
}
void PopupMatchMaking::ShowMatched() {
    if (PopupMatchMaking* const popup = Create()) popup->UpdateOpponentInfo();
}
void PopupMatchMaking::Close() {
    if (s_open) s_open->ClosePanel();
    s_open = nullptr;
}

// ---- The search

void PopupMatchMaking::StartMatchmaking() {
    // Without a connection and a registration no search could be requested, so the popup closes
    // before it adds a timer or the callbacks of the search.
    if (!Match().isConnected() || !Match().registered()) return TellLostConnection();
    Match().OnMatchedCallback.Add({this, &PopupMatchMaking::OnMatchedCallback});
    Match().OnUserRegisteredCallback.Add({this, &PopupMatchMaking::SearchAgain});
    Match().OnDisconnectedCallback.Add({this, &PopupMatchMaking::OnDisconnected});
    Match().OnCheckMatchmakingCallback.Add({this, &PopupMatchMaking::OnCheckMatchmakingCallback});
    // The first request takes the same path as a repeated one; both flags are still false here, so
    // it goes out.
    SearchAgain();
    const UserTimeBoxes& boxes = *Mine().userTimeBoxes;
    // Shown as soon as the boxes reach the number of slots: with 4 slots at 4 boxes, but not at 3.
    Util::SetObjectVisible(object().Find("BoxesFull"), boxes.GetNormalBoxCount() >= boxes.normalSlotCount());
    Util::SetUILabel(object().Find("Time"), "00:00");
    Util::SetUILabel(object().Find("Range"), "적절한 범위에서 상대를 찾는 중입니다.");
    CentralTimer::instance().AddTimer(CentralTimer::SEC, {this, &PopupMatchMaking::UpdateTime});
}
// A device that has changed its network is registered anew, and the server has dropped its search.
void PopupMatchMaking::SearchAgain() {
    const CompetitionManager& competition = Competition();
    // A new registration must not start another search once an opponent is found or while a
    // cancellation awaits its answer.
    if (!m_isFound && !m_isCanceling)
        Match().RequestMatchmaking(competition.competitionId(), competition.mmr, competition.point,
                                   competition.streak, competition.tierGrade);
}
// The timer holds a callback to this popup and must not outlive it. HasInstance is asked first
// because the timer itself may already be gone.
void PopupMatchMaking::OnDestroyed() {
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &PopupMatchMaking::UpdateTime});
}

// Runs once a second, so m_seconds is the length of the search: 75 is shown as 01:15. The first
// text about the range stays up to 40 seconds, the next one shows from 41, the third from 71 and
// the last from 101.
void PopupMatchMaking::UpdateTime() {
    constexpr int wide = 40, widest = 70, vain = 100;
    ++m_seconds;
    Util::SetUILabel(object().Find("Time"), {"{0:00}:{1:00}", m_seconds / 60, m_seconds % 60});
    if (m_isFound) return;
    if (m_seconds > wide)
        Util::SetUILabel(object().Find("Range"), m_seconds > vain ? "지금은 다른 상대가 없는 것 같습니다."
                                                 : m_seconds > widest
                                                     ? "매우 넓은 범위에서 상대를 찾는 중입니다."
                                                     : "더 넓은 범위에서 상대를 찾는 중입니다.");
    if (!Competition().CanMatchBattle()) {
        // The timer goes first: while the server's answer is awaited the popup stays open, and the
        // next tick would cancel and show the message again.
        CentralTimer::instance().RemoveTimer({this, &PopupMatchMaking::UpdateTime});
        CancelMatchmaking();
        PanelPopup1BtnConfirm::ShowPopup("정산 시간", "현재 정산 중입니다.\n등급전 출진이 취소됩니다.");
    } else if (m_seconds % 60 == 0 && m_seconds / 60 >= ClientConst::CompetitionMatchmakingCheckMin) {
        // Reached on full minutes only, from the configured minute on; a value of 3 would mean
        // 180, 240, 300 seconds. The answer comes to OnCheckMatchmakingCallback.
        Match().CheckMatchmaking();
    }
}

void PopupMatchMaking::CancelMatchmaking() {
    if (m_isFound) return;
    // Set before the request, so that SearchAgain stays quiet and OnCanceled doesn't report what
    // the player did himself.
    m_isCanceling = true;
    Match().SendCancelMatchmaking(false, false);  // the popup closes when the server has confirmed it
    // An unregistered client can't count on the server's answer, so it resets the step and closes
    // by itself.
    if (Match().registered()) return;
    Match().InitBattleStep();
    ClosePanel();
}
// The server ends a search that it can't begin, too.
void PopupMatchMaking::OnCanceled() {
    // The message is for a search that ended without the player's doing. After a match was found,
    // GoOn and OnApplicationPause show their own messages.
    if (!m_isCanceling && !m_isFound) PanelPopupCenterText::Show("매칭이 취소되었습니다.", 3);
    ClosePanel();
}
// A match that has been found outlasts a short gap in the line: leaving it now would be punished.
void PopupMatchMaking::OnDisconnected() {
    if (!m_isFound) TellLostConnection();
}
void PopupMatchMaking::TellLostConnection() {
    Match().InitBattleStep();
    ClosePanel();
    // The function captures nothing, since this popup is closed by the time the player confirms.
    // The lobby may be gone by then, too, hence the check.
    PanelPopup1BtnConfirm::ShowPopup("알림", "경쟁전 서버에 재접속합니다.", {.onConfirm = [] {
                                         if (auto* const lobby = PanelCompetitionLobby::instance())
                                             lobby->OnMatchCanceled();
                                     }});
}
void PopupMatchMaking::OnCheckMatchmakingCallback(bool isRunning) {
    // An answer that comes after the opponent was found says nothing about the match, so it is
    // ignored.
    if (isRunning || m_isFound) return;
    Match().SendCancelMatchmaking(true, false);
    TellLostConnection();
}
void PopupMatchMaking::OnApplicationPause(bool paused) {
    if (!paused) return;
    // Both values are read before anything is canceled, because CancelMatchmaking may reset the
    // step, and the text below has to fit the state before that.
    const bool hasBegun = Match().IsStepGTE(Step::Pick), isFree = Match().isFriendly();
    hasBegun ? Match().SendCancelMatchmaking(true, !isFree) : CancelMatchmaking();
    PanelPopup1BtnConfirm::ShowPopup(
        "알림", !hasBegun ? "상대 찾기가 취소되었습니다."
                : isFree  ? "매칭이 취소되었습니다."
                          : "대전이 시작 직전에 취소되었습니다.\n일정 시간 다시 상대를 찾을 수 없습니다.");
}

// ---- The opponent

void PopupMatchMaking::OnMatchedCallback() {
    VibrationsLib::Vibrate();
    UpdateOpponentInfo();
}
// faceUnitId 0 shows a shadow, for an opponent who stays unknown.
static void ShowPlayer(const engine::Object& place, int faceUnitId, int skinItemId,
                       const LocalizedText& name) {
    Util::SetUITexture(place.Find("Face"), faceUnitId == 0 ? SpritesLib::GetFaceWithName("Face_Shadow2")
                                                           : SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(
                                                                 faceUnitId, skinItemId));
    Util::SetUILabel(place.Find("Name"), name);
}
void PopupMatchMaking::UpdateOpponentInfo() {
    // Set first: from here on the search can be neither canceled nor repeated, and a lost
    // connection no longer closes the popup.
    m_isFound = true;
    for (const char* const part : {"Cancel", "Time", "Range", "BoxesFull"})
        Util::SetObjectVisible(object().Find(part), false);
    engine::Object* const found = object().Find("Found");
    Util::SetObjectVisible(found, true);
    const BattlePlay::BattleUser* const opponent = Match().battlePlayData->opponent();
    // The test for a missing opponent comes first, so the branch that reads his face and name is
    // reached only when he exists.
    const bool isHidden = !opponent || (Match().isNormalBattle() && Mine().competitionStats->isPublicTier());
    const UserInfo& me = *Mine().info;
    if (found) {
        ShowPlayer(*found->Find("Own"), me.VisibleFaceUnitID(), me.SkinItemID, {"{0}", OwnNationName()});
        if (isHidden)
            ShowPlayer(*found->Find("Opponent"), 0, 0, "상대를 찾았습니다.");
        else
            ShowPlayer(*found->Find("Opponent"), opponent->faceUnitID, opponent->skinItemID,
                       {"{0}", text::AsWritten(opponent->nationName)});
    }
    // Has to precede GoOn, which waits for this step to be complete. It also makes
    // OnApplicationPause treat the match as begun.
    Match().GoToStep(Step::Pick);
    engine::Object* const chat = UIComponents::instance().Item("Chat");
    if (chat && chat->IsActiveSelf()) chat->Get<ZorvikUIModalPopup>()->ClosePanel();
    StartRoutine(GoOn());
}
// Goes on to the bans once both players' heroes are known. If the opponent's don't come in time, he has left;
// only the time counts in which this client would have heard of them.
engine::Routine PopupMatchMaking::GoOn() {
    // Waiting starts at 2 seconds and grows by 0.5 for each pause that ends with the client
    // registered. At 12 it still waits, at 12.5 it gives up; 4 seconds without registration move
    // that to 16.5.
    constexpr float patience = 12, begin = 2, pause = 0.5f;
    const bool isBrawl = TheBattle().isCompetitionBrawlMode();
    co_await engine::RealSeconds(begin);
    for (float waited = begin; !Match().IsStepComplete(Step::Pick);) {
        // Asked before the patience, so a match that has already ended is not canceled once more.
        if (Match().isStepInvalid())
            co_return ClosePanel();  // the match has ended, and the player is being told
        if (waited > patience) {
            Match().SendCancelMatchmaking(true, false);
            if (isBrawl)
                PanelPopup1BtnConfirm::ShowPopup("알림", "매칭이 취소되었습니다.");
            else
                PanelPopupCenterText::Show("매칭이 취소되었습니다.", 3);
            co_return ClosePanel();
        }
        co_await engine::RealSeconds(pause);
        if (Match().registered()) waited += pause;
    }
    // A brawl has no bans and goes straight to the order of turns, with 0 because no formation
    // came before it that could have left time over.
    if (isBrawl)
        PopupCompetitionOrderSelect::Show(0);
    else
        PopupCompetitionBan::Show();
    ClosePanel();
}
