/*
 * Speaks the packets of Engine.IO and socket.io with each connection and hands the events in them
 * to the handlers of features. A connection is opened, greeted with "40" and registered with a
 * player's key; from then on its other events go through Raise. Packets that break these rules
 * throw JsonError, which closes that one connection. A second thread, KeepAlive, sends pings and
 * closes silent peers, so handlers hold m_mutex where they change m_peers or the members that this
 * thread reads. They read without it, as they run one at a time and that thread changes just
 * m_owesPongSince.
 */
#include "server/socket_io_server.h"

#include <random>

#include "engine/log.h"

using namespace engine;

namespace {

constexpr std::chrono::milliseconds pingTimeout = std::chrono::seconds(20);
// More from one client within a second end the connection.
constexpr int mostPackets = 1000;
// One text of the greatest length must fit, or a legitimate client would be cut off; two such
// texts within the same second still pass.
constexpr std::size_t mostBytes = 2 * ServerSocket::longestText;
constexpr std::chrono::seconds timeToRegister(10);
// Sockets of players. Clients have three at most; the server has some places more, for those who register.
constexpr std::size_t mostOfAPlayer = 4, mostOfAll = 60;

// Joins the decimal digits of four random numbers. Both the session ids of the protocol and the
// keys of players come from here.
std::string NewKey() {
    std::random_device random;
    std::string key;
    for (int i = 0; i < 4; ++i) key += std::to_string(random());
    return key;
}

}  // namespace

// The thread starts while the members are still being initialized. m_pinging has to stay the last
// member of the class, so that the mutex, the condition and the list exist when KeepAlive first
// uses them.
SocketIoServer::SocketIoServer(std::chrono::milliseconds pingInterval)
    : m_pingInterval(pingInterval), m_pinging([this] { KeepAlive(); }) {}

SocketIoServer::~SocketIoServer() {
    {
        // Without the lock the flag could change between KeepAlive's look at it and its wait, and
        // the notification would be missed. The lock ends before join(), since KeepAlive needs the
        // mutex to return.
        const std::lock_guard lock(m_mutex);
        m_isEnding = true;
    }
    m_ending.notify_all();
    m_pinging.join();
}

// Closes connections that don't register in time, or leave a ping unanswered for too long.
void SocketIoServer::KeepAlive() {
    // Wakes more often than it pings: with pings every 25 seconds the pause is min(25, 5) = 5
    // seconds, so a client that doesn't register is closed some 10 to 15 seconds after it came.
    const auto pause = std::min(m_pingInterval, std::chrono::milliseconds(timeToRegister) / 2);
    auto lastPing = std::chrono::steady_clock::now();
    std::unique_lock lock(m_mutex);
    // The wait releases the mutex, so handlers can work in the meantime; the loop's body runs with
    // it held.
    while (!m_ending.wait_for(lock, pause, [this] { return m_isEnding; })) {
        const auto now = std::chrono::steady_clock::now();
        for (Peer& peer : m_peers)
            if (peer.m_uid == 0 && now - peer.m_openedAt > timeToRegister) peer.Close();
        if (now - lastPing < m_pingInterval) continue;
        lastPing = now;
        for (Peer& peer : m_peers) {
            // Keeps the time of the oldest ping without an answer; later pings don't move it. With
            // pings at 0 and 25 seconds and no answer, the second round finds 25 > 20 and closes
            // the connection instead of sending "2", the protocol's ping.
            if (!peer.m_owesPongSince) peer.m_owesPongSince = now;
            if (now - *peer.m_owesPongSince > pingTimeout)
                peer.Close();
            else
                peer.m_socket.Send("2");
        }
    }
}

ServerSocketHandlers SocketIoServer::handlers() {
    return {.opened =
                [this](ServerSocket& socket) {
                    // The protocol's opening packet, "0", tells the client the times in
                    // milliseconds by which it can notice a dead connection itself.
                    socket.Send("0" + ToJson({{"sid", NewKey()},
                                              {"upgrades", json::array()},
                                              {"pingInterval", m_pingInterval.count()},
                                              {"pingTimeout", pingTimeout.count()},
                                              {"maxPayload", ServerSocket::longestText}}));
                    const std::lock_guard lock(m_mutex);
                    m_peers.push_back(Peer(socket));
                },
            .received =
                [this](ServerSocket& socket, const std::string& packet) {
                    Peer& peer = *Find(socket);
                    try {
                        Receive(peer, packet);
                    } catch (const JsonError& error) {
                        LogWarning("a client's socket: " + std::string(error.what()));
                        peer.Close();
                    }
                },
            .closed =
                [this](ServerSocket& socket) {
                    Peer& peer = *Find(socket);
                    // Comes before the removal, so that handlers can still read the player's id
                    // and rooms. It also comes before the lock, because a handler may call Relay,
                    // which takes the same mutex.
                    if (peer.m_uid != 0) Raise("disconnect", peer, {});
                    const std::lock_guard lock(m_mutex);
                    // In a std::list the other peers keep their addresses, so pointers that
                    // PeersOf gave for them stay valid.
                    m_peers.remove_if([&](const Peer& other) { return &other == &peer; });
                }};
}

// The socket must be in the list, which holds from its opened handler to its closed one; the
// result is dereferenced without a check.
SocketIoServer::Peer* SocketIoServer::Find(const ServerSocket& socket) {
    const auto found =
        std::ranges::find_if(m_peers, [&](const Peer& peer) { return &peer.m_socket == &socket; });
    return &*found;
}

// ---- Messages from clients

void SocketIoServer::Receive(Peer& peer, std::string_view packet) {
    const auto now = std::chrono::steady_clock::now();
    // Counts in windows that begin with the first packet after more than a second. The 1000th
    // packet in a window passes, the 1001st ends the connection.
    if (now - peer.m_countsSince > std::chrono::seconds(1)) {
        peer.m_countsSince = now;
        peer.m_packets = 0;
        peer.m_bytes = 0;
    }
    peer.m_bytes += packet.size();
    if (++peer.m_packets > mostPackets || peer.m_bytes > mostBytes) throw JsonError("too many packets");
    // The answer to a ping. KeepAlive reads the same member, hence the lock.
    if (packet == "3") {
        const std::lock_guard lock(m_mutex);
        peer.m_owesPongSince.reset();
    } else if (packet.starts_with("40")) {
        peer.m_isGreeted = true;
        peer.m_socket.Send("40" + ToJson({{"sid", NewKey()}}));
    } else if (packet == "1" || packet.starts_with("41")) {
        peer.Close();
    } else if (packet.starts_with("42") && peer.m_isGreeted) {
        // From 42["enter",{"uid":5}] this takes the name "enter" and the object as data. Without a
        // second element the data is empty, and further ones are ignored.
        const json::value content = ParseJson(packet.substr(2));
        const json::array* const list = content.if_array();
        if (!list || list->empty() || !list->front().is_string()) throw JsonError("an event without a name");
        ReceiveEvent(peer, std::string(list->front().get_string()),
                     list->size() > 1 ? JsonObject((*list)[1]) : JsonObject());
    } else {
        throw JsonError("unknown packet");
    }
}

void SocketIoServer::ReceiveEvent(Peer& peer, const std::string& event, const JsonObject& data) {
    const auto registration = m_registrations.find(event);
    if (registration == m_registrations.end()) {
        // The server itself raises "disconnect" when a connection closes; a client that sends it
        // would make features drop a player who is still there.
        if (peer.m_uid == 0 || event == "disconnect") throw JsonError("not yet allowed");
        return Raise(event, peer, data);
    }
    const auto& [uidMember, keyMember, registered] = registration->second;
    const auto uid = data.Get(uidMember, std::uint64_t{0});
    const auto key = m_keys.find(uid);
    // A player for whom GetKey hasn't been called has no key here, and can't register.
    if (key == m_keys.end() || data.Get(keyMember, "") != key->second) throw JsonError("a wrong key");
    {
        const std::lock_guard lock(m_mutex);
        peer.m_uid = uid;
    }
    peer.m_socket.KeepPlace();
    MakeRoom(peer);
    if (peer.m_isLeaving) return;
    // Registering again with the same event keeps the rooms. Another event means another service,
    // where a room of the same name would be a different one.
    if (std::exchange(peer.m_service, event) != event) peer.m_rooms.clear();
    Guard(event, [&] { registered(peer, data); });
}

// Closes the oldest socket of a player who has too many; when there are too many altogether, of whoever has
// most. Where nobody has more than the latest player, that one has to wait.
void SocketIoServer::MakeRoom(Peer& latest) {
    std::map<std::uint64_t, std::vector<Peer*>> players;
    std::size_t count = 0;
    for (Peer& peer : m_peers)
        if (peer.m_uid != 0 && !peer.m_isLeaving) {
            players[peer.m_uid].push_back(&peer);
            ++count;
        }
    const auto size = [](const auto& player) { return player.second.size(); };
    const std::vector<Peer*>& own = players[latest.m_uid];
    const std::vector<Peer*>& most = std::ranges::max_element(players, {}, size)->second;
    // With a fifth socket a player loses his oldest. With 61 altogether, a newcomer with one
    // socket displaces the oldest of somebody who has three; where everybody has one, the newcomer
    // is closed.
    if (own.size() <= mostOfAPlayer && count <= mostOfAll) return;
    Peer& leaving = own.size() > mostOfAPlayer ? *own.front()
                    : most.size() > own.size() ? *most.front()
                                               : latest;
    // Keeps the socket out of the next count, even if its closed handler hasn't run by then.
    leaving.m_isLeaving = true;
    leaving.Close();
}

void SocketIoServer::Raise(const std::string& event, Peer& peer, const JsonObject& data) {
    const auto found = m_handlers.find(event);
    if (found == m_handlers.end()) {
        if (event != "disconnect") LogWarning("the local game server has no answer to " + event);
        return;
    }
    for (const Handler& handler : found->second) Guard(event, [&] { handler(peer, data); });
}

// ---- Functions for features

std::string SocketIoServer::GetKey(std::uint64_t uid) {
    // Later calls return the first key; the new one made for the call is dropped then.
    return m_keys.try_emplace(uid, NewKey()).first->second;
}

void SocketIoServer::AcceptRegistration(const std::string& event, const std::string& uidMember,
                                        const std::string& keyMember, Handler registered) {
    m_registrations[event] = {uidMember, keyMember, std::move(registered)};
}

// Takes the lock because callers outside the handlers may meet a change of the list. Code that
// holds m_mutex must not call it.
void SocketIoServer::Relay(std::string_view service, const std::string& room, std::string_view event,
                           const json::value& data, const Peer* except) {
    const std::lock_guard lock(m_mutex);
    for (Peer& peer : m_peers)
        if (&peer != except && peer.IsIn(service, room)) peer.Emit(event, data);
}

void SocketIoServer::RelayToAll(std::string_view service, std::string_view event, const json::value& data) {
    for (Peer& peer : m_peers)
        if (peer.m_service == service) peer.Emit(event, data);
}
// Counts connections, not players: someone who is in the room with two sockets counts twice.
int SocketIoServer::CountIn(std::string_view service, const std::string& room) const {
    return static_cast<int>(
        std::ranges::count_if(m_peers, [&](const Peer& peer) { return peer.IsIn(service, room); }));
}

std::vector<SocketIoServer::Peer*> SocketIoServer::PeersOf(std::uint64_t uid) {
    std::vector<Peer*> found;
    for (Peer& peer : m_peers)
        if (peer.m_uid == uid) found.push_back(&peer);
    return found;
}

void SocketIoServer::Peer::Emit(std::string_view event, const json::value& data) {
    m_socket.Send("42" + ToJson(json::array{event, data}));
}
void SocketIoServer::Peer::Close() { m_socket.Close(); }
