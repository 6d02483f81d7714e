// The name by which other players know the nation.
#pragma once

#include "engine/objects/routine.h"

namespace NationName {

// Asks a new player for one, until the server has taken it.
engine::Routine Register();
// Lets the player choose another one, which costs gold but for the first.
engine::Routine Change();

}  // namespace NationName
