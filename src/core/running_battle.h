// What the rest of the game asks of the battle that is going on. The battle keeps it.
#pragma once

#include "core/enums/sides.h"

struct RunningBattle {
    Zorvik::UnitSide currentTurnOwner = Zorvik::UnitSide::NUM;  // whose turn it is; NUM outside of battles
};

inline RunningBattle runningBattle;
