// Friendly matches of MultiplayManager: the room in which players meet, and their invitations.

#include "core/battle/running_battle.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "engine/application.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "pvp/competition/friendly_matching_room.h"
#include "pvp/competition/panel_competition_lobby.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/voice/match_voices.h"
#include "ui/popups/panel_popup_center_text.h"

using EnumData::FriendlyMatchingError;
using Multiplay::Step;
using Reason = EnumData::MultiplayInviteUnableReason;

// Makes a new room each time. Whoever holds the old one sees none of the news in it, which is why
// an update for the same room is read into the existing object instead.
static MultiplayManager::Room RoomOf(const JsonObject& data) {
    const auto room = std::make_shared<FriendlyMatchingRoom>();
    room->Read(data.Object("roomInfo"));
    return room;
}

// The room that the player has left last. News of it can still be on their way, and a server that was told
// nothing while the connection was lost still counts the player in.
static std::string leftRoom;
static bool HasLeft(const JsonObject& data) {
    // The check for an empty id keeps a message without a room from counting as the room left, as
    // both ids would be empty.
    return !leftRoom.empty() && data.Object("roomInfo").Get("roomId", "") == leftRoom;
}

// ---- The player's actions

bool MultiplayManager::IsRegisteredOrAsks() {
    // Tells whether the line is there now. If it still isn't after asking for it, the caller drops
    // its message; nothing is queued for later.
    if (!m_registered) Register();
    return m_registered;
}
void MultiplayManager::TellRoom(const char* event, const std::string& roomId) {
    if (IsRegisteredOrAsks()) EmitSocketMessage(event, {{"roomId", roomId}, {"step", ToInt(m_step)}});
}

// The latest Join. It is stopped when the player chooses another room, or opens one, before the line is back.
static engine::RoutineHandle joining;

void MultiplayManager::CreateFriendlyMatchingRoom(int battleId) {
    // An older Join would otherwise go on asking for its room and could report an error while this
    // one is being made.
    joining.Stop();
    InitBattleStep();
    // Makes the match data whose host gets the rating in the next line. It is set up even if the
    // line is missing and the request below isn't sent.
    InitFriendlyBattlePlayData(battleId);
    battlePlayData->host()->mmr = Competition().mmr;
    if (!IsRegisteredOrAsks()) return;
    EmitSocketMessage("createFriendlyMatchingRoom", {{"battleId", battleId},
                                                     {"mmr", Competition().mmr},
                                                     {"point", Competition().point},
                                                     {"streak", Competition().streak},
                                                     {"tierGrade", Competition().tierGrade},
                                                     {"step", ToInt(m_step)}});
}
// Asks for the room once the line is there, and again when it was lost. The screen waits for the room or for
// an error, either of which stops this routine, so a line that stays silent is told as one.
static engine::Routine Join(std::string roomId, bool byInvitation) {
    constexpr double patience = 15;
    MultiplayManager& match = Match();
    const engine::Time& time = engine::Application::instance().time();
    // Ends when the wait for the line fails or when a request stays without an answer. As long as
    // the line is lost and comes back, the room is asked for again.
    for (bool isSilent = false; !isSilent && co_await match.WaitForRegistration();) {
        if (!match.isFriendly()) co_return;  // the player has given it up meanwhile
        match.EmitSocketMessage(
            "joinFriendlyMatchingRoom",
            {{"roomId", roomId}, {"byInvitation", byInvitation}, {"step", ToInt(match.step())}});
        // Patience begins anew with each request.
        const double end = time.sinceStart + patience;
        co_await engine::Until([&] { return !match.registered() || time.sinceStart > end; });
        // Still registered means that the time ran out on a working line, which ends the loop. If
        // the line was lost after 4 seconds, say, this is false and the next round waits for it
        // and asks again.
        isSilent = match.registered();
    }
    // A player who has given up meanwhile needs no error.
    if (!match.isFriendly()) co_return;
    // The server may have let the player in although no answer came, so the room is left as well.
    // Remembering it makes HasLeft drop an update that arrives late.
    match.EmitSocketMessage("leaveFriendlyMatchingRoom", {{"roomId", roomId}, {"step", ToInt(match.step())}});
    leftRoom = roomId;
    // Raised directly, since OnErrorOnFriendlyMatching would stop this very routine.
    match.OnErrorOnFriendlyMatchingCallback.Raise(FriendlyMatchingError::AlreadyJoin, JsonObject());
}
void MultiplayManager::JoinFriendlyMatchingRoom(const std::string& roomId, bool byInvitation) {
    joining.Stop();
    InitBattleStep();
    // Without this, news of a room that the player enters for the second time would be dropped as
    // news of the room left.
    leftRoom.clear();
    joining = StartRoutine(Join(roomId, byInvitation));
}
void MultiplayManager::RequestFriendlyMatchingRoomInfo(const std::string& roomId) {
    if (!roomId.empty())  // an empty id means that the server is still making the room
        TellRoom("requestFriendlyMatchingRoomInfo", roomId);
}
void MultiplayManager::SetComeBackToLobbyOnFriendlyMatching(const std::string& roomId) {
    TellRoom("setComeBackToLobbyOnFriendlyMatching", roomId);
}
void MultiplayManager::LeaveFriendlyMatchingRoom(const std::string& roomId) {
    // Remembered before the server is told, because updates that are already on their way must be
    // ignored. It also helps when the message below can't be sent: OnContinueFriendlyBattle then
    // leaves the room again.
    leftRoom = roomId;
    MatchVoices::Leave();
    // Also ends a Join that is still running, which checks this after each wait.
    SetFriendly(false);
    // The id is a reference and can belong to this very room. A caller that passes it so must hold
    // the room itself, as OnMatchedOnFriendlyBattle does, or the id is gone before the last line.
    Competition().friendlyMatchingRoom = nullptr;
    TellRoom("leaveFriendlyMatchingRoom", roomId);
}
void MultiplayManager::StartFriendlyBattle(const std::string& roomId) {
    TellRoom("startFriendlyBattle", roomId);
}
void MultiplayManager::FriendlyMatchUpdate(const RequestArguments& message) {
    // Unlike TellRoom, this doesn't ask for the line when it is missing; the update is just
    // dropped.
    if (m_registered) EmitSocketMessage("friendlyMatchUpdate", message);
}

// ---- Messages about the room

void MultiplayManager::OnFriendlyMatchingRoomCreated(const JsonObject& data) {
    OnFriendlyMatchingRoomCreatedCallback.Raise(RoomOf(data));
}
void MultiplayManager::OnFriendlyMatchingRoomUpdated(const JsonObject& data) {
    if (HasLeft(data)) return;
    // The room has arrived, so Join must neither ask again nor report a silent line.
    joining.Stop();
    if (const std::string host = data.Get("newHostName", ""); !host.empty())
        PanelPopupCenterText::Show(
            {"방장의 연결이 끊겼습니다. {0} 국가가 방장이 되었습니다.", text::AsWritten(host)}, 2);
    const JsonObject told = data.Object("roomInfo");
    Room room = Competition().friendlyMatchingRoom;
    // News of the present room is read into it, so everyone who holds it sees the change. For
    // another room, or while the present one has no id yet, a new object is made. It is handed to
    // the listeners and not stored here.
    if (room && !room->roomId.empty() && room->roomId == told.Get("roomId", ""))
        room->Read(told);
    else
        room = RoomOf(data);
    OnFriendlyMatchingRoomUpdatedCallback.Raise(room);
}
void MultiplayManager::OnErrorOnFriendlyMatching(const JsonObject& data) {
    joining.Stop();
    // On the battle map the step is left alone, because a battle may still be going on there.
    if (!LoadedSceneCheckUtil::isBattleMap()) InitBattleStep();
    OnErrorOnFriendlyMatchingCallback.Raise(data.Get("error", FriendlyMatchingError::None), data);
}
void MultiplayManager::OnFriendlyMatching(const JsonObject& data) {
    // A change of map is kept in the match data, from which InviteFriendlyMatch takes the map it
    // offers. Messages of other types just go on to the listeners.
    if (battlePlayData && data.Get("type", "") == "ChangeMap")
        battlePlayData->battleId = data.Get("mapId", Competition().competitionId());
    OnFriendlyMatchingCallback.Raise(data);
}

// ---- The battle

void MultiplayManager::OnMatchedOnFriendlyBattle(const JsonObject& data) {
    const JsonObject told = data.Object("roomInfo");
    const Room room = Competition().friendlyMatchingRoom;
    const std::uint64_t mine = Mine().info->uid;
    // The server has started a match for someone who is no longer in a friendly room. It is told
    // so again, provided that the message names the room.
    if (!room || !m_isFriendly) {
        if (told.Find("roomId")) LeaveFriendlyMatchingRoom(told.Get("roomId", ""));
        return;
    }
    // Who still sees the end of the last battle watches this one as soon as the room is open again.
    if (!LoadedSceneCheckUtil::isCompetitionScene()) return room->Read(told);
    // Looks at the room as it was known before this message. If the player or one of the two
    // opponents is missing in it, the player leaves instead of entering the match.
    if (!room->Find(mine) || !room->player1() || !room->player2())
        return LeaveFriendlyMatchingRoom(room->roomId);
    room->Read(told);
    // Looked up again after reading, because the message can have changed the member's role.
    const FriendlyMatchingRoomMember* const me = room->Find(mine);
    if (!me || !me->isPlayer()) {
        // A member who doesn't play watches one of the players instead. Without a host to watch,
        // nothing happens.
        if (const FriendlyMatchingRoomMember* const host = room->GetWatchHost(mine)) RequestWatch(host->uid);
        return;
    }
    // The map must be the room's before the next two lines, which take mode, numbers and match
    // data from the competition's present choice.
    if (room->battleId != Competition().competitionId()) Competition().ChangeFriendlyMap(room->battleId);
    CompetitionBattle::SetBattleMapInfoForFriendlyMatch();
    InitFriendlyBattlePlayData(Competition().competitionId());
    GoToStep(Step::Match);
    // Fills the match data that InitFriendlyBattlePlayData has made above, so it can't be moved
    // before that.
    battlePlayData->Read(data.Object("battlePlayData"));
    TellRunningMatch();
    OnMatchedCallback.Raise();
}
void MultiplayManager::OnContinueFriendlyBattle(const JsonObject& data) {
    // The server still counts the player in a room that was left, perhaps while the line was lost,
    // so the leaving is told again. Otherwise the room in the message becomes the present one.
    if (HasLeft(data)) return LeaveFriendlyMatchingRoom(leftRoom);
    Competition().friendlyMatchingRoom = RoomOf(data);
    OnFriendlyMatchingRoomUpdatedCallback.Raise(Competition().friendlyMatchingRoom);
}
// Leaves a watched battle that is over, once everything that was fought has been shown.
static engine::Routine LeaveWatchedEnd() {
    constexpr float lastBlow = 10;
    // Waits until the record has no control left to show, or is gone itself. The last one then
    // gets ten more seconds to play out.
    co_await engine::While([] { return MatchRecord() && MatchRecord()->battleControl(); });
    co_await engine::RealSeconds(lastBlow);
    // Asked again after the waits: meanwhile the viewer can have left, or the battle can have
    // reached its own end.
    if (Match().isWatchingBattle() && LoadedSceneCheckUtil::isBattleMap() && !runningBattle.isEndBattle)
        Match().LeaveWatch();
}
void MultiplayManager::OnFriendlyBattleEnd(const JsonObject& data) {
    didEmitControl = false;
    // Runs on its own, so the room below is brought up to date without waiting for the end of the
    // show.
    if (isWatchingBattle() && LoadedSceneCheckUtil::isBattleMap()) StartRoutine(LeaveWatchedEnd());
    const Room room = Competition().friendlyMatchingRoom;
    const JsonObject told = data.Object("roomInfo");
    // Counts only for the present room and only while that is in battle. News of another room, or
    // of an end that the room already knows, changes nothing.
    if (!room || room->roomId != told.Get("roomId", "") ||
        room->state != EnumData::FriendlyMatchingRoomState::Battle)
        return;
    room->Read(told);
    if (LoadedSceneCheckUtil::isCompetitionScene()) RequestFriendlyMatchingRoomInfo(room->roomId);
}

// ---- Inviting

void MultiplayManager::DeniedInvitingInfo::StoreDeniedInfo(std::uint64_t uid) {
    // A new refusal replaces the older one, so the delay counts from the latest.
    m_deniedTimes[uid] = ServerTime::Now();
}
DateTime MultiplayManager::DeniedInvitingInfo::GetDeniedInvitingTime(std::uint64_t uid) const {
    const auto found = m_deniedTimes.find(uid);
    // For someone who hasn't refused this gives the present time, so GetAbledInvitingTime is
    // meaningful only while CheckDeniedInvitingTime says false.
    return found != m_deniedTimes.end() ? found->second : ServerTime::Now();
}
static DateTime EndOfRefusal(DateTime begin) {
    return begin + TimeSpan::FromSeconds(ClientConst::competitionDeniedInvitingDelaySec);
}
bool MultiplayManager::DeniedInvitingInfo::CheckDeniedInvitingTime(std::uint64_t uid) const {
    // True means that an invitation is possible: there was no refusal, or its delay is over. With
    // a delay of 60 seconds, say, it is still false at exactly 60 and true after that.
    return !m_deniedTimes.contains(uid) || EndOfRefusal(m_deniedTimes.at(uid)) < ServerTime::Now();
}

bool MultiplayManager::CheckDeniedInvitingTime(std::uint64_t targetId) const {
    // Asks about refusals that this player has received. Those that the player has given are kept
    // apart in m_myDeniedInvitingInfo.
    return m_otherDeniedInvitingInfo.CheckDeniedInvitingTime(targetId);
}
DateTime MultiplayManager::GetAbledInvitingTime(std::uint64_t targetId) const {
    return EndOfRefusal(m_otherDeniedInvitingInfo.GetDeniedInvitingTime(targetId));
}

void MultiplayManager::InviteFriendlyMatch(const std::string& roomId, std::uint64_t targetId) {
    if (!m_registered) return;
    // Set before sending, as the answers are compared with it. There is one such id, so a second
    // invitation replaces the first, whose answer is then ignored.
    invitingFriendlyMatchUid = targetId;
    // Offers the map of the match data if there is one, because the room's map can have been
    // changed there; otherwise the map of the competition.
    EmitSocketMessage("inviteFriendlyMatch", {{"roomId", roomId},
                                              {"targetId", targetId},
                                              {"battleId", battlePlayData ? battlePlayData->battleId
                                                                          : Competition().competitionId()},
                                              {"mmr", Competition().mmr},
                                              {"point", Competition().point},
                                              {"streak", Competition().streak},
                                              {"tierGrade", Competition().tierGrade},
                                              {"step", ToInt(m_step)}});
}
void MultiplayManager::OnResponsedInviteFriendlyMatch(const JsonObject& data) {
    if (data.Get("userId", std::uint64_t{0}) == invitingFriendlyMatchUid)
        OnResponsedInviteFriendlyMatchCallback.Raise();
}
void MultiplayManager::OnInviteFailed(const JsonObject& data) {
    // Stays in force when the message has no reason or one that can't be read, so the inviter
    // still gets a general answer.
    Reason reason = Reason::UnableStatus;
    try {
        data.Read("reason", reason);
    } catch (const JsonError&) {  // a reason that only newer clients know
    }
    if (reason == Reason::None) return;
    // A refusal is stored under the id in the message, or under the player invited last when the
    // message has none. It must happen before that id is reset at the end.
    if (reason == Reason::Denied)
        m_otherDeniedInvitingInfo.StoreDeniedInfo(data.Get("userId", invitingFriendlyMatchUid));
    // A cancelled invitation shows no text, but the listeners below hear of it all the same.
    if (reason != Reason::Cancel)
        PanelPopupCenterText::Show(reason == Reason::Denied       ? "초대를 거절하였습니다."
                                   : reason == Reason::RoomIsFull ? "대기실 인원이 최대치 입니다."
                                   : reason == Reason::NotLobby ? "대상이 경쟁전 로비에 없습니다."
                                                                : "초대할 수 없는 상태입니다.",
                                   1.6f);
    OnInviteRequestFailedCallback.Raise(reason);
    invitingFriendlyMatchUid = 0;
}

// ---- Being invited

void MultiplayManager::OnInvitedFriendlyMatch(const JsonObject& data) {
    const auto inviter = data.Get("userId", std::uint64_t{0});
    const std::string roomId = data.Get("roomId", "");
    const PanelCompetitionLobby* const lobby = PanelCompetitionLobby::instance();
    const bool isEntering = lobby && lobby->isEntering();
    // The first condition that holds gives the reason, so their order matters: a player in a
    // friendly match who has also refused this inviter answers with the friendly match, not with
    // the refusal.
    const Reason obstacle = m_mode != Mode::Normal || isEntering ? Reason::UnableStatus
                            : m_isFriendly                       ? Reason::DeniedByFriendlyMatch
                            : !m_myDeniedInvitingInfo.CheckDeniedInvitingTime(inviter) ? Reason::AlreadyDenied
                            : !LoadedSceneCheckUtil::isCompetitionScene()              ? Reason::NotLobby
                            : m_step != Step::None                                     ? Reason::UnableStatus
                                                                                       : Reason::None;
    // Refused without asking the player. Such an answer isn't stored as a refusal, so the same
    // inviter can try again at once.
    if (obstacle != Reason::None) return DenyInvitedFriendlyMatch(inviter, obstacle, roomId);
    // The same field that holds the invited player on the other side now holds the inviter, whom
    // the player's own refusal is sent to.
    invitingFriendlyMatchUid = inviter;
    EmitSocketMessage("responseInvitedFriendlyMatch", {{"targetId", inviter}});
    OnInvitedFriendlyMatchCallback.Raise(data.Get("nationName", ""), roomId);
}
void MultiplayManager::DenyInvitedFriendlyMatch(std::uint64_t targetId, Reason reason,
                                                const std::string& roomId) {
    // Without the line the refusal is dropped.
    if (m_registered)
        EmitSocketMessage("denyInvitedFriendlyMatch",
                          {{"targetId", targetId}, {"reason", ToInt(reason)}, {"roomId", roomId}});
}
void MultiplayManager::DenyInvitedFriendlyMatch(const std::string& roomId) {
    DenyInvitedFriendlyMatch(invitingFriendlyMatchUid, Reason::Denied, roomId);
    // Stored even if the message couldn't be sent. Until the delay is over, further invitations
    // from this player are answered with AlreadyDenied, unless an earlier condition applies.
    m_myDeniedInvitingInfo.StoreDeniedInfo(invitingFriendlyMatchUid);
}
