#include "server/game_server.h"

#include "engine/files.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/settings.h"

using namespace engine;

namespace {

constexpr std::string_view patchFolder = "/patch/";

}  // namespace

GameServer::GameServer(const Resources& content)
    : m_content(content), m_server([this](const ServerRequest& request) { return Serve(request); }) {}

void GameServer::Answer(const std::string& path, Handler handler) {
    const std::lock_guard lock(m_mutex);
    m_handlers[path] = std::move(handler);
}

ServerResponse GameServer::Serve(const ServerRequest& request) {
    Handler handler;
    {
        const std::lock_guard lock(m_mutex);
        if (const auto found = m_handlers.find(request.path); found != m_handlers.end())
            handler = found->second;
    }
    if (handler) {
        const json::value arguments = request.body.empty() ? json::object() : ParseJson(request.body);
        return {.body = ToJson(handler(arguments))};
    }
    if (request.path == "/patch/versionFilePath") {
        return {.body = ToJson(
                    json::object{{"success", true}, {"packet", {{"AssetBundle", bundles().assetBundle()}}}})};
    }
    if (request.path.starts_with(patchFolder)) {
        const auto& files = bundles().files();
        const auto file = files.find(std::string_view(request.path).substr(patchFolder.size()));
        if (file != files.end()) return {.body = file->second};
    }
    // Not what the client in the same process has downloaded.
    if (const auto* const file = m_content.Find("server" + request.path, {".json", ""}))
        return {.body = ReadFile(*file).value_or("")};
    LogWarning("the local game server has no answer to " + request.path);
    if (request.method == "GET") return {.status = 404};
    return {.body = R"({"success":false,"errorType":"not served locally"})"};
}

const BundleStore& GameServer::bundles() {
    if (!m_bundles) {
        const auto* const settings = m_content.Find("settings.ini");
        m_bundles.emplace(m_content.List("bundles"),
                          Settings(settings ? *settings : std::filesystem::path()).Text("BUNDLE_KEY"),
                          url() + std::string(patchFolder));
    }
    return *m_bundles;
}
