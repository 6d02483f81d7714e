/*
 * Reckons in percent how likely a skill is to work on a unit and to be cast a second time.
 * GetSkillSuccessRate asks several sources in turn, and the first firm answer ends the search:
 * conditions and the skill's kind, then passives with a fixed rate. Otherwise a basic rate, from
 * the wits of both sides or from the attack formula, is fitted to the skill's accuracy type and
 * run through the passives one after another. isSimulate is handed down to the random draw and the
 * passives.
 */
#include "battle/rules/attack_rules.h"
#include "battle/rules/passive_chain.h"
#include "battle/rules/sides.h"
#include "battle/rules/skill_rules.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/tech_effects.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/tables/skills.h"

using EnumData::accuType;
using EnumData::Conditions;
using EnumData::damageType;
using EnumData::Skills;
using Zorvik::TroopsGrade;
using enum EnumData::spAction;

namespace {

// The skill process has checked that the skill exists.
const Skill& RowOf(int skillId) { return *Rows<Skill>()[skillId]; }

bool IsThousandBattle() { return TheBattle().isThousandBattleMode(); }
bool IsOfGrade(const UnitData& unit, std::initializer_list<TroopsGrade> grades) {
    return std::ranges::find(grades, static_cast<TroopsGrade>(unit.userUnit().troopsGrade)) != grades.end();
}

// Wits (intelligence and morale) choose the formula; luck counts only within it.
int Wits(const UnitData& unit) { return unit.userUnit().inte() + unit.userUnit().mor(); }
// Luck adds a fifth of itself, rounded down: 14 luck adds 2.
float LuckyWits(const UnitData& unit) { return static_cast<float>(Wits(unit) + unit.userUnit().luck() / 5); }

struct Rate {
    float value;
    bool isOpenToOthers = true;  // whether passives and walls of flame can change the rate
};
// Relative types scale the basic rate by the skill's maximum: a maximum of 80 with a basic rate of
// 90 gives 72. Absolute ones start from the maximum itself, and types not listed keep the basic
// rate.
Rate AdjustByAccuracyType(const UnitData& target, const Skill& skill, float raw) {
    const auto most = static_cast<float>(skill.maxAccu);
    switch (static_cast<accuType>(skill.accuType)) {
        case accuType::ABSOLUTE_NORMAL:
            return {most};
        case accuType::ABSOLUTE_WAKEUP:
            return {target.HasAnyDebuffCondition() ? most : 0};
        case accuType::RELATIVE_NORMAL:
        case accuType::PHYSIC:
            return {most * raw / 100};
        case accuType::RELATIVE_EXCEPT_LEADER:
        case accuType::PHYSIC_EXCEPT_LEADER:
            // A leader's 0 is final, while the zeros for units without a debuff stay open to the
            // passives that follow.
            if (IsOfGrade(target, {TroopsGrade::Leader})) return {0, false};
            return {most * raw / 100};
        case accuType::RELATIVE_GRAND_WAKEUP:
            return {target.HasAnyDebuffCondition() ? most * raw / 100 : 0};
        default:
            return {raw};
    }
}

// Each step works on the value left by the one before, so their order is part of the result. The
// limits are applied only after the steps that call limit, and later steps can lead out of them
// again.
void ApplyToRate(PassiveChain& rate, const Skill& skill) {
    const UnitData& target = rate.defender;
    const auto limit = [&rate] {
        rate.value = std::clamp<float>(rate.value, ClientConst::minSkillRatio, ClientConst::maxSkillRatio);
    };
    rate.Attacker({ART_HIT_ASS});
    if (rate.attacker.Has(INSCRUTABLE_STRATAGEM)) {
        rate.AttackerBySkillVersus({INSCRUTABLE_STRATAGEM});
        limit();
    }
    for (const EnumData::spAction id : {FIRE_ART_SPECIALIZE, WIND_ART_SPECIALIZE, WATER_ART_SPECIALIZE}) {
        if (!rate.attacker.Has(id)) continue;
        rate.AttackerBySkillVersus({id});
        limit();
    }
    rate.AttackerBySkill({TEMPTATION_HIT_ASS});
    rate.DefenderBySkill({ART_DEF_ASS, ART_DEF_RATE_UP_RUNE, ALL_DEF_ASS});
    rate.AttackersHitRatio({DESERTWAR_ASS});
    if (target.HasConditions(Conditions::NARROW_ESCAPE)) rate.DefenderBySkill({NARROW_ESCAPE});
    rate.AttackerBySkill({ART_DEF_RATE_DOWN, ART_DEF_RATE_DOWN_RUNE});
    if (skill.id == ToInt(Skills::THUNDER_LIGHTNING)) {
        using Zorvik::Weather;
        const Weather weather = runningBattle.weather;
        if (weather == Weather::rain || weather == Weather::snow || weather == Weather::storm) {
            // 60 becomes 78; a result above the upper limit is cut to it.
            rate.value *= 1.3f;
            limit();
        }
    }
    rate.DefenderBySkill({ART_DEFENSE});
    if (skill.targetType == ToInt(EnumData::TargetType::ENEMY))
        rate.value = TechEffectJudgment::GetValue_2500026(target, rate.value);
    // The ANNIHILATION passives start from 0 at the lowest, and no limit follows them here.
    rate.value = std::max(0.0f, rate.value);
    rate.DefenderBySkill({ANNIHILATION_DODGE_SKILL, ANNIHILATION_DODGE_ALL});
    rate.Attacker({ANNIHILATION_HIT_SKILL});
    rate.AttackerBySkill({ANNIHILATION_HIT_ALL});
}

}  // namespace

// An empty answer means that the rate is still open, while 0 is an answer in its own right. Being
// asked first, this outranks the passives: a confused target can be hit at 100 even if it has
// ART_IMMUNE.
std::optional<float> UnitCommonFunc::GetSkillSuccessRateByCondition(const UnitData& target, int skillId) {
    const Skill& skill = RowOf(skillId);
    // Comes ahead of MUSTBE, so even a skill that otherwise can't miss fails here.
    if (skill.skillType == ToInt(EnumData::SkillTypes::EMPEROR_CANCEL_PASSIVE) &&
        target.userUnit().HasCancelDefensePassiveCondition())
        return 0.0f;
    if (skill.accuType == ToInt(accuType::MUSTBE)) return 100.0f;
    // In a battle against thousands, confusion alone doesn't make these grades certain to be hit.
    const bool isSteadfast =
        IsThousandBattle() && IsOfGrade(target, {TroopsGrade::Leader, TroopsGrade::ThousandBattle_Boss,
                                                 TroopsGrade::ThousandBattle_Elite});
    if (target.HasConditions(Conditions::CONFUSE_ID) && !SkillUtil::IsRetreatHitTheSkill(skillId) &&
        !isSteadfast)
        return 100.0f;
    return std::nullopt;
}

std::optional<float> UnitCommonFunc::GetSkillSuccessRateBySP(const UnitData& caster, const UnitData& target,
                                                             int skillId, bool isSimulate) {
    if (target.Has(ART_IMMUNE)) {
        // Harmless and friendly skills get past the immunity. The return also skips the passives
        // below, so their rate comes from the formula.
        if (RowOf(skillId).damageType == ToInt(damageType::NO_DAMAGE) ||
            !IsHostile(caster.unitSide(), target.unitSide()))
            return std::nullopt;
        return StaticValue(target, ART_IMMUNE);
    }
    if (target.Has(ART_FULL_IMMUNE)) return StaticValue(target, ART_FULL_IMMUNE);
    // A number is drawn only if the target has ART_DEF and neither immunity, so moving this check
    // would shift the draws that come later.
    if (const SpActionBase* const dodge = target.Get(ART_DEF);
        dodge && RandomGenerater::Next(100, isSimulate) < dodge->spActionValue())
        return StaticValue(target, ART_DEF);
    for (const EnumData::spAction surely : {ARTIFICE_SURELY, SURELY_ATK})
        if (caster.Has(surely)) return StaticValue(caster, surely);
    return std::nullopt;
}

float UnitCommonFunc::GetBasicSkillSuccessRate(const UnitData& caster, const UnitData& target) {
    const int casterWits = Wits(caster), targetWits = Wits(target);
    const float high = LuckyWits(caster), low = LuckyWits(target);
    // Also catches a target with 0 wits, which keeps low from being 0 in the divisions below.
    if (casterWits >= 2 * targetWits) return 90;
    // Without luck, 120 wits against 100 give 20 * 10 / 100 + 80 = 82, and equal wits give 80.
    if (casterWits >= targetWits) return (high - low) * 10 / low + 80;
    // Without luck, 40 against 100 give 6.67 * 30 / 33.3 + 35 = 41, and 50 against 100 go on to
    // the last line, with 0 + 50 = 50.
    if (casterWits < targetWits / 2) return (high - low / 3) * 30 / (low / 3) + 35;
    return (high - low * 0.5f) * 30 / (low * 0.5f) + 50;
}

bool UnitCommonFunc::CheckFlameWallAffectedBySkill(int skillId, bool acceptRateDamage) {
    const Skill* const skill = Rows<Skill>()[skillId];
    if (!skill) return false;
    switch (static_cast<damageType>(skill->damageType)) {
        case damageType::NORMAL_DAMAGE:
        case damageType::PHYSICAL_DAMAGE:
        case damageType::FIXED_DAMAGE:
            return true;
        // GetSkillSuccessRate passes false, so a wall doesn't make these skills certain to hit.
        // GenerateSkillDamageEffect passes whether the damage has hit, so a miss doesn't use up
        // the wall.
        case damageType::RATE_DAMAGE:
            return acceptRateDamage;
        default:
            return false;
    }
}

float UnitCommonFunc::GetSkillSuccessRate(UnitData& caster, UnitData& target, UnitData& baseTarget,
                                          int skillId, bool isSimulate) {
    if (const auto rate = GetSkillSuccessRateByCondition(target, skillId)) return *rate;
    if (const auto rate = GetSkillSuccessRateBySP(caster, target, skillId, isSimulate)) return *rate;

    const Skill& skill = RowOf(skillId);
    // Physical skills are measured against the unit aimed at, even when the target is another one.
    const float basic = skill.damageType == ToInt(damageType::PHYSICAL_DAMAGE)
                            ? GetBasicAtkSuccessRate(caster, baseTarget)
                            : GetBasicSkillSuccessRate(caster, target);
    const Rate adjusted = AdjustByAccuracyType(target, skill, basic);
    PassiveChain rate{caster, target, isSimulate, skillId, adjusted.value};
    if (adjusted.isOpenToOthers) {
        ApplyToRate(rate, skill);
        if (CheckFlameWallAffectedBySkill(skillId, false) &&
            target.HasAnyConditions({Conditions::WALL_OF_FLAME_ID, Conditions::WALL_OF_FLAME_RUNE_ID}))
            rate.value = 100;
    }
    // These skills never work on bosses and elites of a battle against thousands.
    if (IsThousandBattle() &&
        IsOfGrade(target, {TroopsGrade::ThousandBattle_Boss, TroopsGrade::ThousandBattle_Elite}))
        for (const Skills id : {Skills::WATER5, Skills::DEBUFF2, Skills::CURSE, Skills::DEBUFF27})
            if (skillId == ToInt(id)) return 0;
    return rate.value;
}

float UnitCommonFunc::GetDoubleSkillRate(const UnitData& caster, const UnitData& target, int skillId,
                                         bool isSimulate) {
    for (const EnumData::spAction never :
         {FIRE_ASS_NOT_CONTINUOUS_ART, WIND_ASS_NOT_CONTINUOUS_ART, DISTURB_ASS_NOT_CONTINUOUS_ART,
          ART_POWER_ASS_NOT_CONTINUOUS_ART, WATER_ASS_NOT_CONTINUOUS_ART})
        if (caster.Has(never)) return 0;
    const int casterWits = Wits(caster), targetWits = Wits(target);
    const float high = LuckyWits(caster), low = LuckyWits(target);
    float rate = 1;
    if (caster.Has(CONTINUOUS_ARTIFICE)) {
        // Here the wits don't matter: the passive gets -1 to start from instead of a rate.
        rate = caster.OnGetCalculatedFloatBySkillID(CONTINUOUS_ARTIFICE, skillId, -1, isSimulate);
        if (caster.Has(CONTINUOUS_DISTURB_ASS) && RowOf(skillId).obstructiveSkill == 1) rate = 100;
    } else if (casterWits >= 3 * targetWits) {
        rate = 90;
    } else if (casterWits >= 2 * targetWits) {
        // Without luck, 250 wits against 100 give 50 * 80 / 100 + 10 = 50.
        rate = (high - 2 * low) * 80 / low + 10;
    } else if (casterWits >= targetWits) {
        // Without luck, 150 against 100 give 50 * 10 / 100 + 1 = 6. A caster with fewer wits than
        // the target keeps 1.
        rate = (high - low) * 10 / low + 1;
    }
    // Works on whichever rate was found above, the fixed 90 and 100 included; only the early 0
    // bypasses it.
    return caster.OnGetCalculatedFloatBySkillID(ANNIHILATION_CONTINUOUS_ARTIFICE, skillId, rate, isSimulate);
}
