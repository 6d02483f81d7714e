// What passives do to the damage of skills, and to what they heal.
#include "battle/passives/passive_rows.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/tech_effects.h"
#include "battle/units/unit_data.h"
#include "core/rounding.h"
#include "data/tables/skills.h"

using enum EnumData::SkillTypes;
using enum EnumData::spAction;

namespace {

bool IsAttack(Asked q) { return SkillUtil::IsAttackSkill(q.skillId); }
bool IsAttackOrRiddle(Asked q) { return IsAttack(q) || q.IsSkillOf({RIDDLE}); }
bool IsHarmful(Asked q) { return IsAttackOrRiddle(q) || q.IsSkillOf({ENVOY}); }
bool IsElemental(Asked q) { return SkillUtil::IsElementalSkill(q.skillId); }
bool IsAreaDamage(Asked q) {
    const Skill* const skill = q.skill();
    return skill && skill->damageType != 0 && skill->effectArea != 0 && !q.IsSkillOf({ENVOY});
}

float LessTotalOfSkill(Asked q) { return q.x + q.t() / -100 * q.x; }

const PassiveRows damageOfSkills{
    // Of the caster.
    {FIRE_ASS, {.bySkill = Where<IsSkillOf<ATK_FIRE>, MoreTotal>}},
    {WIND_ASS, {.bySkill = Where<IsSkillOf<ATK_WIND>, MoreTotal>}},
    {WATER_ASS, {.bySkill = Where<IsSkillOf<ATK_WATER>, MoreTotal>}},
    {GROUND_ASS, {.bySkill = Where<IsSkillOf<ATK_GROUND>, MoreTotal>}},
    {DISTURB_ASS, {.bySkill = Where<IsSkillOf<POISON, NONE_MOVE>, MoreTotal>}},
    {ELEMENT_ASS, {.bySkill = Where<IsElemental, MoreTotal>}},
    {ART_POWER_ASS, {.bySkill = Where<IsHarmful, MoreTotal>}},
    {TEMPTATION_DAMAGE_ASS,
     {.bySkill = Where<IsSkillOf<HP_ABSORB>, [](Asked q) { return (q.v() + 100) / 100 * q.x; }>}},
    {ANNIHILATION_ART_POWER_ASS, {.bySkill = Where<IsHarmful, More>}},
    {ANNIHILATION_ATTACK_SKILL_DAMAGE, {.bySkill = Where<IsHarmful, Plus>}},
    {ANNIHILATION_ATTACK_NORMAL_SKILL_DAMAGE, {.bySkill = Where<IsAttackOrRiddle, Plus>}},
    {ANNIHILATION_ATTACK_ENVOY_SKILL_DAMAGE, {.bySkill = Where<IsSkillOf<ENVOY>, Plus>}},
    {ATTACK_SKILL_DAMAGE, {.bySkill = Where<IsHarmful, Plus>}},
    {SUPPLY_ASS, {.bySkill = Where<IsSkillOf<HP_HEAL, MP_HEAL, HP_CONDITION_HEAL>, MoreTotal>}},

    // Of its target.
    {ART_DMG_RED_PCT, {.bySkill = Where<IsAttack, [](Asked q) { return q.x - q.t() / 100 * q.x; }>}},
    {ART_DMG_RED, {.bySkill = Where<IsAttack, [](Asked q) { return q.x - q.t(); }>}},
    {ART_DMG_RED_ON_DEF2,
     {.bySkill =
          [](Asked q) {
              const Skill* const skill = q.skill();
              if (!skill || skill->damageType == 0) return q.x;
              return q.x + q.t() * static_cast<float>(skill->skillPower) * -0.01f;
          }}},
    {FIRE_DMG_RED_PCT, {.bySkill = Where<IsSkillOf<ATK_FIRE>, LessTotalOfSkill>}},
    {WIND_DMG_RED_PCT, {.bySkill = Where<IsSkillOf<ATK_WIND>, LessTotalOfSkill>}},
    {WATER_DMG_RED_PCT, {.bySkill = Where<IsSkillOf<ATK_WATER>, LessTotalOfSkill>}},
    {EARTH_DMG_RED_PCT, {.bySkill = Where<IsSkillOf<ATK_GROUND>, LessTotalOfSkill>}},
    {MULTI_ART_DMG_DOWN_PCT,
     {.bySkill = Where<IsAreaDamage, [](Asked q) { return (q.v() * -0.01f + 1) * q.x; }>}},
    {ANNIHILATION_DEFENSE_SKILL_DAMAGE, {.bySkill = Where<IsHarmful, Plus>}},
    {ANNIHILATION_DEFENSE_NORMAL_SKILL_DAMAGE, {.bySkill = Where<IsAttackOrRiddle, Plus>}},
    {ANNIHILATION_DEFENSE_ENVOY_SKILL_DAMAGE, {.bySkill = Where<IsSkillOf<ENVOY>, Plus>}},
    {ART_DMG_RED_PCT_SONG, {.bySkill = Where<IsAttack, [](Asked q) { return q.x + q.v() * q.x / -100; }>}},

    // What comes back to the caster.
    {ART_REFLECTION,
     {.bySkill =
          [](Asked q) {
              if (q.IsSkillOf({STAT_UP, DEF_UP, AGI_UP, MOR_UP, CONFUSE, HP_HEAL, MP_HEAL, CONDITION_HEAL,
                               RE_ACTION, WEATHER_CHANGE, ENVOY, POWER_UP, MOVE_UP, HP_CONDITION_HEAL}))
                  return 0.f;
              const float part = std::nearbyint(q.t() * q.x / 100);
              return std::floor(TechEffectJudgment::GetValue_2501011(*q.passive.unitData(), part));
          }}},
};

}  // namespace
