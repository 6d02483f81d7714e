#pragma once

#include "engine/objects/ref.h"
#include "engine/objects/routine.h"

class UnitData;

// Waits until other commands are through with the unit, or until the unit has gone.
engine::Routine UntilFree(engine::Ref<const UnitData> unit);

// A unit that appears while the computer plays its side counts as having acted.
void EnterTurn(UnitData& unit);

// Whether dialogue is skipped: the player hurries, or the game plays one battle after the other.
bool IsUnheard();
