#include "ui/input_state.h"

#include "core/back_button.h"
#include "core/game_input.h"
#include "engine/camera.h"
#include "engine/pointers.h"

namespace Util {
namespace {

std::array<std::optional<bool>, 6> wishes;  // by priority

void ApplyInputState() {
    const bool use = GetInputState();
    engine::Pointers::Current().enabled = use;
    if (engine::Camera* const camera = engine::Camera::Main()) camera->takesInput = use;
    Wendrake::GameInput::SetEnabled(use);
    if (BackButtonManager* const keys = BackButtonManager::instance()) keys->useBackButton = use;
}

}  // namespace

void AddInputQueue(InputPriority priority, bool useInput) {
    wishes[static_cast<std::size_t>(priority)] = useInput;
    ApplyInputState();
}

void RemoveInputQueue(InputPriority priority) {
    wishes[static_cast<std::size_t>(priority)].reset();
    ApplyInputState();
}

void ClearInputState() { wishes = {}; }

bool GetInputState() {
    for (const auto& wish : wishes)
        if (wish) return *wish;
    return true;
}

}  // namespace Util
