// Opens and closes the chat, from any screen. While the chat is closed, a line beside the button tells what
// was said last, and a dot that somebody has spoken to the player.
#pragma once

#include "engine/objects/routine.h"
#include "social/chat/chatting_message.h"

class ChatButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    // Connects first when that is needed.
    void OnClick();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    using Type = ChattingMessage::ChattingMessageType;

    void OnClickImpl();
    void OnConnected();
    void UpdateBtnStatus();
    void OnMessage(const ChattingMessage& message);
    void OnNotification(const std::string& text);
    bool VisibleOrderType(Type incoming) const;
    void SetOneLineChat(const ChattingMessage& message);
    engine::Routine HideLine(float seconds);
    void CloseLine();

    Type m_visibleType = Type::Channel;  // of the line that is seen
    engine::RoutineHandle m_hiding;
    bool m_try2Connect = false;
};

// The one that code can press which has none at hand.
class TopBtnChat : public ChatButton {
public:
    static void Click();
    void OnCreated() override { s_buttons.push_back(this); }

private:
    static inline std::vector<engine::Ref<TopBtnChat>> s_buttons;
};
