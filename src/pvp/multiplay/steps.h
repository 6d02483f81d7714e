// The steps of a match, from the search for an opponent to the result.
#pragma once

#include "core/enum.h"

namespace Multiplay {

ENUM(Step, Match, Pick, Ban, Formation, Order, Ready, Battle, Result, None)
// A match of the player's own, the same after a restart, a replay, or a match of others.
ENUM(MultiplayMode, Normal, Continue, Replay, Watch)

}  // namespace Multiplay
