// Opens and closes the chat, from any screen. While the chat is closed, a line beside the button tells what
// was said last, and a dot that a whisper has come.
#pragma once

#include "engine/objects/routine.h"
#include "social/chat/chatting_message.h"

class ChatButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    // Opens the chat, and connects first when the client isn't connected.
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

    Type m_visibleType = Type::Channel;  // type of the message that the line shows
    engine::RoutineHandle m_hiding;
    // until when a tap opens the chat once it is connected, in seconds since the application's start
    double m_opensUntil = 0;
};

// The chat button of the top bar. Click presses it for code that has no button at hand.
class TopBtnChat : public ChatButton {
public:
    static void Click();
    void OnCreated() override {
        std::erase(s_buttons, nullptr);
        s_buttons.push_back(this);
    }

private:
    static inline std::vector<engine::Ref<TopBtnChat>> s_buttons;
};
