/*
 * Finds whom a skill strikes and judges whether it may be aimed at a unit. The target list starts
 * with the base target, if the skill can strike it, and goes on with units from one of three
 * sources: a chain of leaps, the farthest unit, or the tiles of the skill's area. Two separate
 * checks deal with aiming: one gives the player a reason for a refusal and ignores the range, the
 * other gives a plain yes or no and measures the range from a given tile. An unknown skill makes
 * the target list throw, while both checks merely refuse it.
 */
#include "battle/rules/skill_targets.h"

#include "battle/field/geo_man.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "data/tables/skills.h"

using EnumData::Skills;
using EnumData::TargetType;
using Zorvik::UnitGroup;
using Targets = Wendrake::PooledList<UnitData*>;

Wendrake::PooledList<IntVector2> UnitCommonFunc::GetSkillArea(const UnitData& caster,
                                                              const UnitData& baseTarget, int skillId) {
    const int rangeType = UserUnit::GetSkillEffectRangeType(skillId);
    // Skills with several hits per cast spread from the caster's tile too, even when
    // IsSkillStartFromCaster doesn't name them. The shape still depends on both positions,
    // whichever of them is the origin.
    const bool isFromCaster =
        SkillUtil::GetSkillIterAtkCount(skillId) > 1 || SkillUtil::IsSkillStartFromCaster(skillId);
    const auto shape = UnitMetaData::GetEffectAreaShape(rangeType, caster.gridPos(), baseTarget.gridPos());
    return UnitMetaData::GetEffectAreaGrid(rangeType, shape,
                                           isFromCaster ? caster.gridPos() : baseTarget.gridPos(),
                                           skillId == ToInt(Skills::WIND_GUIDE));
}

// Collects units in the order of the area's tiles, which becomes the order of the strikes. The
// base target is passed over when GetSkillTargets has dealt with it already, or it would be struck
// twice. For skills that don't take it up front, it is found here like any other unit.
static Targets InArea(const UnitData& caster, const UnitData& baseTarget, int skillId, UnitGroup group) {
    Targets units;
    for (const IntVector2 gridPos : UnitCommonFunc::GetSkillArea(caster, baseTarget, skillId)) {
        UnitData* const unit = UnitCommonFunc::GetGridUnitData(gridPos, group);
        if (unit && !(unit == &baseTarget && SkillUtil::IsAvailableSkillTargetBaseUnit(skillId)) &&
            SkillUtil::IsAvailableSkillTarget(*unit, skillId) &&
            !(skillId == ToInt(Skills::DRAGON_EYE) && unit->Has(EnumData::spAction::CONDITION_DEF)) &&
            caster.CanUseSkillOnTile(skillId, unit->GetTileId()))
            units.push_back(unit);
    }
    return units;
}

static Targets Farthest(const UnitData& caster, UnitGroup group) {
    Targets farthest;
    // Starting at 0 keeps the caster out, as its distance to itself is 0. The strict comparison
    // keeps the first of equals: with distances 3, 5 and 5, the second unit is chosen. The list
    // stays empty if nobody qualifies.
    int most = 0;
    for (UnitData* const unit : TroopMan::instance().GetUnitsByGroup(group)) {
        const int distance = caster.gridPos().ManhattanDistance(unit->gridPos());
        if (!unit->IsDead() && !unit->isMapObjectUnit && distance > most)
            farthest.assign(1, unit), most = distance;
    }
    return farthest;
}

Targets UnitCommonFunc::GetSkillTargets(const UnitData& caster, UnitData& baseTarget, int skillId,
                                        bool isSimulate) {
    const Skill* const skill = Rows<Skill>()[skillId];
    if (!skill) throw std::invalid_argument("GetSkillTarget 스킬을 찾을 수가 없습니다.");
    Targets targets;
    if (SkillUtil::IsAvailableSkillTargetBaseUnit(skillId) &&
        SkillUtil::IsAvailableSkillTarget(baseTarget, skillId))
        targets.push_back(&baseTarget);

    UnitGroup group = UnitGroup::ALL;
    const auto type = static_cast<TargetType>(skill->targetType);
    switch (type) {
        case TargetType::ENEMY:
            group = GetOppositGroup(caster.unitSide());
            break;
        case TargetType::OWN:
        case TargetType::OWN_OTHERS:
            group = GetUnitGroup(caster.unitSide());
            break;
        case TargetType::ALL:
            break;
        case TargetType::NONE:
        // These skills have no further targets, so the list holds the base target or nothing.
        case TargetType::ME:
            return targets;
        default:
            throw std::invalid_argument("CaculateSkillProcess - skill targetType - " + EnumName(type));
    }

    const bool isForFarthest =
        skillId == ToInt(Skills::BIRD_FIRE_THUNDER1) || skillId == ToInt(Skills::BIRD_FIRE_THUNDER2);
    const Targets others =
        skill->skillEffect == ToInt(EnumData::SkillEffect::METASTASIS)
            ? SkillUtil::GetTargetDatasByMetastasis(skillId, caster, baseTarget, group, isSimulate)
        : isForFarthest ? Farthest(caster, group)
                        : InArea(caster, baseTarget, skillId, group);
    targets.insert(targets.end(), others.begin(), others.end());
    // The caster can enter as the base target, or through its own group when the area covers its
    // tile, so it is removed only after both parts are joined.
    if (type == TargetType::OWN_OTHERS || type == TargetType::ENEMY) std::erase(targets, &caster);
    // WIND_GUIDE starts from the caster, so its base target isn't put first but comes from the
    // area like the rest, and reversing the list breaks no promise about it.
    if (skillId == ToInt(Skills::WIND_GUIDE)) std::ranges::reverse(targets);
    return targets;
}

// ---- Skills aimed by hand

static bool IsMeantFor(const Skill& skill, const UnitData& unit, const UnitData& target) {
    using enum EnumData::TargetType;
    const bool isHostile = UnitCommonFunc::IsHostile(unit.unitSide(), target.unitSide());
    switch (EnumData::TargetType{skill.targetType}) {
        case ENEMY:
            return isHostile;
        case OWN:
            return !isHostile;
        case OWN_OTHERS:
            return !isHostile && &target != &unit;
        case ME:
            return &target == &unit;
        case EMPTY_TILE:
            return false;
        default:
            return true;
    }
}

// Skills whose area lies around the caster are aimed at its own tile.
static bool IsAimedAtOwnTile(const Skill& skill) {
    return skill.targetArea == 0 && skill.targetType != ToInt(EnumData::TargetType::OWN);
}

// Why a healing skill has nothing to do for the unit; empty when it has, and for other skills.
static std::string_view WhyNotHealed(const UnitData& target, const Skill& skill) {
    using enum EnumData::SkillTypes;
    using enum EnumData::UnitResType;
    // This looks at the surroundings as well: a unit with full points is still accepted when a
    // unit of its side within the skill's area lacks some.
    const auto lacks = [&](EnumData::UnitResType type) {
        return SkillUtil::IsAvailableHealTarget(target, type, skill);
    };
    const auto isIll = [&] { return SkillUtil::IsAvailableConditionHealTarget(target, skill); };
    switch (EnumData::SkillTypes{skill.skillType}) {
        case HP_HEAL:
            return lacks(HP) ? "" : "선택한 유닛은 HP가 최대치입니다.";
        case MP_HEAL:
            return lacks(MP) ? "" : "선택한 유닛은 MP가 최대치입니다.";
        case CONDITION_HEAL:
            return isIll() ? "" : "선택한 유닛은 정상상태입니다.";
        case HP_CONDITION_HEAL:
            return lacks(HP) || isIll() ? "" : "선택한 유닛은 정상상태입니다.";
        default:
            return "";
    }
}

// The order of the checks decides which reason the player reads when several apply, the terrain
// coming before the target.
std::string_view UnitCommonFunc::GetSkillRefusal(const UnitData& unit, IntVector2 gridPos, int skillId) {
    constexpr std::string_view nobody = "책략 대상이 없습니다.";
    const Skill* const skill = Rows<Skill>()[skillId];
    if (!skill) return nobody;
    if (!unit.CanUseSkillOnTile(skillId, GeoMan::instance().GetTileByGridPos(gridPos)))
        return "선택하신 책략 사용이 불가능한 지형입니다.";
    const UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
    // A skill around the caster is confirmed by picking the caster's own tile. The unit there is
    // only the centre, so the checks of side, provoker and availability are waived for it, and
    // even a skill against enemies can be used this way.
    const bool isAroundItself = target == &unit && IsAimedAtOwnTile(*skill);
    if (!target || (!isAroundItself && !IsMeantFor(*skill, unit, *target))) return nobody;
    if (skill->targetType == ToInt(TargetType::ENEMY) && !isAroundItself && unit.provoker() &&
        unit.provoker() != target)
        return "도발한 적만 노릴 수 있습니다.";
    if (SkillUtil::CheckCastleSkill(*target, skillId)) return "내성은 화계책략이외에는 사용이 불가능합니다.";
    // This must come before the general availability check, which refuses the same healthy units
    // but would give only the vague reason that there is no target.
    if (const std::string_view health = WhyNotHealed(*target, *skill); !health.empty()) return health;
    if (!isAroundItself && !SkillUtil::IsAvailableSkillTarget(*target, skillId)) return nobody;
    // A skill that grants another action is of use only to a unit that has already finished its
    // own.
    const bool givesAction = EnumData::SkillTypes{skill->skillType} == EnumData::SkillTypes::RE_ACTION;
    return givesAction && !target->isCompleteAction() ? nobody : "";
}
bool UnitCommonFunc::CanAimSkill(const UnitData& caster, IntVector2 from, const UnitData& target,
                                 int skillId) {
    const Skill* const skill = Rows<Skill>()[skillId];
    if (!skill) return false;
    const bool isForEnemies = skill->targetType == ToInt(TargetType::ENEMY);
    // On itself the caster needs no range check, so the tile it would act from doesn't matter. A
    // skill against enemies passes only if its area or range is 0 or it starts from the caster.
    if (&target == &caster)
        return !isForEnemies || skill->targetArea == 0 || caster.GetSkillAttackRangeType(skillId) == 0 ||
               SkillUtil::IsSkillStartFromCaster(skillId);
    // A provoked caster may aim hostile skills at its provoker alone; its other skills stay free.
    const UnitData* const provoker = isForEnemies ? caster.provoker() : nullptr;
    if (!IsMeantFor(*skill, caster, target) || (provoker && provoker != &target)) return false;
    const auto reach = UnitMetaData::GetAttackAreaShape(caster.GetSkillAttackRangeType(skillId));
    // One tile of a large unit within reach is enough. The shape is relative to the caster: from
    // (3,3), a target at (5,3) with parts (0,0) and (1,0) is tested at (2,0) and (3,0).
    return std::ranges::any_of(target.unitGridList(), [&](IntVector2 part) {
        return reach.Contains(target.gridPos() + part - from);
    });
}
