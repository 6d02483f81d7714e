/*
 * Runs the player's side of the chat: the socket connection, the rooms, sending, receiving and the
 * history. Connect fetches the address and a key, OnSocketConnected registers the player, and the
 * server's "userRegistered" starts Enter, which joins the channel and the guild's room. Until then
 * m_userRegistered is false, and joining and broadcasting do nothing. What others send arrives in
 * OnBroadcastTo, is handed on by its type, and ends as a record in Add, which files it by room and
 * tells the listeners. m_joinedChannelIds is the common ground of it all: it is what the player
 * announces to others, and what their announcements are compared with.
 */
#include "social/chat/chatting.h"

#include <chrono>

#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/guarded.h"
#include "core/texts/languages.h"
#include "core/texts/localization.h"
#include "data/kinds.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "net/server_time.h"
#include "net/socket_io_client.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/application_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"

COMPONENT(Chatting)

namespace {

constexpr const char* localeKey = "chat_room_locale_option";
constexpr const char* guildRoom = "guildRoom_";
constexpr const char* announcements = "_pub_";  // suffix of the room where friends hear what a player does
constexpr const char* messageRecord = "Chat.ChattingMessage";
constexpr const char* noChannel = "채팅 채널 정보를 가져오는데 실패하였습니다. 다시 시도해 주세요.";
RequestOptions Quiet() { return {.showNetworkIndicator = false}; }
void Toast(const char* text) { PanelPopupCenterText::Show(text, 2); }
// "normalRoomUS_3" gives 3. An id without an underscore gives -1, and one whose ending isn't a
// number gives 0.
int NumberOfRoom(std::string_view id) {
    const std::size_t begin = id.find('_');
    return begin == id.npos ? -1 : text::Parse<int>(id.substr(begin + 1)).value_or(0);
}

}  // namespace

void Chatting::Room::Read(const JsonObject& json) {
    json.Read("id", id);
    json.Read("userCnt", userCnt);
    json.Read("status", status);
    // Derived from the id, so it has to come after the id has been read.
    index = NumberOfRoom(id);
}
void Chatting::ChatBlockUser::Read(const JsonObject& json) {
    json.Read("block_user_id", userId);
    json.Read("block_nation_name", nationName);
}

void Chatting::OnCreated() {
    const UserOptions& options = UserOptions::instance();
    // The stored number is clamped before it becomes an enum value, so a damaged preference such
    // as -3 turns into 0. VN is replaced by US.
    const auto none = options.chatRoomLocaleEnabled ? EChatRoomLocale::US : EChatRoomLocale::Base;
    const int stored = engine::Stored().GetInt(localeKey, ToInt(none));
    m_roomLocale = EChatRoomLocale{std::clamp(stored, 0, ToInt(EChatRoomLocale::JP))};
    if (m_roomLocale == EChatRoomLocale::VN) m_roomLocale = EChatRoomLocale::US;

    m_socket = object().Add<SocketIoClient>();
    m_socket->reconnectDelay = ClientConst::ChattingReconnectDelaySec;
    // The handlers are set up even when the player has switched the chat off, while the hourly key
    // and the first connection depend on that option.
    m_socket->On("broadcastTo", {this, &Chatting::OnBroadcastTo});
    m_socket->On("broadcastDisconnectingTo",
                 {this, [this](const JsonObject& user) { OnChattingUser(user, true); }});
    m_socket->On("connect", {this, [this](const JsonObject&) { OnSocketConnected(); }});
    m_socket->On("disconnect", {this, [this](const JsonObject&) { OnSocketDisconnected(); }});
    m_socket->On("userRegistered", {this, [this](const JsonObject&) { m_entering = StartRoutine(Enter()); }});
    // The event isn't matched to a particular whisper, so all pending ones are dropped.
    // WaitForAnswer then finds its index gone and doesn't report the same failure again.
    m_socket->On("notFoundRoomId", {this, [this](const JsonObject&) {
                                        m_whisperResponseMsgIndex.clear();
                                        Add({.kind = ChatRecord::Kind::NotFound, .message = {}});
                                        OnWhisperNotFoundResponded.Raise();
                                    }});
    m_socket->On("checkBanContents", {this, [this](const JsonObject&) {
                                          StartRoutine(Util::CheckBan(EnumData::BanContentsType::Chat));
                                      }});
    if (!options.chatEnabled) return;
    CentralTimer::instance().AddTimer(CentralTimer::HOUR, {this, &Chatting::RefreshKey});
    GetServerInfo();
}

// ---- The connection

bool Chatting::isChatEncabled() {
    return UserOptions::instance().chatEnabled && Mine().saveflags->GetSaveFlagValue(Ids::chatIsOpen) > 0;
}
bool Chatting::IsOpen() {
    return UIComponents::hasInstance() && UIComponents::instance().IsActiveSelf("Chat");
}
bool Chatting::IsConnected() const { return m_socket && m_socket->IsConnected(); }
bool Chatting::IsConnecting() const { return m_socket && m_socket->IsConnecting(); }

// Asks for the address first and then for the key, and gives up when either is missing. The key
// has to be stored before the socket connects, because OnSocketConnected sends it. The state of an
// earlier connection is cleared at the same point, so nothing counts as joined until the server
// has registered the player again.
engine::Routine Chatting::Connect() {
    constexpr const char* failure = "채팅 서버 정보를 가져오는데 실패하였습니다. 다시 시도해 주세요.";
    const Reply info = co_await HttpRequest::SendAndWait("/chat/getServerInfo", {}, Quiet());
    if (info.failed()) Toast(failure);
    const JsonObject server = info.packet().Object("chatServerInfo");
    if (!info.success() || !server.Find("ip")) co_return;
    const std::string address = Format("{0}:{1}", server.Get("ip", ""), server.Get("port", 0));
    const Reply key = co_await HttpRequest::SendAndWait("/chat/getAuthKey", {}, Quiet());
    if (key.failed()) Toast(failure);
    if (!key.success() || !key.packet().Find("chatKey")) co_return;
    m_authKey = key.packet().Get("chatKey", "");
    ForgetOthers();
    m_socket->Connect(address);
}

// The joined rooms must be cleared, since JoinToChannel skips a room that is listed. Friends are
// forgotten so that RegisterFriends subscribes to them again. The chosen channel, the room list
// and the history stay, which lets Enter bring the player back to the same channel.
void Chatting::ForgetOthers() {
    m_userRegistered = false;
    m_joinedChannelIds.clear();
    m_channel2uuids.clear();
    m_chattingUsers.clear();
    m_friendUuids.clear();
}

// Replaces the key for the next registration and leaves the running connection alone. After a
// failed request the old key remains.
engine::Routine Chatting::SendGetChatAuthKey() {
    const Reply reply = co_await HttpRequest::SendAndWait("/chat/getAuthKey", {}, Quiet());
    if (reply.success()) reply.packet().Read("chatKey", m_authKey);
}

void Chatting::OnSocketConnected() {
    const UserInfo& player = *Mine().info;
    m_userName = player.nationName;
    m_socket->Emit("registerUser",
                   {{"UUID", std::to_string(player.uid)}, {"UserName", m_userName}, {"AuthKey", m_authKey}});
    // Raised before the server has confirmed the registration. Listeners may open the chat now,
    // but sending has to wait for "userRegistered".
    OnConnected.Raise();
}

void Chatting::OnSocketDisconnected() {
    Toast("채팅 서버와 연결이 끊어졌습니다.\n자동으로 다시 연결되지 않으면 채팅 버튼을 클릭하십시오.");
    // Enter may still be waiting for a reply. Without the stop it would go on beside the one that
    // the next registration starts.
    m_entering.Stop();
    ForgetOthers();
    OnDisconnected.Raise();
}

// Runs after the registration: it asks for the block list, joins a channel, and then the guild's room.
engine::Routine Chatting::Enter() {
    // Has to come first, since EmitUserMe and JoinToChannel do nothing without it.
    m_userRegistered = true;
    EmitUserMe(m_userName + announcements);
    MyGuildData& guild = MyGuildData::instance();
    // Enter runs again after each reconnection, so the callbacks are removed before they are
    // added, or they would pile up.
    guild.deserializeMeCallback.Remove({this, &Chatting::FollowGuild});
    guild.deserializeMeCallback.Add({this, &Chatting::FollowGuild});
    GuildManager::OnGuildError.Remove({this, &Chatting::OnGuildError});
    GuildManager::OnGuildError.Add({this, &Chatting::OnGuildError});

    const Reply blocked = co_await HttpRequest::SendAndWait("/chat/getBlockList", {}, Quiet());
    engine::Guard("blocked players", [&] {
        // The known list is emptied only when the reply brings a new one, so a failed request
        // doesn't unblock anybody. This step precedes the saved guild messages, which are filtered
        // by the list.
        if (blocked.packet().Find("ChatBlockList")) m_chatBlockUserList.clear();
        for (const json::value& user : blocked.packet().Array("ChatBlockList")) {
            ChatBlockUser read;
            read.Read(user);
            AddBlockUser(read);
        }
    });
    // On the first entry the channel is empty and the server may choose. After a lost connection
    // it names the channel where the player was.
    co_await Guarded("the chat's channels", ChooseChannel(m_roomLocale, m_normalChannelId));
    if (!GuildManager::isGuildMember()) co_return;

    const std::string room = GetGuildRoomId(GuildManager::myGuildId());
    const Reply saved =
        co_await HttpRequest::SendAndWait("/chat/getGuildSaveMessage", {{"room_id", room}}, Quiet());
    if (!saved.success()) co_return;
    // Old guild records are taken out of both the guild's list and the common one before the saved
    // ones go in, since a reconnection would otherwise show them twice.
    m_chattingMessages[room].clear();
    std::erase_if(m_chattingMessages[allRoomId],
                  [](const auto& record) { return record->message.Type == Type::Guild; });
    for (const json::value& broadcast : saved.packet().Array("guildChatSaveMessage")) {
        // Caught for each message, so one that can't be read doesn't cost the others.
        try {
            const JsonObject told(broadcast);
            if (told.Get("Type", BroadcastType::User) != BroadcastType::GuildMessage) continue;
            ChatRecord record;
            record.message.Read(told.Nested("Json"));
            record.message.ReadNotice();
            // The false marks the message as history: it is filed, but OnRecord isn't raised for
            // it.
            if (!IsBlockUser(record.message.senderId())) Add(std::move(record), false);
        } catch (const JsonError& error) {
            engine::LogWarning("a saved chat message that can't be read: " + std::string(error.what()));
        }
    }
    FollowGuild();
}

// ---- Rooms

std::string Chatting::baseRoomId() const {
    constexpr const char* base = "normalRoom";
    return UserOptions::instance().chatRoomLocaleEnabled ? base + std::string(EnumName(m_roomLocale)) : base;
}

// Moves the player to a channel: the given one, or one of the server's choice when roomId is
// empty. The id is taken by value, because callers pass m_normalChannelId, which changes below,
// and because the routine waits in between.
engine::Routine Chatting::ChooseChannel(EChatRoomLocale locale, std::string roomId) {
    const bool isChosen = !roomId.empty();
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/chat/getRoomList", {{"want_room_id", !isChosen}, {"room_type", ToInt(locale)}}, Quiet());
    if (reply.failed()) Toast(noChannel);
    const bool isTold = reply.success() && reply.packet().Find("chatRoomList");
    // Without a list the player returns to the current channel. If there is none yet and the
    // request wasn't dropped, the method goes on, and ChooseNormalChannel has to do with the rooms
    // already known.
    if (!isTold && (reply.wasDropped() || !m_normalChannelId.empty())) {
        JoinToChannel(m_normalChannelId);  // the player isn't there any more after a lost connection
        co_return;
    }
    if (isTold) ReadRooms(reply.packet().Array("chatRoomList"));
    if (!isChosen) reply.packet().Read("joinRoomID", roomId);
    const auto room = std::ranges::find(m_rooms, roomId, &Room::id);
    // The player's own channel doesn't count as full, so a reconnection can lead back into it.
    const bool isFull =
        room != m_rooms.end() && room->status == ERoomStatus::Full && roomId != m_normalChannelId;
    if (isFull && !isChosen) roomId.clear();  // the server's choice: another channel does as well
    if (isFull && isChosen) {
        PanelPopupCenterText::ShowInputIgnored("채널이 포화 상태여서 입장할 수 없습니다.", 2);
        co_return;
    }
    // Saved after the refusal of a full channel, so a failed switch keeps the old locale, and
    // before ChooseNormalChannel, which builds new ids from it.
    if (locale != m_roomLocale) {
        m_roomLocale = locale;
        engine::Stored().SetInt(localeKey, ToInt(locale));
    }
    // The old room is left while m_normalChannelId still names it. When the channel stays the
    // same, JoinToChannel joins it only if the player isn't in it.
    if (roomId != m_normalChannelId) LeaveFromChannel(m_normalChannelId);
    m_normalChannelId = roomId;
    if (roomId.empty()) ChooseNormalChannel();
    JoinToChannel(m_normalChannelId);
}

// The watch room isn't part of the server's list and therefore survives the update. Sorting by the
// pair puts it first, as false comes before true, and the others follow by their number.
void Chatting::ReadRooms(const json::array& list) {
    std::erase_if(m_rooms, [](const Room& room) { return !room.isWatchRoom; });
    for (const json::value& json : list) m_rooms.emplace_back().Read(json);
    std::ranges::sort(m_rooms, {}, [](const Room& room) { return std::pair(!room.isWatchRoom, room.index); });
}

// Chooses the emptiest channel, or a new one when all are well filled.
void Chatting::ChooseNormalChannel() {
    const Room* emptiest = nullptr;
    // Among equally empty rooms the last one wins: with 12, 5 and 5 users it is the third. Full
    // rooms are passed over.
    for (const Room& room : m_rooms)
        if (room.status != ERoomStatus::Full && (!emptiest || room.userCnt <= emptiest->userCnt))
            emptiest = &room;
    if (emptiest && emptiest->userCnt <= ClientConst::ChattingMakeRoomUserCount) {
        m_normalChannelId = emptiest->id;
        return;
    }
    // Counts upward to the first id that isn't listed. The new room goes into the list at once, so
    // that it can be found there before the server reports it.
    Room room;
    do {
        room.id = baseRoomId() + '_' + std::to_string(++room.index);
    } while (std::ranges::count(m_rooms, room.id, &Room::id) > 0);
    m_normalChannelId = room.id;
    m_rooms.push_back(std::move(room));
}

// Does nothing without a registration, for an empty id, or for a room already joined, so callers
// needn't check. The id is listed before EmitUserMe, because others take the player for a member
// by the list in that message. The request at the end makes the members introduce themselves in
// return.
void Chatting::JoinToChannel(const std::string& roomId) {
    if (!m_userRegistered || roomId.empty() || std::ranges::count(m_joinedChannelIds, roomId) > 0) return;
    m_joinedChannelIds.push_back(roomId);
    m_channel2uuids[roomId].clear();
    m_socket->Emit("joinRoom", {{"RoomId", roomId}});
    EmitUserMe(roomId);
    EmitBroadcast(BroadcastType::UserRequest, json::object{{"FromUserName", m_userName}}, roomId);
}
void Chatting::LeaveFromChannel(const std::string& id) {
    const std::string roomId = id;  // a copy, since the id may be a member that changes below
    // The erasure doubles as the test for membership. It has to precede EmitUserMe, whose list
    // must lack the room, and "leaveRoom" comes last so that the message still goes out from
    // inside.
    if (!m_userRegistered || std::erase(m_joinedChannelIds, roomId) == 0) return;
    m_channel2uuids.erase(roomId);
    EmitUserMe(roomId);  // tells the room that the player has left it
    m_socket->Emit("leaveRoom", {{"RoomId", roomId}});
}

// The watch room takes the place of the normal channel, so messages to and from the channel go by
// its id. An earlier watch room is dropped, which leaves one at most. The old channel must be left
// before m_normalChannelId is overwritten.
void Chatting::JoinToMultiplayWatchChannel(const std::string& roomId) {
    LeaveFromChannel(m_normalChannelId);
    std::erase_if(m_rooms, [](const Room& room) { return room.isWatchRoom; });
    m_rooms.insert(m_rooms.begin(), Room{.id = roomId, .index = 0, .isWatchRoom = true});
    m_normalChannelId = roomId;
    JoinToChannel(roomId);
}
void Chatting::LeaveFromMultiplayWatchChannel() {
    if (std::erase_if(m_rooms, [](const Room& room) { return room.isWatchRoom; }) == 0) return;
    LeaveFromChannel(m_normalChannelId);
    // Emptied so that ChooseChannel doesn't return to the watch room when its request fails.
    m_normalChannelId.clear();
    if (m_userRegistered) StartRoutine(ChooseChannel(m_roomLocale));
}

// Leaves the old inbox in any case: the server itself has put the player there at the registration. It takes
// a goodbye in the new name only.
void Chatting::ChangeUserName(const std::string& newName) {
    // Kept from before the change, because inboxId() gives another room once m_userName is new.
    const std::string oldInbox = inboxId();
    m_userName = newName;
    LeaveFromChannel(oldInbox);
    if (m_userRegistered) m_socket->Emit("leaveRoom", {{"RoomId", oldInbox}});
    JoinToChannel(inboxId());
}

// Brings the guild rooms in line with the current guild. For a player without one, own is empty:
// all guild rooms are left, and JoinToChannel ignores the empty id. When nothing has changed,
// nothing is sent.
void Chatting::FollowGuild() {
    const std::string own =
        GuildManager::isGuildMember() ? GetGuildRoomId(GuildManager::myGuildId()) : std::string();
    LeaveGuildRoomsBut(own);
    JoinToChannel(own);
}
void Chatting::OnGuildError(const std::string& errorType, bool&) {
    if (errorType == "guild_err_not_in_guild") LeaveGuildRoomsBut("");
}
void Chatting::LeaveGuildRoomsBut(const std::string& own) {
    // Goes through a copy, since LeaveFromChannel erases from the list.
    for (const std::string& room : std::vector(m_joinedChannelIds))
        if (room.starts_with(guildRoom) && room != own) LeaveFromChannel(room);
}

// ---- Sending

template <class Record>
void Chatting::EmitBroadcast(BroadcastType type, const Record& record, const std::string& roomId) {
    // The record travels as text inside the "Json" field, so OnBroadcastTo parses it in a second
    // step. The platform -1 is the value that receivers accept without a check of their own
    // platform.
    if (!m_userRegistered) return;
    JsonWriter writer;
    writer.Write(record);
    m_socket->Emit("broadcastTo", {{"Type", ToInt(type)},
                                   {"Json", writer.text()},
                                   {"ToRoomId", roomId},
                                   {"PlatformType", -1},
                                   {"isMine", true}});
}

// Sends a full picture of the player rather than a change. Receivers compare the list of rooms
// with their own in OnChattingUser, so the same message serves for arriving, leaving and a new
// state.
void Chatting::EmitUserMe(const std::string& roomId) {
    EmitBroadcast(BroadcastType::User,
                  json::value{{"UUID", std::to_string(Mine().info->uid)},
                              {"UserName", m_userName},
                              {"State", ToInt(m_myState)},
                              {"JoinedChannelIds", json::value_from(m_joinedChannelIds)},
                              {"NormalChannelId", m_normalChannelId},
                              {"RoomLocale", ToInt(m_roomLocale)}},
                  roomId);
}

void Chatting::SetMyState(ChattingUserState state) {
    // An unchanged state isn't sent. A new one goes to each joined room and also to the
    // announcements, since a friend needn't share a room with the player.
    if (std::exchange(m_myState, state) == state) return;
    for (const std::string& room : m_joinedChannelIds) EmitUserMe(room);
    EmitUserMe(m_userName + announcements);
}

// Sends a message together with the name of its record type.
void Chatting::EmitTyped(BroadcastType type, const std::string& text, const std::string& roomId) {
    // The message is written as text, wrapped with its type name and written once more by
    // EmitBroadcast. ReadTyped undoes the inner layer.
    JsonWriter message;
    message.Write(Compose(text, roomId, Type::Notice, InputType::Text));
    EmitBroadcast(type, json::object{{"Type", messageRecord}, {"Value", message.text()}}, roomId);
}
void Chatting::NotifyTo(const std::string& nationName, const std::string& text) {
    EmitTyped(BroadcastType::Notification, text, GetSubRoomId(nationName));
}
void Chatting::CustomMessageTo(const std::string& roomId, const std::string& text) {
    EmitTyped(BroadcastType::CustomMessage, text, roomId);
}

// Each call uses up a number of m_messageIndex. OnChattingMessage draws on the same counter for
// what others say, so both fall into one order.
ChattingMessage Chatting::Compose(const std::string& text, const std::string& roomId, Type type,
                                  InputType inputType) {
    return {.Message = text,
            .FromUuid = std::to_string(Mine().info->uid),
            .FromUserName = m_userName,
            .ToChannelId = roomId,
            .MessageIndex = m_messageIndex++,
            .Type = type,
            .InputType = inputType};
}
// Channel and All have no broadcast type of their own and go out as Message. The receiver tells
// them apart by the type inside the record.
void Chatting::Emit(ChattingMessage message) {
    const BroadcastType type = message.Type == Type::Whisper  ? BroadcastType::WhisperRequest
                               : message.Type == Type::Notice ? BroadcastType::SystemMessage
                               : message.Type == Type::Guild  ? BroadcastType::GuildMessage
                                                              : BroadcastType::Message;
    EmitBroadcast(type, message, message.ToChannelId);
}

bool Chatting::ChatToAll(const std::string& text, Type type, InputType inputType) {
    if (!m_userRegistered) return false;
    Emit(Compose(text, allRoomId, type, inputType));
    return true;
}
// Without a chat instance, or before the registration, the notice is dropped.
void Chatting::Announce(const std::string& notice) {
    if (HasInstance()) instance().ChatToAll(notice, Type::Notice, InputType::Text);
}

bool Chatting::ChatToChannel(const std::string& roomId, const std::string& text, Type type,
                             InputType inputType) {
    if (!m_userRegistered) return false;
    if (roomId.empty()) {
        Toast(noChannel);
        return false;
    }
    if (type == Type::Channel) {
        constexpr int most = ClientConst::ChattingNormalChatSendCountLimit;
        constexpr double interval = ClientConst::ChattingNormalChatIntervalSec;
        const DateTime now = ServerTime::Now();
        // The list holds the times at which earlier posts stop counting, the oldest in front. With
        // a limit of 3 and an interval of 10 seconds, posts at 0, 4 and 6 leave 10, 14 and 16. A
        // fourth at 7 is refused with 3 seconds to go, and at 11 it passes. Refused posts aren't
        // noted and don't prolong the wait.
        std::erase_if(m_normalChatCoolTimes, [now](DateTime end) { return end < now; });
        if (m_normalChatCoolTimes.size() >= most) {
            const int rest = static_cast<int>((m_normalChatCoolTimes.front() - now).totalSeconds());
            TellError(LocalizedText("{0}초내에 {1}개의 글까지만 입력 할 수 있습니다. {2}초 남았습니다.",
                                    static_cast<int>(interval), most, rest)
                          .Build());
            return false;
        }
        m_normalChatCoolTimes.push_back(now + TimeSpan::FromSeconds(interval));
    }
    Emit(Compose(text, roomId, type, inputType));
    return true;
}
// The error goes through Add like a message, so it reaches the open chat by OnRecord without
// entering the history.
void Chatting::TellError(const std::string& text) {
    Add({.message = Compose(text, inboxId(), Type::Error, InputType::Text)});
}

void Chatting::ChatToUser(const std::string& nationName, const std::string& text, InputType inputType) {
    if (!m_userRegistered) return;
    ChattingMessage message = Compose(text, GetSubRoomId(nationName), Type::Whisper, inputType);
    // The index is noted as pending and the text is kept before anything is sent. The whisper
    // itself isn't added here: OnWhisperResponse does that from the kept copy.
    m_whisperResponseMsgIndex.insert(message.MessageIndex);
    m_whispers[message.MessageIndex] = message;
    StartRoutine(WaitForAnswer(message.MessageIndex));
    Emit(std::move(message));
}
engine::Routine Chatting::WaitForAnswer(int messageIndex) {
    // The wait is real time, not the game's, since another client answers.
    constexpr std::chrono::seconds WhisperTimeOut(2);
    co_await engine::Until([end = std::chrono::steady_clock::now() + WhisperTimeOut] {
        return std::chrono::steady_clock::now() >= end;
    });
    // Nothing to erase means that an answer or "notFoundRoomId" came first. The text stays in
    // m_whispers, so an answer that comes after the two seconds is still shown.
    if (m_whisperResponseMsgIndex.erase(messageIndex) == 0) co_return;
    Add({.kind = ChatRecord::Kind::NotFound, .message = {}});
    OnWhisperNotFoundResponded.Raise();
}

// ---- Receiving. Whatever others send is checked here; what can't be read is left out.

// Reads a record with its type name. A "Chat.LocalizeMessage" has its text in several languages.
static ChattingMessage ReadTyped(const JsonObject& pair) {
    const std::string type = pair.Get("Type", "");
    if (type != messageRecord && type != "Chat.LocalizeMessage") throw JsonError("no record " + type);
    const json::value value = ParseJson(pair.Get("Value", ""));
    ChattingMessage message;
    message.Read(value);
    // The text may be plain or an object with one entry for each language. A language that is
    // missing gives an empty text, which OnNotification ignores.
    if (type != messageRecord && message.Message.starts_with('{')) {
        const json::value texts = ParseJson(message.Message);
        message.Message = JsonObject(texts).Get(Util::GetLocaleTo2letter(Localization::language()), "");
    }
    return message;
}

// Sorts everything that arrives by "broadcastTo". A message for another platform is dropped before
// its content is parsed. A JsonError from any step below ends that one message with a warning and
// leaves the connection as it is.
void Chatting::OnBroadcastTo(const JsonObject& data) {
    const int platform = data.Get("PlatformType", 0);
    if (platform != -1 && !Util::OpenedContentByPlatformTypeCode(platform)) return;
    try {
        const json::value content = ParseJson(data.Get("Json", ""));
        const JsonObject carried(content);
        // Tested separately, since the default in the next line would make a message without a
        // type look like news about a user.
        if (!data.Find("Type")) throw JsonError("no type");
        switch (data.Get("Type", BroadcastType::User)) {
            case BroadcastType::User:
                return OnChattingUser(carried);
            case BroadcastType::UserRequest:
                if (carried.Get("FromUserName", "") != m_userName)
                    EmitUserMe(GetSubRoomId(carried.Get("FromUserName", "")));
                return;
            case BroadcastType::Message:
            case BroadcastType::WhisperRequest:
            case BroadcastType::GuildMessage:
            case BroadcastType::SystemMessage: {
                ChattingMessage message;
                message.Read(carried);
                return OnChattingMessage(std::move(message));
            }
            case BroadcastType::WhisperResponse:
                return OnWhisperResponse(carried);
            case BroadcastType::Notification:
                return OnNotification(ReadTyped(carried));
            case BroadcastType::CustomMessage:
                return OnCustomMessageReceived.Raise(ReadTyped(carried));
        }
    } catch (const JsonError& error) {
        engine::LogWarning("a chat message that can't be read: " + std::string(error.what()));
    }
}

void Chatting::OnChattingMessage(ChattingMessage message) {
    // This comes before the answer to a whisper. A blocked sender therefore gets none and reads
    // that the player can't be found.
    if (IsBlockUser(message.senderId())) return;
    if (message.Type == Type::Whisper) {
        EmitBroadcast(BroadcastType::WhisperResponse,
                      json::value{{"Message", message.Message},
                                  {"UUID", std::to_string(Mine().info->uid)},
                                  {"UserName", m_userName},
                                  {"MessageIndex", message.MessageIndex},
                                  {"Type", 0},
                                  {"SubType", 0},
                                  {"InputType", ToInt(message.InputType)}},
                      GetSubRoomId(message.FromUserName));
    } else {
        // A whisper keeps its sender's number, because the answer has to carry it back. Other
        // messages are numbered here, as the counters of different senders would collide.
        message.MessageIndex = m_messageIndex++;
    }
    message.ReadNotice();
    // Set before the event is raised, because ChatButton reads it while handling the event.
    // Whispers and guild messages count as unread, channel talk doesn't.
    if (!IsOpen()) hasUnread |= message.Type == Type::Whisper || message.Type == Type::Guild;
    OnChattingMessageReceived.Raise(message);
    Add({.message = std::move(message)});
}

// The chat shows what the player has whispered once its reader has answered. Only the reader can answer, and
// can't change the words.
void Chatting::OnWhisperResponse(const JsonObject& answer) {
    const auto whisper = m_whispers.find(answer.Get("MessageIndex", -1));
    const std::string reader = answer.Get("UserName", "");
    // A whisper is matched by its index and by the inbox it was sent to, so an answer from another
    // name is ignored.
    if (whisper == m_whispers.end() || whisper->second.ToChannelId != GetSubRoomId(reader)) return;
    // Taken out of the map, so a second answer finds nothing. The sender's fields are then filled
    // with the reader, as ChatLines words an answer by them.
    ChattingMessage message = m_whispers.extract(whisper).mapped();
    answer.Read("UUID", message.FromUuid);
    message.FromUserName = reader;
    message.ToChannelId.clear();
    message.ReadNotice();
    // Ends the wait in WaitForAnswer, which would otherwise report that the reader wasn't found.
    m_whisperResponseMsgIndex.erase(message.MessageIndex);
    OnWhisperResponded.Raise(message);
    // A shared match that has arrived isn't shown to its sender.
    if (!message.isNotice()) Add({.kind = ChatRecord::Kind::Answer, .message = std::move(message)});
}

// The event is raised first, because the message is moved away into the record.
void Chatting::OnNotification(ChattingMessage message) {
    if (message.Message.empty() || IsBlockUser(message.senderId())) return;
    OnNotificationReceived.Raise(message.Message);
    Add({.kind = ChatRecord::Kind::Notification, .message = std::move(message)});
}

// ---- Other players

void Chatting::ChattingUser::Read(const JsonObject& json) {
    json.Read("UUID", UUID);
    json.Read("UserName", UserName);
    json.Read("State", State);
    json.Read("JoinedChannelIds", JoinedChannelIds);
}

// The pointer leads into m_chattingUsers and shouldn't be kept, since OnChattingUser and
// ForgetOthers remove entries.
const Chatting::ChattingUser* Chatting::GetChattingUser(const std::string& uuid) const {
    const auto known = m_chattingUsers.find(uuid);
    return known == m_chattingUsers.end() ? nullptr : &known->second;
}

// Notes who is in the player's rooms. The player's own arrival is shown in the chat.
void Chatting::OnChattingUser(const JsonObject& json, bool hasGone) {
    ChattingUser user;
    user.Read(json);
    if (hasGone) user.State = ChattingUserState::Offline;
    m_chattingUsers[user.UUID] = user;
    OnChattingUserChanged.Raise(user);
    // Friends stay known even without a common room. Anybody else who shares none is forgotten at
    // the end.
    bool isNear = m_friendUuids.contains(user.UUID);
    // A copy, since the listeners of the events below may join or leave rooms. If a user was known
    // in rooms A and B and now lists only B, A gets a leave event, and B gets none.
    for (const std::string& room : std::vector(m_joinedChannelIds)) {
        auto& members = m_channel2uuids[room];
        if (user.State == ChattingUserState::Offline ||
            std::ranges::count(user.JoinedChannelIds, room) == 0) {
            if (members.erase(user.UUID) > 0) OnChattingUserLeaveFromChannel.Raise(user, room);
            continue;
        }
        isNear = true;
        if (!members.insert(user.UUID).second) continue;
        OnChattingUserJoinToChannel.Raise(user, room);
        // The inbox is left out, so the player reads about channels and guild rooms but not about
        // this internal one.
        if (user.UserName == m_userName && room != inboxId())
            Add({.kind = ChatRecord::Kind::Joined,
                 .message = {.FromUserName = m_userName, .ToChannelId = room}});
    }
    if (!isNear) m_chattingUsers.erase(user.UUID);
}

// Asks friends for their state, and subscribes to their changes.
void Chatting::RegisterFriends(const std::vector<ChattingUser>& friends) {
    json::array rooms;
    for (const ChattingUser& each : friends) {
        // A friend who is already registered is skipped, so a longer list sends just the new
        // names.
        if (!m_friendUuids.insert(each.UUID).second) continue;
        rooms.emplace_back(each.UserName + announcements);
        // The state is asked only of friends who weren't known yet, as those in a common room have
        // already told theirs.
        if (m_chattingUsers.try_emplace(each.UUID, each).second)
            EmitBroadcast(BroadcastType::UserRequest, json::object{{"FromUserName", m_userName}},
                          GetSubRoomId(each.UserName));
    }
    if (m_userRegistered) m_socket->Emit("registerSubscribingRooms", {{"RoomIds", std::move(rooms)}});
}

// ---- The history of messages

std::string Chatting::RoomOf(const ChatRecord& record) const {
    switch (record.kind) {
        case ChatRecord::Kind::Joined:
            return "";
        case ChatRecord::Kind::Notification:
            return m_normalChannelId;
        case ChatRecord::Kind::Answer:
        case ChatRecord::Kind::NotFound:
            return inboxId();
        case ChatRecord::Kind::Message:
            break;
    }
    switch (record.message.Type) {
        case Type::Channel:
        case Type::Notice:
        case Type::All:
            return m_normalChannelId;
        case Type::Whisper:
            return inboxId();
        case Type::Guild:
            // Filed by the player's current guild, not by the room named in the message, which is
            // also where Enter puts the saved ones.
            return GetGuildRoomId(GuildManager::myGuildId());
        default:
            return "";  // errors are shown, but not kept
    }
}

void Chatting::Add(ChatRecord added, bool isNew) {
    const auto record = std::make_shared<const ChatRecord>(std::move(added));
    // The record is shared between the common list and that of its room, and is const because both
    // see the same object. Each list drops its oldest entry once it exceeds mostRecords.
    if (const std::string room = RoomOf(*record); !room.empty())
        for (const std::string& list : {std::string(allRoomId), room}) {
            Records& records = m_chattingMessages[list];
            records.push_back(record);
            if (records.size() > mostRecords) records.pop_front();
        }
    if (isNew) OnRecord.Raise(record);
}

bool Chatting::IsBlockUser(std::uint64_t uid) const {
    return std::ranges::count(m_chatBlockUserList, uid, &ChatBlockUser::userId) > 0;
}
void Chatting::AddBlockUser(const ChatBlockUser& user) {
    if (!IsBlockUser(user.userId)) m_chatBlockUserList.push_back(user);
}
void Chatting::RemoveBlockUser(std::uint64_t uid) {
    std::erase_if(m_chatBlockUserList, [uid](const ChatBlockUser& user) { return user.userId == uid; });
}

// Collects what was said around a message, the latest first. Whispers are left out, and their
// numbers come from other clients' counters anyway.
std::vector<std::shared_ptr<const ChatRecord>> Chatting::GetChatBlockMsgList(int messageIndex) const {
    const auto all = m_chattingMessages.find(allRoomId);
    if (all == m_chattingMessages.end()) return {};
    // by message index, the latest first
    std::map<int, std::shared_ptr<const ChatRecord>, std::greater<>> said;
    for (const auto& record : all->second)
        if (record->kind == ChatRecord::Kind::Message &&
            (record->message.Type == Type::Channel || record->message.Type == Type::Guild ||
             record->message.Type == Type::All))
            said.emplace(record->message.MessageIndex, record);
    constexpr int mostBefore = 5, most = 10;
    // As the map is in descending order, lower_bound finds the message or the next older one. With
    // messages 1 to 20 and index 12, end passes 12 to 8, and begin then goes back to 17, which
    // gives 17 to 8. For index 1, end passes a single message, so nine later ones fill up the ten.
    // For index 20 nothing later exists, and the list has five.
    auto begin = said.lower_bound(messageIndex), end = begin;
    int count = 0;
    for (; end != said.end() && count < mostBefore; ++end) ++count;
    for (; begin != said.begin() && count < most; --begin) ++count;
    std::vector<std::shared_ptr<const ChatRecord>> list;
    for (; begin != end; ++begin) list.push_back(begin->second);
    return list;
}
