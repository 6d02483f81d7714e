// What comes out of a building that makes units.
#pragma once

#include "core/enums/sides.h"
#include "core/int_vector2.h"

struct SpawnInfo {
    int objectId = 0;                           // MapObjects id of the building …
    int unitId = 0, unitLevel = 0, unitAi = 0;  // … and the unit that it is
    IntVector2 pos;
    // A save flag of the player, and a variable of the event script: either makes it work. 0: it always does.
    int triggerVariable = 0;
    int creatureId = 0, creatureLevel = 0;  // Units id
    int spawnAmount = 0;
    Zorvik::UnitDirection spawnDirection = Zorvik::UnitDirection::back;
    int aiIndex = 0;

    bool isActiveSpawner() const;
};
