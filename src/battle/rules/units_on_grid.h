// Finds units by their place on the battle map. Units that have fallen or are hidden are left out unless a
// parameter includes them.
//
// A large unit is found on each of its tiles: as the unit itself with getParentData, or else as the part of
// it that stands there.
#pragma once

#include <initializer_list>
#include <optional>
#include <span>
#include <vector>

#include "battle/rules/sides.h"
#include "core/int_vector2.h"

class QuickPathFinderContext;
class UnitData;

namespace UnitCommonFunc {

using Zorvik::UnitGroup;
using Zorvik::UnitSide;

UnitData* GetUnitDataByGridPos(IntVector2 gridPos, bool getParentData = false, bool includeDead = false);
// Units in the order in which they joined the battle. Parts of large units are left out without
// getParentData.
std::vector<UnitData*> GetUnitDataByGridPos(std::span<const IntVector2> gridPositions,
                                            bool getParentData = false, bool includeDead = false);
UnitData* GetGridUnitData(IntVector2 gridPos, UnitSide side);
UnitData* GetGridUnitData(IntVector2 gridPos, UnitGroup group);
inline bool ExistsUnitData(IntVector2 gridPos, UnitGroup group) { return GetGridUnitData(gridPos, group); }

// A unit's zone of control (ZOC) is the tiles around it, diagonal ones included.
std::vector<UnitData*> Get9UnitOnZOC(const UnitData& baseUnit, bool isIncludeMyself = false,
                                     UnitGroup groupFilter = UnitGroup::ALL);
std::vector<UnitData*> FriendsAround(const UnitData& unit);
std::vector<UnitData*> EnemiesAround(const UnitData& unit);
// the unit itself included
int CountUnitOn9ZOC(const UnitData& baseUnit, UnitGroup groupFilter = UnitGroup::ALL);
// Units around baseUnit if it stood at gridPos: 4 are those along its edges, X4 those at its corners.
std::vector<UnitData*> Get4UnitOnZOC(const UnitData& baseUnit, IntVector2 gridPos);
std::vector<UnitData*> GetX4UnitOnZOC(const UnitData& baseUnit, IntVector2 gridPos);
bool IsAroundAtTargetPos(IntVector2 targetPos, IntVector2 pos);  // also true for the same tile

// Groups of units that fit on the screen together, in the order of the unit that opens each group.
std::vector<std::vector<UnitData*>> GroupNeighbours(std::span<UnitData* const> units);
void SortByGridPos(std::vector<UnitData*>& units);  // from the top down, and from left to right
std::vector<UnitData*> GetComaUnits();  // fallen units that still lie on the map, from the top down
// Whether units of that class can stand on the tile; with jobType 0, units of any class.
bool IsUnitMoveableGrid(IntVector2 gridPos, int jobType);
// The nearest tile beside the unit that is free of units, alive or dead, and on which it can stand; the
// unit's own tile when there is none.
IntVector2 SearchEmptyGrid(const UnitData& unit);
// How far the unit can come towards the enemy that it reaches soonest, by the context's search, which passes
// through other units. The unit's own tile when it reaches no enemy.
IntVector2 GetClosestEnemyPos(const UnitData& unit, const QuickPathFinderContext& context);
// Whether pincerUnit can join when baseUnit attacks the target.
bool CanUnitParticipatePincer(const UnitData& baseUnit, const UnitData& pincerUnit, const UnitData& target);

// The direction in which a unit faces that goes from one place of the scene to the other.
Zorvik::UnitDirection getUnitDirection(engine::Vec2 from, engine::Vec2 to);

}  // namespace UnitCommonFunc
