// Four heroes and an ally against four bandits, on any of the sample's maps.
#pragma once

#include "battle/field/geo_man.h"
#include "battle/field/map_common_func.h"
#include "battle/field/map_loader.h"
#include "data/tables/units.h"

// A small troop of each side, left and right of the map's middle.
inline void PlaceSampleTroops(int level = 5) {
    using Zorvik::UnitDirection;
    using Zorvik::UnitSide;
    struct Placed {
        int unitId;
        UnitSide side;
        // In tiles; the sign of x also decides which way the unit faces.
        IntVector2 fromMiddle;
        Zorvik::TroopsGrade grade = Zorvik::TroopsGrade::Common;
    };
    constexpr Placed troops[] = {
        {1100001, UnitSide::OWN, {-3, 0}, Zorvik::TroopsGrade::Leader},
        {1100004, UnitSide::OWN, {-2, -1}},
        {1100006, UnitSide::OWN, {-4, 1}},
        {1100014, UnitSide::OWN, {-2, 2}},
        {1100022, UnitSide::ALLY, {-4, -2}},
        {1100120, UnitSide::ENEMY, {3, 0}, Zorvik::TroopsGrade::Leader},
        {1100201, UnitSide::ENEMY, {1, -1}},
        {1100202, UnitSide::ENEMY, {4, 1}},
        {1100203, UnitSide::ENEMY, {2, 2}},
    };
    constexpr int attacksTheBest = 7;  // AIs id, by its short number
    // The size is that of the field GeoMan holds now, so the map has to be loaded before.
    const IntVector2 size = GeoMan::instance().dimension();
    for (const Placed& placed : troops) {
        const Unit* const unit = Rows<Unit>()[placed.unitId];
        // A unit that the tables lack is left out, and the troop is just smaller.
        if (!unit) continue;
        // On a map of 20 by 15 the middle is (10, 7), so the leader at {-3, 0} wants (7, 7).
        const IntVector2 wanted = IntVector2(size.x / 2, size.y / 2) + placed.fromMiddle;
        // The wanted tile is only a wish: the job type decides where the unit can stand. Those
        // left of the middle look right and the others left, so both troops face each other.
        MapLoader::instance().UnitSpawn(
            {.unitId = placed.unitId,
             .nick = std::string(unit->name),
             .unitSide = placed.side,
             .deployPos = MapCommonFunc::GetSettableGridPosAsJobType(wanted, unit->jobType),
             .direction = placed.fromMiddle.x < 0 ? UnitDirection::right : UnitDirection::left,
             .troopsGrade = placed.grade,
             .aiType = attacksTheBest},
            {.level = level, .forceAbsoluteLevel = true});
    }
}
