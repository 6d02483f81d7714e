// Stands in for the game server in local play and in tests. The client talks to it as it talks to the real
// one.
#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "core/json.h"
#include "engine/local_server.h"
#include "engine/settings.h"
#include "net/packet_cipher.h"
#include "server/bundle_store.h"
#include "server/players.h"

namespace engine {
class Resources;
}

// The request "/town/changeMayor" is answered with the packaged file "server/town/changeMayor.json", and
// "/patch/a.zip" with the packaged "server/patch/a.zip"; a handler goes before both. What lies in the folder
// "bundles" is there for the patch to download. Plain requests, as tools send them, get plain answers.
class GameServer {
public:
    // Gets the request's arguments and answers the whole reply: {{"success", true}, {"packet", {…}}}.
    using Handler = std::function<json::value(const JsonObject& arguments)>;

    // Keeps its players in the data folder.
    GameServer(const engine::Resources& content, const std::filesystem::path& dataFolder);

    std::string url() const { return m_server.url(); }
    void Answer(const std::string& path, Handler handler);

private:
    // A client that has logged in or wants to. Both sides step through the keys together.
    struct Session {
        std::string cookie;
        PacketSession keys;      // of the next request
        PacketSession lastKeys;  // of the last one, and of its answer
    };

    engine::ServerResponse Serve(const engine::ServerRequest& request);
    engine::ServerResponse ServeFile(const std::string& path);
    engine::ServerResponse ServeEnciphered(const engine::ServerRequest& request);
    json::value Reply(const std::string& path, const JsonObject& arguments);
    std::optional<std::string> ReadFile(const std::string& path) const;
    Session& SessionOf(const engine::ServerRequest& request);
    const BundleStore& bundles();

    const engine::Resources& m_content;
    const engine::Settings m_settings;
    const PacketCipher m_cipher{m_settings};
    Players m_players;
    std::vector<Session> m_sessions;
    std::optional<BundleStore> m_bundles;  // packed when they are first asked for
    std::mutex m_mutex;
    std::map<std::string, Handler> m_handlers;
    engine::LocalServer m_server;  // last: it uses everything else
};
