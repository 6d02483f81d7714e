// What a unit's figure is drawn from: that of a unit in battle as well as those that screens show.
#pragma once

#include "core/enums/sides.h"

class UserUnit;

struct UnitLook {
    int unitId = 0;      // Units id
    int lookUnitId = 0;  // whose look it borrows; 0: its own
    int skinId = 0;
    int jobType = 0, jobLevel = 0;
    Zorvik::UnitSide unitSide = Zorvik::UnitSide::OWN;  // tells its colours
    Zorvik::UnitDirection faceDirection = Zorvik::UnitDirection::front;

    friend bool operator==(const UnitLook&, const UnitLook&) = default;
};

UnitLook LookOf(const UserUnit& hero);
