#include "startup/entrance.h"

#include "core/resource_manager.h"
#include "core/zorvik_load_indicator.h"
#include "data/permanent_data.h"
#include "engine/application.h"
#include "ui/input_state.h"

COMPONENT(Entrance)

void Entrance::OnCreated() {
    engine::Application::instance().time().scale = 1;
    Util::ClearInputState();
    Util::AddInputQueue(Util::InputPriority::Normal, true);
}

// Until players can log in, the way leads straight to the world map.
void Entrance::OnStarted() {
    NOT_BUILT("patch and login");
    PermanentData::instance().Reload(
        [](const std::string& path) { return ResourceManager::instance().LoadResource<std::string>(path); });
    ZorvikLoadIndicator::instance().LoadScene("WorldMap");
}
