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

// The tile to which a unit can go, by a search made before: the target, or as near as the unit gets, or else
// `from`.
IntVector2 GetClosestMovableGridPos(IntVector2 from, IntVector2 targetPos,
                                    const QuickPathFinderContext& context, bool includeDead = false);
// Like GetClosestMovableGridPos, but at least `offset` steps away from the target.
IntVector2 GetClosestMovableGridPosOnArea(IntVector2 from, IntVector2 targetPos,
                                          const QuickPathFinderContext& context, int offset);

// The tile on which a unit can be put: the target, or as near as there is room. Some classes may not stand
// everywhere; jobTypeId 0: any class.
IntVector2 GetSettableGridPosAsJobType(IntVector2 targetPos, int jobTypeId, bool includeDead = false);
inline IntVector2 GetSettableGridPos(IntVector2 targetPos, bool includeDead = false) {
    return GetSettableGridPosAsJobType(targetPos, 0, includeDead);
}
// Like GetSettableGridPosAsJobType, but at least `offset` steps away from the target. The target itself on a
// full map.
IntVector2 GetSettableGridPosOnArea(IntVector2 targetPos, int offset, int jobTypeId);

}  // namespace MapCommonFunc

// A rule that battles can have: units in a castle are only reached from within.
namespace BattlePolishUtil {

inline bool enable = false;  // whether this battle has the rule

bool IsInsideCastle(int tileId);
bool CanAttackUnitInCastle(const UnitData& attacker, IntVector2 attackPos, IntVector2 targetPos);

}  // namespace BattlePolishUtil
