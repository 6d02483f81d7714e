// How players read what stands in the chat.
#pragma once

#include "engine/math.h"
#include "social/chat/chatting_message.h"

struct ChatLine {
    std::string text;
    engine::Color color;
    std::vector<int> stickers;  // stickers beside the text; an empty line below leaves room for them
    std::shared_ptr<const ChatRecord> record;  // none for an empty line
};

namespace ChatLines {

// The lines of a record; a long text takes several.
std::vector<ChatLine> Of(const std::shared_ptr<const ChatRecord>& record);
// A message for the line over other screens; empty for types that the line doesn't show.
std::string GetOneLineMsg(const ChattingMessage& message);

}  // namespace ChatLines
