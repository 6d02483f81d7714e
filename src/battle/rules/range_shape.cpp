/*
 * Turns range numbers into sets of tiles and lists those tiles on the map. Tables indexed by range
 * type pair a bounding square with a rule about the offset from the centre; the shape getters pick
 * parts from them or, for lines, work out offsets from attacker and target. The resulting
 * RangeShape is queried through Contains, by GridsAround or by GetEffectAreaGrid, which fixes the
 * order of the tiles. Wheels, directional lines and pushes skip the shapes and reckon with tiles
 * directly. GeoMan supplies the map's size and edges.
 */
#include "battle/rules/range_shape.h"

#include "battle/field/geo_man.h"
#include "battle/units/unit_data.h"

// A tile's offset from the centre.
struct UnitMetaData::Offset {
    // Members are initialised in the order of declaration, so x and y must stay ahead of a and b,
    // and those ahead of d, m and k. Offset (-3, 1) gives a 3, b 1, d 4, m 3 and k 1.
    const int x, y;
    const int a = std::abs(x), b = std::abs(y);
    const int d = a + b;  // steps
    // the distance along the longer axis, and along the shorter
    const int m = std::max(a, b), k = std::min(a, b);

    // The picture shows a square of tiles around the centre, row after row; '#' marks those that are in.
    bool IsIn(std::string_view picture, int edge) const {
        // The index is valid while x and y lie within edge / 2 of the centre. Contains ensures
        // this by testing the box first, so the part's box must equal edge. With edge 5, offset
        // (1, -2) reads character 0 * 5 + 1 + 2 = 3.
        return picture[static_cast<std::size_t>((y + edge / 2) * edge + x + edge / 2)] == '#';
    }
};

namespace {

using UnitMetaData::Offset;
using Part = UnitMetaData::RangeShape::Part;
using O = const Offset&;

constexpr int wholeMap = 0;

// Attack shapes, by range type.
constexpr Part attackShapes[] = {
    {1, [](O) { return true; }},
    {3, [](O o) { return o.d <= 1; }},
    {3, [](O) { return true; }},
    {5, [](O o) { return o.d == 0 || o.d == 2; }},
    {7, [](O o) { return o.d == 0 || o.d == 2 || o.d == 3; }},
    {9, [](O o) { return o.d == 0 || (o.d >= 2 && o.d <= 4); }},
    {5, [](O o) { return o.k == 0; }},
    {5, [](O o) { return o.d <= 2; }},
    {7, [](O o) { return o.d <= 3; }},
    {9, [](O o) { return o.d <= 4; }},
    {9, [](O o) { return o.d == 0 || o.d == 4; }},  // 10
    {11, [](O o) { return o.d == 0 || o.d == 4 || o.d == 5; }},
    {5, [](O o) { return o.k == 0 && o.d != 1; }},
    {wholeMap, [](O) { return true; }},
    {7, [](O o) { return o.d == 0 || (o.m == 3 && o.k <= 1); }},
    {7, [](O o) { return o.d == 0 || (o.m == 3 && o.k <= 2); }},
    {7, [](O o) { return o.k == 0; }},
    {5, [](O o) { return o.a == o.b && o.a <= 1; }},
    {5, [](O o) { return o.a == o.b; }},
    {5, [](O o) { return o.d == 0 || (o.m == 2 && o.k != 1); }},
    {5, [](O o) { return o.d == 0 || (o.m == 2 && o.k <= 1); }},  // 20
    {5, [](O o) { return o.d == 0 || o.d == 2 || o.d == 3; }},
    {5, [](O o) { return o.a == o.b && o.a != 1; }},
    {5, [](O o) { return o.m != 1; }},
    {7, [](O o) { return o.k == 0 && (o.d == 0 || o.d == 3); }},
    {7, [](O o) { return o.k == 0 && o.d != 1; }},
    {5, [](O o) { return o.a == o.b || o.d == 1; }},
    {7, [](O o) { return o.d == 0 || o.d == 3; }},
    {9, [](O o) { return o.d == 0 || o.d == 3 || o.d == 4; }},
    {11, [](O o) { return o.d == 0 || (o.d >= 3 && o.d <= 5); }},
    {5, [](O o) { return o.d <= 3; }},  // 30
    {9, [](O o) { return o.d == 0 || (o.m == 4 && o.k <= 2) || (o.a == 3 && o.b == 3); }},
    {9, [](O o) { return o.d == 0 || o.m == 3 || (o.m == 4 && o.k <= 2); }},
    {25, [](O o) { return o.k <= 1; }},
    {25, [](O o) { return std::abs(o.a - o.b) <= 1; }},
    {11, [](O o) { return o.d <= 5; }},
    {15, [](O o) { return o.k == 0; }},
    {wholeMap, [](O o) { return o.d >= 3; }},
};

// Rings that an attack shape gains when it is expanded.
constexpr Part ring3{7, [](O o) { return o.d == 3; }}, ring4{9, [](O o) { return o.d == 4; }},
    ring5{11, [](O o) { return o.d == 5; }}, ring6{13, [](O o) { return o.d == 6; }},
    ringNone{1, [](O) { return false; }},
    ringRound{7, [](O o) { return (o.m == 3 && o.k <= 1) || (o.a == 2 && o.b == 2); }},
    ringWide{11, [](O o) { return (o.m == 5 && o.k <= 2) || (o.m == 4 && o.k == 3); }};
// Entries line up with attackShapes by index, since GetAttackAreaShape looks up both tables with
// the same type. A new attack shape needs its ring at the same place here, or FindPart falls back
// to entry 0, the four neighbours.
constexpr Part expansionShapes[] = {
    {3, [](O o) { return o.d == 1; }},
    {5, [](O o) { return o.d == 2; }},
    {5,
     [](O o) {
         return o.IsIn(
             ".###."
             "#...."
             "#...#"
             "#...#"
             ".###.",
             5);
     }},
    ring3,
    ring4,
    ring5,
    {7, [](O o) { return (o.k == 0 && o.d == 3) || (o.k == 1 && o.m <= 2); }},
    ring3,
    ring4,
    ring5,
    ring5,  // 10
    ring6,
    ring3,
    ringNone,
    {9, [](O o) { return (o.m == 4 && o.k <= 1) || (o.m == 3 && o.k == 2); }},
    {9, [](O o) { return (o.m == 4 && o.k <= 2) || (o.a == 3 && o.b == 3); }},
    {9, [](O o) { return (o.k == 0 && o.d == 4) || (o.k == 1 && o.m <= 3); }},
    {5, [](O o) { return o.d == 1 || o.d == 3; }},
    {7,
     [](O o) {
         return o.IsIn(
             ".....#."
             "#.#.#.#"
             ".#.#.#."
             "..#.#.."
             ".#.#.#."
             "#.#.#.#"
             ".#...#.",
             7);
     }},
    {7, [](O o) { return o.d == 3 || o.d == 5; }},
    ringRound,  // 20
    ringRound,
    {7, [](O o) { return (o.m == 2 && o.k == 1) || (o.m == 3 && o.k == 2); }},
    {7, [](O o) { return o.m == 3 && o.k <= 2; }},
    {9, [](O o) { return (o.m == 4 && o.k == 0) || (o.m == 3 && o.k == 1); }},
    {9, [](O o) { return (o.m == 4 && o.k == 0) || (o.k == 1 && (o.m == 2 || o.m == 3)); }},
    {7, [](O o) { return (o.m == 2 && o.k <= 1) || (o.m == 3 && o.k == 2); }},
    ring4,
    ring5,
    ring6,
    ringRound,  // 30
    ringWide,
    ringWide,
    {25, [](O o) { return o.k == 2; }},
    {25, [](O o) { return std::abs(o.a - o.b) == 2; }},
    ring6,
    {17, [](O o) { return (o.k == 1 && o.m <= 7) || (o.k == 0 && o.m == 8); }},
    ringNone,
};

constexpr Part shortDistanceArchery = attackShapes[1];
constexpr Part upright{3, [](O o) { return o.a == 0; }}, across{3, [](O o) { return o.b == 0; }};

// Effect shapes, by effect range type.
constexpr Part byAttack = attackShapes[0];  // a shape that depends on where the attacker stands
// The byAttack entries keep the indices in step with the range types. GetEffectAreaShape settles
// types 4, 5, 7, 10, 16 and 17 before it comes to this table.
constexpr Part effectShapes[] = {
    {1, [](O) { return true; }},
    {3, [](O o) { return o.d <= 1; }},
    {3, [](O) { return true; }},
    {5, [](O o) { return o.d <= 2; }},
    byAttack,
    byAttack,
    {7, [](O o) { return o.d <= 3; }},
    byAttack,
    {5, [](O o) { return o.d <= 3; }},
    {wholeMap, [](O) { return true; }},
    byAttack,  // 10
    {5,
     [](O o) {
         return o.IsIn(
             "....."
             "#####"
             ".###."
             "..#.."
             ".....",
             5);
     }},
    {7, [](O o) { return (o.k == 0 && o.d > 0) || (o.m == 2 && o.k == 1); }},
    {7, [](O o) { return o.d <= 3; }},
    {5, [](O o) { return o.k == 0; }},
    {5, [](O o) { return o.d == 0 || o.d == 2; }},
    byAttack,
    byAttack,
    {25, [](O o) { return o.k <= 1; }},
    {25, [](O o) { return std::abs(o.a - o.b) <= 1; }},
    {9, [](O o) { return o.d <= 4; }},  // 20
    {3, [](O o) { return o.a == o.b; }},
    {9, [](O o) { return o.d >= 2 && o.d <= 4; }},
    {11, [](O o) { return o.d == 5; }},
    {wholeMap, [](O o) { return o.d >= 3; }},
    {1, [](O) { return true; }},
    {wholeMap, [](O o) { return o.a < o.y; }},   // the quarter of the map below
    {wholeMap, [](O o) { return o.a < -o.y; }},  // the quarter of the map above
    {wholeMap, [](O o) { return o.b < o.x; }},   // the quarter of the map to the right
    {wholeMap, [](O o) { return o.b < -o.x; }},  // the quarter of the map to the left
};

// Lengths count the target's own tile, so type 4 covers the target and one tile behind it. The 0
// tells GetEffectAreaShape that the type isn't a line.
constexpr int LengthOfLine(int effectRangeType) {
    switch (effectRangeType) {
        case 4:
            return 2;
        case 7:
            return 3;
        case 16:
            return 4;
        case 17:
            return 5;
        case 5:
            return 6;
        default:
            return 0;
    }
}

// Types without a shape have the shape of type 0.
template <std::size_t count>
Part FindPart(const Part (&shapes)[count], int type) {
    // Both ends of the range are tested before indexing. attackShapes has 38 entries, so type 38
    // or -1 gives entry 0, the centre tile alone.
    return shapes[type >= 0 && type < static_cast<int>(count) ? type : 0];
}

int Sign(int n) { return (n > 0) - (n < 0); }

// The tile where the straight line through two tiles meets a row or a column, whichever the line crosses more
// often.
IntVector2 OnLine(IntVector2 from, IntVector2 to, IntVector2 at) {
    // Two tiles in one column make the slope infinite; the test below then fails, and dividing by
    // the slope gives 0, which leaves x as it is. If both tiles are the same, 0 / 0 has no usable
    // result, so callers must rule that out.
    const float slope = static_cast<float>(to.y - from.y) / static_cast<float>(to.x - from.x);
    // A flat line takes x from at and works out y; a steep or exactly diagonal one does the
    // reverse. From (0, 0) through (3, 1), at (4, 2) gives y = 4 / 3, rounded to 1, so the tile is
    // (4, 1).
    if (std::abs(slope) < 1)
        return {at.x, RoundToInt(static_cast<float>(from.y) + slope * static_cast<float>(at.x - from.x))};
    return {RoundToInt(static_cast<float>(from.x) + static_cast<float>(at.y - from.y) / slope), at.y};
}

// The line goes on from the target, away from the attacker.
std::vector<IntVector2> LineFromTarget(int length, IntVector2 attacker, IntVector2 target) {
    const IntVector2 step{Sign(target.x - attacker.x), Sign(target.y - attacker.y)};
    std::vector<IntVector2> offsets{{0, 0}};
    // A zero step means that attacker and target share a tile; the loop is then skipped and the
    // target alone remains. For attacker (0, 0), target (3, 1) and length 3 the offsets are (0,
    // 0), (1, 0) and (2, 1).
    for (int i = 1; i < length && step != IntVector2(); ++i)
        offsets.push_back(OnLine(attacker, target, target + step * i) - target);
    return offsets;
}

}  // namespace

// ---- Shapes

void UnitMetaData::RangeShape::Add(Part part) { *std::ranges::find(m_parts, nullptr, &Part::holds) = part; }

// The box test must come before the rule: rules such as o.k == 0 have no limit of their own, and
// IsIn reads outside its picture beyond the square. A box of 5 admits m up to 2.
bool UnitMetaData::RangeShape::Contains(IntVector2 offset) const {
    const Offset at{offset.x, offset.y};
    for (const Part& part : m_parts)
        if (part.holds && (part.box == wholeMap || at.m <= part.box / 2) && part.holds(at)) return true;
    return std::ranges::find(m_offsets, offset) != m_offsets.end();
}

// The box is centred, so an offset counts on both sides: (3, -1) needs 7 by 3. A whole-map part
// needs twice the map plus 1, as the centre may stand at an edge: a map of 20 by 15 gives 41 by
// 31. An empty shape still measures 1 by 1.
IntVector2 UnitMetaData::RangeShape::dimension() const {
    IntVector2 dimension(1, 1);
    const auto hold = [&](IntVector2 box) {
        dimension = {std::max(dimension.x, box.x), std::max(dimension.y, box.y)};
    };
    for (const Part& part : m_parts)
        if (part.holds)
            hold(part.box == wholeMap ? GeoMan::instance().dimension() * 2 + 1
                                      : IntVector2(part.box, part.box));
    for (const IntVector2 offset : m_offsets) hold({std::abs(offset.x) * 2 + 1, std::abs(offset.y) * 2 + 1});
    return dimension;
}

Wendrake::PooledList<IntVector2> UnitMetaData::RangeShape::GridsAround(IntVector2 centre) const {
    const IntVector2 map = GeoMan::instance().dimension(), box = dimension();
    const IntVector2 half(box.x / 2, box.y / 2);
    Wendrake::PooledList<IntVector2> grids;
    // The box is cut to the map here, so Contains is asked about existing tiles alone.
    for (int y = std::max(0, centre.y - half.y); y <= std::min(map.y - 1, centre.y + half.y); ++y)
        for (int x = std::max(0, centre.x - half.x); x <= std::min(map.x - 1, centre.x + half.x); ++x)
            if (Contains(IntVector2(x, y) - centre)) grids.emplace_back(x, y);
    return grids;
}

UnitMetaData::RangeShape UnitMetaData::GetAttackAreaShape(int attackRangeType, bool expendAttackRange,
                                                          bool hasShortDistanceArchery) {
    // The constructor takes the first of the three part slots, and the two flags can fill the
    // others. Add needs a free slot, so a further part would call for a larger m_parts.
    RangeShape shape(FindPart(attackShapes, attackRangeType));
    if (expendAttackRange) shape.Add(FindPart(expansionShapes, attackRangeType));
    if (hasShortDistanceArchery) shape.Add(shortDistanceArchery);
    return shape;
}
UnitMetaData::RangeShape UnitMetaData::GetExpansionAttackAreaShape(int attackRangeType) {
    return RangeShape(FindPart(expansionShapes, attackRangeType));
}

UnitMetaData::RangeShape UnitMetaData::GetEffectAreaShape(int effectRangeType, IntVector2 attacker,
                                                          IntVector2 target) {
    if (const int length = LengthOfLine(effectRangeType))
        return RangeShape(LineFromTarget(length, attacker, target));
    constexpr int bar = 10;
    // The bar stands across the direction of the attack: from (0, 0), a target at (4, 1) gets the
    // upright bar, as 4 > 1. On an exact diagonal the comparison fails and the bar lies along the
    // row.
    if (effectRangeType == bar)
        return RangeShape(std::abs(target.x - attacker.x) > std::abs(target.y - attacker.y) ? upright
                                                                                            : across);
    return RangeShape(FindPart(effectShapes, effectRangeType));
}

// ---- Tiles

Wendrake::PooledList<IntVector2> UnitMetaData::GetEffectAreaGrid(int effectRangeType,
                                                                 const RangeShape& effectArea,
                                                                 IntVector2 centre, bool forcedSortByRule) {
    // Here wholeMap is a range type of UserUnit, not the box edge of 0 declared above.
    if (effectRangeType == UserUnit::wholeMap && !forcedSortByRule) return effectArea.GridsAround(centre);

    Wendrake::PooledList<IntVector2> grids;
    const auto add = [&](int x, int y) {
        const IntVector2 offset(x, y);
        if (GeoMan::instance().IsInside(centre + offset) && effectArea.Contains(offset))
            grids.push_back(centre + offset);
    };
    add(0, 0);
    const IntVector2 box = effectArea.dimension();
    // Ring n holds the tiles whose longer distance m is n. The box of a whole-map shape reaches
    // past the map, and add drops what lies outside.
    for (int n = 1; n <= std::max(box.x, box.y) / 2; ++n) {
        // The order is part of the result: first the tiles on the axes, then the sides clockwise
        // from the top, then the corners. The loops below pass over i = 0 because the axis tiles
        // would otherwise be listed twice. Ring 2 tries 4 + 8 + 4 = 16 tiles.
        add(0, -n), add(n, 0), add(0, n), add(-n, 0);
        for (int i = 1; i < n; ++i) add(i, -n);  // the ring without its corners
        for (int i = 1 - n; i < n; ++i)
            if (i != 0) add(n, i);
        for (int i = n - 1; i > -n; --i)
            if (i != 0) add(i, n);
        for (int i = n - 1; i > -n; --i)
            if (i != 0) add(-n, i);
        for (int i = 1 - n; i < 0; ++i) add(i, -n);
        add(n, -n), add(n, n), add(-n, n), add(-n, -n);
    }
    return grids;
}

std::array<IntVector2, 2> UnitMetaData::GetWheelsEffectGrid(IntVector2 attacker, IntVector2 target) {
    const IntVector2 way(Sign(target.x - attacker.x), Sign(target.y - attacker.y));
    const IntVector2 right(1, 0), down(0, 1);
    // A target on the attacker's own tile ends up here too, as way is then zero in both
    // directions.
    if (way.y == 0) return {attacker + down, attacker - down};
    if (way.x == 0) return {attacker + right, attacker - right};
    // On a slant, the two tiles are the attacker's neighbours on the target's side. From (5, 5)
    // towards (7, 3), way is (1, -1), which gives (5, 4) and (6, 5).
    return {attacker + down * way.y, attacker + right * way.x};
}

std::vector<IntVector2> UnitMetaData::GetDirectionalGrids(int distance, IntVector2 attacker,
                                                          IntVector2 target, bool fromStart) {
    const IntVector2 start = fromStart ? attacker : target;
    // Unlike Sign, this gives -1 where the coordinates are equal. The line stays straight even so,
    // as OnLine then reads just the other coordinate.
    const IntVector2 step(target.x > attacker.x ? 1 : -1, target.y > attacker.y ? 1 : -1);
    std::vector<IntVector2> grids;
    for (int i = 0; i < distance; ++i) {
        const IntVector2 at = attacker == target ? start : OnLine(attacker, target, start + step * i);
        // Tiles off the map are left out, so the list can be shorter than distance.
        if (GeoMan::instance().IsInside(at)) grids.push_back(at);
        if (attacker == target) break;  // the line has no direction
    }
    return grids;
}

IntVector2 UnitMetaData::GetPushAndPullDestGridPos(const UnitData& attacker, const UnitData& target,
                                                   bool fromStart) {
    // For a pull the units swap roles, so the line runs from the target towards the attacker.
    // Either way grids[0] is the target's tile and grids[1] the next one: attacker (2, 2) and
    // target (4, 2) give (5, 2) for a push and (3, 2) for a pull.
    const auto grids = fromStart ? GetDirectionalGrids(2, target.gridPos(), attacker.gridPos(), true)
                                 : GetDirectionalGrids(2, attacker.gridPos(), target.gridPos(), false);
    // The size must be tested before grids[1] is read: there are fewer than two tiles if the next
    // one lies off the map or the units share a tile.
    return grids.size() == 2 && target.CanMoveOn(grids[1]) ? grids[1] : target.gridPos();
}
