// How players read what stands in the chat.
#pragma once

#include "engine/math.h"
#include "social/chat/chatting_message.h"

struct ChatLine {
    std::string text;
    engine::Color color;
    std::vector<int> stickers;                 // beside the text; the next line leaves room for them
    std::shared_ptr<const ChatRecord> record;  // none for that line
};

namespace ChatLines {

// Long ones take several lines.
std::vector<ChatLine> Of(const std::shared_ptr<const ChatRecord>& record);
// For the ticker over other screens; empty for what isn't shown there.
std::string GetOneLineMsg(const ChattingMessage& message);

}  // namespace ChatLines
