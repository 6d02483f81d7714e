// What the player decides in a story.
#pragma once

#include <optional>
#include <vector>

#include "engine/objects/routine.h"

// Keeps it where the game data wants the first of these (SaveFlags ids) to be kept; what isn't there is a
// number of the script. Storybooks keep all of them.
engine::Routine SaveDecision(std::vector<int> ids, int value);
// … and tells the server at once, in battles too: whoever leaves one keeps what was chosen in it. Whether it
// takes that; nothing when it doesn't answer.
engine::RoutineOf<std::optional<bool>> SaveChoice(std::vector<int> ids, int value);
