// Parts of longer flows that may fail without ending them.
#pragma once

#include "engine/log.h"
#include "engine/objects/routine.h"

// Runs a part, and logs the error that ends it. Answers whether all went well.
engine::RoutineOf<bool> Guarded(std::string_view what, engine::Routine part,
                                engine::LogPlace place = engine::LogPlace::current());

// Runs what a scene needs before it says that it can be seen. When that fails, the player is told and gets
// back to the map.
engine::Routine PrepareScene(engine::Routine preparation,
                             engine::LogPlace place = engine::LogPlace::current());
