// The steps of a match, from the search for an opponent to the result.
#pragma once

#include "core/enum.h"

namespace Multiplay {

ENUM(Step, Match, Pick, Ban, Formation, Order, Ready, Battle, Result, None)
// The player's own match, the same after a restart, one that is fought again, one that others fight.
ENUM(MultiplayMode, Normal, Continue, Replay, Watch)

}  // namespace Multiplay
