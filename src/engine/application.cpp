/*
 * Builds the engine's services, drives them frame by frame, and takes them down again. The
 * constructor registers the one instance that instance() hands out. Each Frame first moves the
 * time on and then runs input, scene loading, hooks, routines and drawing in a fixed order, all of
 * them reading the shared m_time. LoadScene only leaves a request in m_nextScene, which LoadScenes
 * takes up in the next frame.
 */
#include "engine/application.h"

#include <ctime>

#include "engine/device/preferences.h"
#include "engine/device/sound.h"
#include "engine/drawing/font.h"
#include "engine/drawing/texture.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "engine/log.h"
#include "engine/objects/template.h"
#include "engine/objects/tween.h"
#include "engine/web/web.h"

namespace engine {
namespace {

Application* current = nullptr;

// The seconds since the machine was started. They go on while it sleeps, so that the game's dates stay right.
double MachineClock() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
}

}  // namespace

Application& Application::instance() {
    if (!current) throw std::logic_error("no application is running");
    return *current;
}
bool Application::hasInstance() { return current != nullptr; }

Application::Application(ApplicationOptions options) : m_options(std::move(options)) {
    if (current) throw std::logic_error("an application is running already");
    // Set before the services are built, so that instance() already answers while they are.
    current = this;
    if (!m_options.clock) m_options.clock = MachineClock;
    m_startedAt = m_options.clock();
    m_files = std::make_unique<Files>(m_options.dataFolder);
    m_preferences = std::make_unique<Preferences>(m_files->FullPath("preferences.json"));
    // Resources come before the settings, textures, fonts, graphics, templates and sounds, which
    // are all built from them.
    m_resources = std::make_unique<Resources>(m_options.contentFolders);
    const auto* const settings = m_resources->Find("settings.ini");
    m_settings = std::make_unique<Settings>(settings ? *settings : std::filesystem::path());
    m_web = std::make_unique<Web>();
    m_textures = std::make_unique<Textures>(*m_resources);
    m_fonts = std::make_unique<Fonts>(*m_resources);
    m_graphics = std::make_unique<Graphics>(m_options.graphics, *m_resources);
    m_templates = std::make_unique<Templates>(*m_resources);
    m_tweens = std::make_unique<Tweens>();
    m_sounds = std::make_unique<SoundManager>(*m_resources);
}

Application::~Application() {
    // Quit hooks run while the objects still stand, and the preferences are flushed after both
    // steps so that late changes are written too. The instance is given up last, so hooks can
    // still reach it.
    m_stage.TellQuit();
    m_stage.DestroyAll();
    m_preferences->Flush();
    current = nullptr;
}

void Application::AdvanceTime() {
    const double sinceStart = m_options.clock() - m_startedAt;
    m_time.unscaledDelta = static_cast<float>(sinceStart - m_time.sinceStart);
    m_time.sinceStart = sinceStart;
    // With a longest delta of 1 and a scale of 2, a frame of 3 seconds moves the game by 2
    // seconds, while the unscaled delta stays 3.
    m_time.delta = std::min(m_time.unscaledDelta, m_time.longestDelta) * m_time.scale;
    m_time.now += m_time.delta;
    ++m_time.frame;
}

void Application::Frame() {
    AdvanceTime();
    m_web->Step();
    TakeWindowEvents();
    m_input.NextFrame();
    m_pointers.Update(m_input);
    LoadScenes();
    m_stage.RunStartedHooks();

    const float delta = m_time.delta;
    // What is left over waits for the next frame: a delta of 0.05 with steps of 0.02 runs two
    // steps and keeps 0.01. While paused, nothing is added.
    for (m_fixedRest += delta; m_fixedRest >= m_time.fixedStep; m_fixedRest -= m_time.fixedStep) {
        m_time.delta = m_time.fixedStep;
        m_stage.RunFixedUpdates();
        m_stage.routines.Step(detail::Wait::Phase::fixedStep);
    }
    // The fixed steps have overwritten the delta, so the frame's own is put back for the updates.
    m_time.delta = delta;

    m_stage.RunUpdates();
    m_stage.routines.Step(detail::Wait::Phase::update);
    m_tweens->Step();
    m_stage.RunLateUpdates();
    m_graphics->DrawFrame();
    m_stage.routines.Step(detail::Wait::Phase::endOfFrame);
    m_stage.DestroyMarked();
    m_textures->MakeRoom();
}

std::shared_ptr<const SceneLoad> Application::LoadScene(std::string_view name) {
    // A second request before the next frame replaces the first, and only the last scene is
    // loaded.
    m_nextScene = std::make_shared<SceneLoad>();
    m_nextScene->name = name;
    return m_nextScene;
}

void Application::LoadScenes() {
    if (!m_nextScene) return;
    // The request is taken out first, so a scene asked for during this load is kept for the next
    // frame.
    const auto load = std::exchange(m_nextScene, nullptr);
    const auto text = m_resources->Read("Scenes/" + load->name, {".xml"});
    if (!text) LogError("no scene " + load->name);
    auto scene = text ? m_templates->Read(*text, load->name) : nullptr;
    // The old scene goes even when the new one can't be read.
    m_stage.Clear();
    m_activeScene = load->name;
    if (scene) m_stage.AdoptRoots(scene->TakeChildren());
    // The result is filled in before the event, so handlers find the load done.
    load->isMissing = !scene;
    load->progress = 1;
    load->isDone = true;
    sceneLoaded.Raise(m_activeScene);
}

}  // namespace engine
