// Saves what the player decides in a story.
#pragma once

#include <optional>
#include <vector>

#include "engine/objects/routine.h"

// Saves a decision where the game data wants the first of ids (SaveFlags) to be kept; an id that isn't there
// is a variable of the script. Storybooks keep all ids.
engine::Routine SaveDecision(std::vector<int> ids, int value);
// Saves a decision like SaveDecision, but tells the server at once, in battles too, so that a player who
// leaves the battle keeps the choice. Answers whether the server accepts it; nothing when the server doesn't
// answer.
engine::RoutineOf<std::optional<bool>> SaveChoice(std::vector<int> ids, int value);
