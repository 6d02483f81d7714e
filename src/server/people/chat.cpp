// The chat of the local game server. Rooms are those of SocketIoServer; "{name}_sub_" reaches the player of
// that name. "chatBlocks" are the players whom somebody doesn't want to hear, "guildMessages" what guilds
// have said lately.
#include "core/client_const.h"
#include "server/goods.h"
#include "server/guild/guild.h"
#include "server/socket_call.h"
#include "social/chat/chatting_message.h"

namespace {

constexpr const char* service = "registerUser";
constexpr std::string_view inbox = "_sub_", announcements = "_pub_", guildRoom = "guildRoom_";

std::string RoomOfGuild(World& world, std::uint64_t uid) {
    const std::uint64_t guildId = GuildOf(world, uid);
    return guildId == 0 ? "" : std::string(guildRoom) + std::to_string(guildId);
}

// ---- Requests

void GetServerInfo(Call& call) { call.packet["chatServerInfo"] = call.sockets.info(); }
void GetAuthKey(Call& call) { call.packet["chatKey"] = call.sockets.GetKey(call.player.uid); }

void GetRoomList(Call& call) {
    constexpr int rooms = 5, full = 100;
    constexpr const char* locales[] = {"", "TW", "KR", "US", "VN", "JP"};
    const int locale = call.arguments.Get("room_type", 0);
    Require(locale >= 0 && locale < static_cast<int>(std::size(locales)), "Invalid params");
    json::array list;
    for (int i = 0; i < rooms; ++i) {
        const std::string id = "normalRoom" + std::string(locales[locale]) + '_' + std::to_string(i);
        const int count = call.sockets.CountIn(service, id);
        list.push_back({{"id", id},
                        {"userCnt", count},
                        {"status", count >= full       ? 2
                                   : count >= full / 2 ? 1
                                                       : 0}});
    }
    if (call.arguments.Get("want_room_id", false)) call.packet["joinRoomID"] = list[0].at("id");
    call.packet["chatRoomList"] = std::move(list);
}

void GetGuildMessages(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    json::array messages;
    for (const auto& [srl, message] : call.world.common()["guildMessages"])
        if (static_cast<std::uint64_t>(NumberOf(message, "guild_id")) == guildId)
            messages.push_back(message.at("broadcast"));
    call.packet["guildChatSaveMessage"] = std::move(messages);
}

void TellBlocks(Call& call) {
    json::array blocks;
    for (const auto& [uid, block] : call.player["_chatBlocks"]) blocks.push_back(block);
    call.packet["ChatBlockList"] = std::move(blocks);
}
// These answer with what is wrong in the packet of a reply that succeeds.
void RefuseBlock(Call& call, const char* errorType) {
    call.packet["success"] = false;
    call.packet["errorType"] = errorType;
}
void SetBlock(Call& call) {
    const auto uid = call.arguments.Get("block_user_id", std::uint64_t{0});
    Require(uid != call.player.uid && call.world.Find(uid), "unknown user");
    ServerRecords& blocks = call.player["_chatBlocks"];
    if (blocks.Find(uid)) return RefuseBlock(call, "blockList\u00a0user\u00a0is\u00a0already");
    if (blocks.size() >= ClientConst::ChattingBlockMaxUserValue)
        return RefuseBlock(call, "blockList\u00a0max\u00a0count\u00a0over");
    json::object& block = blocks.ChangeOrAdd(uid);
    block["block_user_id"] = uid;
    block["block_nation_name"] = NationNameOf(call.world.Of(uid));
    block["reg_date"] = call.world.Now().ToString();
    TellBlocks(call);
}
void RemoveBlock(Call& call) {
    const auto uid = call.arguments.Get("block_user_id", std::uint64_t{0});
    if (!call.player["_chatBlocks"].Find(uid)) return RefuseBlock(call, "not\u00a0block\u00a0user");
    call.player["_chatBlocks"].Remove(uid);
}

// Pays for one message to everybody.
void AllSendChat(Call& call) {
    Pay(call.player, EnumData::GoodsType::Gold, ClientConst::ChattingAllSendCost);
    json::object& paid = call.player["_chatPaid"].ChangeOrAdd(1);
    paid["messages"] = NumberOf(paid, "messages") + 1;
}

const Serves chat({{"/chat/getServerInfo", GetServerInfo},
                   {"/chat/getAuthKey", GetAuthKey},
                   {"/chat/getRoomList", GetRoomList},
                   {"/chat/getGuildSaveMessage", GetGuildMessages},
                   {"/chat/getBlockList", TellBlocks},
                   {"/chat/setBlock", SetBlock},
                   {"/chat/removeBlock", RemoveBlock},
                   {"/chat/allSendChat", AllSendChat}});

// ---- Over the sockets

void Register(SocketCall& call) { call.peer.Emit("userRegistered"); }

void JoinRoom(SocketCall& call) {
    const std::string room = call.data.Get("RoomId", "");
    if (room.ends_with(inbox)) return;  // everybody has their own, by name
    Require(!room.starts_with(guildRoom) || room == RoomOfGuild(call.world, call.player.uid), "not a member");
    call.peer.Join(room);
}
// Where friends tell of themselves.
void Subscribe(SocketCall& call) {
    for (const std::string& room : call.data.Get("RoomIds", std::vector<std::string>()))
        if (room.ends_with(announcements)) call.peer.Join(room);
}
void LeaveRoom(SocketCall& call) { call.peer.Leave(call.data.Get("RoomId", "")); }

std::vector<SocketIoServer::Peer*> PeersNamed(SocketCall& call, std::string_view name) {
    std::vector<SocketIoServer::Peer*> peers;
    for (auto& [uid, holder] : call.world.holders())
        if (uid >= World::firstPlayer && !name.empty() && NationNameOf(holder) == name)
            for (SocketIoServer::Peer* const peer : call.sockets.PeersOf(uid))
                if (peer->service() == service) peers.push_back(peer);
    return peers;
}

// Nobody speaks in somebody else's name, in rooms of others, or to everybody without having paid.
void Check(SocketCall& call, ChatBroadcastType type, const std::string& room) {
    using enum ChatBroadcastType;
    constexpr std::size_t longestRecord = 10'000;  // with a message of 1000 in it
    Require(call.data.Get("Json", "").size() <= longestRecord, "too long");
    json::value content = ParseJson(call.data.Get("Json", ""));
    const bool isTyped = type == Notification || type == CustomMessage;
    if (isTyped) content = ParseJson(JsonObject(content).Get("Value", ""));
    const JsonObject carried(content);
    const bool isMessage =
        isTyped || type == Message || type == WhisperRequest || type == GuildMessage || type == SystemMessage;
    const bool isFromUser = type == User || type == WhisperResponse;
    Require(isMessage || isFromUser || type == UserRequest, "no such message");
    const char* const name = isFromUser ? "UserName" : "FromUserName";
    Require(carried.Get(name, "") == NationNameOf(call.player), "somebody else's name");
    if (type != UserRequest)
        Require(carried.Get(isMessage ? "FromUuid" : "UUID", std::uint64_t{0}) == call.player.uid,
                "somebody else's id");
    if (isMessage) Require(carried.Get("Message", "").size() <= 1000, "too long");
    if (room != "all" || type == SystemMessage) return;
    json::object& paid = call.player["_chatPaid"].ChangeOrAdd(1);
    Require(NumberOf(paid, "messages") > 0, "not paid");
    paid["messages"] = NumberOf(paid, "messages") - 1;
}

void BroadcastTo(SocketCall& call) {
    const std::string room = call.data.Get("ToRoomId", "");
    const auto type = ChatBroadcastType{call.data.Get("Type", -1)};
    Check(call, type, room);
    const json::object told{{"Type", ToInt(type)},
                            {"Json", call.data.Get("Json", "")},
                            {"ToRoomId", room},
                            {"PlatformType", call.data.Get("PlatformType", -1)},
                            {"isMine", call.data.Get("isMine", false)}};
    if (room.ends_with(inbox)) {
        const auto peers = PeersNamed(call, std::string_view(room).substr(0, room.size() - inbox.size()));
        for (SocketIoServer::Peer* const peer : peers) peer->Emit("broadcastTo", told);
        if (peers.empty() && type == ChatBroadcastType::WhisperRequest) call.peer.Emit("notFoundRoomId");
        return;
    }
    if (room == "all") return call.sockets.RelayToAll(service, "broadcastTo", told);
    const bool isOwn = room == NationNameOf(call.player) + std::string(announcements);
    if (!isOwn && !call.peer.rooms().contains(room)) return;
    if (type == ChatBroadcastType::GuildMessage) {
        Require(room == RoomOfGuild(call.world, call.player.uid), "not a member");
        constexpr int most = 300;
        ServerRecords& messages = call.world.common()["guildMessages"];
        messages.Add({{"guild_id", GuildOf(call.world, call.player.uid)}, {"broadcast", told}});
        if (messages.size() > most) messages.Remove(messages.begin()->first);
    }
    call.sockets.Relay(service, room, "broadcastTo", told);
}

void Disconnect(SocketCall& call) {
    for (const std::string& room : call.peer.rooms())
        call.sockets.Relay(service, room, "broadcastDisconnectingTo",
                           {{"UUID", std::to_string(call.player.uid)},
                            {"UserName", NationNameOf(call.player)},
                            {"State", 0}},
                           &call.peer);
}

const Hears chatters({{service, Register, "UUID", "AuthKey"},
                      {"joinRoom", JoinRoom},
                      {"leaveRoom", LeaveRoom},
                      {"registerSubscribingRooms", Subscribe},
                      {"broadcastTo", BroadcastTo},
                      {"disconnect", Disconnect}});

}  // namespace
