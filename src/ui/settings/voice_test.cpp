/*
 * Joins a voice room for a microphone test and shows a mark while the player is heard. m_isTesting
 * separates this test from other voice chats that use the same controller. OnUpdate() compares it
 * with the connection and refreshes the label, and Leave() ends the test from the button or on
 * destruction.
 */
#include "ui/settings/voice_test.h"

#include "core/loaded_scene_check_util.h"
#include "player/my_user_data.h"
#include "pvp/voice/voice_chat_controller.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

using NetStatus = VoiceChatController::NetStatus;

COMPONENT(VoiceTest)

static VoiceChatController& Voice() { return VoiceChatController::instance(); }

void VoiceTest::Describe(engine::ComponentClass& type) { type.Operation("OnBtnTest", &VoiceTest::OnBtnTest); }

void VoiceTest::OnCreated() {
    Voice().PlayerStartedSpeaking.Add({this, [this](std::uint64_t uid) { ShowSpeaking(uid, true); }});
    Voice().PlayerStoppedSpeaking.Add({this, [this](std::uint64_t uid) { ShowSpeaking(uid, false); }});
}

void VoiceTest::OnBtnTest() {
    using Toast = PanelPopupCenterText;
    // Comes first, so during a battle the button can't end a running test either.
    if (LoadedSceneCheckUtil::isBattleState())
        return Toast::Show("전투 중에는 음성 대화 시험을 할 수 없습니다.", 1, Toast::Color::red);
    if (m_isTesting) {
        if (Voice().status() == NetStatus::Connected) Leave();  // joining can't be cancelled on its way
        return;
    }
    if (Voice().status() != NetStatus::Disconnected) return Toast::Show("이미 음성 대화에 참여 중입니다.", 2);
    Voice().JoinRoom(EnumData::VoiceChatUseScene::Setting, VoiceChatController::TestRoom());
    // The status must have left Disconnected by the next OnUpdate(), which would otherwise take
    // the test as over.
    m_isTesting = true;
    ShowState();
}

// Ends the test when the connection is lost.
void VoiceTest::OnUpdate() {
    if (!m_isTesting) return;
    if (Voice().status() == NetStatus::Disconnected) m_isTesting = false;
    ShowState();
}

void VoiceTest::Leave() {
    // Clearing the flag first makes a second call harmless and spares a room that isn't this
    // test's. On destruction the controller may already be gone, hence HasInstance().
    if (std::exchange(m_isTesting, false) && VoiceChatController::HasInstance()) Voice().LeaveRoom();
    ShowState();
}

void VoiceTest::ShowState() const {
    // The flag is tested first, so after Leave() the controller isn't touched.
    const bool isOn = m_isTesting && Voice().status() == NetStatus::Connected;
    Util::SetUILabel(object().Find("Test/Label"), isOn ? "시험 종료" : "시험 시작");
    if (!isOn) Util::SetObjectVisible(object().Find("Speaking"), false);
}

// Shows that the microphone hears the player.
void VoiceTest::ShowSpeaking(std::uint64_t uid, bool isSpeaking) const {
    // The events report any speaker by uid; the player's own is the one that counts.
    if (m_isTesting && uid == Mine().info->uid) Util::SetObjectVisible(object().Find("Speaking"), isSpeaking);
}
