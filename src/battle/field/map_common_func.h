// Searches for tiles on the battle map: near ones, and free ones when the wanted tile is taken.
#pragma once

#include <vector>

#include "core/int_vector2.h"

class QuickPathFinderContext;
class UnitData;

namespace MapCommonFunc {

// Ring after ring of the square around a tile, each from its top left corner clockwise. Tiles off the map are
// among them.
std::vector<IntVector2> GetClockwiseNearestPositions(IntVector2 baseGridPos, int loopCount,
                                                     bool includeBasePos);

// Where a unit can go, by a search made before: to the tile or as near as it gets, or else nowhere (from).
IntVector2 GetClosestMovableGridPos(IntVector2 from, IntVector2 targetPos,
                                    const QuickPathFinderContext& context, bool includeDead = false);
// The same, at least that many steps away from the tile.
IntVector2 GetClosestMovableGridPosOnArea(IntVector2 from, IntVector2 targetPos,
                                          const QuickPathFinderContext& context, int offset);

// Where a unit can be put: on the tile, or as near as there is room. A class may not stand everywhere; 0:
// any.
IntVector2 GetSettableGridPosAsJobType(IntVector2 targetPos, int jobTypeId, bool includeDead = false);
inline IntVector2 GetSettableGridPos(IntVector2 targetPos, bool includeDead = false) {
    return GetSettableGridPosAsJobType(targetPos, 0, includeDead);
}
// The same, at least that many steps away. The tile itself on a map that is full.
IntVector2 GetSettableGridPosOnArea(IntVector2 targetPos, int offset, int jobTypeId);

}  // namespace MapCommonFunc

// A rule that battles can have: who stands in a castle is only reached from within.
namespace BattlePolishUtil {

inline bool enable = false;  // the rule holds

bool IsInsideCastle(int tileId);
bool CanAttackUnitInCastle(const UnitData& attacker, IntVector2 attackPos, IntVector2 targetPos);

}  // namespace BattlePolishUtil
