// Messages between chat clients, as JSON by way of the chat server. Enumerations travel as numbers.
#pragma once

#include "core/enum.h"
#include "core/enums/modes.h"
#include "core/json.h"

// The kinds of messages that clients send through the chat server.
ENUM(ChatBroadcastType, User, Message, UserRequest, WhisperRequest, WhisperResponse, Notification,
     CustomMessage, GuildMessage, SystemMessage)

struct ChattingMessage {
    CLASS_ENUM(ChattingMessageType, Channel, Whisper, Notice, Guild, Error, All, None)
    CLASS_ENUM(ChattingMessageInputType, Text, Emoticon)
    CLASS_ENUM(ChattingSubMsgType, TRESURE_ENHANCE, TRESURE_GET, MULTIPLAY_SHARE, SKIN_GET, MAX)

    std::string Message = {};  // a text, sticker ids joined by "_", or JSON from ChatNotices
    std::string FromUuid = {}, FromUserName = {}, ToChannelId = {};
    int MessageIndex = 0;
    ChattingMessageType Type = ChattingMessageType::Channel;
    ChattingMessageInputType InputType = ChattingMessageInputType::Text;
    // Set by ReadNotice for a match that is shared.
    std::string sharedBattleKey = {};
    std::uint64_t hostUid = 0;
    EnumData::MultiplayShareMode shareMode = EnumData::MultiplayShareMode::Replay;

    std::string notice = {};  // the text of a notice or a shared match for players; set by ReadNotice

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
    void ReadNotice();
    bool isNotice() const { return !notice.empty(); }
    std::uint64_t senderId() const;  // 0 when no player has sent the message
};

// Texts of notices, which each reader sees in the own language. Names are localisation keys.
namespace ChatNotices {

std::string TreasureEnhanced(std::string_view treasure, int level);
std::string TreasureFound(std::string_view box, std::string_view treasure, int tier);
std::string SkinFound(std::string_view box, std::string_view skin);
std::string SharedMatch(std::string_view sharer, std::string_view player1, std::string_view player2,
                        std::string_view battleKey, std::uint64_t hostUid, EnumData::MultiplayShareMode mode);

}  // namespace ChatNotices

// An entry of the chat's history.
struct ChatRecord {
    enum class Kind {
        Message,
        Answer,        // the player's own whisper, which the named player has received
        NotFound,      // a whisper that nobody has received
        Notification,  // a notice from the server
        Joined         // the player has joined a channel
    };
    Kind kind = Kind::Message;
    ChattingMessage message = {};
};
