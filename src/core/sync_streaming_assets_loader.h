// Files that ship with the client as they are, below "assets/" of its content: read whole, at once.
#pragma once

#include "engine/application.h"
#include "engine/files/resources.h"

struct SyncStreamingAssetsLoader {
    // Letter case counts for nothing.
    static bool Exists(std::string_view filePath) {
        return engine::Application::instance().resources().Find("assets/" + std::string(filePath));
    }
    static std::optional<std::string> Load(std::string_view filePath) {
        return engine::Application::instance().resources().Read("assets/" + std::string(filePath));
    }
};
