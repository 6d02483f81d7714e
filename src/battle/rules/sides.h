// Friend or foe: the sides of a battle form two groups, and each is hostile to the other.
#pragma once

#include <array>
#include <stdexcept>

#include "core/enums/sides.h"

namespace UnitCommonFunc {

inline Zorvik::UnitGroup GetUnitGroup(Zorvik::UnitSide side) {
    if (side == Zorvik::UnitSide::NUM) throw std::invalid_argument("no side belongs to no group");
    return side <= Zorvik::UnitSide::ALLY ? Zorvik::UnitGroup::OWNALLY : Zorvik::UnitGroup::ENEMYALLY;
}
inline Zorvik::UnitGroup GetOppositGroup(Zorvik::UnitGroup group) {
    if (group >= Zorvik::UnitGroup::ALL)
        throw std::invalid_argument("only one of the two groups has an opposite");
    return group == Zorvik::UnitGroup::OWNALLY ? Zorvik::UnitGroup::ENEMYALLY : Zorvik::UnitGroup::OWNALLY;
}
inline Zorvik::UnitGroup GetOppositGroup(Zorvik::UnitSide side) {
    return GetOppositGroup(GetUnitGroup(side));
}
inline std::array<Zorvik::UnitSide, 2> GetOppositSides(Zorvik::UnitSide side) {
    using enum Zorvik::UnitSide;
    if (GetUnitGroup(side) == Zorvik::UnitGroup::OWNALLY) return {ENEMY, ENEMYALLY};
    return {OWN, ALLY};
}

// False for no side.
inline bool CheckUnitGroup(Zorvik::UnitSide side, Zorvik::UnitGroup group) {
    return group == Zorvik::UnitGroup::ALL || (side != Zorvik::UnitSide::NUM && GetUnitGroup(side) == group);
}
inline bool IsHostile(Zorvik::UnitSide a, Zorvik::UnitSide b) {
    using Zorvik::UnitSide;
    return a != UnitSide::NUM && b != UnitSide::NUM && GetUnitGroup(a) != GetUnitGroup(b);
}

}  // namespace UnitCommonFunc
