// Replays of matches, from the records that the server has kept: each order is carried out anew, at the
// moment of the turn at which it was given.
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
