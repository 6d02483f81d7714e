// The sockets of the local game server: players register with a key, enter rooms and hear each other. They
// speak socket.io (Engine.IO protocol 4) over the connections of the server that carries them.
// server/socket_call.h tells how features take part.
//
// All functions run in handlers of that server, one at a time, and are called from there only.
#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "core/json.h"
#include "engine/web/local_server.h"

class SocketIoServer {
public:
    class Peer {
    public:
        std::uint64_t uid() const { return m_uid; }  // 0 until the player has registered
        // The event with which the player registered.
        const std::string& service() const { return m_service; }
        const std::set<std::string>& rooms() const { return m_rooms; }
        void Join(const std::string& room) { m_rooms.insert(room); }
        void Leave(const std::string& room) { m_rooms.erase(room); }
        void Emit(std::string_view event, const json::value& data = json::object());
        void Close();

    private:
        friend class SocketIoServer;
        explicit Peer(engine::ServerSocket& socket) : m_socket(socket) {}
        bool IsIn(std::string_view service, const std::string& room) const {
            return m_service == service && m_rooms.contains(room);
        }

        engine::ServerSocket& m_socket;
        std::uint64_t m_uid = 0;
        std::string m_service;
        std::set<std::string> m_rooms;
        bool m_isGreeted = false, m_isLeaving = false;
        const std::chrono::steady_clock::time_point m_openedAt = std::chrono::steady_clock::now();
        std::optional<std::chrono::steady_clock::time_point> m_owesPongSince;
        std::chrono::steady_clock::time_point m_countsSince;
        int m_packets = 0;        // received since then
        std::size_t m_bytes = 0;  // in these packets
    };
    using Handler = std::function<void(Peer&, const JsonObject& data)>;

    explicit SocketIoServer(std::chrono::milliseconds pingInterval = std::chrono::seconds(25));
    ~SocketIoServer();

    // Handlers for the server that carries the sockets. That server has to end before this object does.
    engine::ServerSocketHandlers handlers();

    int port = 0;  // the port of the server that carries the sockets
    // Where clients connect, as replies tell it.
    json::object info() const { return {{"ip", "127.0.0.1"}, {"port", port}, {"cnt", m_peers.size()}}; }

    // The key with which a player registers. Only a reply to that player tells it, and it is valid while the
    // server runs.
    std::string GetKey(std::uint64_t uid);
    // Names the event with which players register, and its members that hold their id and key. A wrong key
    // closes the connection.
    void AcceptRegistration(const std::string& event, const std::string& uidMember,
                            const std::string& keyMember, Handler registered);
    // Adds a handler for an event of registered players; others are refused. "disconnect" comes when a
    // player's connection is closed.
    void On(const std::string& event, Handler handler) { m_handlers[event].push_back(std::move(handler)); }

    // Sends an event to everybody in a room of that service, except one. Relay may also be called from
    // outside the handlers.
    void Relay(std::string_view service, const std::string& room, std::string_view event,
               const json::value& data, const Peer* except = nullptr);
    // Sends an event to everybody who has registered for a service.
    void RelayToAll(std::string_view service, std::string_view event, const json::value& data);
    int CountIn(std::string_view service, const std::string& room) const;
    // The player's connections, each with its own registration.
    std::vector<Peer*> PeersOf(std::uint64_t uid);

private:
    struct Registration {
        std::string uidMember, keyMember;
        Handler registered;
    };

    Peer* Find(const engine::ServerSocket& socket);
    void Receive(Peer& peer, std::string_view packet);
    void ReceiveEvent(Peer& peer, const std::string& event, const JsonObject& data);
    void Raise(const std::string& event, Peer& peer, const JsonObject& data);
    void MakeRoom(Peer& latest);
    void KeepAlive();

    const std::chrono::milliseconds m_pingInterval;
    std::map<std::string, Registration> m_registrations;
    std::map<std::string, std::vector<Handler>> m_handlers;
    std::map<std::uint64_t, std::string> m_keys;

    std::mutex m_mutex;  // guards what the thread that pings shares with the handlers
    std::condition_variable m_ending;
    bool m_isEnding = false;
    std::list<Peer> m_peers;
    std::thread m_pinging;
};
