// The effect that a hero has as the player's lord, or as the mayor of a town.
#pragma once

#include <array>
#include <span>

#include "core/enums/world.h"

struct LeaderEffect {
    int type = 0;   // EnumData::LeaderEffectType
    int range = 0;  // EnumData::LeaderEffectRange or a States id
    int value = 0;  // percent

    static LeaderEffect OfLord(int unitId, int level);
    static LeaderEffect OfMayor(int unitId, int level);

    // The effect's value when it is one of these types and applies in one of the ranges, else 0.
    int In(std::initializer_list<EnumData::LeaderEffectType> types, std::span<const int> ranges) const;
    // The food that the effect saves on a march.
    int ThriftInBattle() const;

    // The ranges that reach a town, and those that reach one of its plants.
    static std::array<int, 2> RangesOf(int townId);
    static std::array<int, 3> RangesOf(int townId, EnumData::TownBuildingType plant);
    // What a lord and a town's mayor bring together: the more defenders, the more the mayor's effect is
    // worth.
    static int Sum(int ofLord, int ofMayor, std::size_t defenders);
};
