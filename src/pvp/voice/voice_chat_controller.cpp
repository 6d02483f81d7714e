/*
 * Holds the one voice connection and moves it between Disconnected, Connecting and Connected.
 * JoinRoom leaves the old room and starts Connect, which obtains the permission and the server's
 * data and then hands over to VoiceEngine. The engine answers later through OnSocketConnected or
 * OnSocketConnectionFail, which settle m_status. LeaveRoom and OnSocketDisconnected both raise
 * LeftTheRoom, so listeners handle a chosen and a lost departure alike.
 */
#include "pvp/voice/voice_chat_controller.h"

#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/voice/voice_engine.h"
#include "ui/popups/panel_popup_center_text.h"

COMPONENT(VoiceChatController)

using EnumData::VoiceChatConfig;

static void Notice(const char* text) { PanelPopupCenterText::Show(text, 2); }

// ---- Names of rooms

std::string VoiceChatController::TestRoom() { return "selfspeech::" + std::to_string(Mine().info->uid); }
std::string VoiceChatController::RoomOf(std::uint64_t host) { return "competition::" + std::to_string(host); }
std::string VoiceChatController::FriendlyRoom() {
    // The prefix keeps these names apart from those of RoomOf, which end in digits only.
    return "competition::friendly_" + Competition().friendlyMatchingRoomId();
}

bool VoiceChatController::CheckServerOption(UseScene useScene) {
    const VoiceChatConfig needed = useScene == UseScene::Competition ? VoiceChatConfig::Competition
                                   : useScene == UseScene::GuildWar  ? VoiceChatConfig::GuildWar
                                                                     : VoiceChatConfig::Enabled;
    // The Enabled bit is required in each case, so a server can switch off all voice chat while
    // the bits of the single scenes stay set.
    const VoiceChatConfig all = VoiceChatConfig::Enabled | needed;
    return (UserOptions::instance().voiceChatConfig & all) == all;
}

// ---- Joining and leaving

void VoiceChatController::OnCreated() {
    onOptionChangeCallback.Add({this, &VoiceChatController::ApplyVolumes});
}
void VoiceChatController::ApplyVolumes() {
    const UserOptions& options = UserOptions::instance();
    // An option that is switched off is sent as volume 0, which leaves the stored volume as it was
    // for later.
    VoiceEngine::instance().SetVolumes(
        options.voiceChatSpeaking ? static_cast<float>(options.voiceChatSpeakingVolume) : 0,
        options.voiceChatListening ? static_cast<float>(options.voiceChatListeningVolume) : 0);
}

void VoiceChatController::JoinRoom(UseScene useScene, std::string roomName, bool isAsked) {
    if (!CheckServerOption(useScene)) return Notice("음성 대화 기능 준비 중입니다.");
    // While a connection is being made, requests are dropped, even those for another room. Each
    // failure therefore has to set Disconnected again, or no room could be joined any more.
    if (m_status == NetStatus::Connecting || (IsConnected() && m_roomName == roomName)) return;
    // Has to come before Connect, which overwrites the m_roomName that LeftTheRoom reports.
    LeaveRoom();
    m_isAsked = isAsked;
    m_connecting = StartRoutine(Connect(std::move(roomName)));
}
engine::Routine VoiceChatController::Connect(std::string roomName) {
    m_status = NetStatus::Connecting;
    m_roomName = std::move(roomName);
    if (!co_await PluginManager::RequestPermission("android.permission.RECORD_AUDIO")) {
        m_status = NetStatus::Disconnected;
        co_return Notice("음성 대화를 위해서 앱 설정에서 마이크 권한을 허용해 주시기 바랍니다.");
    }
    const Reply reply =
        co_await HttpRequest::SendAndWait("/voicechat/getServerInfo", {{"room_id", m_roomName}});
    if (!reply.success() || !reply.packet().Find("voicechatServerInfo")) co_return OnSocketConnectionFail();
    // Set before joining, so that the engine has the player's volumes when the first voices
    // arrive.
    ApplyVolumes();
    VoiceEngine::instance().Join(m_roomName, reply.packet().Object("voicechatServerInfo"));
}
void VoiceChatController::LeaveRoom() {
    if (!IsConnected()) return;
    // Set before the engine is told, so that if it answers with OnSocketDisconnected, the check
    // there returns and LeftTheRoom isn't raised twice.
    m_status = NetStatus::Disconnected;
    VoiceEngine::instance().Leave();
    // The name is cleared before the listeners run, and they get the old one as the argument.
    LeftTheRoom.Raise(std::exchange(m_roomName, {}));
}

// ---- Reports of VoiceEngine

void VoiceChatController::OnSocketConnected() {
    m_status = NetStatus::Connected;
    SocketConnected.Raise();
}
void VoiceChatController::OnSocketConnectionFail() {
    m_status = NetStatus::Disconnected;
    if (m_isAsked) Notice("음성 대화 서버 정보를 가져오는데 실패하였습니다. 다시 시도해 주세요.");
}
void VoiceChatController::OnSocketDisconnected() {
    if (!IsConnected()) return;
    m_status = NetStatus::Disconnected;
    Notice("음성 대화 서버와 연결이 끊어졌습니다.\n자동으로 다시 연결되지 않으면 음성 버튼을 클릭하십시오.");
    LeftTheRoom.Raise(std::exchange(m_roomName, {}));
}
