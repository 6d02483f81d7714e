#include "engine/vibration.h"

#include <SDL.h>

namespace engine {

void Vibrate() {
    // Stays open: the pulse would end with it.
    static SDL_Haptic* const motor = [] {
        SDL_Haptic* const first =
            SDL_InitSubSystem(SDL_INIT_HAPTIC) == 0 && SDL_NumHaptics() > 0 ? SDL_HapticOpen(0) : nullptr;
        return first && SDL_HapticRumbleInit(first) == 0 ? first : nullptr;
    }();
    if (motor) SDL_HapticRumblePlay(motor, 1, 400);
}

}  // namespace engine
