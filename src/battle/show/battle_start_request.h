// Tells the server that a battle begins. Its answer brings the battle's serial, without which its end can't
// be told, and what the player can find in it.
#pragma once

#include "engine/objects/routine.h"

// In incidents the player can pay for twice the experience, before anything else happens. False when the
// server has refused the payment.
engine::RoutineOf<bool> PayExpBoost();
void GiveExpBoost();  // gives the paid boost to the heroes who go into battle

engine::Routine SendStartBattleRequest();  // for the mode that is set; some modes send none
