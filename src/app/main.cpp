// Starts the client: reads the command line, steps frames until the player quits, and tells by its exit code
// whether errors were logged.
#include <charconv>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "data/content_check.h"
#include "data/permanent_data.h"
#include "engine/application.h"
#include "engine/device/device.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "engine/log.h"
#include "net/platform.h"
#include "server/game_server.h"
#include "startup/command_line_reader.h"

namespace {

struct CommandLine {
    std::vector<std::filesystem::path> content;
    std::filesystem::path data;
    std::string screenshot;
    int frames = 0;  // how many frames to step; 0: until the player quits
    bool headless = false;
    bool showsAtOnce = false;
    bool checkContent = false;
    int serverPort = 0;  // not 0: runs only the game server, on this port
};

std::filesystem::path DefaultDataFolder() {
    if (const char* folder = std::getenv("XDG_DATA_HOME")) return std::filesystem::path(folder) / "client";
    if (const char* home = std::getenv("HOME")) return std::filesystem::path(home) / ".local/share/client";
    return std::filesystem::temp_directory_path() / "client";
}

bool Read(std::span<char*> words, CommandLine& line) {
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        if (word.starts_with("--ztapp")) continue;  // the launcher's switches, see CommandLineReader
        if (word == "--headless") {
            line.headless = true;
            continue;
        }
        if (word == "--at-once") {
            line.showsAtOnce = true;
            continue;
        }
        if (word == "--check-content") {
            line.checkContent = true;
            continue;
        }
        if (i + 1 == words.size()) return false;
        const std::string_view value = words[++i];
        if (word == "--content") {
            line.content.emplace_back(value);
        } else if (word == "--data") {
            line.data = value;
        } else if (word == "--screenshot") {
            line.screenshot = value;
        } else if (word == "--frames" || word == "--server") {
            int& number = word == "--frames" ? line.frames : line.serverPort;
            const auto result = std::from_chars(value.data(), value.data() + value.size(), number);
            if (result.ec != std::errc() || result.ptr != value.data() + value.size()) return false;
        } else {
            return false;
        }
    }
    return true;
}

// Prints the mistakes in the game data. True when there are none.
bool ContentIsSound(const std::vector<std::filesystem::path>& content) {
    const engine::Resources resources(content);
    engine::Guard("Loading the game data", [&] {
        PermanentData::instance().Reload([&](std::string_view asset) { return resources.Read(asset); });
    });
    const auto problems = CheckContent(resources);
    for (const std::string& problem : problems) std::puts(problem.c_str());
    return problems.empty() && engine::ErrorCount() == 0;
}

// Runs the game server for clients that are started with CLIENT_GAME_SERVER_HOST_URL, until the process is
// killed.
void Serve(const CommandLine& line) {
    const engine::Resources content(line.content);
    const GameServer server(content, line.data, line.serverPort);
    NoteServedAt(line.data, server.url());
    std::printf("%s\n", server.url().c_str());
    std::fflush(stdout);
    while (true) std::this_thread::sleep_for(std::chrono::hours(1));
}

// Steps frames until the player quits, or as many as the command line asks for.
void Play(const CommandLine& line) {
    if (line.headless) {
        ::setenv("SDL_AUDIODRIVER", "dummy", 0);     // a client without a window needs no sound either
        ::setenv("SDL_NO_SIGNAL_HANDLERS", "1", 0);  // without a window only a signal can end the client
    }
    engine::Graphics::Options graphics;
    graphics.headless = line.headless;
    graphics.title = "Zorvik";
    engine::Application app({line.data, line.content, nullptr, graphics});
    app.time().showsAtOnce = line.showsAtOnce;
    std::optional<GameServer> server;
    if (!app.settings().Find("GAME_SERVER_HOST_URL")) {
        server.emplace(app.resources(), line.data);
        app.settings().Set("GAME_SERVER_HOST_URL", server->url());
    }
    app.LoadScene("Entrance");
    while (!app.IsQuitting() && (line.frames == 0 || app.time().frame < line.frames)) {
        app.Frame();
        // A window waits for the screen's refresh; without a window the loop has to slow itself down.
        if (line.headless) std::this_thread::sleep_for(std::chrono::milliseconds(16));
    }
    if (!line.screenshot.empty() && !app.graphics().SavePicture(line.screenshot))
        engine::LogError("can't write " + line.screenshot);
}

}  // namespace

int main(int argc, char** argv) {
    CommandLineReader::arguments.assign(argv + 1, argv + argc);
    CommandLine line;
    if (!Read({argv + 1, static_cast<std::size_t>(argc - 1)}, line)) {
        std::fprintf(stderr,
                     "%s [--content FOLDER] [--data FOLDER] [--headless] [--at-once] [--frames N] "
                     "[--screenshot FILE.png]\n"
                     "%s --content FOLDER [--data FOLDER] --server PORT\n"
                     "%s --content FOLDER --check-content\n",
                     argv[0], argv[0], argv[0]);
        return 2;
    }
    if (line.checkContent) return ContentIsSound(line.content) ? 0 : 1;
    if (line.data.empty()) line.data = DefaultDataFolder();
    if (const char* const server = std::getenv("CLIENT_GAME_SERVER_HOST_URL"); server && line.serverPort == 0)
        line.data = FolderForServer(line.data, server);
    if (!engine::TakeFolder(line.data)) {
        const std::string text = "The game is running already, with its data in " + line.data.string() + ".";
        line.headless || line.serverPort != 0 ? static_cast<void>(std::fprintf(stderr, "%s\n", text.c_str()))
                                              : engine::TellWithoutWindow("Zorvik", text);
        return 1;
    }
    engine::Guard("the client has to stop", [&] { line.serverPort != 0 ? Serve(line) : Play(line); });
    return engine::ErrorCount() == 0 ? 0 : 1;
}
