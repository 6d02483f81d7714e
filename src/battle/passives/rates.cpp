// Passives that change chances, in percent: that a blow lands, that a skill takes effect, that either comes
// twice, and that a blow is critical.
#include "battle/passives/passive_rows.h"
#include "battle/units/unit_data.h"
#include "core/client_const.h"
#include "data/permanent_data.h"
#include "data/tables/skills.h"

using EnumData::Conditions;
using EnumData::damageType;
using EnumData::SkillTypes;
using enum EnumData::spAction;

namespace {

float Raised(Asked q) { return std::clamp(q.x + q.x * q.v() * 0.01f, 0.f, 100.f); }
float Lowered(Asked q) { return std::clamp(q.x - q.x * q.v() * 0.01f, 0.f, 100.f); }
float LoweredToLimit(Asked q) { return std::max(LessOwnPart(q), leastRate); }
float Added(Asked q) { return std::clamp(q.v() + q.x, 0.f, 100.f); }
float RaisedWithinLimits(Asked q) { return WithinLimits((q.v() / 100 + 1) * q.x); }
float RaisedByTotal(Asked q) { return WithinLimits((q.t() / 100 + 1) * q.x); }
float LoweredByTotal(Asked q) { return WithinLimits(q.x + q.t() * q.x / -100); }

template <PassiveRow::Number formula>
float AgainstEnemies(Asked q) {
    return q.IsAgainstEnemies() ? formula(q) : q.x;
}
bool DoesDamage(Asked q, std::initializer_list<damageType> types) {
    const Skill* const skill = q.skill();
    return skill &&
           std::ranges::any_of(types, [=](damageType type) { return ToInt(type) == skill->damageType; });
}

// The rate rises by half of the lead that the passive's unit has in a general stat, up to the passive's
// value.
float ByLead(Asked q, int lead) {
    const float percent = std::min(std::max(static_cast<float>(lead) * 0.5f, 0.f), q.v());
    return q.x * (1 + percent * 0.01f);
}

const PassiveRows chances{
    {ART_IMMUNE, {.own = [](Asked q) { return q.hero().HasConditions(Conditions::CONFUSE_ID) ? 100 : 0; }}},
    {SURELY_ATK, {.own = Always<100>}},
    {PHYSICAL_SURELY, {.own = Always<100>}},
    {ARTIFICE_SURELY, {.own = Always<100>}},

    // Chances of a second blow or cast.
    {LEAD_ATK, {.own = Always<ClientConst::doubleAttackRate>}},
    {CHAIN_ATK, {.own = Always<ClientConst::doubleAttackRate>}},
    {CONTINUOUS_ATK, {.own = Always<ClientConst::doubleAttackRate>}},
    {ANNIHILATION_CHAIN_ATK, {.value = Added}},
    {CONTINUOUS_ARTIFICE,
     {.bySkill =
          [](Asked q) {
              using enum damageType;
              const bool recurs = DoesDamage(q, {NORMAL_DAMAGE, DRAGON_BIRD, PHYSICAL_DAMAGE, FIXED_DAMAGE});
              return recurs ? ClientConst::doubleSkillRate : q.x;
          }}},
    {ANNIHILATION_CONTINUOUS_ARTIFICE,
     {.bySkill =
          [](Asked q) {
              using enum damageType;
              return DoesDamage(q, {NORMAL_DAMAGE, DRAGON_BIRD, FIXED_DAMAGE}) ? Added(q) : q.x;
          }}},

    // Chances of a critical blow.
    {GREATSHOT_ATK, {.own = Always<100>}},
    {ANNIHILATION_GREATSHOT_ATK, {.value = Added}},

    // Chances that a blow lands.
    {ATK_HIT_ASS, {.value = [](Asked q) { return std::min(PlusOwnPart(q), 100.f); }}},
    {COMMAND_ATK_ACC_ASS, {.value = [](Asked q) { return std::min((q.v() / 100 + 1) * q.x, 100.f); }}},
    {BREAK_ATTACK, {.value = RaisedWithinLimits}},
    {ATK_DEF_RATE_DOWN, {.value = RaisedWithinLimits}},
    {SURPRISE_ATTACK,
     {.value =
          [](Asked q) {
              const auto steps = static_cast<float>(q.passive.IntState("m_moveStepCnt"));
              return WithinLimits((q.v() / 100 * steps + 1) * q.x);
          }}},
    {MELEE_ATK_DEF_RATE_DOWN_RUNE, {.value = Where<Fences, RaisedByTotal>, .foretellsAll = true}},
    {PROJECTILE_ATK_DEF_RATE_DOWN_RUNE, {.value = Where<Shoots, RaisedByTotal>, .foretellsAll = true}},
    {LONG_DISTANCE_ARCHERY,  // only for targets that the unit reaches by its longer range
     {.value = [](Asked q) { return std::min(LessOwnPart(q), 100.f); }}},
    {ANNIHILATION_HIT_PHYSICAL, {.value = Raised}},
    {HIGH_SPIRIT,  // also raises damage
     {.versus = [](Asked q) { return ByLead(q, q.hero().str() - q.other->userUnit().str()); }}},
    // Chances to avoid a blow.
    {ATK_DEF_ASS, {.value = LoweredToLimit}},
    {MELEE_DEF_RATE_UP_RUNE, {.versus = Where<IsFenced, LoweredByTotal>, .foretellsAll = true}},
    {PROJECTILE_DEF_RATE_UP_RUNE, {.versus = Where<IsShot, LoweredByTotal>, .foretellsAll = true}},
    {VERMILIONBIRD_RED_CATK, {.value = [](Asked q) { return std::max(0.f, q.x - q.v()); }}},
    {ATK_DEFENCT,  // grows with each hit that the unit takes; also raises its attack stat
     {.value =
          [](Asked q) {
              const int percent = q.passive.spActionValue() * q.passive.IntState("m_hitCount") + 30;
              return std::max(leastRate, (1 - static_cast<float>(std::clamp(percent, 0, 60)) * 0.01f) * q.x);
          }}},
    {ANNIHILATION_DODGE_PHYSICAL, {.value = Lowered}},

    // Chances that a skill takes effect.
    {ART_HIT_ASS, {.value = [](Asked q) { return std::min((q.v() + 100) * q.x / 100, 100.f); }}},
    {TEMPTATION_HIT_ASS,
     {.bySkill =
          [](Asked q) {
              return q.IsSkillOf({SkillTypes::HP_ABSORB}) ? std::min(q.x + q.v() * q.x * 0.01f, 100.f) : q.x;
          }}},
    {ART_DEF_RATE_DOWN, {.bySkill = AgainstEnemies<RaisedWithinLimits>}},
    {ART_DEF_RATE_DOWN_RUNE, {.bySkill = AgainstEnemies<RaisedByTotal>, .foretellsAll = true}},
    {ANNIHILATION_HIT_SKILL, {.value = Raised}},
    {INSCRUTABLE_STRATAGEM,  // also raises damage
     {.bySkillVersus =
          [](Asked q) {
              using enum SkillTypes;
              constexpr int everywhere = 13;
              if (!q.IsSkillOf({ATK_FIRE, ATK_WATER, ATK_GROUND, ATK_WIND})) return q.x;
              const auto* const area = Tables().expandPassiveSkills[q.skill()->targetArea];
              if (area && area->value == everywhere) return q.x;
              return ByLead(q, q.hero().wis() - q.other->userUnit().wis());
          }}},
    // Chances to avoid a skill.
    {ART_DEF_ASS,
     {.bySkill = AgainstEnemies<[](Asked q) { return std::max((100 - q.v()) * q.x / 100, 30.f); }>}},
    {ART_DEF_RATE_UP_RUNE,
     {.bySkill = AgainstEnemies<[](Asked q) { return std::clamp((100 - q.t()) * q.x / 100, 30.f, 100.f); }>,
      .foretellsAll = true}},
    {ART_DEFENSE,  // grows with each skill that has hit the unit
     {.bySkill =
          [](Asked q) {
              if (!q.skill()) return 0.f;
              if (!q.IsAgainstEnemies()) return std::min(100.f, q.x);
              const int percent = q.passive.spActionValue() * q.passive.IntState("m_skill_HitCount");
              const float loss = static_cast<float>(std::clamp(percent, 0, 100)) * 0.01f * q.x + 20;
              return std::clamp(q.x - loss, 0.f, 100.f);
          }}},
    {ANNIHILATION_DODGE_SKILL, {.bySkill = AgainstEnemies<Lowered>}},
    {NARROW_ESCAPE, {.bySkill = AgainstEnemies<[](Asked q) { return std::max(q.x * 0.5f, 30.f); }>}},

    // Chances of blows and skills alike.
    {ANNIHILATION_HIT_ALL, {.value = Raised, .bySkill = Raised}},
    {ALL_DEF_ASS, {.value = LoweredToLimit, .bySkill = AgainstEnemies<LoweredToLimit>}},
    {ANNIHILATION_DODGE_ALL,
     {.value = [](Asked q) { return std::max(Lowered(q), 30.f); }, .bySkill = AgainstEnemies<Lowered>}},
};

// The second blow in a row always hits, and no passive can avert it.
struct SpAction444 final : SpActionBase {
    float GetAttackSuccessRate(UnitData&, UnitData&, int attackIdx, AttackProcess&, float value) override {
        if (attackIdx != 1) return value;
        isAtWork = true;
        return 100;
    }
};
const bool comesBack = SpActionBase::Offer<SpAction444>(ToInt(REGAIN_STRENGTH_COME_BACK));

}  // namespace
