// Emptying the containers of screens.
#pragma once

#include "engine/object.h"

namespace Extensions {

// Destroys every child at once, the last first.
void DeleteChild(engine::Object& parent);
// Gives every child back to the pool that made it, the last first; one that no pool knows is destroyed.
void DisposeChild(engine::Object& parent);

}  // namespace Extensions
