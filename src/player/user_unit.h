// A hero of a player. Here stands what the player's other records ask of one.
#pragma once

#include <cstdint>

#include "core/troop_stat.h"
#include "engine/log.h"

class UserUnit {
public:
    std::uint64_t srl = 0;
    int id = 0;  // Units id
    int skinItemId = 0;
    std::uint64_t weaponTre = 0, armorTre = 0, kitTre = 0;  // serials of the treasures that it wears
    bool isInjury = false;
    TroopStat relationStat;  // from the player's completed relations

    int realLevel() const { return NOT_BUILT("the level of a hero"); }
};
