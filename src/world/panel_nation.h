// The player's nation.
#pragma once

#include "engine/routine.h"

namespace PanelNation {

// Asks a new player how the nation is called, until the server has taken a name.
engine::Routine RegisterNationName();

}  // namespace PanelNation
