// The chat of the local game server. Rooms are those of SocketIoServer; "{name}_sub_" reaches the player of
// that name. "chatBlocks" are the players whom a player doesn't want to hear, "guildMessages" what guilds
// have said lately.
#include "core/client_const.h"
#include "data/tables/items.h"
#include "data/tables/shops.h"
#include "server/goods.h"
#include "server/guild/guild.h"
#include "server/socket_call.h"
#include "social/chat/chatting_message.h"

namespace {

constexpr const char* service = "registerUser";
// The first two end the name of a room, the third begins it; the checks below rely on that.
constexpr std::string_view inbox = "_sub_", announcements = "_pub_", guildRoom = "guildRoom_";

// Worked out from the present membership at each call, so somebody who has left a guild no longer
// matches its room. Empty for players without a guild.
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
    // Must come before the lookup, since the number from the client is an index into the table.
    Require(locale >= 0 && locale < static_cast<int>(std::size(locales)), "Invalid params");
    json::array list;
    for (int i = 0; i < rooms; ++i) {
        // Type 1 gives "normalRoomTW_0" to "normalRoomTW_4"; type 0 has no locale and gives
        // "normalRoom_0" and so on.
        const std::string id = "normalRoom" + std::string(locales[locale]) + '_' + std::to_string(i);
        const int count = call.sockets.CountIn(service, id);
        // With 49 players the status is 0, from 50 it is 1 and from 100 it is 2, which is full.
        list.push_back({{"id", id},
                        {"userCnt", count},
                        {"status", count >= full       ? 2
                                   : count >= full / 2 ? 1
                                                       : 0}});
    }
    const auto free = std::ranges::find_if(
        list, [](const json::value& room) { return NumberOf(room.as_object(), "status") < 2; });
    // When every room is full, the first one is offered. This has to happen before the list is
    // moved into the packet, because "free" points into it.
    if (call.arguments.Get("want_room_id", false))
        call.packet["joinRoomID"] = (free == list.end() ? list[0] : *free).at("id");
    call.packet["chatRoomList"] = std::move(list);
}

// Hands out the broadcasts that KeepGuildMessage has stored, in the form in which members received
// them at the time.
void GetGuildMessages(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    json::array messages;
    for (const auto& [srl, message] : call.world.common()["guildMessages"])
        if (IdOf(message, "guild_id") == guildId) messages.push_back(message.at("broadcast"));
    call.packet["guildChatSaveMessage"] = std::move(messages);
}

// Serves as a request of its own and as the end of SetBlock, so the client gets the whole list
// after adding to it.
void TellBlocks(Call& call) {
    json::array blocks;
    for (const auto& [uid, block] : call.player["_chatBlocks"]) blocks.push_back(block);
    call.packet["ChatBlockList"] = std::move(blocks);
}
// Requests about blocks succeed even when they are refused: the packet tells what is wrong.
void RefuseBlock(Call& call, const char* errorType) {
    call.packet["success"] = false;
    call.packet["errorType"] = errorType;
}
void SetBlock(Call& call) {
    const auto uid = call.arguments.Get("block_user_id", std::uint64_t{0});
    // Nobody can block themselves, and the id must belong to an account.
    Require(uid != call.player.uid && call.world.Find(uid), "unknown user");
    ServerRecords& blocks = call.player["_chatBlocks"];
    // The words of these error types are joined by no-break spaces. The same words with ordinary
    // spaces would be a different text to whoever compares them.
    if (blocks.Find(uid)) return RefuseBlock(call, "blockList\u00a0user\u00a0is\u00a0already");
    if (blocks.size() >= ClientConst::ChattingBlockMaxUserValue)
        return RefuseBlock(call, "blockList\u00a0max\u00a0count\u00a0over");
    // The blocked player's uid is the key, which lets PeersNamed and RemoveBlock find a block
    // directly.
    json::object& block = blocks.ChangeOrAdd(uid);
    block["block_user_id"] = uid;
    // The name is the one at the time of blocking. Whether somebody is blocked goes by uid, so a
    // new name doesn't get round the block.
    block["block_nation_name"] = NationNameOf(call.world.Of(uid));
    block["reg_date"] = call.world.Now().ToString();
    TellBlocks(call);
}
void RemoveBlock(Call& call) {
    const auto uid = call.arguments.Get("block_user_id", std::uint64_t{0});
    if (!call.player["_chatBlocks"].Find(uid)) return RefuseBlock(call, "not\u00a0block\u00a0user");
    call.player["_chatBlocks"].Remove(uid);
}

// Pays for one message to everybody. One that was paid and never came is still to be had.
void AllSendChat(Call& call) {
    // Record 1 holds the count of messages that are paid for and not yet sent; Check takes from it
    // when the message arrives.
    json::object& paid = call.player["_chatPaid"].ChangeOrAdd(1);
    // With a paid message still waiting the cost is 0 and nothing more is credited, so asking
    // twice doesn't pay twice.
    const int cost = NumberOf(paid, "messages") > 0 ? 0 : ClientConst::ChattingAllSendCost;
    call.packet["cost"] = cost;
    if (cost == 0) return;
    Pay(call.player, EnumData::GoodsType::Gold, cost);
    // Credited after Pay has returned, so a payment that throws leaves no message behind.
    paid["messages"] = 1;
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

void Enter(SocketCall& call, const std::string& room) {
    constexpr std::size_t longest = 100, most = 200;
    // Both limits keep a client from filling the server with rooms. In a list of subscriptions the
    // throw ends the loop, while rooms entered before it stay joined.
    Require(room.size() <= longest && call.peer.rooms().size() < most, "too many rooms");
    call.peer.Join(room);
}
void JoinRoom(SocketCall& call) {
    const std::string room = call.data.Get("RoomId", "");
    // Inbox rooms are not joined: BroadcastTo finds their owner by name, so asking for one is
    // passed over without an error.
    if (room.ends_with(inbox)) return;  // every player has an inbox of their own, by name
    Require(!room.starts_with(guildRoom) || room == RoomOfGuild(call.world, call.player.uid), "not a member");
    Enter(call, room);
}
// Friends tell of themselves in the rooms for announcements.
void Subscribe(SocketCall& call) {
    // Names without that ending are skipped, so the room of a guild still has to go through the
    // check in JoinRoom.
    for (const std::string& room : call.data.Get("RoomIds", std::vector<std::string>()))
        if (room.ends_with(announcements)) Enter(call, room);
}
void LeaveRoom(SocketCall& call) { call.peer.Leave(call.data.Get("RoomId", "")); }

// The clients of the player with that name, unless the player doesn't want to hear the sender.
std::vector<SocketIoServer::Peer*> PeersNamed(SocketCall& call, std::string_view name) {
    std::vector<SocketIoServer::Peer*> peers;
    for (auto& [uid, holder] : call.world.holders())
        if (uid >= World::firstPlayer && !name.empty() && NationNameOf(holder) == name &&
            !holder["_chatBlocks"].Find(call.player.uid))
            for (SocketIoServer::Peer* const peer : call.sockets.PeersOf(uid))
                if (peer->service() == service) peers.push_back(peer);
    return peers;
}

// A notice of a player's luck must name things that exist.
bool IsNotice(const ChattingMessage& message) {
    using enum ChattingMessage::ChattingSubMsgType;
    // The text of a notice is itself JSON, with the type and the names in it.
    const json::value content = ParseJson(message.Message);
    const JsonObject told(content);
    // A missing type becomes MAX, which is none of the three that are let through.
    const int type = told.Get("type", ToInt(MAX));
    const bool isFound = type == ToInt(TRESURE_GET) || type == ToInt(SKIN_GET);
    const auto isOneOf = [&](const auto& rows, const char* member) {
        return std::ranges::any_of(
            rows, [name = told.Get(member, "")](const auto& row) { return row.name == name; });
    };
    // Something enhanced needs the name of an existing item. Something found needs, besides that,
    // the name of an existing box in "getbasename".
    return (isFound || type == ToInt(TRESURE_ENHANCE)) && isOneOf(Rows<Item>(), "name") &&
           (!isFound || isOneOf(Rows<BoxShop>(), "getbasename"));
}

// Each type of message has its own way: no message comes as another type, or as the game's own word.
bool Fits(SocketCall& call, ChatBroadcastType type, const ChattingMessage& message, const std::string& room) {
    using enum ChattingMessage::ChattingMessageType;
    switch (type) {
        // The type All belongs to the room "all" and Channel to the others. Inboxes are left out,
        // so that a channel message can't reach a player in place of a whisper.
        case ChatBroadcastType::Message:
            return message.Type == (room == "all" ? All : Channel) && !room.ends_with(inbox);
        case ChatBroadcastType::WhisperRequest:
            return message.Type == Whisper && room.ends_with(inbox);
        case ChatBroadcastType::GuildMessage:
            return message.Type == Guild && room == RoomOfGuild(call.world, call.player.uid);
        case ChatBroadcastType::SystemMessage:
            return message.Type == Notice && room == "all" && IsNotice(message);
        // User, WhisperResponse and UserRequest don't get here, since Check deals with them
        // before.
        default:
            return false;
    }
}

// Refuses messages in another player's name, in rooms of others, too often, or to everybody without payment.
void Check(SocketCall& call, ChatBroadcastType type, const std::string& room) {
    using enum ChatBroadcastType;
    constexpr std::size_t longestRecord = 10'000, longest = 1000;  // a record holds a whole message
    // The size is checked before parsing, so an oversized text costs no work.
    Require(call.data.Get("Json", "").size() <= longestRecord, "too long");
    const json::value content = ParseJson(call.data.Get("Json", ""));
    const JsonObject carried(content);
    const std::uint64_t uid = call.player.uid;
    // These three types don't carry a ChattingMessage, so they are checked member by member and
    // return before one is read.
    if (type == User || type == WhisperResponse || type == UserRequest) {
        const char* const name = type == UserRequest ? "FromUserName" : "UserName";
        Require(carried.Get(name, "") == NationNameOf(call.player), "somebody else's name");
        Require(type == UserRequest || carried.Get("UUID", std::uint64_t{0}) == uid, "somebody else's id");
        Require(carried.Get("Message", "").size() <= longest, "too long");
        // Without this they would reach everybody unpaid, because the payment is checked further
        // down.
        Require(room != "all", "not to everybody");
        // Clients send these by themselves, to all friends and to everybody who comes.
        return call.world.RequireRate(uid, EnumName(type).c_str(), 100, 10);
    }
    ChattingMessage message;
    message.Read(carried);
    Require(message.FromUserName == NationNameOf(call.player), "somebody else's name");
    Require(message.senderId() == uid, "somebody else's id");
    Require(message.Message.size() <= longest, "too long");
    Require(Fits(call, type, message, room), "no such message");
    // Talk in a channel has its own count, so it doesn't use up the one for other messages.
    if (type == Message && room != "all") {
        constexpr int spare = 2;  // the client's clock isn't the server's
        return call.world.RequireRate(uid, "talk", ClientConst::ChattingNormalChatSendCountLimit + spare,
                                      static_cast<int>(ClientConst::ChattingNormalChatIntervalSec));
    }
    // Whispers, guild messages, notices and messages to everybody share this count of 30 within 30
    // seconds.
    call.world.RequireRate(uid, "messages", 30, 30);
    if (room != "all" || type == SystemMessage) return;
    // Only a Message to "all" is left here. Its payment is taken last, after the other checks, so
    // a refused message doesn't use it up.
    json::object& paid = call.player["_chatPaid"].ChangeOrAdd(1);
    Require(NumberOf(paid, "messages") > 0, "not paid");
    paid["messages"] = NumberOf(paid, "messages") - 1;
}

// The latest messages of each guild are kept for members who come later.
void KeepGuildMessage(SocketCall& call, const json::object& told) {
    constexpr int most = 300;
    const std::uint64_t guildId = GuildOf(call.world, call.player.uid);
    ServerRecords& messages = call.world.common()["guildMessages"];
    messages.Add({{"guild_id", guildId}, {"broadcast", told}});
    const auto isOwn = [=](const auto& each) { return IdOf(each.second, "guild_id") == guildId; };
    // One message is added at a time, so removing one is enough: the 301st of a guild pushes out
    // that guild's first. Other guilds' messages don't count.
    if (std::ranges::count_if(messages, isOwn) > most)
        messages.Remove(std::ranges::find_if(messages, isOwn)->first);
}

void BroadcastTo(SocketCall& call) {
    const std::string room = call.data.Get("ToRoomId", "");
    // Without this a message with no type would pass as User, the default below, and be held to
    // that type's rules.
    Require(call.data.Find("Type"), "no type");
    const auto type = call.data.Get("Type", ChatBroadcastType::User);
    // Throws when something is wrong, so it must stay ahead of storing and sending.
    Check(call, type, room);
    // Built anew from these five members, so whatever else the client has put into its request
    // goes no further.
    const json::object told{{"Type", ToInt(type)},
                            {"Json", call.data.Get("Json", "")},
                            {"ToRoomId", room},
                            {"PlatformType", call.data.Get("PlatformType", -1)},
                            {"isMine", call.data.Get("isMine", false)}};
    if (room.ends_with(inbox)) {
        // "Anna_sub_" becomes "Anna". The view stays valid because "room" outlives the call.
        const auto peers = PeersNamed(call, std::string_view(room).substr(0, room.size() - inbox.size()));
        for (SocketIoServer::Peer* const peer : peers) peer->Emit("broadcastTo", told);
        // Only a whisper is answered when nobody gets it; the other types simply go unheard.
        if (peers.empty() && type == ChatBroadcastType::WhisperRequest) call.peer.Emit("notFoundRoomId");
        return;
    }
    if (room == "all") return call.sockets.RelayToAll(service, "broadcastTo", told);
    // Players can tell news in their own room for announcements without having joined it. For
    // other rooms a sender who isn't inside is passed over silently.
    const bool isOwn = room == NationNameOf(call.player) + std::string(announcements);
    if (!isOwn && !call.peer.rooms().contains(room)) return;
    if (type == ChatBroadcastType::GuildMessage) KeepGuildMessage(call, told);
    if (!room.starts_with(guildRoom)) return call.sockets.Relay(service, room, "broadcastTo", told);
    // A former member who is still in the room only says goodbye.
    Require(type == ChatBroadcastType::User || room == RoomOfGuild(call.world, call.player.uid),
            "not a member");
    // Goes through the guild's present members and not through whoever is in the room, so a former
    // member whose client never left hears nothing more.
    for (const auto& [uid, holder] : call.world.holders())
        if (RoomOfGuild(call.world, uid) == room)
            for (SocketIoServer::Peer* const peer : call.sockets.PeersOf(uid))
                if (peer->service() == service && peer->rooms().contains(room))
                    peer->Emit("broadcastTo", told);
}

// Goes by the rooms that the client is in, so it has to run before the client is taken out of
// them.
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
