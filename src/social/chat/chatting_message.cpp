/*
 * Converts chat messages to and from JSON, and turns a message whose text is itself a JSON object
 * into a sentence for players. On the sending side, ChatNotices packs a kind and its named values
 * into one string, which can travel as the Message of a chat message. On the receiving side, Read
 * fills the plain fields, and ReadNotice then parses Message and chooses a sentence by the number
 * in "type". ReadNotice therefore needs Message, Type and FromUserName to be set before it runs.
 */
#include "social/chat/chatting_message.h"

#include "core/texts/localization.h"
#include "core/texts/localized_text.h"
#include "engine/drawing/text.h"

using enum ChattingMessage::ChattingSubMsgType;
using EnumData::MultiplayShareMode;

// The battle key, host and share mode aren't taken from here, although Serialize writes them.
// ReadNotice gets them from the JSON inside Message.
void ChattingMessage::Read(const JsonObject& json) {
    json.Read("Message", Message);
    json.Read("FromUuid", FromUuid);
    json.Read("FromUserName", FromUserName);
    json.Read("ToChannelId", ToChannelId);
    json.Read("MessageIndex", MessageIndex);
    json.Read("Type", Type);
    json.Read("InputType", InputType);
}

void ChattingMessage::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("Message", Message);
    writer.Write("FromUuid", FromUuid);
    writer.Write("FromUserName", FromUserName);
    writer.Write("ToChannelId", ToChannelId);
    writer.Write("MessageIndex", MessageIndex);
    writer.Write("Type", ToInt(Type));
    writer.Write("InputType", ToInt(InputType));
    // A constant: ReadNotice takes the kind of a notice from "type" inside Message, not from this
    // member.
    writer.Write("subType", 0);
    writer.Write("sharedBattleKey", sharedBattleKey);
    writer.Write("hostUid", hostUid);
    writer.Write("shareMode", ToInt(shareMode));
    writer.EndObject();
}

// A FromUuid that doesn't parse as an unsigned 64-bit number gives 0 instead of an error.
std::uint64_t ChattingMessage::senderId() const { return text::Parse<std::uint64_t>(FromUuid).value_or(0); }

// ---- Notices

template <class... Members>
static std::string Pack(ChattingMessage::ChattingSubMsgType type, const Members&... members) {
    // Writes "type" first and then the pairs in the order of the arguments, so TreasureFound("A",
    // "B", 3) gives "type", then "getbasename": "A", "name": "B" and "tier": 3. ReadNotice looks
    // the members up by these names, so a name must be changed on both sides.
    JsonWriter writer;
    writer.BeginObject();
    writer.Write("type", ToInt(type));
    (writer.Write(members.first, members.second), ...);
    writer.EndObject();
    return writer.text();
}

std::string ChatNotices::TreasureEnhanced(std::string_view treasure, int level) {
    return Pack(TRESURE_ENHANCE, std::pair("name", treasure), std::pair("enhancelevel", level));
}
std::string ChatNotices::TreasureFound(std::string_view box, std::string_view treasure, int tier) {
    return Pack(TRESURE_GET, std::pair("getbasename", box), std::pair("name", treasure),
                std::pair("tier", tier));
}
std::string ChatNotices::SkinFound(std::string_view box, std::string_view skin) {
    return Pack(SKIN_GET, std::pair("getbasename", box), std::pair("name", skin));
}
// The sharer is packed as "name", but ReadNotice shows the FromUserName of the message in that
// place.
std::string ChatNotices::SharedMatch(std::string_view sharer, std::string_view player1,
                                     std::string_view player2, std::string_view battleKey,
                                     std::uint64_t hostUid, MultiplayShareMode mode) {
    return Pack(MULTIPLAY_SHARE, std::pair("name", sharer), std::pair("player1", player1),
                std::pair("player2", player2), std::pair("battleKey", battleKey),
                std::pair("hostUid", hostUid), std::pair("shareMode", ToInt(mode)));
}

// Sets `notice` for notices and shared matches. A text that is none of the known notices stands for itself.
void ChattingMessage::ReadNotice() {
    // Set before parsing, so that each early return below leaves a Notice with its own text.
    if (Type == ChattingMessageType::Notice) notice = text::AsWritten(Message);
    // Ordinary talk skips the parser. A typed text that merely begins with a brace reaches it,
    // fails and stays ordinary talk.
    if (!Message.starts_with('{')) return;
    json::value content;
    try {
        content = ParseJson(Message);
    } catch (const JsonError&) {
        return;
    }
    const JsonObject told(content);
    // Without a "type" the number is that of MAX, which matches none of the branches below.
    const int type = told.Get("type", ToInt(MAX));
    const bool isShare = type == ToInt(MULTIPLAY_SHARE);
    // Treasure and skin texts count only in a Notice, while a shared match counts in a message of
    // whichever type.
    if (Type != ChattingMessageType::Notice && !isShare) return;
    // Player names are shown as they were sent. Names of treasures, boxes and skins go through
    // `named`, which looks them up as localisation keys first.
    const auto written = [&](const char* member) { return text::AsWritten(told.Get(member, "")); };
    const auto named = [&](const char* member) {
        return text::AsWritten(Localization::Get(told.Get(member, "")));
    };
    if (isShare) {
        told.Read("battleKey", sharedBattleKey);
        told.Read("hostUid", hostUid);
        told.Read("shareMode", shareMode);
        const bool isWatch = shareMode == MultiplayShareMode::Watch;
        // A replay names both players. A watched match names both only when there is a second
        // player and a battle key; with "player2" empty, the sentence without {2} is chosen and
        // the third argument goes unused.
        const char* const text =
            !isWatch ? "[00ACFF]{0}[-]님이 [FFE400]{1}[-]님과 [FFE400]{2}[-]님의 경쟁전 복기를 공유했습니다."
            : told.Get("player2", "").empty() || sharedBattleKey.empty()
                ? "[00ACFF]{0}[-]님이 [FFE400]{1}[-]님의 경쟁전 관전을 공유했습니다."
                : "[00ACFF]{0}[-]님이 [FFE400]{1}[-]님과 [FFE400]{2}[-]님의 경쟁전 관전을 공유했습니다.";
        notice = LocalizedText(text, text::AsWritten(FromUserName), written("player1"), written("player2"))
                     .Build();
    } else if (type == ToInt(TRESURE_ENHANCE)) {
        notice = LocalizedText("보물 [{0}]의 강화 [LV {1}] 성공", named("name"), told.Get("enhancelevel", 1))
                     .Build();
    } else if (type == ToInt(TRESURE_GET)) {
        notice = LocalizedText("[{0}]에서 [★{1} {2}] 획득!", named("getbasename"), told.Get("tier", 1),
                               named("name"))
                     .Build();
    } else if (type == ToInt(SKIN_GET)) {
        notice =
            LocalizedText("[{0}]에서 장수 외형 [{1}] 획득!", named("getbasename"), named("name")).Build();
    }
}
