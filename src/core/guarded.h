// Parts of longer flows that may fail without ending them.
#pragma once

#include "engine/objects/routine.h"

// Runs a part, and logs the error that ends it. Answers whether all went well.
engine::RoutineOf<bool> Guarded(std::string_view what, engine::Routine part);

// Runs what a scene needs before it says that it can be seen. When that fails, the player is told and gets
// back to the map.
engine::Routine PrepareScene(engine::Routine preparation);
