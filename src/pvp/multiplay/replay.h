// Matches that were fought before, as the server has kept them: each order is carried out anew, at the moment
// of the turn at which it was given.
#pragma once

#include "engine/objects/callback.h"

#include <cstdint>
#include <string>

namespace Multiplay {

// Seen by that player. Whoever can't see it is told why.
void ShowReplay(std::uint64_t uid, const std::string& battleKey, engine::Callback<void()> onStart = {});
void FinishReplay();  // nothing is left to be seen
void LeaveReplay();   // back to where it began

}  // namespace Multiplay
