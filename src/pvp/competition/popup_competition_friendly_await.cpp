/*
 * Keeps the waiting room's popup in step with the match server. The room copy belongs to
 * Competition() rather than to the popup, and it may be missing until the server has answered, so
 * the code reaches it through RoomInfo() and me() at the moment of use. The player's actions check
 * that copy, send a message and leave the copy as it is. Server data comes back either as a whole
 * room, which replaces the copy in OnRoomUpdated, or as a small message, which a handler from the
 * messages table applies to it. Both ways end in UpdateUI, which draws the popup from the copy.
 */
#include "pvp/competition/popup_competition_friendly_await.h"

#include "battle/deck/battle_deck.h"
#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "engine/device/device.h"
#include "engine/widgets/grid.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_groups.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/friendly_match_popups.h"
#include "pvp/competition/friendly_matching_room.h"
#include "pvp/competition/panel_competition_lobby.h"
#include "pvp/competition/popup_match_making.h"
#include "pvp/competition/ui_friendly_battle_setting.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/voice/match_voices.h"
#include "script/event_scenario.h"
#include "social/chat/chatting.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_sub_menu_buttons.h"
#include "ui/popups/popup_text_input.h"
#include "ui/profile/popup_user_info.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(PopupCompetitionFriendlyAwait)

using Member = FriendlyMatchingRoomMember;
using PlayerState = Member::PlayerState;
using Slot = Member::MemberSlot;

static std::uint64_t MyUid() { return Mine().info->uid; }
// A message that names nobody gives 0, which stands for "no user" in m_uidToInvite and
// AskWhomToInvite, too.
static std::uint64_t UidOf(const JsonObject& message) { return message.Get("uid", std::uint64_t{0}); }
// The pointer doesn't own the room. OnRoomUpdated puts another room in its place, so fetch it anew
// instead of keeping it across a callback or a wait.
FriendlyMatchingRoom* RoomInfo() { return Competition().friendlyMatchingRoom.get(); }
// Takes the id from Competition() and not from the room, so that it works without a copy of the
// room.
void RequestRoom() { Match().RequestFriendlyMatchingRoomInfo(Competition().friendlyMatchingRoomId()); }

void PopupCompetitionFriendlyAwait::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Ready", &PopupCompetitionFriendlyAwait::Ready);
    type.Operation("StartBattle", &PopupCompetitionFriendlyAwait::StartBattle);
    type.Operation("MoveToWatchingSlot", &PopupCompetitionFriendlyAwait::MoveToWatchingSlot);
    type.Operation("MoveToBattleSlot", &PopupCompetitionFriendlyAwait::MoveToBattleSlot);
    type.Operation("Invite", &PopupCompetitionFriendlyAwait::Invite);
    type.Operation("CopyCode", &PopupCompetitionFriendlyAwait::CopyCode);
    type.Operation("LeaveFriendlyMatchingRoom", &PopupCompetitionFriendlyAwait::LeaveFriendlyMatchingRoom);
    type.Operation("SelectPlayer1", &PopupCompetitionFriendlyAwait::SelectPlayer1);
    type.Operation("SelectPlayer2", &PopupCompetitionFriendlyAwait::SelectPlayer2);
}

// ---- Opening

PopupCompetitionFriendlyAwait* PopupCompetitionFriendlyAwait::Create() {
    // One popup at a time: the callbacks of two would both answer the same server messages. The
    // result is null if the prefab gives no popup, and both callers then stop before they have
    // changed any state of the match.
    if (s_open) s_open->ClosePanel();
    s_open = Util::InstantiateOnUIRoot<PopupCompetitionFriendlyAwait>(PrefabsLib::competitionFriendly());
    return s_open;
}
void PopupCompetitionFriendlyAwait::Show(std::uint64_t uidToInvite) {
    PopupCompetitionFriendlyAwait* const popup = Create();
    if (!popup) return;
    // Kept until OnRoomCreated, because an invitation needs the id of a room that doesn't exist
    // yet.
    popup->m_uidToInvite = uidToInvite;
    Competition().InitFriendlyMatchPickUnits();
    // The panel comes before the request, so that ShowPanelImpl has registered the callbacks when
    // the server answers.
    popup->ShowPanel();
    Match().CreateFriendlyMatchingRoom(Competition().friendlyMatchId());
}
void PopupCompetitionFriendlyAwait::ShowJoin(Room room, bool fromBattle) {
    PopupCompetitionFriendlyAwait* const popup = Create();
    if (!popup) return;
    Match().InitFriendlyBattlePlayData(room->battleId);
    // The room is stored before the panel is shown, because the first UpdateUI already draws from
    // it.
    Competition().friendlyMatchingRoom = room;
    Competition().ChangeFriendlyMap(room->battleId);
    popup->ShowPanel();
    popup->setting()->ApplyFairRule();
    // After a battle the match manager gets the id of the room to come back to. Otherwise the room
    // that was passed in is shown for the moment, while a fresh one is asked for.
    if (fromBattle)
        Match().SetComeBackToLobbyOnFriendlyMatching(room->roomId);
    else
        RequestRoom();
    MatchVoices::JoinFriends();
}

void PopupCompetitionFriendlyAwait::InviteUser(std::uint64_t uid, DepthManager::Grade depth) {
    // Does nothing, and says nothing, while the player is in some step of a match already.
    if (!Match().isMyActiveBattle() || Match().step() != Multiplay::Step::None) return;
    // A player who has declined lately can't be asked again at once. The popup then counts down
    // the time that is left instead of sending anything.
    if (!Match().CheckDeniedInvitingTime(uid)) {
        auto* const popup = PanelPopup2Buttons::CreateInstance();
        if (!popup) return;
        popup->DepthGrade = depth;
        popup->SetTitle("초대 불가");
        popup->SetConfirm("확인");
        popup->SetRemainedTime(Match().GetAbledInvitingTime(uid),
                               "대상 국가가 친선전 초대를 거절하여 잠시 동안 다시 초대할 수 없습니다.");
        popup->ShowPanel();
    } else if (RoomInfo()) {
        // With a room at hand the invitation goes out directly. The branch below needs a room
        // first, and sends it from OnRoomCreated.
        Match().InviteFriendlyMatch(RoomInfo()->roomId, uid);
    } else {
        // The profile and the chat, from which a player may be invited, would otherwise stay open
        // together with the new waiting room.
        PopupUserInfo::Close();
        if (Chatting::IsOpen())
            UIComponents::instance().Item("Chat")->Get<ZorvikUIModalPopup>()->ClosePanel();
        Competition().BeginFriendlyMatch();
        Show(uid);
    }
}

void PopupCompetitionFriendlyAwait::ShowPanelImpl() {
    // These callbacks are the way by which server data reaches the popup. They are in place before
    // the first UpdateUI, which may still find no room and then hides the cards and buttons.
    Match().OnUserRegisteredCallback.Add({this, &PopupCompetitionFriendlyAwait::OnUserRegistered});
    Match().OnFriendlyMatchingRoomCreatedCallback.Add({this, &PopupCompetitionFriendlyAwait::OnRoomCreated});
    Match().OnFriendlyMatchingRoomUpdatedCallback.Add({this, &PopupCompetitionFriendlyAwait::OnRoomUpdated});
    Match().OnErrorOnFriendlyMatchingCallback.Add({this, &PopupCompetitionFriendlyAwait::OnError});
    Match().OnFriendlyMatchingCallback.Add({this, &PopupCompetitionFriendlyAwait::OnMessage});
    Match().OnMatchedCallback.Add({this, &PopupCompetitionFriendlyAwait::OnMatched});
    Match().OnWatchMultiplayCallback.Add({this, &PopupCompetitionFriendlyAwait::CloseForMatch});
    UpdateUI();
}

// Asks for the room again after a reconnection, because messages may have been missed.
void PopupCompetitionFriendlyAwait::OnUserRegistered() {
    // Without a room the creation is asked for again. A waiting invitation isn't lost by this,
    // since m_uidToInvite is cleared in OnRoomCreated and not before.
    if (RoomInfo())
        RequestRoom();
    else
        Match().CreateFriendlyMatchingRoom(Competition().friendlyMatchId());
}

// ---- Display

UIFriendlyBattleSetting* PopupCompetitionFriendlyAwait::setting() const {
    return object().GetInChildren<UIFriendlyBattleSetting>(true);
}
// Null without a room, and also when the room's list doesn't hold the player. A result that isn't
// null therefore proves that RoomInfo() isn't null either, and the actions below rely on this
// after their first test.
const Member* PopupCompetitionFriendlyAwait::me() const {
    return RoomInfo() ? RoomInfo()->Find(MyUid()) : nullptr;
}

// Serves the two player cards and the watchers' rows alike. Without a member the card is hidden
// and its old contents stay as they are.
void PopupCompetitionFriendlyAwait::ShowMember(engine::Object* card, const Member* member) const {
    Util::SetObjectVisible(card, member != nullptr);
    if (!card || !member) return;
    Util::SetUITexture(card->Find("Face"), SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(
                                               member->faceUnitId, member->skinItemId));
    // The player's own name is yellow even while he is away. Others are white in the lobby and
    // gray elsewhere. The name goes in as an argument, so that it is not itself taken for a
    // format.
    Util::SetUILabel(card->Find("Name"),
                     Util::ToColor(member->uid == MyUid() ? Util::yellowNameColor
                                   : member->isInLobby()  ? Util::white
                                                          : Util::gray),
                     {"{0}", text::AsWritten(member->nationName)});
    Util::SetObjectVisible(card->Find("Host"), member->isHost);
    Util::SetObjectVisible(card->Find("Ready"), member->isReady());
}

// Draws everything anew from the room's copy, so that a handler needn't know which parts its
// change touches.
void PopupCompetitionFriendlyAwait::UpdateUI() const {
    if (const UIFriendlyBattleSetting* const settings = setting()) settings->UpdateUI();
    const FriendlyMatchingRoom* const room = RoomInfo();
    const Member* const mine = me();
    Util::SetUILabel(object().Find("Code"), {"{0}", Competition().friendlyMatchingRoomId()});
    engine::Object* const watchers = object().Find("Watchers/Scroll View/Grid");
    // The old rows go before the early return below, so that no watchers of a former room remain
    // when there is none now.
    if (watchers) Extensions::DeleteChild(*watchers);
    // Both are false when mine is null, which hides all four buttons.
    const bool isPlayer = mine && mine->isPlayer(), isHost = mine && mine->isHost;
    // The role in the room and the right of the host are independent. A host who watches sees
    // MoveToPlay and Start, a ready guest who plays sees just Ready, and he gets MoveToWatch back
    // once he isn't ready any more.
    const std::pair<const char*, bool> buttons[] = {{"Ready", isPlayer},
                                                    {"MoveToWatch", isPlayer && !mine->isReady()},
                                                    {"MoveToPlay", mine && !isPlayer},
                                                    {"Start", isHost}};
    for (const auto& [name, isShown] : buttons) Util::SetObjectVisible(object().Find(name), isShown);
    ShowMember(object().Find("Player1"), room ? room->player1() : nullptr);
    ShowMember(object().Find("Player2"), room ? room->player2() : nullptr);
    if (!room) return;
    Util::SetUILabel(object().Find("MemberCount"),
                     {"{0}/{1} 명", room->members.size(), room->maxMemberCount});
    Util::SetUILabel(object().Find("Ready/Label"), isPlayer && mine->isReady() ? "준비 취소" : "준비");
    // The host sees the button all the time, but can press it only when the room allows a start.
    // StartBattle tests this again, because the room may change in between.
    Util::SetButtonEnable(object().Find("Start"), room->CanStartBattle());
    for (const Member& member : room->members) {
        // The two players have cards of their own above.
        if (member.isPlayer()) continue;
        engine::Object* const row =
            Util::InstantiateOn(PrefabsLib::competitionFriendlyWatcherList(), watchers);
        ShowMember(row, &member);
        // The click takes a copy of the uid, because the member belongs to a room that may have
        // been replaced by then. SelectMember looks the member up again, and isn't const as this
        // method is.
        Util::SetButtonClick(row, {this, [this, uid = member.uid] {
                                       const_cast<PopupCompetitionFriendlyAwait*>(this)->SelectMember(uid);
                                   }});
    }
    // The layout is done once, after all rows have been added.
    if (auto* const grid = watchers ? watchers->Get<engine::Grid>() : nullptr) grid->Reposition();
}

// ---- The player's actions

void PopupCompetitionFriendlyAwait::Ready() {
    // One button for both directions: it asks for Ready from a player who isn't ready, and for
    // Standby from one who is. The member's state here changes when the answer reaches
    // OnChangeState.
    const Member* const mine = me();
    if (!mine || !mine->isPlayer()) return RequestRoom();
    const auto& deck = Competition().friendlyMatchUnitGroup;
    // The group must have exactly the number of units that the mode asks for. If that is 5, a
    // group of 4 leads to one of the hints below and nothing is sent.
    if (deck && Competition().mode() && std::ssize(deck->unitList) == Competition().pickCount()) {
        Match().FriendlyMatchUpdate(
            {{"type", "ChangeState"},
             {"roomId", RoomInfo()->roomId},
             {"uid", mine->uid},
             {"state", ToInt(mine->isReady() ? PlayerState::Standby : PlayerState::Ready)}});
    } else if (RoomInfo()->isChangingMap) {
        // The group is set up for a certain map, so the editor isn't opened while the map is still
        // changing.
        PanelPopupCenterText::Show("전장 변경이 완료된 후 친선전에 출진할 부대의 설정이 필요합니다.", 3);
    } else {
        // Here the map stands, and the hint is followed by the editor itself.
        PanelPopupCenterText::Show("친선전에 출진할 부대의 설정이 필요합니다.", 3);
        if (UIFriendlyBattleSetting* const settings = setting()) settings->OnBtnEditUnits();
    }
}

void PopupCompetitionFriendlyAwait::MoveToWatchingSlot() {
    const Member* const mine = me();
    // The same condition as for the button in UpdateUI. If it fails, the click came from an
    // outdated display, and a fresh room puts that right. A ready player has to cancel first.
    if (!mine || !mine->isPlayer() || mine->isReady()) return RequestRoom();
    Match().FriendlyMatchUpdate(
        {{"type", "MoveToWatcher"}, {"roomId", RoomInfo()->roomId}, {"uid", mine->uid}});
}
void PopupCompetitionFriendlyAwait::MoveToBattleSlot() {
    const Member* const mine = me();
    // With both places taken there is nowhere to go. The message names no place: the server picks
    // one and sends it as "slot" to OnMoveToPlayer.
    if (!mine || mine->isPlayer() || (RoomInfo()->player1() && RoomInfo()->player2())) return RequestRoom();
    Match().FriendlyMatchUpdate(
        {{"type", "MoveToPlayer"}, {"roomId", RoomInfo()->roomId}, {"uid", mine->uid}});
}
void PopupCompetitionFriendlyAwait::StartBattle() {
    const Member* const mine = me();
    // The test of mine comes first, since it also guards the access to the room behind it.
    if (!mine || !mine->isHost || !RoomInfo()->CanStartBattle()) return RequestRoom();
    Match().StartFriendlyBattle(RoomInfo()->roomId);
}

void PopupCompetitionFriendlyAwait::SelectPlayer1() {
    if (RoomInfo() && RoomInfo()->player1()) SelectMember(RoomInfo()->player1()->uid);
}
void PopupCompetitionFriendlyAwait::SelectPlayer2() {
    if (RoomInfo() && RoomInfo()->player2()) SelectMember(RoomInfo()->player2()->uid);
}
// Everybody may look at a member's profile. The host gets three more entries for members other
// than himself, and the first of them depends on whether the member plays or watches at this
// moment.
void PopupCompetitionFriendlyAwait::SelectMember(std::uint64_t uid) {
    const Member* const member = RoomInfo() ? RoomInfo()->Find(uid) : nullptr;
    if (!member) return;
    // The callback outlives this call, so it copies type and uid. Copying type copies a mere
    // pointer, which is enough because the callers pass string literals.
    const auto command = [&](const char* type) {
        return engine::Callback<void()>(this, [this, type, uid] { Command(type, uid); });
    };
    std::vector<PopupSubMenuButtons::Entry> entries{{"국가 정보", [uid] { PopupUserInfo::Show(uid); }}};
    if (me() && me()->isHost && uid != MyUid()) {
        entries.push_back(member->isPlayer()
                              ? PopupSubMenuButtons::Entry{"관전자로 이동", command("MoveToWatcher")}
                              : PopupSubMenuButtons::Entry{"대전자로 이동", command("MoveToPlayer")});
        entries.push_back({"내보내기", command("Kickout")});
        entries.push_back({"방장 권한 위임", command("Entrust")});
    }
    PopupSubMenuButtons::Show({"{0}", text::AsWritten(member->nationName)}, entries);
}
// Tests the host's right again, because it may have passed to another member while the menu was
// open.
void PopupCompetitionFriendlyAwait::Command(const char* type, std::uint64_t uid) {
    if (!me() || !me()->isHost) return RequestRoom();
    Match().FriendlyMatchUpdate(
        {{"type", type}, {"roomId", RoomInfo()->roomId}, {"uid", uid}, {"hostUid", MyUid()}});
}

engine::Routine PopupCompetitionFriendlyAwait::AskWhomToInvite() {
    const auto name = co_await PopupTextInput::Ask({.title = "국명 입력",
                                                    .subTitle = "초대할 국가의 국명을 입력해주세요.",
                                                    .emptyText = "국명을 입력하세요.",
                                                    .notInputAlertText = "국명을 입력해주세요."});
    // No name means that the input was given up, which needs no notice.
    if (!name) co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/user/getUserDefaultInfo", {{"search_nation_name", *name}});
    // A failed reply and a reply without a user both give 0. The branches below tell them apart: a
    // success with 0 and the error "Not exist user" count as an unknown country, while other
    // errors show nothing here.
    const auto uid = reply ? reply.body().Object("user").Get("user_id", std::uint64_t{0}) : 0;
    if (reply.success() && uid != 0)
        InviteUser(uid);
    else if (reply.success() || reply.errorType() == "Not exist user")
        PanelPopupCenterText::Show("찾을 수 없는 국가입니다.", 2);
}
void PopupCompetitionFriendlyAwait::CopyCode() {
    engine::SetClipboard(Competition().friendlyMatchingRoomId());
    PanelPopupCenterText::Show("친선전 번호를 클립보드에 복사하였습니다.", 1);
}
// Closes the popups in which a host chooses the map and the rules. They are separate from this one
// and don't close with it.
static void CloseSettings() {
    PopupCompetitionFriendlyBattleMapSelect::Close();
    PopupCompetitionFriendlyMatchFairRuleSetting::Close();
}
static void CloseDeck() {
    // The instance may exist without being on the screen, so its activity is tested, too.
    if (BattleDeck* const deck = BattleDeck::instance(); deck && deck->object().IsActive())
        deck->ClosePanel();
}
void PopupCompetitionFriendlyAwait::LeaveRoom() {
    if (s_open)
        s_open->LeaveFriendlyMatchingRoom();
    else
        Match().LeaveFriendlyMatchingRoom(Competition().friendlyMatchingRoomId());
}
// The common way out for the player's own wish, a cancelled match, a kickout and an error that
// demands leaving. The server is told in each of these cases, even if the message came from it.
void PopupCompetitionFriendlyAwait::LeaveFriendlyMatchingRoom() {
    Match().LeaveFriendlyMatchingRoom(Competition().friendlyMatchingRoomId());
    ClosePanel();
    CloseSettings();
    CloseDeck();  // the open deck is the friendly match's
    if (auto* const lobby = PanelCompetitionLobby::instance()) lobby->OnLeaveFriendlyMatching();
}

// ---- Data from the server

void PopupCompetitionFriendlyAwait::OnRoomCreated(Room room) {
    // Passes a copy of the shared pointer, so that room can still be used below.
    OnRoomUpdated(room);
    MatchVoices::OpenFriends();
    // Taken and cleared in one step. If a room is created again after a reconnection, the guest
    // isn't invited a second time.
    if (const std::uint64_t uid = std::exchange(m_uidToInvite, 0))
        Match().InviteFriendlyMatch(room->roomId, uid);
}
void PopupCompetitionFriendlyAwait::OnRoomUpdated(Room room) {
    // Has to come first, because everything below reads the new room through RoomInfo() and me().
    // Members found earlier belong to the old room, and may be gone after this line.
    Competition().friendlyMatchingRoom = std::move(room);
    // The map may have changed while this client heard nothing.
    if (RoomInfo()->battleId != Competition().competitionId())
        Competition().ChangeFriendlyMap(RoomInfo()->battleId);
    // Only the host chooses the map and the rules, and the player isn't the host any more.
    if (!me() || !me()->isHost) CloseSettings();
    // The server knows of no choice of a map, so that it wouldn't answer the popup's buttons.
    if (!RoomInfo()->isChangingMap) PopupCompetitionFriendlyBattleMapSelect::Close();
    // The rules are applied before the display, which shows them.
    if (const UIFriendlyBattleSetting* const settings = setting()) settings->ApplyFairRule();
    UpdateUI();
    // Two members fight already: the others see it.
    const Member* const host = RoomInfo()->GetWatchHost(MyUid());
    // A player of the running battle is left out, and so is a client that isn't in the list. If
    // GetWatchHost finds nobody, nothing is asked for until another update arrives.
    if (RoomInfo()->state == EnumData::FriendlyMatchingRoomState::Battle && me() && !me()->isPlayer() && host)
        Match().RequestWatch(host->uid);
}
void PopupCompetitionFriendlyAwait::OnError(EnumData::FriendlyMatchingError error, const JsonObject& data) {
    // An error without this flag leaves the room as it is, and just shows a message.
    if (data.Object("info").Get("needToLeave", false))
        LeaveFriendlyMatchingRoom();
    else
        CompetitionManager::ShowErrorPopupOnFriendlyMatching(error, data);
}
// Clears the screen for a battle. It serves as a callback of its own when the player is going to
// watch, and as the first half of OnMatched when he is going to fight.
void PopupCompetitionFriendlyAwait::CloseForMatch() {
    ClosePanel();
    DepthManager::instance().PopAllNormalPopups();
    if (EventScenario::hasInstance()) EventScenario::instance().StopHelp();
    CloseDeck();
}
void PopupCompetitionFriendlyAwait::OnMatched() {
    // The order matters: CloseForMatch takes down all normal popups, and would take the new one
    // with them.
    CloseForMatch();
    PopupMatchMaking::ShowMatched();
}

// ---- Changes by members

const std::vector<PopupCompetitionFriendlyAwait::Message> PopupCompetitionFriendlyAwait::messages = {
    {"Join", &PopupCompetitionFriendlyAwait::OnJoin},
    {"Cancel", &PopupCompetitionFriendlyAwait::OnCancel},
    {"ChangeState", &PopupCompetitionFriendlyAwait::OnChangeState},
    {"ChangeMap", &PopupCompetitionFriendlyAwait::OnChangeMap},
    {"MoveToWatcher", &PopupCompetitionFriendlyAwait::OnMoveToWatcher},
    {"MoveToPlayer", &PopupCompetitionFriendlyAwait::OnMoveToPlayer},
    {"Kickout", &PopupCompetitionFriendlyAwait::OnKickout},
    {"Entrust", &PopupCompetitionFriendlyAwait::OnEntrust},
    {"inviting", &PopupCompetitionFriendlyAwait::OnInviting}};

// Looks the handler up by the message's type. Unknown types are ignored, and so is everything that
// arrives without a room, which is why the handlers use RoomInfo() without a test.
void PopupCompetitionFriendlyAwait::OnMessage(const JsonObject& message) {
    const auto known = std::ranges::find(messages, message.Get("type", ""), &Message::type);
    if (known != messages.end() && RoomInfo()) (this->*known->handler)(message);
}
// Gets what the room's copy reported about a change: true if it could be applied. False means that
// the copy and the server differ, and then a whole room is fetched instead of drawing a wrong one.
void PopupCompetitionFriendlyAwait::ShowChange(bool isKnown) const {
    if (isKnown)
        UpdateUI();
    else
        RequestRoom();
}

void PopupCompetitionFriendlyAwait::OnCancel(const JsonObject&) {
    PanelPopupCenterText::Show("친선전이 취소되었습니다.", 1);
    LeaveFriendlyMatchingRoom();
}
void PopupCompetitionFriendlyAwait::OnMoveToWatcher(const JsonObject& message) {
    ShowChange(RoomInfo()->MoveToWatcher(UidOf(message)));
}
void PopupCompetitionFriendlyAwait::OnMoveToPlayer(const JsonObject& message) {
    // If the message names no place, the first one is assumed.
    ShowChange(RoomInfo()->MoveToPlayer(UidOf(message), message.Get("slot", Slot::Player1)));
}
void PopupCompetitionFriendlyAwait::OnKickout(const JsonObject& message) {
    // For another member it is an ordinary change of the list. For the player himself the popup
    // goes first, and the notice follows once the room is off the screen.
    if (UidOf(message) != MyUid()) return ShowChange(RoomInfo()->Kickout(UidOf(message)));
    LeaveFriendlyMatchingRoom();
    PanelPopup1BtnConfirm::ShowPopup("나가기", "대기실에서 내보내졌습니다.");
}
void PopupCompetitionFriendlyAwait::OnEntrust(const JsonObject& message) {
    // Comes before the notice, because host() must already be the new one there. The redraw at the
    // end then moves the start button from the old host's screen to the new one's.
    const bool isKnown = RoomInfo()->Entrust(UidOf(message));
    if (isKnown)
        PanelPopupCenterText::Show(
            {"{0} 국가가 방장이 되었습니다..", text::AsWritten(RoomInfo()->host()->nationName)}, 1.5f);
    ShowChange(isKnown);
}
// An invitation changes nothing in the list of members, so there is nothing to redraw.
void PopupCompetitionFriendlyAwait::OnInviting(const JsonObject& message) {
    PanelPopupCenterText::Show(
        {"{0} 국가가 {1} 국가를 초대하였습니다.", text::AsWritten(message.Get("nationName", "")),
         text::AsWritten(message.Get("targetNationName", ""))},
        1.5f);
}

void PopupCompetitionFriendlyAwait::OnChangeMap(const JsonObject& message) {
    // A message without a map keeps the current one.
    const int mapId = message.Get("mapId", Competition().competitionId());
    RoomInfo()->battleId = mapId;
    Competition().ChangeFriendlyMap(mapId);
    const UIFriendlyBattleSetting* const settings = setting();
    if (settings) settings->ApplyFairRule();
    // A group that was ready for the old map needn't suit the new one, so the ready states are
    // taken back. The notice appears only if there was something to take back.
    if (RoomInfo()->ReleaseReady())
        PanelPopupCenterText::Show("전장이 변경되어 준비 단계에서 취소되었습니다.", 3);
    // Ends the change of the map. Until it runs, isChangingMap keeps its value, and Ready asks the
    // player to wait if his group isn't complete.
    const engine::Callback<void()> finish{this, [this] {
                                              // The room is tested again, because the player may
                                              // have left it while the random map was being shown.
                                              if (RoomInfo()) RoomInfo()->isChangingMap = false;
                                              UpdateUI();
                                          }};
    // A random map is presented first, and finish is handed over to be called afterwards. A chosen
    // one needs no show, so finish runs at once.
    if (settings && message.Get("isRandom", false))
        settings->ShowRandomMap(mapId, finish);
    else
        finish();
}

void PopupCompetitionFriendlyAwait::OnChangeState(const JsonObject& message) {
    const PlayerState state = message.Get("state", PlayerState::Standby);
    // Without the player in the list the change counts as unknown, too, and the room is fetched.
    const bool isKnown = me() && RoomInfo()->ChangeState(UidOf(message), state);
    // The deck opens on the server's answer and not on the click, so that the others see the
    // player as editing by then. The same state of another member is just displayed.
    if (isKnown && state == PlayerState::EditingDeck && UidOf(message) == MyUid())
        EditDeck();
    else
        ShowChange(isKnown);
}
void PopupCompetitionFriendlyAwait::EditDeck() {
    BattleDeck* const deck = BattleDeck::Begin({.mode = Competition().friendlyBattleMode()});
    // Without a deck the editing is over at once. Going through OnDeckEdited still tells the
    // server, which would otherwise hold the player for editing.
    if (!deck) return OnDeckEdited();
    CloseSettings();  // the host may have opened them while the server was asked
    // The popup is hidden rather than closed: it keeps receiving the room's messages, and
    // OnDeckEdited brings it back.
    setVisible(false);
    deck->OnPickUpFinished = {this, &PopupCompetitionFriendlyAwait::OnDeckEdited};
    deck->ShowPanel();
}
void PopupCompetitionFriendlyAwait::OnDeckEdited() {
    setVisible(true);
    UpdateUI();
    // Editing ends in Standby and not in Ready, so the player has to confirm the new group
    // himself. The id comes from Competition(), because the room isn't tested here.
    Match().FriendlyMatchUpdate({{"type", "ChangeState"},
                                 {"roomId", Competition().friendlyMatchingRoomId()},
                                 {"uid", MyUid()},
                                 {"state", ToInt(PlayerState::Standby)}});
}
