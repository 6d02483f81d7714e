// Who may stop the player's input. Each reason states its wish under its own priority; the strongest one
// decides for widgets, the world, drags and the back key at once.
#pragma once

#include "engine/objects/ref.h"

namespace Util {

// The first is the strongest.
enum class InputPriority {
    NetworkIndicator,
    UrgentPopup,
    LoadingProcess,
    GamePaused,
    NetworkProcess,
    Normal
};

// States the wish of a priority, replacing the one before.
void AddInputQueue(InputPriority priority, bool useInput);
void RemoveInputQueue(InputPriority priority);
// The same for one of several holders: the wish lasts until all of them have let go or are gone.
void AddInputQueue(InputPriority priority, bool useInput, const engine::Living& holder);
void RemoveInputQueue(InputPriority priority, const engine::Living& holder);
void ClearInputState();
bool GetInputState();
void ApplyInputState();

inline void UseInput(bool use) { AddInputQueue(InputPriority::Normal, use); }
// Scripts that teach have the input to themselves: these do nothing outside of them, and nothing in them.
void UseInputOnTutorial(bool use);
void UseInputOnNotTutorial(bool use);
void UseUIInputOnTutorial(bool use);  // widgets at most; the world stays out of reach

// Single channels.
void UseUIInput(bool use);
void UseCameraInput(bool use);  // what the main camera shows
bool IsUsingMainCameraInput();

}  // namespace Util
