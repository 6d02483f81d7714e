/*
 * Takes the client back to its first scene in two halves. Util::Restart runs the early steps,
 * removes the timer and any scene load under way, and loads the scene "Restart"; there Sweep marks
 * the root objects to go, runs the later steps and loads "Entrance". The list of spared objects
 * decides which roots outlive the sweep.
 */
#include "core/restart.h"

#include "core/build.h"
#include "core/central_timer.h"
#include "core/of_player.h"
#include "core/zorvik_load_indicator.h"
#include "engine/application.h"
#include "engine/drawing/texture.h"

using namespace engine;

COMPONENT(Restart)

void Util::Restart() {
    Steps<RestartStep>::Run(RestartStep::clearRequests, RestartStep::dropMyUserData);
    if (CentralTimer::HasInstance()) CentralTimer::instance().object().DestroyNow();
    Steps<RestartStep>::Run(RestartStep::clearGuildData);
    // A scene on its way would take the place of this one.
    if (ZorvikLoadIndicator::HasInstance()) ZorvikLoadIndicator::instance().object().DestroyNow();
    Application::instance().LoadScene("Restart");
}

void Util::QuitApplication() {
    if (GetPlatformType() == EnumData::PlatformType::iOS) return Restart();
    Application::instance().Quit();
}

void Restart::AddDontDestroyGameObject(Object* go) {
    // Removing it first keeps an object from standing in the list twice.
    RemoveDontDestroyGameObject(go);
    ms_dontDestroyGameObjects.push_back(go);
}

void Restart::RemoveDontDestroyGameObject(Object* go) {
    // Entries whose object is gone are dropped on the way.
    std::erase_if(ms_dontDestroyGameObjects, [go](const auto& spared) { return !spared || spared == go; });
}

Routine Restart::Sweep() {
    co_await NextFrame();
    const auto& spared = ms_dontDestroyGameObjects;
    for (const auto& root : Stage::Current().roots()) {
        // The tag is tested first, so a manager goes even when it is listed. The object that runs
        // this routine is listed by OnCreated.
        if (root->tag == singletonTag ||
            std::ranges::find(spared, root.get(), &Ref<Object>::get) == spared.end())
            root->Destroy();
    }
    Steps<RestartStep>::Run(RestartStep::dropServerSetting, RestartStep::leaveClassicMode);
    co_await NextFrame();
    ValueOfPlayer::ForgetAll();  // now that nobody is left to write there
    Textures::Current().ReleaseUnused();
    Application::instance().LoadScene("Entrance");
}
