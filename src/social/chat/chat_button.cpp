/*
 * Connects the chat button with the state of Chatting: it draws the button, opens and closes the
 * chat panel, and shows incoming messages while the panel is closed. The callbacks are held from
 * OnEnabled to OnDisabled. A click without a registered connection leaves a deadline in
 * m_opensUntil, which OnConnected honours once the socket is up. A message passes OnMessage,
 * VisibleOrderType and SetOneLineChat, and HideLine takes the line away after a time that depends
 * on the type.
 */
#include "social/chat/chat_button.h"

#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "engine/application.h"
#include "engine/drawing/text.h"
#include "modes/instances/instance_run.h"
#include "player/user_options.h"
#include "social/chat/chat_lines.h"
#include "social/chat/chatting.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/zorvik_ui_modal_popup.h"

COMPONENT(ChatButton)
COMPONENT(TopBtnChat)

static double Now() { return engine::Application::instance().time().sinceStart; }

void ChatButton::Describe(engine::ComponentClass& type) {
    type.Operation("OpenChat", &ChatButton::OnClick);
    type.Operation("CloseLine", &ChatButton::CloseLine);
}

void ChatButton::OnEnabled() {
    Chatting& chat = Chatting::instance();
    chat.OnConnected.Add({this, &ChatButton::OnConnected});
    chat.OnDisconnected.Add({this, &ChatButton::UpdateBtnStatus});
    chat.OnRead.Add({this, &ChatButton::UpdateBtnStatus});
    chat.OnChattingMessageReceived.Add({this, &ChatButton::OnMessage});
    chat.OnNotificationReceived.Add({this, &ChatButton::OnNotification});
    UpdateBtnStatus();
}
// Each callback added in OnEnabled needs its counterpart here. The line is closed before the test
// for Chatting, because that has to happen even when the chat is already gone.
void ChatButton::OnDisabled() {
    CloseLine();
    if (!Chatting::HasInstance()) return;
    Chatting& chat = Chatting::instance();
    chat.OnConnected.Remove({this, &ChatButton::OnConnected});
    chat.OnDisconnected.Remove({this, &ChatButton::UpdateBtnStatus});
    chat.OnRead.Remove({this, &ChatButton::UpdateBtnStatus});
    chat.OnChattingMessageReceived.Remove({this, &ChatButton::OnMessage});
    chat.OnNotificationReceived.Remove({this, &ChatButton::OnNotification});
}

void ChatButton::UpdateBtnStatus() {
    Util::SetObjectVisible(object().Find("Off"), !Chatting::instance().IsConnected());
    Util::SetObjectVisible(object().Find("NewDot"),
                           Chatting::instance().hasUnread && Chatting::isChatEncabled());
    Util::SetButtonEnable(&object(), Chatting::isChatEncabled());
}
// A tap at 100 seconds sets the deadline to 110: a connection at 104 opens the chat, one at 112
// just updates the button.
void ChatButton::OnConnected() {
    if (Now() < m_opensUntil) OnClickImpl();
    UpdateBtnStatus();
}

void ChatButton::OnClick() {
    Chatting& chat = Chatting::instance();
    if (chat.IsConnected() && chat.UserRegistered()) return OnClickImpl();
    constexpr double patience = 10;  // later the player is busy with something else
    m_opensUntil = Now() + patience;
    chat.GetServerInfo();
}

void ChatButton::OnClickImpl() {
    // Cleared first, because this method toggles the panel: a second connection before the
    // deadline would otherwise close the chat again.
    m_opensUntil = 0;
    engine::Object* const chat = UIComponents::instance().Item("Chat");
    auto* const panel = chat ? chat->Get<ZorvikUIModalPopup>() : nullptr;
    if (!panel) return;
    if (chat->IsActiveSelf()) return panel->ClosePanel();
    // In battles, scenario maps, competitions and instance runs the panel takes the Urgent4th
    // depth. It is set before ShowPanel on each opening, since the same panel serves all screens.
    const bool isUrgent = LoadedSceneCheckUtil::isBattleState() || LoadedSceneCheckUtil::isScenarioMap() ||
                          LoadedSceneCheckUtil::isCompetitionScene() || InstanceRun::IsOn();
    panel->DepthGrade = isUrgent ? DepthManager::Grade::Urgent4th : DepthManager::Grade::Normal5th;
    panel->ShowPanel();
    CloseLine();
}

// ---- The latest message

void ChatButton::OnMessage(const ChattingMessage& message) {
    if (Chatting::IsOpen() || !Chatting::isChatEncabled()) return;
    Util::SetObjectVisible(object().Find("NewDot"), Chatting::instance().hasUnread);
    if (VisibleOrderType(message.Type)) SetOneLineChat(message);
}

// Whether an incoming message may replace the one that the line shows.
bool ChatButton::VisibleOrderType(Type incoming) const {
    // A type of equal or higher worth replaces the shown one. Over the type at index 2, worth 3,
    // index 5 with its 4 gets through, but index 1 with its 2 doesn't.
    constexpr int worth[] = {0, 2, 3, 1, 0, 4, 0};  // of each ChattingMessageType
    return incoming != Type::Error && incoming != Type::None &&
           worth[ToInt(incoming)] >= worth[ToInt(m_visibleType)];
}

void ChatButton::SetOneLineChat(const ChattingMessage& message) {
    engine::Object* const line = object().Find("Line");
    if (!line || !UserOptions::instance().chatOneLine) return;
    // During an automatic run the line stays away from the battle's menu.
    const engine::Object* const menu = object().parent();
    if (InstanceRun::IsOn() && menu && menu->name() == "Buttons") return;
    constexpr engine::Color white{1, 1, 1}, gold{1, 0.8f, 0}, pink{1, 0.62f, 0.78f},
        green{0.62f, 0.9f, 0.66f}, blue{0.55f, 0.8f, 1};
    constexpr engine::Color colors[] = {white, pink, gold, green, white, blue};
    // Noted after the early returns, so a message that isn't displayed doesn't hold back later
    // ones.
    m_visibleType = message.Type;
    line->SetActive(true);
    Util::SetUILabel(line->Find("Label"), colors[ToInt(message.Type)],
                     {"{0}", ChatLines::GetOneLineMsg(message)});
    // The timer of the previous message has to go first, or it would hide the new line too early.
    m_hiding.Stop();
    m_hiding = StartRoutine(HideLine(ClientConst::ChattingOneLineVisibleTime[ToInt(message.Type)]));
}
engine::Routine ChatButton::HideLine(float seconds) {
    co_await engine::RealSeconds(seconds);
    CloseLine();
}
// The type is reset together with the line, so that a message no longer visible stops competing in
// VisibleOrderType.
void ChatButton::CloseLine() {
    m_visibleType = Type::Channel;
    Util::SetObjectVisible(object().Find("Line"), false);
}

// With the chat open there is no popup, as Chatting adds the notification to the chat's records as
// well.
void ChatButton::OnNotification(const std::string& text) {
    if (!Chatting::IsOpen())
        PanelPopupCenterText::Show({"{0}", text::AsWritten(text)},
                                   ClientConst::ChattingNotificationViewDuration,
                                   PanelPopupCenterText::Color::red);
}

// Presses the first button that is active, after dropping references to buttons that are gone.
// Without an active one nothing happens.
void TopBtnChat::Click() {
    std::erase_if(s_buttons, [](const auto& button) { return !button; });
    for (const engine::Ref<TopBtnChat>& button : s_buttons)
        if (button->object().IsActive()) return button->OnClick();
}
