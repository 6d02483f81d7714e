// Stands in for the game server in local play and in tests. The client talks to it as to the real one.
#pragma once

#include <atomic>
#include <functional>
#include <future>
#include <list>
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

// The handler that serves a path answers it (server/call.h), else the packaged file:
// "server/town/changeMayor.json" for "/town/changeMayor", "server/patch/a.zip" for "/patch/a.zip". The patch
// can download the files in the folder "bundles". Plain requests, as tools send them, get plain answers.
class GameServer {
public:
    // Gets the request's arguments and returns the whole reply: {{"success", true}, {"packet", {…}}}.
    using Handler = std::function<json::value(const JsonObject& arguments)>;

    // The server keeps its world in the data folder. Port 0 takes a free one.
    GameServer(const engine::Resources& content, const std::filesystem::path& dataFolder, int port = 0);
    ~GameServer();

    std::string url() const { return m_server.url(); }
    // Lets the handler answer the path in place of the one that serves it; an empty handler ends that.
    void Answer(const std::string& path, Handler handler);
    // Hears each request with its reply, on the server's own thread.
    std::function<void(const std::string& path, const JsonObject& arguments, const json::value& reply)>
        onAnswer;
    // Looks into the world, or changes it, between two requests.
    void Visit(const std::function<void(World& world)>& visitor);
    // A bad line, for tests: closes the player's sockets, and loses so many of the next requests and, after
    // these, so many answers to requests that were carried out.
    void LoseLine(std::uint64_t uid, int requests, int answers);

private:
    // A client that has logged in. Both sides step through the keys together.
    struct Session {
        std::string cookie = {};
        std::uint64_t uid = 0;
        PacketSession keys = {};      // keys of the next request
        PacketSession lastKeys = {};  // keys of the last request, and of its answer
        // A client asks again when an answer gets lost: it gets the same answer, and nothing happens twice.
        std::size_t lastRequest = 0;  // its hash
        std::shared_future<engine::ServerResponse> lastResponse = {};
    };

    engine::ServerResponse Exchange(const engine::ServerRequest& request);
    engine::ServerResponse Serve(const engine::ServerRequest& request);
    engine::ServerResponse ServeFile(const std::string& path);
    engine::ServerResponse ServeEnciphered(const engine::ServerRequest& request);
    engine::ServerSocketHandlers InTurn(engine::ServerSocketHandlers handlers);
    json::value Reply(const std::string& path, const JsonObject& arguments, Session& session);
    json::value FindReply(const std::string& path, const JsonObject& arguments, Session& session);
    json::value Login(const JsonObject& arguments, Session& session);
    void Hear(const SocketEvent& event, SocketIoServer::Peer& peer, const JsonObject& data);
    void KeepGoing(const std::stop_token& end);
    std::optional<std::string> ReadFile(const std::string& path) const;
    Session* FindSession(const engine::ServerRequest& request);
    Session& OpenSession(const Session& former);
    static engine::Headers CookieOf(const Session* session);
    const BundleStore& bundles();
    PermanentData& tables();

    const engine::Resources& m_content;
    const engine::Settings m_settings;
    const PacketCipher m_cipher{m_settings, engine::ServerSocket::longestText};
    std::unique_ptr<PermanentData> m_tables;  // tables and bundles are loaded when they are first asked for
    std::optional<BundleStore> m_bundles;
    // Guards the members below. Requests are read before it is taken: a long one holds up nobody else.
    std::mutex m_mutex;
    World m_world;
    std::list<Session> m_sessions;
    std::map<std::string, Handler> m_handlers;
    SocketIoServer m_sockets;
    std::atomic<int> m_lostRequests = 0, m_lostAnswers = 0;  // still to be lost
    engine::LocalServer m_server;                            // uses all members above, so it ends before them
    std::jthread m_going;  // does what goes on without requests; uses all members above
};
