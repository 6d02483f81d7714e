// The client was left in the middle of an arena battle, and the player wants to go on with it.
#pragma once

#include "engine/objects/routine.h"

namespace ArenaUtil {

enum class Comeback {
    ready,    // the battle's settings are loaded
    over,     // there is nothing to go on with, as the player was told
    refused,  // the server doesn't answer, or says no: it can be tried again
};
engine::RoutineOf<Comeback> LoadSavedBattle();

}  // namespace ArenaUtil
