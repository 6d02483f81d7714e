// Passives that change the damage of skills, and what skills heal.
#include "battle/passives/passive_rows.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/tech_effects.h"
#include "battle/units/unit_data.h"
#include "core/rounding.h"
#include "data/tables/skills.h"

using enum EnumData::SkillTypes;
using enum EnumData::spAction;
using EnumData::Skills;
using EnumData::UnitResType;

namespace {

// The table damageOfSkills ties passives to small calculations that change the damage or healing
// of a skill. A calculation gets the question q, with the amount reached so far in q.x or q.n and
// the passive's strength in q.t() or q.v(), and answers the new amount. The tests at the top tell
// kinds of skills apart, and Where joins such a test to a calculation. The field of a row
// (bySkill, bySkillVersus, whole, value) decides where the calculation is plugged in. The
// functions and lambdas here keep no state of their own, so an answer depends on q and on the
// units and tables it leads to.
bool IsAttack(Asked q) { return SkillUtil::IsAttackSkill(q.skillId); }
// The tests build on each other: IsHarmful asks this one, and this one asks IsAttack. A kind of
// skill added to a narrow test therefore also reaches the rows that use the wider ones.
bool IsAttackOrRiddle(Asked q) { return IsAttack(q) || q.IsSkillOf({RIDDLE}); }
bool IsHarmful(Asked q) { return IsAttackOrRiddle(q) || q.IsSkillOf({ENVOY}); }
bool IsElemental(Asked q) { return SkillUtil::IsElementalSkill(q.skillId); }
// An effectArea of 0 doesn't count as an area. ENVOY skills are left out even when they have one.
bool IsAreaDamage(Asked q) { return DoesDamage(q) && q.skill()->effectArea != 0 && !q.IsSkillOf({ENVOY}); }
// FIRE6 is matched by its id, so it counts as fire whatever type its row gives.
bool IsFire(Asked q) { return q.IsSkillOf({ATK_FIRE}) || q.skillId == ToInt(Skills::FIRE6); }
// Unlike IsHarmful, this doesn't ask for RIDDLE, and it leaves the question of envoys to
// SkillUtil.
bool IsAttackOrEnvoy(Asked q) { return IsAttack(q) || SkillUtil::IsEnvoySkill(q.skillId); }
// Measured by the skill's own power, not by the damage reached so far. The callers turn it into
// percent: with q.t() 20 and a skillPower of 150 this is 3000, and times 0.01 it makes 30 points.
float TotalOfPower(Asked q) { return q.t() * static_cast<float>(q.skill()->skillPower); }
float LessByPower(Asked q) { return q.x + TotalOfPower(q) * -0.01f; }

// The damage that is thrown back at the caster.
float ThrownBack(Asked q) {
    // Skills of these types throw nothing back; a type that isn't listed goes on to the
    // calculation below.
    if (q.IsSkillOf({STAT_UP, DEF_UP, AGI_UP, MOR_UP, CONFUSE, HP_HEAL, MP_HEAL, CONDITION_HEAL, RE_ACTION,
                     WEATHER_CHANGE, ENVOY, POWER_UP, MOVE_UP, HP_CONDITION_HEAL}))
        return 0;
    // The share is rounded to a whole number before the tech effect sees it, and halves go to the
    // even neighbour in the default rounding mode: 25 percent of 90 is 22.5 and becomes 22.
    const float part = std::nearbyint(q.t() * q.x / 100);
    return std::floor(TechEffectJudgment::GetValue_2501011(*q.passive.unitData(), part));
}

// Takes a percentage of the amount reached so far: with q.t() 20, 150 becomes 120. The order in
// which such passives apply matters when flat changes come in between.
float LessTotalOfSkill(Asked q) { return q.x + q.t() / -100 * q.x; }

// A specialist's skills do more damage (bySkill), and also succeed more often (bySkillVersus).
template <bool (*isIt)(Asked)>
PassiveRow Specialist() {
    // The same test and calculation go into both fields, so the two bonuses can't drift apart.
    return {.bySkill = Where<isIt, MoreTotal>, .bySkillVersus = Where<isIt, MoreTotal>};
}

// A row names just the fields it uses; the others keep their defaults.
const PassiveRows damageOfSkills{
    // Passives of the caster.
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
    {ATK_ART_DMG_UP_RUNE,
     {.bySkill = Where<IsHarmful, [](Asked q) { return q.x + TotalOfPower(q) * 0.01f; }>}},
    {FIRE6_ATK_UP,
     {.bySkill =
          [](Asked q) { return q.skillId == ToInt(Skills::FIRE6) ? (q.t() * 0.01f + 1) * q.x : q.x; }}},
    // Passives of casters who are better at some kinds of skills.
    {CONTINUOUS_DISTURB_ASS, {.bySkill = Where<IsSkillOf<POISON, NONE_MOVE>, MoreTotal>}},
    {WIND_ASS_SPECIAL, {.bySkill = Where<IsSkillOf<ATK_WIND>, MoreTotal>}},
    {FIRE_ASS_SPECIAL, {.bySkill = Where<IsSkillOf<ATK_FIRE>, MoreTotal>}},
    {WATER_ASS_SPECIALIZE, {.bySkill = Where<IsSkillOf<ATK_WATER>, MoreTotal>}},
    {GO_GETTER, {.bySkill = Where<IsHarmful, MoreTotal>}},
    // Passives of casters who are better at some kinds of skills, but never cast them twice.
    {FIRE_ASS_NOT_CONTINUOUS_ART, {.bySkill = Where<IsSkillOf<ATK_FIRE>, MoreTotal>}},
    {WIND_ASS_NOT_CONTINUOUS_ART, {.bySkill = Where<IsSkillOf<ATK_WIND>, MoreTotal>}},
    {WATER_ASS_NOT_CONTINUOUS_ART, {.bySkill = Where<IsSkillOf<ATK_WATER>, MoreTotal>}},
    {DISTURB_ASS_NOT_CONTINUOUS_ART, {.bySkill = Where<IsSkillOf<POISON, NONE_MOVE>, MoreTotal>}},
    {ART_POWER_ASS_NOT_CONTINUOUS_ART, {.bySkill = Where<IsHarmful, MoreTotal>}},
    {FIRE_ART_SPECIALIZE, Specialist<IsFire>()},
    {WIND_ART_SPECIALIZE, Specialist<IsSkillOf<ATK_WIND>>()},
    {WATER_ART_SPECIALIZE, Specialist<IsSkillOf<ATK_WATER>>()},
    {TURN_HEAL_TO_ATK,  // goes by the hit points that the caster has left; it pays a tenth of them
     {.whole =
          [](Asked q) {
              // These are the current hit points, not the maximum, so the bonus shrinks as the
              // caster is wounded.
              const int hp = q.hero().res()[UnitResType::HP];
              // Below 10 hit points the amount stays as it is. Otherwise 800 hit points with q.v()
              // 50 add 400; just the addition is rounded, since q.n is kept as it was.
              return hp < 10 ? q.n : q.n + RoundToInt(static_cast<float>(hp) * q.v() * 0.01f);
          }}},
    {VERMILIONBIRD_FLY_POWER,  // goes by the target's maximum hit points, shared out among all hits
     {.bySkillVersus =
          [](Asked q) {
              // A wounded target takes as much extra damage as a healthy one, because its current
              // hit points aren't asked for.
              const auto most = static_cast<float>(q.other->userUnit().maxRes()[UnitResType::HP]);
              // BIRD_FIRE_MOMENT is split by its number of hits; for other skills the divisor is 1
              // and the full share is added.
              const int hits = q.skillId == ToInt(Skills::BIRD_FIRE_MOMENT)
                                   ? SkillUtil::GetSkillIterAtkCount(q.skillId)
                                   : 1;
              // The lower limit of 1 applies to the damage before the share is added. With q.x 0,
              // a maximum of 3000, q.v() 10 and 3 hits, the answer is 1 + 100 = 101.
              return std::max(1.f, q.x) + most * q.v() * 0.01f / static_cast<float>(hits);
          }}},
    {SUPPLY_ART_UP_RUNE, {.bySkill = Where<IsSkillOf<HP_HEAL, MP_HEAL, HP_CONDITION_HEAL>, PlusTotal>}},
    {SUPPLY_ASS, {.bySkill = Where<IsSkillOf<HP_HEAL, MP_HEAL, HP_CONDITION_HEAL>, MoreTotal>}},

    // Passives of the target.
    {ART_DMG_RED_PCT, {.bySkill = Where<IsAttack, LessTotalOfSkill>}},
    {ART_DMG_RED, {.bySkill = Where<IsAttack, [](Asked q) { return q.x - q.t(); }>}},
    {ART_DMG_RED_ON_DEF2, {.bySkill = Where<DoesDamage, LessByPower>}},
    {ART_DMG_RED_ON_DEF2_RUNE, {.bySkill = Where<DoesDamage, LessByPower>}},
    {ART_DMG_DECREASE_PCT, {.bySkill = Where<IsAttackOrEnvoy, LessTotalOfSkill>}},
    {PLAY_IT_BY_EAR,
     {.value =
          [](Asked q) {
              // Exactly half of the hit points still counts as strong.
              const bool isStrong = q.hero().GetResPercentage(UnitResType::HP) >= 0.5f;
              // With q.t() 30, a strong unit takes 140 instead of 200. This row has no test of the
              // skill's kind.
              return isStrong ? (1 - q.t() * 0.01f) * q.x : q.x;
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
    {ART_DMG_RED_PCT_SONG, {.bySkill = Where<IsAttack, LessOwnPart>}},

    // Weaknesses of the target, which takes more damage.
    {WEAK_IN_SKILLS, {.value = PlusPart}},
    {WEAK_IN_DISTURB, {.bySkill = Where<IsSkillOf<POISON, NONE_MOVE>, PlusPart>}},
    {WEAK_IN_ELEMENTAL, {.bySkill = Where<IsElemental, PlusPart>}},

    {ART_REFLECTION, {.bySkill = ThrownBack}},
    {ART_DMG_REFLECTION_RUNE, {.bySkill = ThrownBack}},
};

}  // namespace
