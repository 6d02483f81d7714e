// Stands in for the game server in local play and in tests. The client talks to it as it talks to the real
// one.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "core/json.h"
#include "engine/files/settings.h"
#include "engine/web/local_server.h"
#include "net/packet_cipher.h"
#include "server/bundle_store.h"
#include "server/socket_io_server.h"
#include "server/world.h"

namespace engine {
class Resources;
}
class PermanentData;
struct SocketEvent;

// "/town/changeMayor" is answered by the handler that serves it (server/call.h), else with the packaged file
// "server/town/changeMayor.json"; "/patch/a.zip" is the packaged "server/patch/a.zip". What lies in the
// folder "bundles" is there for the patch to download. Plain requests, as tools send them, get plain answers.
class GameServer {
public:
    // Gets the request's arguments and answers the whole reply: {{"success", true}, {"packet", {…}}}.
    using Handler = std::function<json::value(const JsonObject& arguments)>;

    // Keeps its world in the data folder. Without a port it takes a free one.
    GameServer(const engine::Resources& content, const std::filesystem::path& dataFolder, int port = 0);
    ~GameServer();

    std::string url() const { return m_server.url(); }
    // Answers in place of what serves the path; without a handler that does it again.
    void Answer(const std::string& path, Handler handler);
    // Looks into the world, or changes it, between two requests.
    void Visit(const std::function<void(World& world)>& visitor);

private:
    // A client that has logged in or wants to. Both sides step through the keys together.
    struct Session {
        std::string cookie;
        PacketSession keys = {};      // of the next request
        PacketSession lastKeys = {};  // of the last one, and of its answer
        std::uint64_t uid = 0;        // who has logged in
        // The client asks again when an answer gets lost: it hears the same, and nothing happens twice.
        std::string lastRequest = {};
        engine::ServerResponse lastResponse = {};
    };

    engine::ServerResponse Serve(const engine::ServerRequest& request);
    engine::ServerResponse ServeFile(const std::string& path);
    engine::ServerResponse ServeEnciphered(const engine::ServerRequest& request, Session& session);
    json::value Reply(const std::string& path, const JsonObject& arguments, Session& session);
    json::value Login(const JsonObject& arguments, Session& session);
    void Hear(const SocketEvent& event, SocketIoServer::Peer& peer, const JsonObject& data);
    void KeepGoing(const std::stop_token& end);
    std::optional<std::string> ReadFile(const std::string& path) const;
    Session& SessionOf(const engine::ServerRequest& request);
    const BundleStore& bundles();
    PermanentData& tables();

    const engine::Resources& m_content;
    const engine::Settings m_settings;
    const PacketCipher m_cipher{m_settings};
    std::unique_ptr<PermanentData> m_tables;  // loaded when they are first asked for, as are the bundles
    std::optional<BundleStore> m_bundles;
    std::mutex m_mutex;  // guards what follows
    World m_world;
    std::vector<Session> m_sessions;
    std::map<std::string, Handler> m_handlers;
    SocketIoServer m_sockets;
    engine::LocalServer m_server;  // it uses everything else
    std::jthread m_going;          // … as does this, for what goes on without requests
};
