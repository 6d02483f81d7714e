// Decides whether the player's input is open. Each reason to stop it states a wish under its own priority;
// the strongest wish decides for widgets, the world, drags and the back key at once.
#pragma once

#include "engine/objects/ref.h"

namespace Util {

// The priorities of wishes, the strongest first.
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
// States the wish of one of several holders: it lasts until all of them have let go or are gone.
void AddInputQueue(InputPriority priority, bool useInput, const engine::Living& holder);
void RemoveInputQueue(InputPriority priority, const engine::Living& holder);
void ClearInputState();
bool GetInputState();
void ApplyInputState();

inline void UseInput(bool use) { AddInputQueue(InputPriority::Normal, use); }
// Tutorial scripts have the input to themselves: UseInputOnTutorial does nothing outside of a tutorial,
// UseInputOnNotTutorial nothing in one.
void UseInputOnTutorial(bool use);
void UseInputOnNotTutorial(bool use);
void UseUIInputOnTutorial(bool use);  // opens the widgets at most, never the world

// Single channels of the input.
void UseUIInput(bool use);
void UseCameraInput(bool use);  // input to what the main camera shows
bool IsUsingMainCameraInput();

}  // namespace Util
