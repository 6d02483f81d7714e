// Friend or foe: the sides of a battle form two groups, which are hostile to each other.
#pragma once

#include <array>
#include <stdexcept>

#include "core/enums/sides.h"
#include "core/enums/units.h"
#include "core/pool.h"

namespace UnitCommonFunc {

// Relies on the order of UnitSide: sides up to ALLY form one group, those after it the other. NUM
// is the count of sides and belongs to neither, so it throws.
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
// NUM throws here too, through GetUnitGroup.
inline std::array<Zorvik::UnitSide, 2> GetOppositSides(Zorvik::UnitSide side) {
    using enum Zorvik::UnitSide;
    if (GetUnitGroup(side) == Zorvik::UnitGroup::OWNALLY) return {ENEMY, ENEMYALLY};
    return {OWN, ALLY};
}

// A unit without a side is in no group.
inline bool CheckUnitGroup(Zorvik::UnitSide side, Zorvik::UnitGroup group) {
    // ALL is tested first and so accepts NUM as well. For the other groups NUM must be caught
    // before GetUnitGroup, which would throw.
    return group == Zorvik::UnitGroup::ALL || (side != Zorvik::UnitSide::NUM && GetUnitGroup(side) == group);
}
inline bool IsHostile(Zorvik::UnitSide a, Zorvik::UnitSide b) {
    using Zorvik::UnitSide;
    return a != UnitSide::NUM && b != UnitSide::NUM && GetUnitGroup(a) != GetUnitGroup(b);
}

}  // namespace UnitCommonFunc

// Several sides, as scripts and missions name them.
namespace Util {

constexpr Zorvik::ForceFlag ForceType2FoceFlags(EnumData::ForceType type) {
    // The list is read by the number of the ForceType, so their orders must match. A number
    // outside the eight entries gives 0, no side; a negative one turns into a huge index and ends
    // there too.
    constexpr int flags[] = {1, 2, 4, 8, 1 | 2, 4 | 8, 15, 0};
    const auto place = static_cast<std::size_t>(type);
    return static_cast<Zorvik::ForceFlag>(place < std::size(flags) ? flags[place] : 0);
}
constexpr bool IsMatchedUnitSide(Zorvik::ForceFlag flags, Zorvik::UnitSide side) {
    // Side n owns bit n: flags 12 with side 3 gives 12 >> 3 = 1, a match.
    return (ToInt(flags) >> ToInt(side) & 1) != 0;
}
inline Wendrake::PooledList<Zorvik::UnitSide> ForceFalgs2UnitSides(Zorvik::ForceFlag flags) {
    Wendrake::PooledList<Zorvik::UnitSide> sides;
    // Sides come out in ascending order: flags 5 gives sides 0 and 2.
    for (int side = 0; side < ToInt(Zorvik::UnitSide::NUM); ++side)
        if (IsMatchedUnitSide(flags, Zorvik::UnitSide{side})) sides.push_back(Zorvik::UnitSide{side});
    return sides;
}

}  // namespace Util
