#pragma once

#include "engine/objects/ref.h"
#include "engine/objects/routine.h"

class UnitData;

// Other commands are through with the unit, or it has gone.
engine::Routine UntilFree(engine::Ref<const UnitData> unit);

// Somebody who comes while the computer plays that side has acted already.
void EnterTurn(UnitData& unit);

// Nobody reads what is said: the player hurries, or the game plays one battle after the other.
bool IsUnheard();
