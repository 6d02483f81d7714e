// Who stands where on the battle map. Units that have fallen or are hidden don't count unless one asks for
// them.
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
// In the order in which they joined the battle. Parts of large units are left out without getParentData.
std::vector<UnitData*> GetUnitDataByGridPos(std::span<const IntVector2> gridPositions,
                                            bool getParentData = false, bool includeDead = false);
UnitData* GetGridUnitData(IntVector2 gridPos, UnitSide side);
UnitData* GetGridUnitData(IntVector2 gridPos, UnitGroup group);
inline bool ExistsUnitData(IntVector2 gridPos, UnitGroup group) { return GetGridUnitData(gridPos, group); }

// Its zone of control: the tiles around a unit, diagonal ones included.
std::vector<UnitData*> Get9UnitOnZOC(const UnitData& baseUnit, bool isIncludeMyself = false,
                                     UnitGroup groupFilter = UnitGroup::ALL);
std::vector<UnitData*> FriendsAround(const UnitData& unit);
std::vector<UnitData*> EnemiesAround(const UnitData& unit);
int CountUnitOn9ZOC(const UnitData& baseUnit, UnitGroup groupFilter = UnitGroup::ALL);  // itself included
// … if it stood there: on the tiles along its edges, and on those at its corners.
std::vector<UnitData*> Get4UnitOnZOC(const UnitData& baseUnit, IntVector2 gridPos);
std::vector<UnitData*> GetX4UnitOnZOC(const UnitData& baseUnit, IntVector2 gridPos);
bool IsAroundAtTargetPos(IntVector2 targetPos, IntVector2 pos);  // the tile itself included

// Those who can be seen together, in the order of who opens each group.
std::vector<std::vector<UnitData*>> GroupNeighbours(std::span<UnitData* const> units);
void SortByGridPos(std::vector<UnitData*>& units);  // from the top down, and from left to right
std::vector<UnitData*> GetComaUnits();  // those that have fallen and lie there still, from the top down
// Whether units of that class can stand on the tile; 0: of any.
bool IsUnitMoveableGrid(IntVector2 gridPos, int jobType);
// The nearest tile beside it that is free of anybody, alive or not, and on which it can stand; its own when
// there is none.
IntVector2 SearchEmptyGrid(const UnitData& unit);
// How far it can come towards the enemy whom it reaches soonest, by a search that looked through others. Its
// own tile when it reaches nobody.
IntVector2 GetClosestEnemyPos(const UnitData& unit, const QuickPathFinderContext& context);
// Whether it can join when another unit attacks a target from both sides.
bool CanUnitParticipatePincer(const UnitData& baseUnit, const UnitData& pincerUnit, const UnitData& target);

// Which way a unit faces that goes from one place of the scene to the other.
Zorvik::UnitDirection getUnitDirection(engine::Vec2 from, engine::Vec2 to);

}  // namespace UnitCommonFunc
