// Continues an arena battle in which the client was left.
#pragma once

#include "engine/objects/routine.h"

namespace ArenaUtil {

enum class Comeback {
    ready,    // the battle's settings are loaded
    over,     // the battle can't be continued, and the player was told why
    refused,  // the server has refused or didn't answer; the player can try again
};
engine::RoutineOf<Comeback> LoadSavedBattle();

}  // namespace ArenaUtil
