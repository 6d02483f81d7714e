/*
 * Puts the player into the voice room that fits the match, going through VoiceChatController for
 * each join and leave. The room's name is worked out afresh from Match() and Competition()
 * whenever it is needed, and an empty name means that there is nothing to join. Viewers get in
 * through JoinHost or an invitation given to OnInvited, and are muted before they join. The button
 * at the end serves the player's own room: it opens or leaves it, and sends the socket messages
 * that tell viewers about it.
 */
#include "pvp/voice/match_voices.h"

#include "core/client_const.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/popup_watch_waiting.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/voice/voice_chat_controller.h"
#include "pvp/voice/voice_engine.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

using UseScene = VoiceChatController::UseScene;

static VoiceChatController& Voices() { return VoiceChatController::instance(); }
static bool IsOffered() { return VoiceChatController::CheckServerOption(UseScene::Competition); }
static std::uint64_t MyUid() { return Mine().info->uid; }

// ---- Finding and joining rooms

static std::string HostsRoom() {
    // Friendly matches are left to FriendsRoom, so at most one of the two functions returns a
    // name. A host uid of 0 is no host, and would otherwise give the room "competition::0".
    const bool watches = Match().isWatchingBattle() && !Match().isFriendly() && Match().watchingHostUid != 0;
    return watches ? VoiceChatController::RoomOf(Match().watchingHostUid) : std::string();
}
static std::string FriendsRoom() {
    const bool isIn = Match().isFriendly() && Competition().friendlyMatchingRoom;
    return isIn ? VoiceChatController::FriendlyRoom() : std::string();
}
// Joins the room that find names, if anybody has opened it. find is asked twice, because the player may have
// gone elsewhere while the server was asked.
static engine::Routine JoinIfOpen(std::string (*find)()) {
    const std::string room = find();
    // Being connected to a different room is no reason to stop here, because JoinRoom leaves that
    // room first.
    if (room.empty() || !IsOffered() || (Voices().IsConnected() && Voices().roomName() == room)) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/voicechat/haveARoom", {{"room_id", room}},
                                                          {.showNetworkIndicator = false});
    // A successful reply without voicechatServerInfo means that nobody has opened the room. The
    // info isn't passed on, since Connect requests it again. As room isn't empty, a find() that
    // has become empty also fails the comparison. The false keeps a failed connection from being
    // reported to a player who never asked for it.
    if (reply.success() && reply.packet().Find("voicechatServerInfo") && find() == room)
        Voices().JoinRoom(UseScene::Competition, room, false);
}
// Mutes at once instead of after the server's answer, so the microphone is already off when the
// room is joined.
void MatchVoices::JoinHost() {
    VoiceEngine::instance().Mute(true);  // people who watch a match only listen
    Match().StartRoutine(JoinIfOpen(HostsRoom));
}
void MatchVoices::JoinFriends() { Match().StartRoutine(JoinIfOpen(FriendsRoom)); }
void MatchVoices::OpenFriends() {
    // Skips the haveARoom request of JoinFriends, so the room is joined even if nobody is in it
    // yet.
    if (const std::string room = FriendsRoom(); !room.empty() && IsOffered())
        Voices().JoinRoom(UseScene::Competition, room, false);
}
void MatchVoices::Leave() {
    // Without a controller there is no room to leave, so instance() isn't called.
    if (VoiceChatController::HasInstance()) Voices().LeaveRoom();
}

static bool IsAboutHost(const JsonObject& data) {
    // A message without roomHostUid yields 0, which can't match: HostsRoom is only non-empty if
    // watchingHostUid isn't 0.
    return !HostsRoom().empty() && data.Get("roomHostUid", std::uint64_t{0}) == Match().watchingHostUid;
}
void MatchVoices::OnInvited(const JsonObject& data) {
    // The invitation takes the place of the haveARoom request, since OnConnected sends it only
    // when the host's room is open.
    if (!IsAboutHost(data) || !IsOffered()) return;
    VoiceEngine::instance().Mute(true);
    Voices().JoinRoom(UseScene::Competition, HostsRoom(), false);
}
void MatchVoices::OnEnded(const JsonObject& data) {
    if (IsAboutHost(data)) Leave();
}

// ---- The microphone button

namespace {

// The microphone button of matches: shows whether the player is heard, the number of listeners, and whether
// the microphone is muted.
class ButtonVoiceChatMike : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) { type.Operation("Talk", &ButtonVoiceChatMike::Talk); }
    void OnStarted() override {
        for (engine::Event<>* const event :
             {&Voices().onOptionChangeCallback, &Voices().onChangeChannelCallback})
            event->Add({this, &ButtonVoiceChatMike::UpdateUI});
        Voices().SocketConnected.Add({this, &ButtonVoiceChatMike::OnConnected});
        Voices().LeftTheRoom.Add({this, &ButtonVoiceChatMike::OnLeft});
        Voices().PlayerEnteredRoom.Add({this, &ButtonVoiceChatMike::OnPlayerEntered});
        // The count is bound to the same choice as OwnRoom: the friendly room's id in a friendly
        // match, otherwise the player's uid.
        auto* const count = object().GetInChildren<LabelWatchMemeberCount>(true);
        if (count && Match().isFriendly())
            count->SetFriendlyMatchingRoomId(Competition().friendlyMatchingRoomId());
        else if (count)
            count->SetHostUid(MyUid());
        UpdateUI();
    }

private:
    // The room that this button opens. For somebody who watches an ordinary match it is still his
    // own room and not the host's, so IsOpen is false while he listens to the host.
    static std::string OwnRoom() {
        return Match().isFriendly() ? FriendsRoom() : VoiceChatController::RoomOf(MyUid());
    }
    static bool IsOpen() { return Voices().IsConnected() && Voices().roomName() == OwnRoom(); }

    void UpdateUI() const {
        const bool canSpeak = IsOffered() && UserOptions::instance().voiceChatSpeaking;
        // "On" and "Mute" are never shown together. If the player could speak but his room isn't
        // open, neither is shown.
        Util::SetObjectVisible(object().Find("On"), canSpeak && IsOpen());
        Util::SetObjectVisible(object().Find("Mute"), !canSpeak);
        // As std::size_t a negative option turns into a huge number, so the one comparison below
        // rejects values beyond either end of the table.
        const auto channel =
            static_cast<std::size_t>(ToInt(static_cast<EnumData::VoiceChatCompetitionChannel>(
                UserOptions::instance().voiceChatCompetitionChannel)));
        if (channel < std::size(ClientConst::VoiceChatCompetitionChannelUIName))
            Util::SetUILabel(object().Find("Channel"),
                             ClientConst::VoiceChatCompetitionChannelUIName[channel]);
    }
    static void TellMuted() {
        if (!UserOptions::instance().voiceChatSpeaking)
            PanelPopupCenterText::Show(
                "음성 대화 말하기가 음소거 상태입니다. 음향 설정에서 변경할 수 있습니다.", 2.5f);
    }
    void Talk() {
        UpdateUI();
        // A player who has switched speaking off is only told so, and no room is joined or left.
        // If the server doesn't offer voice chat, this branch is skipped and JoinRoom shows its
        // own notice.
        if (IsOffered() && !UserOptions::instance().voiceChatSpeaking)
            TellMuted();
        else if (IsOpen())
            Voices().LeaveRoom();
        else
            Voices().JoinRoom(UseScene::Competition, OwnRoom());
    }

    // Once connected, tells the people who watch the player that they can listen.
    void OnConnected() {
        // This runs for any room that gets connected. If player 7 watches host 5, the room is
        // "competition::5" and OwnRoom is "competition::7", so he stays muted; in his own room the
        // microphone is opened.
        VoiceEngine::instance().Mute(!IsOpen());
        if (IsOpen() && !Match().isFriendly())
            Match().EmitSocketMessage("inviteToVoiceChat", {{"hostUid", MyUid()}});
        UpdateUI();
        TellMuted();
    }
    // Tells the player that a viewer can hear him now.
    void OnPlayerEntered(std::uint64_t uid, const std::string& room) {
        // With speaking switched off the text would be untrue, as ApplyVolumes sets the speaking
        // volume to 0.
        if (uid != MyUid() && !Match().isFriendly() && IsOpen() && room == OwnRoom() &&
            UserOptions::instance().voiceChatSpeaking)
            PanelPopupCenterText::Show("관전자가 입장하였습니다. 음성이 송출됩니다.", 2);
    }
    void OnLeft(const std::string& room) {
        // The event's argument has to be used here: the controller is already disconnected and has
        // cleared its roomName, so IsOpen would be false.
        if (room == OwnRoom()) {
            Match().EmitSocketMessage("endVoiceChat", {{"hostUid", MyUid()}});
            VoiceEngine::instance().Mute(true);
        }
        UpdateUI();
    }
};
COMPONENT(ButtonVoiceChatMike)

}  // namespace
