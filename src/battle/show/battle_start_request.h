// Tells the server that a battle begins. Its answer brings the battle's serial, without which its end can't be
// told, and what the player can find in it.
#pragma once

#include "engine/routine.h"

engine::Routine SendStartBattleRequest();  // of the mode that is set; some have none
