// A building that makes units, and what comes out of it.
#pragma once

#include "core/enums/sides.h"
#include "core/int_vector2.h"

struct SpawnInfo {
    int objectId = 0;                           // MapObjects id of the building
    int unitId = 0, unitLevel = 0, unitAi = 0;  // the unit that the building is
    IntVector2 pos;
    // A save flag of the player or a variable of the event script: either lets the building work. 0: it
    // always works.
    int triggerVariable = 0;
    int creatureId = 0, creatureLevel = 0;  // creatureId is a Units id
    int spawnAmount = 0;
    Zorvik::UnitDirection spawnDirection = Zorvik::UnitDirection::back;
    int aiIndex = 0;

    bool isActiveSpawner() const;
};
