// Tells the server that a battle begins. Its answer brings the battle's serial, without which its end can't
// be told, and what the player can find in it.
#pragma once

#include "engine/objects/routine.h"

// In incidents the player can pay for twice the experience, before anything else happens. False when that was
// refused.
engine::RoutineOf<bool> PayExpBoost();
void GiveExpBoost();  // to those who go into battle, once it was paid

engine::Routine SendStartBattleRequest();  // of the mode that is set; some have none
