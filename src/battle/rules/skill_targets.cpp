#include "battle/rules/skill_targets.h"

#include "battle/rules/range_shape.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "data/permanent_data.h"
#include "data/tables/skills.h"

using EnumData::Skills;
using EnumData::TargetType;
using Zorvik::UnitGroup;
using Units = std::vector<UnitData*>;

std::vector<IntVector2> UnitCommonFunc::GetSkillArea(const UnitData& caster, const UnitData& baseTarget,
                                                     int skillId) {
    const int rangeType = UserUnit::GetSkillEffectRangeType(skillId);
    const bool isFromCaster =
        SkillUtil::GetSkillIterAtkCount(skillId) > 1 || SkillUtil::IsSkillStartFromCaster(skillId);
    const auto shape = UnitMetaData::GetEffectAreaShape(rangeType, caster.gridPos(), baseTarget.gridPos());
    return UnitMetaData::GetEffectAreaGrid(rangeType, shape,
                                           isFromCaster ? caster.gridPos() : baseTarget.gridPos(),
                                           skillId == ToInt(Skills::WIND_GUIDE));
}

static Units InArea(const UnitData& caster, const UnitData& baseTarget, int skillId, UnitGroup group) {
    Units units;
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

static Units Farthest(const UnitData& caster, UnitGroup group) {
    UnitData* farthest = nullptr;
    int most = 0;
    for (UnitData* const unit : TroopMan::instance().GetUnitsByGroup(group)) {
        const int distance = caster.gridPos().ManhattanDistance(unit->gridPos());
        if (!unit->IsDead() && !unit->isMapObjectUnit && distance > most) farthest = unit, most = distance;
    }
    return farthest ? Units{farthest} : Units();
}

Units UnitCommonFunc::GetSkillTargets(const UnitData& caster, UnitData& baseTarget, int skillId,
                                      bool isSimulate) {
    const Skill* const skill = Tables().skills[skillId];
    if (!skill) throw std::invalid_argument("GetSkillTarget 스킬을 찾을 수가 없습니다.");
    Units targets;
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
        case TargetType::ME:
            return targets;
        default:
            throw std::invalid_argument("CaculateSkillProcess - skill targetType - " + EnumName(type));
    }

    const bool isForFarthest =
        skillId == ToInt(Skills::BIRD_FIRE_THUNDER1) || skillId == ToInt(Skills::BIRD_FIRE_THUNDER2);
    const Units others =
        skill->skillEffect == ToInt(EnumData::SkillEffect::METASTASIS)
            ? SkillUtil::GetTargetDatasByMetastasis(skillId, caster, baseTarget, group, isSimulate)
        : isForFarthest ? Farthest(caster, group)
                        : InArea(caster, baseTarget, skillId, group);
    targets.insert(targets.end(), others.begin(), others.end());
    if (type == TargetType::OWN_OTHERS || type == TargetType::ENEMY) std::erase(targets, &caster);
    if (skillId == ToInt(Skills::WIND_GUIDE)) std::ranges::reverse(targets);
    return targets;
}
