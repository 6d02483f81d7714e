// Who wants the player's input on or off. Each states its wish under a priority of its own; the most urgent
// wish decides for all kinds of input at once.
#pragma once

namespace Util {

// A lower one wins.
enum class InputPriority {
    NetworkIndicator,
    UrgentPopup,
    LoadingProcess,
    GamePaused,
    NetworkProcess,
    Normal
};

void AddInputQueue(InputPriority priority, bool useInput);
void RemoveInputQueue(InputPriority priority);
void ClearInputState();  // forgets every wish; what is on or off stays so
bool GetInputState();    // on without any wish

}  // namespace Util
