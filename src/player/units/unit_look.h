// A unit's look says what its figure is drawn from, in battles and on screens.
#pragma once

#include "core/enums/sides.h"

class UserUnit;

struct UnitLook {
    int unitId = 0;      // Units id
    int lookUnitId = 0;  // the unit whose look is borrowed; 0: its own
    int skinId = 0;
    int jobType = 0, jobLevel = 0;
    Zorvik::UnitSide unitSide = Zorvik::UnitSide::OWN;  // decides the colours
    Zorvik::UnitDirection faceDirection = Zorvik::UnitDirection::front;

    friend bool operator==(const UnitLook&, const UnitLook&) = default;
};

UnitLook LookOf(const UserUnit& hero);
