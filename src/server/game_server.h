// Stands in for the game server in local play and in tests. The client talks to it as it talks to the real one.
#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "core/json.h"
#include "engine/local_server.h"
#include "server/bundle_store.h"

namespace engine {
class Resources;
}

// The request "/town/changeMayor" is answered with the packaged file "server/town/changeMayor.json", and
// "/patch/a.zip" with the packaged "server/patch/a.zip"; a handler goes before both. What lies in the folder
// "bundles" is there for the patch to download.
class GameServer {
public:
    // Gets the request's arguments and answers the whole reply: {{"success", true}, {"packet", {…}}}.
    using Handler = std::function<json::value(const JsonObject& arguments)>;

    explicit GameServer(const engine::Resources& content);

    std::string url() const { return m_server.url(); }
    void Answer(const std::string& path, Handler handler);

private:
    engine::ServerResponse Serve(const engine::ServerRequest& request);
    const BundleStore& bundles();

    const engine::Resources& m_content;
    std::optional<BundleStore> m_bundles;  // packed when they are first asked for
    std::mutex m_mutex;
    std::map<std::string, Handler> m_handlers;
    engine::LocalServer m_server;  // last: it uses everything else
};
