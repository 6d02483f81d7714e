// Whom a unit can attack together with others or after a move, and what an attack would come to.
#pragma once

#include <optional>
#include <vector>

#include "battle/rules/attack_result.h"
#include "core/int_vector2.h"

namespace UnitCommonFunc {

// Enemies whom it would reach from there while somebody else does too. Once it has moved, only those beside
// it.
std::vector<UnitData*> GetPincerableUnits(const UnitData& unit, IntVector2 from);
bool CanBeginPincer(const UnitData& unit);  // as far as its side, class and conditions go
// Others of its side join in when it strikes that enemy from there.
bool IsPincer(const UnitData& unit, const UnitData& target, IntVector2 from);
bool IsAvailablePincer(const UnitData& unit, IntVector2 from);
bool IsPincerableAround(const UnitData& unit);  // one of them stands beside it

// An enemy by chance, and a tile from which the unit reaches it. Draws from the battle's random list: for
// each of the tiles, and then for each enemy whom it reaches from the one that came first.
struct MoveAndAttack {
    UnitData* target;
    IntVector2 from;
};
std::optional<MoveAndAttack> GetMoveAndAttackable(const UnitData& unit, std::vector<IntVector2> movableGrids);

// Of several targets the attack may go through the first.
ExpectDmg GetExpectAtkInfo(UnitData& attacker, UnitData& defender, const UnitData& baseTarget,
                           EnumData::AttackType type, int targetCount, int targetIndex,
                           bool isAddEffectGrids);

}  // namespace UnitCommonFunc
