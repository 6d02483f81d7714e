// Which tiles an attack, a skill, an item or a passive reaches around a unit, and which it affects around its
// target. Game data and passives name these shapes by number.
#pragma once

#include <array>
#include <vector>

#include "core/int_vector2.h"

class UnitData;

namespace UnitMetaData {

struct Offset;

// A set of tiles around a centre. Some are as large as the map allows.
class RangeShape {
public:
    struct Part {
        int box = 0;  // the edge of the square that it lies in; 0: wherever the map goes
        bool (*holds)(const Offset&) = nullptr;
    };

    explicit RangeShape(Part part) : m_parts{part} {}
    explicit RangeShape(std::vector<IntVector2> offsets) : m_offsets(std::move(offsets)) {}

    bool Contains(IntVector2 offset) const;
    IntVector2 dimension() const;  // of the box around the centre that holds it
    int Length() const { return dimension().x * dimension().y; }
    // Those on the map, row by row.
    std::vector<IntVector2> GridsAround(IntVector2 centre) const;

    void Add(Part part);

private:
    std::array<Part, 3> m_parts;  // those without a rule are none
    std::vector<IntVector2> m_offsets;
};

// From the unit's own tile. Expanded, and with short distance archery, when the unit has those.
RangeShape GetAttackAreaShape(int attackRangeType, bool expendAttackRange = false,
                              bool hasShortDistanceArchery = false);
RangeShape GetExpansionAttackAreaShape(int attackRangeType);  // only what that adds
// Around the target; lines and bars lie as the attacker looks at it.
RangeShape GetEffectAreaShape(int effectRangeType, IntVector2 attacker, IntVector2 target);

// The tiles that an effect reaches, in the order in which it does: in rings around the centre, but for what
// reaches the whole map, which goes row by row unless it is forced.
std::vector<IntVector2> GetEffectAreaGrid(int effectRangeType, const RangeShape& effectArea,
                                          IntVector2 centre, bool forcedSortByRule = false);
inline std::vector<IntVector2> GetEffectAreaGrid(int effectRangeType, IntVector2 attacker, IntVector2 target,
                                                 bool forcedSortByRule = false) {
    return GetEffectAreaGrid(effectRangeType, GetEffectAreaShape(effectRangeType, attacker, target), target,
                             forcedSortByRule);
}
// The two tiles beside an attacker that it sweeps as it charges at a target (passive 570). They may lie off
// the map.
std::array<IntVector2, 2> GetWheelsEffectGrid(IntVector2 attacker, IntVector2 target);

// The line from an attacker through its target, on the map: from the attacker on, or from the target.
std::vector<IntVector2> GetDirectionalGrids(int distance, IntVector2 attacker, IntVector2 target,
                                            bool fromStart);
// Where an attacked unit ends that is pushed away by a tile, or with fromStart pulled closer. Its own tile
// when it can't go there.
IntVector2 GetPushAndPullDestGridPos(const UnitData& attacker, const UnitData& target, bool fromStart);
// All tiles of the map that are so many steps away, or fewer; column by column.
std::vector<IntVector2> GetUnitMoveRange(IntVector2 baseGridPos, int moveRadius);

}  // namespace UnitMetaData
