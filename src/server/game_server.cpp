#include "server/game_server.h"

#include <random>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/resources.h"

using namespace engine;

namespace {

constexpr std::string_view patchFolder = "/patch/";
constexpr std::string_view cookieName = "Zorvik=";

std::string NewId() {
    std::random_device random;
    return std::to_string((std::uint64_t{random()} << 32) + random());
}

Settings ReadSettings(const Resources& content) {
    const auto* const file = content.Find("settings.ini");
    return Settings(file ? *file : std::filesystem::path());
}

}  // namespace

GameServer::GameServer(const Resources& content, const std::filesystem::path& dataFolder)
    : m_content(content),
      m_settings(ReadSettings(content)),
      m_players(dataFolder / "server/players.json"),
      m_server([this](const ServerRequest& request) { return Serve(request); }) {
    Answer("/user/login", [this](const JsonObject& arguments) {
        return m_players.Login(arguments, ParseJson(ReadFile("/user/login").value_or("null")));
    });
    Answer("/user/changeNationName",
           [this](const JsonObject& arguments) { return m_players.ChangeNationName(arguments); });
    Answer("/patch/versionFilePath", [this](const JsonObject&) -> json::value {
        return {{"success", true}, {"packet", {{"AssetBundle", bundles().assetBundle()}}}};
    });
}

void GameServer::Answer(const std::string& path, Handler handler) {
    const std::lock_guard lock(m_mutex);
    m_handlers[path] = std::move(handler);
}

ServerResponse GameServer::Serve(const ServerRequest& request) {
    if (request.method == "GET") return ServeFile(request.path);
    const bool isPlain = request.body.empty() || request.body.front() == '{';
    if (!isPlain) return ServeEnciphered(request);
    return {.body = ToJson(Reply(request.path, ParseJson(request.body.empty() ? "{}" : request.body)))};
}

ServerResponse GameServer::ServeFile(const std::string& path) {
    if (path.starts_with(patchFolder)) {
        const auto& files = bundles().files();
        const auto file = files.find(std::string_view(path).substr(patchFolder.size()));
        if (file != files.end()) return {.body = file->second};
    }
    if (auto file = ReadFile(path)) return {.body = std::move(*file)};
    LogWarning("the local game server has no file " + path);
    return {.status = 404};
}

ServerResponse GameServer::ServeEnciphered(const ServerRequest& request) {
    const bool withSession = NeedCypher(request.path);
    Session& session = SessionOf(request);
    std::optional<json::value> arguments;
    for (const PacketSession& keys : {session.keys, session.lastKeys}) {  // the last answer may have got lost
        if (arguments) break;
        PacketSession next = keys;
        try {
            arguments = m_cipher.Decipher(request.body, next, withSession);
            session.lastKeys = keys;
            session.keys = next;
        } catch (const JsonError&) {
        }
    }
    if (!arguments) return {.body = R"({"success":false,"result":"session expired"})"};

    const json::value reply = Reply(request.path, *arguments);
    if (request.path == "/user/login" && JsonObject(reply).Get("success", false)) {
        session.lastKeys = {NewId()};
        session.keys = {session.lastKeys.uuid, 1};
    }
    ServerResponse response{.body = m_cipher.Encipher(ToJson(reply), session.lastKeys, withSession).value()};
    response.headers.emplace_back("Set-Cookie", std::string(cookieName) + session.cookie + "; Path=/");
    if (session.keys.IsOpen()) response.headers.emplace_back("UUID", session.keys.uuid);
    return response;
}

json::value GameServer::Reply(const std::string& path, const JsonObject& arguments) {
    Handler handler;
    {
        const std::lock_guard lock(m_mutex);
        if (const auto found = m_handlers.find(path); found != m_handlers.end()) handler = found->second;
    }
    if (handler) return handler(arguments);
    if (const auto file = ReadFile(path)) return ParseJson(*file);
    LogWarning("the local game server has no answer to " + path);
    return {{"success", false}, {"errorType", "not served locally"}};
}

// Not what the client in the same process has downloaded.
std::optional<std::string> GameServer::ReadFile(const std::string& path) const {
    const auto* const file = m_content.Find("server" + path, {".json", ""});
    return file ? engine::ReadFile(*file) : std::nullopt;
}

GameServer::Session& GameServer::SessionOf(const ServerRequest& request) {
    std::string_view cookie = FindHeader(request.headers, "Cookie");
    const std::size_t begin = cookie.find(cookieName);
    cookie = begin == cookie.npos ? "" : cookie.substr(begin + cookieName.size());
    cookie = cookie.substr(0, cookie.find(';'));
    const auto known = std::ranges::find(m_sessions, cookie, &Session::cookie);
    return known != m_sessions.end() ? *known : m_sessions.emplace_back(NewId());
}

const BundleStore& GameServer::bundles() {
    if (!m_bundles)
        m_bundles.emplace(m_content.List("bundles"), m_settings.Text("BUNDLE_KEY"),
                          url() + std::string(patchFolder));
    return *m_bundles;
}
