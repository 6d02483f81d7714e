// Strikes by which units change their places.
#pragma once

#include "core/int_vector2.h"

class UnitData;

struct MovingStrike {
    IntVector2 casterTo, targetTo;
    bool isAvailable;  // whether a unit moves, and has room there
};

// Moving strikes are PUSH_STRIKE, RUSH_STRIKE, RAKE_STRIKE and PENETRATION_STRIKE.
MovingStrike GetMovingStrike(int skillId, const UnitData& caster, const UnitData& target);
