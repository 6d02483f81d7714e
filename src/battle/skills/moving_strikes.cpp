#include "battle/skills/moving_strikes.h"

#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"

using EnumData::Skills;

MovingStrike GetMovingStrike(int skillId, const UnitData& caster, const UnitData& target) {
    const IntVector2 from = caster.gridPos(), at = target.gridPos(), way = at - from;
    const IntVector2 step =
        way.y != 0 ? IntVector2(0, way.y > 0 ? 1 : -1) : IntVector2((way.x > 0) - (way.x < 0), 0);
    const bool isOnLine = way.x == 0 || way.y == 0, isBeside = way == step && way != IntVector2();
    // Parts of something larger can't be moved. The ground is one for whoever treads on it.
    const auto move = [&](const UnitData& unit, bool isPossible, IntVector2 to, const UnitData& treads) {
        if (!isPossible) to = unit.gridPos();
        const bool isAvailable = !caster.isExUnit && !target.isExUnit && to != unit.gridPos() &&
                                 !UnitCommonFunc::GetUnitDataByGridPos(to) &&
                                 UnitCommonFunc::IsUnitMoveableGrid(to, treads.userUnit().jobType());
        return std::pair(to, isAvailable);
    };
    switch (static_cast<Skills>(skillId)) {
        case Skills::PUSH_STRIKE:
        case Skills::RUSH_STRIKE: {  // the caster follows
            const auto [to, isAvailable] = move(target, isBeside && !target.isExUnit, at + step, target);
            return {skillId == ToInt(Skills::RUSH_STRIKE) ? at : from, to, isAvailable};
        }
        case Skills::RAKE_STRIKE: {  // the caster steps back, and drags the target along
            const auto [to, isAvailable] =
                move(caster, isOnLine && !caster.isExUnit && !target.isExUnit, from - step, caster);
            return {to, from, isAvailable};
        }
        case Skills::PENETRATION_STRIKE: {  // the caster goes through the target, where that one could go
            const auto [to, isAvailable] = move(caster, isBeside && !caster.isExUnit, at + step, target);
            return {to, at, isAvailable};
        }
        default:
            return {from, at, false};
    }
}
