// Skills that drive their target to another tile, or hurt it where it can't go on.
#include "battle/effects/effect_charge_atk.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/field/geo_man.h"
#include "battle/rules/attack_result.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/units_on_grid.h"
#include "battle/skills/skill_making.h"
#include "battle/units/unit_data.h"
#include "data/tables/skills.h"

using EnumData::Conditions;
using EnumData::spAction;
using EnumData::UnitResType;

static bool IsImmune(const UnitData& unit) { return unit.Has(spAction::MOVING_ATTACK_IMMUNE); }

// ---- Waves push their targets until something stops them: the sooner, the harder the blow. A unit between
// the caster and the target is thrown into the target.

namespace {

struct Wave {
    IntVector2 (*directionTo)(IntVector2 way);  // the wave's direction, by the way from the caster to a unit
    // apart: from the unit in question to the target
    bool (*isOnLine)(IntVector2 direction, IntVector2 apart);
};
const Wave straightWave{
    [](IntVector2 way) -> IntVector2 {
        if (std::abs(way.x) > 1) return {way.x > 0 ? 1 : -1, 0};
        return {0, way.y >= 0 ? 1 : -1};
    },
    [](IntVector2 direction, IntVector2 apart) { return (direction.x == 0 ? apart.x : apart.y) == 0; }};
const Wave diagonalWave{[](IntVector2 way) -> IntVector2 {
                            return {way.x > 0 ? 1 : -1, way.y >= 0 ? 1 : -1};
                        },
                        [](IntVector2, IntVector2 apart) { return apart.x == apart.y; }};

}  // namespace

// The unit that the wave pushes; none when too many stand between the caster and the target.
static UnitData* WhomItPushes(const Wave& wave, IntVector2 direction, const SkillCast& cast) {
    const auto isAhead = [](int way, int distance) { return way == 0 || way * distance > 0; };
    UnitData* pushed = &cast.target;
    int between = 0;
    for (const auto& [unit, result] : cast.attack->resultPerUnit) {
        const IntVector2 apart = cast.target.gridPos() - unit->gridPos();
        if (unit == &cast.target || wave.directionTo(unit->gridPos() - cast.caster.gridPos()) != direction ||
            !wave.isOnLine(direction, apart))
            continue;
        if (between > 1) return nullptr;
        if (!isAhead(direction.x, apart.x) || !isAhead(direction.y, apart.y)) continue;
        pushed = unit;
        ++between;
    }
    return pushed;
}

static void Push(const Wave& wave, SkillBase& skill, const SkillCast& cast) {
    skill.SetHitted(SkillMaking::Draw(cast));
    if (skill.isMissed()) return SkillMaking::Strike(skill, cast, false);
    if (IsImmune(cast.target)) return;
    const IntVector2 direction = wave.directionTo(cast.target.gridPos() - cast.caster.gridPos());
    UnitData* const pushed = WhomItPushes(wave, direction, cast);
    if (!pushed) return;

    const int power = SkillMaking::RowOf(cast.skillId).skillPower;  // power is in tiles
    const auto part = [](const UnitData& unit, int tiles) {
        return RoundToInt(static_cast<float>(tiles) * 0.1f *
                          static_cast<float>(unit.userUnit().maxRes()[UnitResType::HP]));
    };
    IntVector2 next = pushed->gridPos() + direction;
    for (int left = power; left >= 0; --left, next = next + direction) {
        const bool isBlocked = !UnitCommonFunc::IsUnitMoveableGrid(next, pushed->userUnit().jobType());
        const UnitData* const occupant = UnitCommonFunc::GetUnitDataByGridPos(next);
        if (!isBlocked && !occupant) continue;
        if (pushed == &cast.target) {
            skill.AddEffect(std::make_shared<EffectChargeAtk>(cast.attack, cast.caster, *pushed,
                                                              next - direction, -part(*pushed, left), false));
        } else if (!isBlocked && occupant == &cast.target) {
            SkillMaking::Strike(
                skill,
                {cast.skillId, cast.caster, cast.target, cast.attack, -part(cast.target, power - left)},
                false);
        }
        return;
    }
}
void SkillMaking::PushByStraightWave(SkillBase& skill, const SkillCast& cast) {
    Push(straightWave, skill, cast);
}
void SkillMaking::PushByDiagonalWave(SkillBase& skill, const SkillCast& cast) {
    Push(diagonalWave, skill, cast);
}

// ---- The fire bird's companions push or pull the target by one tile

static void DriveByBird(SkillBase& skill, const SkillCast& cast, IntVector2 way, Conditions readiness) {
    skill.SetHitted(SkillMaking::Draw(cast));
    UnitData& target = cast.target;
    if (skill.isMissed()) {
        SkillMaking::Strike(skill, cast, false);
    } else if (!IsImmune(target)) {
        SkillMaking::Strike(skill, cast, cast.isCritical);
        const IntVector2 to = target.gridPos() + way.Normalized();
        cast.attack->AddResultPerUnit(cast.caster, target, 100, false)
            .targetEffects.push_back(std::make_shared<EffectChargeAtk>(
                cast.attack, target, target, target.CanMoveOn(to) ? to : target.gridPos(), 0, false));
    }
    skill.AddEffect(std::make_shared<EffectOneConditionRelease>(cast.caster, cast.caster, readiness));
}
void SkillMaking::PushByBird(SkillBase& skill, const SkillCast& cast) {
    DriveByBird(skill, cast, cast.target.gridPos() - cast.caster.gridPos(), Conditions::BIRD_PUSH_READY_ID);
}
void SkillMaking::PullByBird(SkillBase& skill, const SkillCast& cast) {
    DriveByBird(skill, cast, cast.caster.gridPos() - cast.target.gridPos(), Conditions::BIRD_PULL_READY_ID);
}

// ---- The wind carries the target as far as the way is free, or up to units that it carried before

void SkillMaking::BlowAway(SkillBase& skill, const SkillCast& cast) {
    skill.SetHitted(true);
    UnitData& target = cast.target;
    if (IsImmune(target)) return;
    const auto isTaken = [&](IntVector2 gridPos) {
        for (const auto& [unit, result] : cast.attack->resultPerUnit)
            if (unit != &target && !unit->IsDead() && unit->reservedPos == gridPos) return true;
        return false;
    };
    std::optional<IntVector2> to;
    for (const IntVector2 gridPos : UnitMetaData::GetDirectionalGrids(
             GeoMan::instance().diameter(), cast.caster.gridPos(), target.gridPos(), false)) {
        if (!UnitCommonFunc::IsUnitMoveableGrid(gridPos, target.userUnit().jobType()) || isTaken(gridPos))
            break;
        to = gridPos;
    }
    if (!to) return;
    skill.AddEffect(std::make_shared<EffectChargeAtk>(cast.attack, cast.caster, target, *to, 0, false));
    target.reservedPos = *to;
}
