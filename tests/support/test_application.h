// An application for tests: a clock of its own, a data folder that goes with it, the sample content, and a
// game server that answers from it.
#pragma once

#include <filesystem>

#include "engine/application.h"
#include "support/temporary_folder.h"

class GameServer;

class TestApplication : TemporaryFolder, public engine::Application {
public:
    explicit TestApplication(std::vector<std::filesystem::path> contentFolders = {SOURCE_FOLDER "/sample"});
    // Starts the client anew on a device where it has run before; both may live one after the other only.
    explicit TestApplication(const TemporaryFolder& device);
    ~TestApplication();

    // GameServer is declared in "server/game_server.h".
    GameServer& server() { return *m_server; }

    // Makes the root that all screens hang in, for tests that load no scene.
    engine::Object& MakeUIRoot();

    // Steps frames of 1/50 second, the fixed step, or of another length.
    void Step(int frames = 1, double seconds = 0.02);
    // Steps until the condition holds; false when it doesn't within that many frames.
    bool StepUntil(const std::function<bool()>& condition, int frames = 500);
    // Steps until the condition holds for work beside the frames, which takes real time: false after 30
    // seconds of it.
    bool WaitUntil(const std::function<bool()>& condition);

    // Actions of a player, with the frames that they take. Objects are named as for Stage::Find; one that is
    // not there ends the test. Whatever lies in front takes the finger, as it would on a screen.
    void Tap(std::string_view path) { Tap(Get(path)); }
    void Tap(const engine::Object& object) { Tap(PlaceOf(object)); }
    void Tap(engine::Vec2 pixel);
    void Drag(std::string_view path, engine::Vec2 pixels, int frames = 5);
    void PressKey(engine::Key key);
    void Type(std::string_view text);
    // Types the steps of a syllable, "ㅎ", "하", "한", of which the last stays.
    void Compose(std::initializer_list<std::string_view> steps);

    engine::Object& Get(std::string_view path);
    // Where on the screen the middle of the object is.
    engine::Vec2 PlaceOf(const engine::Object& object);
    // Keeps a picture of the screen, for looking at it: build/pictures/{name}.png.
    void SavePicture(const std::string& name);

private:
    TestApplication(std::vector<std::filesystem::path> contentFolders, const std::filesystem::path& data,
                    std::shared_ptr<double> now);
    // Waits while the game tells its server of missions and takes no taps, as players do.
    void WaitForServer();

    std::shared_ptr<double> m_now;
    std::unique_ptr<GameServer> m_server;
};
