// The name by which other players know the nation.
#pragma once

#include "engine/objects/routine.h"

namespace NationName {

// Asks a new player for the nation's name, until the server has accepted one.
engine::Routine Register();
// Lets the player choose another name for gold; the first name is free.
engine::Routine Change();

}  // namespace NationName
