/*
 * Turns chat records into the text, colour and stickers that players see. ChatLines::Of serves the
 * chat itself: TextOf words a record by its kind and then by its type, and long notices are cut
 * into several lines. GetOneLineMsg makes the short form for the line beside the chat button. Both
 * expect that ReadNotice has already run on a message that carries a notice, since they take its
 * finished text.
 */
#include "social/chat/chat_lines.h"

#include "core/texts/localization.h"
#include "core/texts/localized_text.h"
#include "data/tables/stickers.h"
#include "engine/drawing/text.h"
#include "player/user_options.h"
#include "social/chat/chatting.h"
#include "ui/messages/stickers.h"

using EnumData::Locale;
using Type = ChattingMessage::ChattingMessageType;
using Kind = ChatRecord::Kind;

namespace {

constexpr engine::Color channelColor{0.96f, 0.92f, 0.82f}, noticeColor{1, 0.8f, 0.2f},
    whisperColor{1, 0.62f, 0.78f}, guildColor{0.62f, 0.9f, 0.66f}, allColor{0.55f, 0.8f, 1};

struct Look {
    const char* word;
    engine::Color color;
};
// Words and colours by ChattingMessageType.
constexpr Look looks[] = {{"일반", channelColor}, {"귓속말", whisperColor}, {"알림", noticeColor},
                          {"연합", guildColor},   {"알림", noticeColor},    {"전체", allColor},
                          {"알림", noticeColor}};

std::string NationOf(const ChattingMessage& message, const char* form) {
    return LocalizedText(form, text::AsWritten(message.FromUserName)).Build();
}

// Names of stickers, such as "좋아요(기본 스티커)", for players who have switched the pictures off.
std::string NamesOf(const std::vector<int>& stickers) {
    // Each id needs a row in the Sticker table. The first set that contains the sticker gives the
    // name in brackets, and the break keeps a sticker of two sets from getting two. One that is in
    // no set stands without brackets.
    std::string names;
    for (const int id : stickers) {
        names += Localization::Get(Rows<Sticker>()[id]->displayName);
        for (const StickerSet& set : Rows<StickerSet>())
            if (std::ranges::count(set.stickerId, id) > 0) {
                names += '(' + Localization::Get(set.name) + ") ";
                break;
            }
    }
    return "[00E7FFFF]" + names + "[-]";
}

// Languages in which a notice takes more than a line.
bool HasLongTexts() {
    return Localization::language() == Locale::EN_US || Localization::language() == Locale::VI_VN;
}

bool IsEmoticon(const ChattingMessage& message) {
    return message.InputType == ChattingMessage::ChattingMessageInputType::Emoticon;
}

// Takes apart the ids that Chatting builds. "normalRoom_0" becomes channel 1, since players count
// from one. "normalRoomUS_2" becomes channel 3, with the part "US" looked up among the languages.
// An id without a number, or with another beginning, is named as a watch channel.
std::string ChannelName(const std::string& roomId) {
    if (roomId.starts_with("guildRoom_")) return Localization::Get("연합");
    const std::size_t number = roomId.rfind('_');
    const auto index = text::Parse<int>(std::string_view(roomId).substr(number + 1));
    // Also covers an id without an underscore, so the position in number is valid for the cut
    // below.
    if (!roomId.starts_with("normalRoom") || !index) return Localization::Get("관전 채널");
    const std::string name = LocalizedText("채널 {0}", *index + 1).Build();
    // Channels of a language have its name between "normalRoom" and their number.
    const std::string_view language = std::string_view(roomId).substr(10, number - 10);
    for (const auto& [languageName, locale] : Chatting::Languages)
        if (EnumName(locale) == language) return Format("{0} {1}", languageName, name);
    return name;
}

// The text of a record without its stickers, which are pictures of their own.
std::string TextOf(const ChatRecord& record, std::string_view body) {
    const ChattingMessage& message = record.message;
    const std::string word = Localization::Get(looks[ToInt(message.Type)].word);
    switch (record.kind) {
        // Chatting::OnWhisperResponse has put the reader's name into FromUserName, which is why
        // the wording here is "to" and not "from".
        case Kind::Answer:
            return Format("[{0}] {1} : {2}", word, NationOf(message, "「{0}」국에게"), body);
        case Kind::NotFound:
            return Format("[{0}] {1}", Localization::Get("알림"),
                          Localization::Get("귓속말 상대가 접속해 있지 않거나 없는 상대입니다."));
        case Kind::Notification:
            return std::string(body);
        case Kind::Joined:
            return LocalizedText("「{0}」국이 {1}에 접속하였습니다.", text::AsWritten(message.FromUserName),
                                 ChannelName(message.ToChannelId))
                .Build();
        case Kind::Message:
            break;
    }
    // Reached by Kind::Message alone, as the other kinds have returned above.
    switch (message.Type) {
        case Type::Notice:
            return Format(HasLongTexts() ? "[{0}] {1}\n {2}" : "[{0}] {1} {2}", word,
                          NationOf(message, "「{0}」국이"), message.notice);
        case Type::Error:
            return Format("[{0}] {1}", word, body);
        case Type::Whisper:
            if (message.isNotice()) return message.notice;
            return Format("[{0}] {1} : {2}", word, NationOf(message, "「{0}」국이"), body);
        default:
            if (message.isNotice()) return message.notice;
            return Format("[{0}] {1} : {2}", word, text::AsWritten(message.FromUserName), body);
    }
}

}  // namespace

std::vector<ChatLine> ChatLines::Of(const std::shared_ptr<const ChatRecord>& record) {
    const ChattingMessage& message = record->message;
    // News is coloured by its kind, because such a record may carry a message whose type was never
    // set.
    const bool isNews =
        record->kind == Kind::NotFound || record->kind == Kind::Joined || record->kind == Kind::Notification;
    ChatLine line{.text = {},
                  .color = isNews ? noticeColor : looks[ToInt(message.Type)].color,
                  .stickers = IsEmoticon(message) ? Stickers::Read(message.Message) : std::vector<int>(),
                  .record = record};
    if (!line.stickers.empty()) {
        const bool areShown = UserOptions::instance().chatEmoticon;
        // The text is built before the stickers are cleared, since their names are taken from the
        // same list.
        line.text = TextOf(*record, areShown ? "" : NamesOf(line.stickers));
        if (!areShown) line.stickers.clear();
        std::vector lines{std::move(line)};
        // The empty line has no record and makes room for the pictures of the line above.
        if (areShown) lines.emplace_back();
        return lines;
    }
    line.text = TextOf(*record, text::AsWritten(message.Message));

    const bool isLong =
        record->kind == Kind::Notification || (HasLongTexts() && message.Type == Type::Notice);
    if (!isLong) return {std::move(line)};
    // At a width of 50, a part of 120 characters gives lines of 50, 50 and 20. The loop runs at
    // least once, so an empty part keeps its empty line.
    const int width = HasLongTexts() ? 80 : 50;
    std::vector<ChatLine> lines;
    for (const std::string_view part : text::Split(line.text, '\n')) {
        int begin = 0;
        do {
            // Each piece is a copy with the same colour and record. The text of line itself must
            // stay as it is, because part looks into it.
            lines.push_back(line);
            lines.back().text = text::Substring(part, begin, width);
            begin += width;
        } while (begin < text::Length(part));
    }
    return lines;
}

std::string ChatLines::GetOneLineMsg(const ChattingMessage& message) {
    const std::vector<int> stickers =
        IsEmoticon(message) ? Stickers::Read(message.Message) : std::vector<int>();
    const std::string name = text::AsWritten(message.FromUserName);
    if (message.Type == Type::Notice)
        return Format("{0} {1}", NationOf(message, "「{0}」국이"), message.notice);
    // Relies on the order of the enum: types that come after All have no short form.
    if (message.Type > Type::All || message.Type == Type::Error) return "";
    // A shared match is announced with a fixed sentence instead of the sender's text.
    if (message.isNotice()) return Localization::Get("공유된 대전이 있습니다.");
    return Format("{0} : {1}", name, stickers.empty() ? text::AsWritten(message.Message) : NamesOf(stickers));
}
