#include "battle/skills/moving_strikes.h"

#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"

using EnumData::Skills;

MovingStrike GetMovingStrike(int skillId, const UnitData& caster, const UnitData& target) {
    const IntVector2 from = caster.gridPos(), at = target.gridPos(), way = at - from;
    const IntVector2 step =
        way.y != 0 ? IntVector2(0, way.y > 0 ? 1 : -1) : IntVector2((way.x > 0) - (way.x < 0), 0);
    const bool isOnLine = way.x == 0 || way.y == 0, isBeside = way == step && way != IntVector2();
    // Large units can't be moved. The target tile must suit the class of treads.
    const auto move = [&](const UnitData& unit, bool isPossible, IntVector2 to, const UnitData& treads) {
        if (!isPossible) to = unit.gridPos();
        const bool isAvailable = !caster.isExUnit && !target.isExUnit && to != unit.gridPos() &&
                                 !UnitCommonFunc::GetUnitDataByGridPos(to) &&
                                 UnitCommonFunc::IsUnitMoveableGrid(to, treads.userUnit().jobType());
        return std::pair(to, isAvailable);
    };
    switch (static_cast<Skills>(skillId)) {
        case Skills::PUSH_STRIKE:
        case Skills::RUSH_STRIKE: {  // the caster follows the target
            const auto [to, isAvailable] = move(target, isBeside && !target.isExUnit, at + step, target);
            return {skillId == ToInt(Skills::RUSH_STRIKE) ? at : from, to, isAvailable};
        }
        case Skills::RAKE_STRIKE: {  // the caster steps back, and drags the target along
            const auto [to, isAvailable] =
                move(caster, isOnLine && !caster.isExUnit && !target.isExUnit, from - step, caster);
            return {to, from, isAvailable};
        }
        // the caster goes through the target, to a tile where the target could stand
        case Skills::PENETRATION_STRIKE: {
            const auto [to, isAvailable] = move(caster, isBeside && !caster.isExUnit, at + step, target);
            return {to, at, isAvailable};
        }
        default:
            return {from, at, false};
    }
}
