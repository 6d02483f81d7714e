// The ranges of attacks, skills, items and passives around a unit, and the areas that they affect around
// their target. Game data and passives name these shapes by number.
#pragma once

#include <array>
#include <vector>

#include "core/int_vector2.h"
#include "core/pool.h"

class UnitData;

namespace UnitMetaData {

struct Offset;

// A set of tiles around a centre. Some shapes are as large as the map allows.
class RangeShape {
public:
    struct Part {
        int box = 0;  // the edge of the square that the part lies in; 0: the whole map
        bool (*holds)(const Offset&) = nullptr;
    };

    explicit RangeShape(Part part) : m_parts{part} {}
    explicit RangeShape(std::vector<IntVector2> offsets) : m_offsets(std::move(offsets)) {}

    bool Contains(IntVector2 offset) const;
    IntVector2 dimension() const;  // the size of the box around the centre that holds the shape
    int Length() const { return dimension().x * dimension().y; }
    // The shape's tiles that lie on the map, row by row.
    Wendrake::PooledList<IntVector2> GridsAround(IntVector2 centre) const;

    void Add(Part part);

private:
    std::array<Part, 3> m_parts;  // parts without a rule are unused
    std::vector<IntVector2> m_offsets;
};

// The tiles that a unit can attack from its own. The flags are for units with an expanded range and with
// short distance archery.
RangeShape GetAttackAreaShape(int attackRangeType, bool expendAttackRange = false,
                              bool hasShortDistanceArchery = false);
RangeShape GetExpansionAttackAreaShape(int attackRangeType);  // only the tiles that the expansion adds
// The tiles that an effect reaches around its target; lines and bars point the way the attacker looks.
RangeShape GetEffectAreaShape(int effectRangeType, IntVector2 attacker, IntVector2 target);

// The tiles that an effect reaches, in the order in which it strikes them: in rings around the centre.
// Effects on the whole map go row by row, unless forcedSortByRule is set.
Wendrake::PooledList<IntVector2> GetEffectAreaGrid(int effectRangeType, const RangeShape& effectArea,
                                                   IntVector2 centre, bool forcedSortByRule = false);
inline Wendrake::PooledList<IntVector2> GetEffectAreaGrid(int effectRangeType, IntVector2 attacker,
                                                          IntVector2 target, bool forcedSortByRule = false) {
    return GetEffectAreaGrid(effectRangeType, GetEffectAreaShape(effectRangeType, attacker, target), target,
                             forcedSortByRule);
}
// The two tiles beside an attacker that are swept as it charges at a target (passive 570). They may lie off
// the map.
std::array<IntVector2, 2> GetWheelsEffectGrid(IntVector2 attacker, IntVector2 target);

// The tiles of the line from an attacker through its target that lie on the map. The line begins at the
// attacker with fromStart, or else at the target.
std::vector<IntVector2> GetDirectionalGrids(int distance, IntVector2 attacker, IntVector2 target,
                                            bool fromStart);
// The tile where a target ends that is pushed away by a tile, or with fromStart pulled closer. It is the
// target's own tile when it can't be moved.
IntVector2 GetPushAndPullDestGridPos(const UnitData& attacker, const UnitData& target, bool fromStart);

}  // namespace UnitMetaData
