// The running application: its time, its scenes and the order of a frame. A process has one at a time.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/device/input.h"
#include "engine/device/pointers.h"
#include "engine/drawing/graphics.h"
#include "engine/objects/callback.h"
#include "engine/objects/stage.h"

namespace engine {

class Files;
class Fonts;
class Preferences;
class Resources;
class Settings;
class SoundManager;
class Templates;
class Textures;
class Tweens;
class Web;

struct Time {
    std::int64_t frame = 0;
    double now = 0;         // game time: scaled
    double sinceStart = 0;  // real time
    float delta = 0;        // of this frame, scaled; fixed hooks see the fixed step
    float unscaledDelta = 0;
    float scale = 1;  // 0: paused
    float fixedStep = 0.02f;
    float longestDelta = 1;  // a longer frame counts as this much game time
    // Films and the machines of templates end at once: for runs that nobody watches, and for fast-forwarding.
    bool showsAtOnce = false;
};

struct ApplicationOptions {
    std::filesystem::path dataFolder;                   // the folder in which the application keeps its files
    std::vector<std::filesystem::path> contentFolders;  // packaged content
    std::function<double()> clock;                      // gives seconds; the machine's own clock when absent
    Graphics::Options graphics = {};
};

// A scene that is being loaded. It is done once its objects stand and their created hooks have run.
struct SceneLoad {
    std::string name;
    float progress = 0;
    bool isDone = false;
    bool isMissing = false;  // the scene doesn't exist, and nothing stands now
};

class Application {
public:
    explicit Application(ApplicationOptions options);
    ~Application();
    Application(const Application&) = delete;

    static Application& instance();
    static bool hasInstance();

    // One frame: web answers, input, scene loads asked for earlier, started hooks, fixed steps, updates, due
    // routines, tweens, late updates, drawing, end-of-frame routines, marked objects destroyed.
    void Frame();
    void Quit() { m_quitting = true; }
    bool IsQuitting() const { return m_quitting; }

    Time& time() { return m_time; }
    Input& input() { return m_input; }
    Pointers& pointers() { return m_pointers; }
    Stage& stage() { return m_stage; }
    Resources& resources() { return *m_resources; }
    Templates& templates() { return *m_templates; }
    Textures& textures() { return *m_textures; }
    Fonts& fonts() { return *m_fonts; }
    Graphics& graphics() { return *m_graphics; }
    Tweens& tweens() { return *m_tweens; }
    SoundManager& sounds() { return *m_sounds; }
    const std::filesystem::path& dataFolder() const { return m_options.dataFolder; }
    const Files& files() const { return *m_files; }  // of the data folder
    Preferences& preferences() { return *m_preferences; }
    Settings& settings() { return *m_settings; }  // read from the packaged "settings.ini"
    Web& web() { return *m_web; }

    // Replaces the scene ("Scenes/{name}.xml") at the start of the next frame. Roots that are kept stay.
    std::shared_ptr<const SceneLoad> LoadScene(std::string_view name);
    const std::string& activeScene() const { return m_activeScene; }
    Event<const std::string&> sceneLoaded;

private:
    void AdvanceTime();
    void TakeWindowEvents();
    void LoadScenes();

    ApplicationOptions m_options;
    std::unique_ptr<Files> m_files;
    std::unique_ptr<Preferences> m_preferences;
    std::unique_ptr<Resources> m_resources;
    std::unique_ptr<Settings> m_settings;
    std::unique_ptr<Web> m_web;
    std::unique_ptr<Textures> m_textures;
    std::unique_ptr<Fonts> m_fonts;
    std::unique_ptr<Graphics> m_graphics;
    std::unique_ptr<Templates> m_templates;
    std::unique_ptr<Tweens> m_tweens;
    std::unique_ptr<SoundManager> m_sounds;
    Time m_time;
    Input m_input;
    Pointers m_pointers;
    std::optional<Rect> m_offeredTextArea;
    double m_startedAt = 0;
    double m_fixedRest = 0;
    std::shared_ptr<SceneLoad> m_nextScene;
    std::string m_activeScene;
    bool m_quitting = false;
    Stage m_stage;  // the last member: its objects may use everything else while they go
};

inline Preferences& Stored() { return Application::instance().preferences(); }

}  // namespace engine
