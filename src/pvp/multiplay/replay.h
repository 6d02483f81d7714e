// Replays of matches, played from the server's records: the battle runs again, and the recorded orders drive
// it by the turn's clock.
#pragma once

#include "engine/objects/callback.h"

#include <cstdint>
#include <string>

namespace Multiplay {

// Shows the replay with the player uid on the own side. If that is impossible, the player is told why.
void ShowReplay(std::uint64_t uid, const std::string& battleKey, engine::Callback<void()> onStart = {});
void FinishReplay();  // all orders of the replay have been shown
void LeaveReplay();   // back to the scene where the replay was opened

}  // namespace Multiplay
