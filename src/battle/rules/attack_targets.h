// Whom a unit can attack together with others or after a move, and what an attack would come to.
#pragma once

#include <optional>
#include <vector>

#include "battle/rules/attack_result.h"
#include "core/int_vector2.h"

namespace UnitCommonFunc {

// Pincerable units are enemies that the unit would reach from that tile and that another unit of its side can
// attack with it. Once the unit has moved, only enemies beside it count.
std::vector<UnitData*> GetPincerableUnits(const UnitData& unit, IntVector2 from);
// whether the unit's side, class and conditions allow a pincer attack
bool CanBeginPincer(const UnitData& unit);
// A pincer: other units of its side join in when the unit strikes that target from that tile.
bool IsPincer(const UnitData& unit, const UnitData& target, IntVector2 from);
bool IsAvailablePincer(const UnitData& unit, IntVector2 from);
bool IsPincerableAround(const UnitData& unit);  // whether a pincerable enemy stands beside the unit

// A random enemy, and a tile from which the unit reaches it. Draws from the battle's random list to shuffle
// first the tiles, then the enemies in reach of the first tile that has any.
struct MoveAndAttack {
    UnitData* target;
    IntVector2 from;
};
std::optional<MoveAndAttack> GetMoveAndAttackable(const UnitData& unit, std::vector<IntVector2> movableGrids);

// With several targets (targetCount) the attack may be a shot that goes through the first one.
ExpectDmg GetExpectAtkInfo(UnitData& attacker, UnitData& defender, const UnitData& baseTarget,
                           EnumData::AttackType type, int targetCount, int targetIndex,
                           bool isAddEffectGrids);

}  // namespace UnitCommonFunc
