// The player among others: channels, the guild's room, whispers, and what the game tells everybody. It
// connects by itself on its first use, and again when the connection is lost.
//
//     Chatting::instance().ChatToUser(name, text, ChattingMessage::ChattingMessageInputType::Text);
//     Chatting::Announce(ChatNotices::TreasureEnhanced(item.name, level));     // to everybody
//
// What is sent comes back from the server like the messages of others.
#pragma once

#include <deque>
#include <set>

#include "core/client_const.h"
#include "core/singleton.h"
#include "engine/objects/routine.h"
#include "net/http_request.h"
#include "social/chat/chatting_message.h"

class SocketIoClient;

class Chatting : public Singleton<Chatting> {
public:
    using Type = ChattingMessage::ChattingMessageType;
    using InputType = ChattingMessage::ChattingMessageInputType;
    CLASS_ENUM(ERoomStatus, Normal, Confusion, Full)
    CLASS_ENUM(EChatRoomLocale, Base, TW, KR, US, VN, JP)
    CLASS_ENUM(ChattingUserState, Offline, Online, Playing, LeftSeat, Maintaining)

    void OnCreated() override;

    // ---- The connection

    static bool isChatEncabled();  // whether the server has a chat, and the player has come far enough for it
    bool IsConnected() const;
    bool IsConnecting() const;
    bool UserRegistered() const { return m_userRegistered; }
    void GetServerInfo() { StartRoutine(Connect()); }
    engine::Event<> OnConnected, OnDisconnected;

    static bool IsOpen();    // whether the chat is on the screen
    engine::Event<> OnRead;  // the player has opened the chat
    bool hasUnread = false;  // a whisper or a guild's message has come since it was there last

    // ---- Sending. Nothing is sent before the player is registered; functions with a bool answer whether it
    // was sent.

    bool ChatToAll(const std::string& text, Type type, InputType inputType);
    // Channels take 5 messages in 30 seconds; the player is told when there are more.
    bool ChatToChannel(const std::string& roomId, const std::string& text, Type type, InputType inputType);
    void ChatToUser(const std::string& nationName, const std::string& text, InputType inputType);
    static void Announce(const std::string& notice);
    // Shows a notice to that player in any scene, or sends a message that only code hears. The local server
    // takes neither from players.
    void NotifyTo(const std::string& nationName, const std::string& text);
    void CustomMessageTo(const std::string& roomId, const std::string& text);

    // Events for messages that have arrived, and for all records that are added to the chat.
    engine::Event<const ChattingMessage&> OnChattingMessageReceived;
    engine::Event<const std::string&> OnNotificationReceived;
    engine::Event<const ChattingMessage&> OnWhisperResponded, OnCustomMessageReceived;
    engine::Event<> OnWhisperNotFoundResponded;
    engine::Event<const std::shared_ptr<const ChatRecord>&> OnRecord;

    using Records = std::deque<std::shared_ptr<const ChatRecord>>;
    static constexpr std::size_t mostRecords = ClientConst::ChattingMsgMaxSaveValue - 1;  // for each room
    const Records& GetChatMsgs(const std::string& roomId) { return m_chattingMessages[roomId]; }

    // ---- Rooms

    struct Room {
        std::string id;
        int index = -1;
        int userCnt = 0;
        ERoomStatus status = ERoomStatus::Normal;
        bool isWatchRoom = false;  // the room of a match that is being watched
        void Read(const JsonObject& json);
    };
    static constexpr const char* allRoomId = "all";
    static std::string GetGuildRoomId(std::uint64_t guildId) {
        return "guildRoom_" + std::to_string(guildId);
    }
    static std::string GetSubRoomId(std::string_view name) { return std::string(name) + "_sub_"; }
    std::string inboxId() const { return GetSubRoomId(m_userName); }

    const std::vector<Room>& Rooms() const { return m_rooms; }
    const std::string& NormalChannelId() const { return m_normalChannelId; }
    EChatRoomLocale RoomLocale() const { return m_roomLocale; }
    // Languages with channels of their own, each by its own name.
    static constexpr std::pair<std::string_view, EChatRoomLocale> Languages[] = {
        {"English", EChatRoomLocale::US},
        {"繁體中文", EChatRoomLocale::TW},
        {"한국어", EChatRoomLocale::KR},
        {"日本語", EChatRoomLocale::JP}};
    // Asks for the channels of a language, and joins the given one, or one that the server chooses.
    engine::Routine ChooseChannel(EChatRoomLocale locale, std::string roomId = "");
    void JoinToChannel(const std::string& roomId);
    void LeaveFromChannel(const std::string& roomId);
    void JoinToMultiplayWatchChannel(const std::string& roomId);
    void LeaveFromMultiplayWatchChannel();
    void ChangeUserName(const std::string& newName);

    // ---- Other players, as their clients tell of them: those in the player's rooms, and friends

    struct ChattingUser {
        std::string UUID = {}, UserName = {};
        ChattingUserState State = ChattingUserState::Offline;
        std::vector<std::string> JoinedChannelIds = {};
        void Read(const JsonObject& json);
    };
    const ChattingUser* GetChattingUser(const std::string& uuid) const;
    void RegisterFriends(const std::vector<ChattingUser>& friends);  // has to be called after each connection
    void SetMyState(ChattingUserState state);
    engine::Event<const ChattingUser&> OnChattingUserChanged;
    engine::Event<const ChattingUser&, const std::string&> OnChattingUserJoinToChannel,
        OnChattingUserLeaveFromChannel;  // the second argument is the room

    // ---- Blocked players

    struct ChatBlockUser {
        std::uint64_t userId = 0;
        std::string nationName;
        void Read(const JsonObject& json);
    };
    const std::vector<ChatBlockUser>& GetBlockList() const { return m_chatBlockUserList; }
    bool IsBlockUser(std::uint64_t uid) const;
    void AddBlockUser(const ChatBlockUser& user);
    void RemoveBlockUser(std::uint64_t uid);
    // The messages around the given one, the latest first. They are sent with the request to block its
    // author.
    std::vector<std::shared_ptr<const ChatRecord>> GetChatBlockMsgList(int messageIndex) const;

private:
    using BroadcastType = ChatBroadcastType;

    engine::Routine Connect();
    engine::Routine SendGetChatAuthKey();
    void RefreshKey() { StartRoutine(SendGetChatAuthKey()); }
    void ForgetOthers();
    void OnSocketConnected();
    void OnSocketDisconnected();
    engine::Routine Enter();
    void ReadRooms(const json::array& list);
    void ChooseNormalChannel();
    std::string baseRoomId() const;
    void FollowGuild();
    void OnGuildError(const std::string& errorType, bool& isHandled);
    void LeaveGuildRoomsBut(const std::string& own);

    template <class Record>
    void EmitBroadcast(BroadcastType type, const Record& record, const std::string& roomId);
    void EmitUserMe(const std::string& roomId);
    void EmitTyped(BroadcastType type, const std::string& text, const std::string& roomId);
    void Emit(ChattingMessage message);
    ChattingMessage Compose(const std::string& text, const std::string& roomId, Type type,
                            InputType inputType);
    void TellError(const std::string& text);
    engine::Routine WaitForAnswer(int messageIndex);

    void OnBroadcastTo(const JsonObject& data);
    void OnChattingMessage(ChattingMessage message);
    void OnWhisperResponse(const JsonObject& answer);
    void OnNotification(ChattingMessage message);
    void OnChattingUser(const JsonObject& json, bool hasGone = false);
    void Add(ChatRecord record, bool isNew = true);
    std::string RoomOf(const ChatRecord& record) const;

    engine::Ref<SocketIoClient> m_socket;
    engine::RoutineHandle m_entering;
    std::string m_authKey, m_userName;
    bool m_userRegistered = false;

    std::vector<std::string> m_joinedChannelIds;
    // ids of the players in each of the player's rooms
    std::map<std::string, std::set<std::string>> m_channel2uuids;
    std::map<std::string, ChattingUser> m_chattingUsers;
    std::set<std::string> m_friendUuids;
    ChattingUserState m_myState = ChattingUserState::Online;
    std::vector<Room> m_rooms;
    std::string m_normalChannelId;
    EChatRoomLocale m_roomLocale = EChatRoomLocale::Base;

    int m_messageIndex = 0;
    std::map<std::string, Records> m_chattingMessages;  // records by room, the latest last
    // until when each of the last channel messages counts towards the limit
    std::vector<DateTime> m_normalChatCoolTimes;
    std::set<int> m_whisperResponseMsgIndex;    // indices of whispers that wait for an answer
    std::map<int, ChattingMessage> m_whispers;  // whispers without an answer, by their indices
    std::vector<ChatBlockUser> m_chatBlockUserList;
};
