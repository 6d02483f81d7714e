#include "server/game_server.h"

#include "engine/log.h"
#include "engine/resources.h"

using namespace engine;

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
    if (auto file = m_content.Read("server" + request.path, {".json", ""})) return {.body = std::move(*file)};
    LogWarning("the local game server has no answer to " + request.path);
    if (request.method == "GET") return {.status = 404};
    return {.body = R"({"success":false,"errorType":"not served locally"})"};
}
