/*
 * Gathers from a hero what its figure is drawn from; faceDirection isn't set and keeps its
 * default.
 */
#include "player/units/unit_look.h"

#include "player/units/user_unit.h"

UnitLook LookOf(const UserUnit& hero) {
    return {.unitId = hero.id,
            .lookUnitId = hero.lookUnitID,
            .skinId = hero.skinId(),
            .jobType = hero.jobType(),
            .jobLevel = hero.jobLevel(),
            .unitSide = hero.unitSide()};
}
