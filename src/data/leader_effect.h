// What heroes bring as the lord or the mayor of a town, by the tables.
#pragma once

#include <span>

#include "core/enums/world.h"

struct LeaderEffect {
    int type = 0;   // EnumData::LeaderEffectType
    int range = 0;  // EnumData::LeaderEffectRange or a States id
    int value = 0;  // percent

    static LeaderEffect OfLord(int unitId, int level);
    static LeaderEffect OfMayor(int unitId, int level);

    // Its value when it is one of these types and applies in one of the ranges, else 0.
    int In(std::initializer_list<EnumData::LeaderEffectType> types, std::span<const int> ranges) const;
    // What it takes off the food of a march.
    int ThriftInBattle() const;
};
