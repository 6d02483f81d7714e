/*
 * Answers with the active scene's name, or an empty one while there is no application.
 */
#include "core/loaded_scene_check_util.h"

#include "engine/application.h"

const std::string& LoadedSceneCheckUtil::currentScene() {
    // Static, because the function returns a reference that must outlive the call.
    static const std::string none;
    return engine::Application::hasInstance() ? engine::Application::instance().activeScene() : none;
}
