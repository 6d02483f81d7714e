#include "pvp/voice/voice_chat_controller.h"

#include "core/format.h"
#include "core/running_match.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "pvp/competition_manager.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(VoiceChatController)
COMPONENT(ButtonVoiceChatMike)

using EnumData::VoiceChatConfig;

bool VoiceChatController::CheckServerOption(UseScene useScene) {
    const VoiceChatConfig needed = useScene == UseScene::Competition ? VoiceChatConfig::Competition
                                   : useScene == UseScene::GuildWar  ? VoiceChatConfig::GuildWar
                                                                     : VoiceChatConfig::Enabled;
    const VoiceChatConfig all = VoiceChatConfig::Enabled | needed;
    return (UserOptions::instance().voiceChatConfig & all) == all;
}

void VoiceChatController::OpenRoom(UseScene useScene) {
    if (!CheckServerOption(useScene)) return PanelPopupCenterText::Show("음성 대화 기능 준비 중입니다.", 2);
    if (m_status != NetStatus::Disconnected) return;
    const std::string uid = std::to_string(MyUserData::instance().info->uid);
    const std::string friends = "friendly_" + CompetitionManager::instance().friendlyMatchingRoomId();
    StartRoutine(Connect(useScene == UseScene::Competition
                             ? "competition::" + (runningMatch.isFriendlyBattle ? friends : uid)
                             : "selfspeech::" + uid));
}
engine::Routine VoiceChatController::Connect(std::string roomName) {
    m_status = NetStatus::Connecting;
    co_await HttpRequest::SendAndWait("/voicechat/getServerInfo", {{"room_id", roomName}});
    m_status = NetStatus::Disconnected;
    PanelPopupCenterText::Show("음성 대화 서버 정보를 가져오는데 실패하였습니다. 다시 시도해 주세요.", 2);
}
void VoiceChatController::LeaveRoom() {
    if (IsConnected()) m_status = NetStatus::Disconnected;
}

// ---- The button

static bool IsOffered() {
    return VoiceChatController::CheckServerOption(EnumData::VoiceChatUseScene::Competition);
}

void ButtonVoiceChatMike::Describe(engine::ComponentClass& type) {
    type.Operation("Talk", &ButtonVoiceChatMike::Talk);
}
void ButtonVoiceChatMike::OnStarted() {
    UpdateUI();
    VoiceChatController::instance().onOptionChangeCallback.Add({this, &ButtonVoiceChatMike::UpdateUI});
}
void ButtonVoiceChatMike::UpdateUI() const {
    Util::SetObjectVisible(object().Find("Off"), !IsOffered() || !UserOptions::instance().voiceChatSpeaking);
}
void ButtonVoiceChatMike::Talk() {
    UpdateUI();
    if (IsOffered() && !UserOptions::instance().voiceChatSpeaking)
        PanelPopupCenterText::Show("음성 대화 말하기가 음소거 상태입니다. 음향 설정에서 변경할 수 있습니다.",
                                   2.5f);
    else
        VoiceChatController::instance().OpenRoom(EnumData::VoiceChatUseScene::Competition);
}
