/*
 * Answers questions about who stands where by walking the full unit list of TroopMan on each call,
 * with no index by tile. Large units appear in that list once for the unit and again for its
 * parts, so the functions differ in whether they return the part, the whole or both. The searches
 * around a unit share Zone, a rectangle one tile wider than the unit on each side. The later
 * functions build on these lookups to find free tiles, the nearest enemy and partners for a joint
 * attack. Results are pointers to units that TroopMan lists.
 */
#include "battle/rules/units_on_grid.h"

#include "battle/ai/unit_ai.h"
#include "battle/field/geo_man.h"
#include "battle/field/map_common_func.h"
#include "battle/field/quick_path_finder_context.h"
#include "battle/units/troop_man.h"
#include "core/loaded_scene_check_util.h"
#include "data/permanent_data.h"
#include "data/tables/jobs.h"

using Units = std::vector<UnitData*>;

// ---- Units on a tile

UnitData* UnitCommonFunc::GetUnitDataByGridPos(IntVector2 gridPos, bool getParentData, bool includeDead) {
    // A living unit on the tile wins over a dead one, wherever the two stand in the list. So the
    // first dead unit is merely remembered, and returned after the loop if nobody alive was found.
    UnitData* dead = nullptr;
    for (UnitData* const unit : TroopMan::instance().allUnitData()) {
        if (unit->gridPos() != gridPos) continue;
        if (!unit->IsDead()) return getParentData ? &unit->baseUnit() : unit;
        if (!dead) dead = unit;
    }
    if (!includeDead || !dead) return nullptr;
    return getParentData ? &dead->baseUnit() : dead;
}

Units UnitCommonFunc::GetUnitDataByGridPos(std::span<const IntVector2> gridPositions, bool getParentData,
                                           bool includeDead) {
    Units units;
    for (UnitData* const unit : TroopMan::instance().allUnitData()) {
        if (unit->IsDead() && !includeDead) continue;
        UnitData& whole = unit->baseUnit();
        // A unit that isn't its own base unit is a part of a large one.
        if (&whole != unit && !getParentData) continue;
        // The second search keeps a large unit from being listed again for each of its tiles: with
        // parts on two of the positions it still appears once.
        if (std::ranges::find(gridPositions, unit->gridPos()) != gridPositions.end() &&
            std::ranges::find(units, &whole) == units.end())
            units.push_back(&whole);
    }
    return units;
}

UnitData* UnitCommonFunc::GetGridUnitData(IntVector2 gridPos, UnitSide side) {
    // Looks up living units only, and may return a part of a large unit. The side is tested
    // afterwards.
    UnitData* const unit = GetUnitDataByGridPos(gridPos);
    return unit && unit->unitSide() == side ? unit : nullptr;
}
UnitData* UnitCommonFunc::GetGridUnitData(IntVector2 gridPos, UnitGroup group) {
    UnitData* const unit = GetUnitDataByGridPos(gridPos);
    return unit && CheckUnitGroup(unit->unitSide(), group) ? unit : nullptr;
}

// ---- Units around a unit

namespace {

// The unit's own tiles and the ring around them, with both corners inside the rectangle.
struct Zone {
    IntVector2 first, last;  // opposite corners of the zone

    Zone(const UnitData& unit, IntVector2 centre) {
        // The 2 adds one tile on either side. A unit of one tile at (5, 5) gets size 3 and the
        // zone from 4 to 6. A unit two tiles wide gets size 4 and the zone from 3 to 6, so its own
        // tiles are 4 and 5: the centre of an even size is the higher of the middle tiles.
        const IntVector2 size = unit.unitSize() + 2;
        first = {centre.x - size.x / 2, centre.y - size.y / 2};
        last = first + size - IntVector2::one;
    }
    bool Contains(IntVector2 at) const {
        return at.x >= first.x && at.x <= last.x && at.y >= first.y && at.y <= last.y;
    }
    bool IsCorner(IntVector2 at) const {
        return (at.x == first.x || at.x == last.x) && (at.y == first.y || at.y == last.y);
    }
};

// Splits the zone in two: tiles at its four corners, or all others. Parts of another large unit
// are separate entries, so such a unit can show up more than once.
Units UnitsInZone(const UnitData& baseUnit, IntVector2 gridPos, bool atCorners) {
    const Zone zone(baseUnit, gridPos);
    Units units;
    for (UnitData* const unit : TroopMan::instance().allUnitData())
        if (unit != &baseUnit && zone.Contains(unit->gridPos()) &&
            zone.IsCorner(unit->gridPos()) == atCorners && !unit->IsDead())
            units.push_back(unit);
    return units;
}

}  // namespace

Units UnitCommonFunc::Get9UnitOnZOC(const UnitData& baseUnit, bool isIncludeMyself, UnitGroup groupFilter) {
    const Zone zone(baseUnit, baseUnit.gridPos());
    Units units;
    // Extra tiles are skipped, so a large unit is listed at most once, and only if the tile of its
    // main entry lies in the zone.
    for (UnitData* const unit : TroopMan::instance().allUnitData())
        if (zone.Contains(unit->gridPos()) && !unit->IsDead() && !unit->isExtraTile() &&
            (isIncludeMyself || unit != &baseUnit) && CheckUnitGroup(unit->unitSide(), groupFilter))
            units.push_back(unit);
    return units;
}

Units UnitCommonFunc::FriendsAround(const UnitData& unit) {
    return Get9UnitOnZOC(unit, false, GetUnitGroup(unit.unitSide()));
}
Units UnitCommonFunc::EnemiesAround(const UnitData& unit) {
    return Get9UnitOnZOC(unit, false, GetOppositGroup(unit.unitSide()));
}
int UnitCommonFunc::CountUnitOn9ZOC(const UnitData& baseUnit, UnitGroup groupFilter) {
    const Zone zone(baseUnit, baseUnit.gridPos());
    return static_cast<int>(
        std::ranges::count_if(TroopMan::instance().allUnitData(), [&](const UnitData* unit) {
            // Unlike Get9UnitOnZOC, this counts a large unit by its extra tiles and skips its main
            // entry. One with two extra tiles in the zone counts as 2, so the number can differ
            // from the length of that list.
            const bool isCountedByTiles = unit->isExUnit && !unit->isExtraTile();
            return !isCountedByTiles && zone.Contains(unit->gridPos()) && !unit->IsDead() &&
                   CheckUnitGroup(unit->unitSide(), groupFilter);
        }));
}

Units UnitCommonFunc::Get4UnitOnZOC(const UnitData& baseUnit, IntVector2 gridPos) {
    return UnitsInZone(baseUnit, gridPos, false);
}
Units UnitCommonFunc::GetX4UnitOnZOC(const UnitData& baseUnit, IntVector2 gridPos) {
    return UnitsInZone(baseUnit, gridPos, true);
}

bool UnitCommonFunc::IsAroundAtTargetPos(IntVector2 targetPos, IntVector2 pos) {
    // Diagonal steps count as one: (4, 2) is around (3, 3), (5, 3) isn't.
    return std::abs(targetPos.x - pos.x) <= 1 && std::abs(targetPos.y - pos.y) <= 1;
}

// ---- Groups, free tiles and directions

std::vector<Units> UnitCommonFunc::GroupNeighbours(std::span<UnitData* const> units) {
    std::vector<Units> groups;
    for (UnitData* const unit : units) {
        // Units are compared with the one that opened the group, not with its other members, which
        // keeps the whole group within a fixed distance of that unit. With units at x 0, 5 and 10
        // in one row, the third opens a new group although it is only 5 away from the second. The
        // order of the input therefore changes the result.
        const auto group = std::ranges::find_if(groups, [&](const Units& each) {
            const IntVector2 apart = unit->gridPos() - each.front()->gridPos();
            return std::abs(apart.x) <= 5 && std::abs(apart.y) <= 3;
        });
        (group == groups.end() ? groups.emplace_back() : *group).push_back(unit);
    }
    return groups;
}
void UnitCommonFunc::SortByGridPos(Units& units) {
    // Rows are compared before columns. Units on the same tile keep their former order.
    std::ranges::stable_sort(
        units, {}, [](const UnitData* unit) { return std::pair(unit->gridPos().y, unit->gridPos().x); });
}
Units UnitCommonFunc::GetComaUnits() {
    // Works on a copy, so erasing and sorting don't touch the battle's own list.
    Units units = TroopMan::instance().allUnitData();
    std::erase_if(units, [](const UnitData* unit) { return !unit->isComa(); });
    SortByGridPos(units);
    return units;
}

bool UnitCommonFunc::IsUnitMoveableGrid(IntVector2 gridPos, int jobType) {
    // Answers before the tile is looked up, as the cost table is read by class.
    if (jobType == 0) return true;
    const int tileId = GeoMan::instance().GetTileByGridPos(gridPos);
    return tileId != 0 && Tables().tileJobCosts[jobType][tileId] < TileNode::impassable;
}

IntVector2 UnitCommonFunc::SearchEmptyGrid(const UnitData& unit) {
    const GeoMan& map = GeoMan::instance();
    // The positions come nearest first, so the first one that fits is the answer. The map's bounds
    // are tested before the tile and its units are looked up.
    for (const IntVector2 at :
         MapCommonFunc::GetClockwiseNearestPositions(unit.gridPos(), map.diameter(), false))
        if (map.IsInside(at) && IsUnitMoveableGrid(at, unit.userUnit().jobType()) &&
            !GetUnitDataByGridPos(at, true, true))
            return at;
    return unit.gridPos();
}

static const TileNode* FindClosestEnemy(const UnitData& unit, const QuickPathFinderContext& context,
                                        bool isGate) {
    const TileNode* closest = nullptr;
    for (const UnitData* const enemy :
         TroopMan::instance().GetUnitsByGroup(UnitCommonFunc::GetOppositGroup(unit.unitSide()))) {
        if (nAI::IsGate(*enemy) != isGate) continue;
        // A dead enemy gets no node and is skipped together with those outside the search. The
        // enemy's own tile must be reached before the tile beside it is worth looking for.
        const TileNode* const there = enemy->IsDead() ? nullptr : context.GetTileNode(enemy->gridPos());
        if (!there || there->movePower <= TileNode::unreachable) continue;
        const IntVector2 beside =
            MapCommonFunc::GetClosestMovableGridPos(unit.gridPos(), enemy->gridPos(), context);
        const TileNode* const node = context.GetTileNode(beside);
        // More movePower means sooner reached, so the highest wins. On a tie the enemy found first
        // stays.
        if (node && (!closest || node->movePower > closest->movePower)) closest = node;
    }
    return closest;
}
// Gates count only when there is nobody else.
IntVector2 UnitCommonFunc::GetClosestEnemyPos(const UnitData& unit, const QuickPathFinderContext& context) {
    // The second pass, over gates, runs only if the first found no enemy that can be reached.
    for (const bool isGate : {false, true})
        if (const TileNode* const closest = FindClosestEnemy(unit, context, isGate)) return closest->gridPos;
    return unit.gridPos();
}

bool UnitCommonFunc::CanUnitParticipatePincer(const UnitData& baseUnit, const UnitData& pincerUnit,
                                              const UnitData& target) {
    // PINCER_ATK widens the choice of partners from the unit's own side to all sides that aren't
    // hostile to it.
    const bool isPartner = baseUnit.Has(EnumData::spAction::PINCER_ATK)
                               ? !IsHostile(baseUnit.unitSide(), pincerUnit.unitSide())
                               : baseUnit.unitSide() == pincerUnit.unitSide();
    // The partner must still have its action, belong to a class that takes part in pincers, and be
    // able to attack the target itself.
    return isPartner && &pincerUnit != &baseUnit && !pincerUnit.isCompleteAction() &&
           pincerUnit.userUnit().job()->canPincers != 0 && pincerUnit.IsAvailableAttackByTargetObj(target);
}

Zorvik::UnitDirection UnitCommonFunc::getUnitDirection(engine::Vec2 from, engine::Vec2 to) {
    using enum Zorvik::UnitDirection;
    const float dx = to.x - from.x, dy = to.y - from.y;
    // In battle any sideways movement decides, however small: (1, 5) faces right. Up and down
    // count only when x doesn't change, and no movement at all gives front.
    if (LoadedSceneCheckUtil::isBattleState()) {
        if (dx != 0) return dx > 0 ? right : left;
        return dy > 0 ? back : front;
    }
    // Elsewhere the four directions stand for diagonals: right and down is right, right and up is
    // back, left and up is left. All else is front, movement along a single axis included.
    if (dx > 0 && dy != 0) return dy < 0 ? right : back;
    return dx < 0 && dy > 0 ? left : front;
}
