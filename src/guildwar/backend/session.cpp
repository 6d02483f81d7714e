/*
 * Holds the connection to one war's servers and sends requests to them. Enter opens a socket and
 * starts KeepKey, which fetches a key and renews it every hour. Each connect, and each renewal
 * over an open socket, logs in with that key; the answer "logined" makes the session ask for
 * entry, and only once the world has confirmed are its steps passed on to onHistory. m_isInWorld
 * marks this last stage and falls with the socket, so that a new connection runs through the same
 * chain. Send goes over HTTP and doesn't depend on the socket.
 */
#include "guildwar/backend/session.h"

#include "guild/guild_manager.h"
#include "net/socket_io_client.h"
#include "player/my_user_data.h"
#include "player/user_info.h"

namespace GuildWar {

COMPONENT(Session)

namespace {

constexpr float keyLasts = 3600, nextTry = 5;  // seconds
RequestOptions Quiet() { return {.showNetworkIndicator = false, .disableRetryPopup = true}; }

std::uint64_t MyUid() { return Mine().info->uid; }

}  // namespace

bool WorldMetaData::Server::IsThere() const {
    return uuid != "00000000-0000-0000-0000-000000000000" && !ip.empty() && port != 0;
}

void WorldMetaData::Read(const JsonObject& json) {
    json.Read("season_key", season_key);
    json.Read("clan_db_shard", clan_db_shard);
    json.Read("world_id", world_id);
    json.Read("instance_index", instance_index);
    json.Read("map", map);
    for (const auto& [name, server] :
         {std::pair("socket", &socketServer), {"logic", &logicServer}, {"distributor", &distributorServer}}) {
        // The first round, for example, reads socket_server_uuid, socket_server_ip and
        // socket_server_port.
        const std::string prefix = name + std::string("_server_");
        json.Read(prefix + "uuid", server->uuid);
        json.Read(prefix + "ip", server->ip);
        json.Read(prefix + "port", server->port);
    }
}

void ScheduleData::Read(const JsonObject& json) {
    // The key named season_key fills season_detail_key here, while in WorldMetaData the same name
    // fills season_key.
    json.Read("season_key", season_detail_key);
    int created = 0;
    json.Read("is_created", created);
    is_created = created == 1;
    json.Read("season_end", season_end);
    json.Read("attend_start", attend_start);
    json.Read("attend_end", attend_end);
    json.Read("play_start", play_start);
    json.Read("play_end", play_end);
}

void Session::Enter(const WorldMetaData& world) {
    m_world = world;
    m_isInWorld = false;
    // The handlers and the KeepKey routine of the first call go on serving, so neither is set up
    // twice. Without a key nothing connects here; KeepKey does it when the first one comes.
    if (m_socket) {  // the socket to another world
        m_socket->Close();
        if (HasKey()) m_socket->Connect(m_world.socketServer.address());
        return;
    }
    m_socket = object().Add<SocketIoClient>();
    m_socket->reconnectDelay = nextTry;
    m_socket->On("connect", {this, [this](const JsonObject&) { Register(); }});
    m_socket->On("logined", {this, [this](const JsonObject&) {
                                 // A renewed key brings another "logined" while the player is
                                 // already in the world, and that one must not ask for entry
                                 // again.
                                 if (!m_isInWorld) EmitWorld("enterToWorld");
                             }});
    m_socket->On("enterToWorld", {this, [this](const JsonObject& data) { m_isInWorld |= IsOurs(data); }});
    m_socket->On("updateHistory", {this, [this](const JsonObject& data) {
                                       if (m_isInWorld && IsOurs(data))
                                           onHistory(data.Object("datas"), data.Get("toSeq", -1));
                                   }});
    for (const char* const loss : {"disconnect", "error"})
        m_socket->On(loss, {this, [this](const JsonObject&) { m_isInWorld = false; }});
    StartRoutine(KeepKey());
}

void Session::Leave() {
    if (m_isInWorld) EmitWorld("leaveFromWorld");
    m_isInWorld = false;
    if (m_socket) m_socket->Close();
}

engine::Routine Session::KeepKey() {
    for (;;) {
        const Reply reply =
            co_await HttpRequest::SendAndWait("/guildWar/getAuthKey", {{"userId", MyUid()}}, Quiet());
        std::string key;
        engine::Guard("the war's key", [&] {
            if (reply.success()) key = reply.packet().Get("authKey", "");
        });
        // A failed reply and a packet without authKey both end here, and the request is repeated
        // after 5 seconds.
        if (key.empty()) {
            onRefused();
            co_await engine::RealSeconds(nextTry);
            continue;
        }
        // This must be read before the key is stored. The first key opens the socket, whose
        // "connect" then registers; a later key is registered at once, or at the next connect if
        // the socket is down.
        const bool isFirst = !HasKey();
        m_authKey = key;
        if (isFirst) m_socket->Connect(m_world.socketServer.address());
        if (m_socket->IsConnected()) Register();
        co_await engine::RealSeconds(keyLasts);
    }
}

void Session::Register() { m_socket->Emit("login", {{"UUID", MyUid()}, {"AuthKey", m_authKey}}); }

void Session::EmitWorld(const char* event) {
    m_socket->Emit(event, {{"worldID", m_world.world_id},
                           {"clanDbShard", m_world.clan_db_shard},
                           {"guildID", GuildManager::myGuildId()}});
}

bool Session::IsOurs(const JsonObject& data) const {
    return data.Get("clanDbShard", 0) == m_world.clan_db_shard && data.Get("worldID", 0) == m_world.world_id;
}

// Server, path and arguments are taken by value, because the coroutine may still need them after
// the caller's own objects are gone.
engine::RoutineOf<Reply> Session::Send(WorldMetaData::Server server, std::string path,
                                       RequestArguments arguments, bool showIndicator) {
    arguments.emplace_back("user_id", MyUid());
    const RequestOptions options = showIndicator ? RequestOptions() : Quiet();
    co_return co_await HttpRequest::SendAndWait("http://" + server.address() + path, std::move(arguments),
                                                options);
}

}  // namespace GuildWar
