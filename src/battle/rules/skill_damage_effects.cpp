// The effects of a skill on a unit that it reaches, and what passives of both sides make of them.
#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_integer.h"
#include "battle/rules/skill_process.h"
#include "battle/rules/skill_rules.h"
#include "battle/rules/skill_util.h"
#include "battle/skills/skill_base.h"
#include "battle/units/unit_data.h"
#include "data/tables/skills.h"

using EnumData::Conditions;
using EnumData::damageType;
using EnumData::SkillTypes;
using EnumData::UnitResType;
using UnitCommonFunc::SkillStroke;
using enum EnumData::spAction;

// Runs for a hit with a damaging skill, once the skill's own effect is in the result. The marks
// write to that result, while the calculations get only the attack and the raw damage to work
// with.
static void React(const SkillStroke& stroke, ResultPerUnit& result, const Skill& row, bool isMain) {
    UnitData &caster = stroke.caster, &target = stroke.target;
    // The passive's answer is dropped, and the target's applied passives are read after the call,
    // so whatever the call adds there still counts. Those already applied react even if the unit
    // itself lacks the passive.
    const auto mark = [&](const UnitData& unit, EnumData::spAction id) {
        UnitData* const targets[] = {&target};
        if (SpActionBase* const passive = unit.Get(id)) passive->OnGetCalculatedBoolResult(false, targets);
        for (const auto& applied : target.GetAppliedPassives(id))
            applied->OnApplyPostEffect(result, &stroke.attack, 0);
    };
    const auto calculate = [&](EnumData::spAction id) {
        if (SpActionBase* const passive = caster.Get(id))
            passive->OnCalculateBy2Unit2Value(caster, target, stroke.attack, stroke.rawDamage, false);
    };
    mark(target, DEBUF_ON_DEF);
    // Only the unit aimed at sets these off, so a skill over an area triggers them once per hit
    // rather than once per unit.
    if (isMain && UserUnit::GetSkillEffectRangeType(row.id) != 9) {
        mark(caster, DEBUFF_ON_ART);
        calculate(ABSORB_ON_ART);
        calculate(BLOODSUCK_ART_RUNE);
    }
    // Integer division takes a tenth, rounded down: 57 HP give -5. Below 10 it would come to 0,
    // hence the lower bound. Envoy skills can take it on a cast's first hit only, attack skills on
    // each hit.
    const int hp = caster.userUnit().res()[UnitResType::HP];
    if (hp >= 10 && UnitCommonFunc::TakesBlood(caster, row.id, target.IsSameUnit(stroke.baseTarget)) &&
        (SkillUtil::IsAttackSkill(row.id) || (stroke.hitIdx == 0 && SkillUtil::IsEnvoySkill(row.id))))
        result.triggerEffects.push_back(
            std::make_shared<EffectHP>(&stroke.attack, target, caster, -(hp / 10)));
    calculate(RESTORATION_WIND_PCT_RUNE);
}

// The returned result sits in the attack, and the post effects and experience effects go on using
// it while results for other units are added. Adding one must therefore not move those already
// there.
ResultPerUnit& UnitCommonFunc::GenerateSkillDamageEffect(const SkillStroke& stroke) {
    UnitData &caster = stroke.caster, &target = stroke.target;
    SkillAttack& attack = stroke.attack;
    ResultPerUnit& result = attack.AddResultPerUnit(caster, target, true);
    const bool isMain = attack.baseTargetUnitData() == &target;
    // Losses are negative amounts, so 120 raw damage goes in as -120.
    const auto skill = GenerateSkill({.skillId = attack.skillID,
                                      .caster = caster,
                                      .target = target,
                                      .attack = &attack,
                                      .skillDamage = -stroke.rawDamage,
                                      .isCritical = stroke.isCritical,
                                      .successRate = stroke.successRate});
    result.skillID = skill->realAdoptedSkillID();
    result.SetCriticalOccurrenceRate(stroke.isCritical ? 100 : 0);
    result.targetEffects.push_back(skill);

    const Skill& row = *Rows<Skill>()[attack.skillID];
    const auto isOfType = [&row](SkillTypes type) { return row.skillType == ToInt(type); };
    const auto react = [&](const UnitData& unit, EnumData::spAction id) {
        if (SpActionBase* const passive = unit.Get(id)) passive->OnApplyPostEffect(result, &attack, 0);
    };
    if (skill->isHitted()) {
        if (!target.GetAppliedPassives(GUARD_WEAKNESS).empty()) react(target, GUARD_WEAKNESS);
        if (row.damageType != ToInt(damageType::NO_DAMAGE)) React(stroke, result, row, isMain);
        // HP_CONDITION_HEAL counts as a heal of HP and of conditions alike, so it can set off both
        // passives below.
        const bool healsBoth = isOfType(SkillTypes::HP_CONDITION_HEAL);
        if ((healsBoth || isOfType(SkillTypes::HP_HEAL)) && caster.Has(TOLERANCE))
            result.targetEffects.push_back(
                std::make_shared<EffectCondition>(caster, target, Conditions::REGENERATION, attack.skillID));
        if (isMain && (healsBoth || isOfType(SkillTypes::CONDITION_HEAL))) react(caster, AWAKENING_WIND_RUNE);
    }

    // The target's wall of flame is used up even when the skill has missed.
    if (CheckFlameWallAffectedBySkill(attack.skillID, skill->isDamageHit())) {
        // With neither wall present this falls through to the rune's wall, which is why the
        // condition is asked for again below. One call releases one wall at most: the rune's stays
        // while the other stands.
        const Conditions wall = target.HasConditions(Conditions::WALL_OF_FLAME_ID)
                                    ? Conditions::WALL_OF_FLAME_ID
                                    : Conditions::WALL_OF_FLAME_RUNE_ID;
        if (target.HasConditions(wall))
            result.targetEffects.push_back(
                std::make_shared<EffectOneConditionRelease>(caster, target, wall, 1));
    }
    return result;
}
