// What passives do to the damage of normal attacks: those of the attacker, and those of whom it strikes.
#include "battle/passives/passive_rows.h"
#include "battle/units/unit_data.h"
#include "core/rounding.h"
#include "core/scene_data_pipe.h"
#include "data/tables/skills.h"

using EnumData::UnitResType;
using enum EnumData::spAction;

namespace {

float LessTotal(Asked q) { return std::max(0.f, q.x - q.t() * q.x / 100); }
bool IsShot(Asked q) { return q.other->userUnit().isProjectile(); }

// A part of all the hit points that somebody can have.
int PartOfHitPoints(Asked q) {
    const std::int64_t most = q.other->userUnit().maxRes()[UnitResType::HP];
    return static_cast<int>(most * q.passive.spActionValue() / 100);
}
float NoMoreThanPart(Asked q) {
    const float most = static_cast<float>(q.hero().maxRes()[UnitResType::HP]) * q.t() / 100;
    return most > 0 ? std::min(q.x, most) : q.x;
}
bool DoesSkillDamage(Asked q) { return q.skill() && q.skill()->damageType != 0; }

// Half the lead in morale, in percent, up to the passive's value.
float ByMorale(Asked q, int high, int low) {
    const float lead = static_cast<float>(high - low) / static_cast<float>(low) * 0.5f * 100;
    return static_cast<float>(std::max(0, std::min(q.passive.spActionValue(), CeilToInt(lead))));
}

const PassiveRows damageOfAttacks{
    // Of the attacker.
    {DEF_IGNORE, {.result = PartOfHitPoints}},
    {ART_DEF_IGNORE, {.result = PartOfHitPoints}},
    {HORSE_ATK, {.value = [](Asked q) { return q.v() * q.x / 100 + q.x; }}},
    {PHYSICAL_ATK_UP, {.value = [](Asked q) { return q.t() * q.x / 100 + q.x; }}},
    {ANNIHILATION_PHYSICAL_ATK_UP, {.value = [](Asked q) { return q.v() * q.x / 100 + q.x; }}},
    {MAJESTIC,
     {.versus =
          [](Asked q) { return (ByMorale(q, q.hero().mor(), q.other->userUnit().mor()) / 100 + 1) * q.x; }}},
    {MP_ATK,
     {.versus =
          [](Asked q) {
              const auto mp = static_cast<float>(q.hero().res()[UnitResType::MP]);
              const bool isHalved =
                  SceneDataPipe::instance().battleMode() == EnumData::BattleMode::ThousandBattle;
              return q.x + (isHalved ? std::nearbyint(mp * 0.5f) : mp);
          }}},
    {COMMAND_PHYSIC_ATK_ASS, {.value = More}},
    {CONTINUOUS_ATK_UP, {.value = More}},
    {FIRM_PROMISE, {.value = [](Asked q) { return (q.v() * 0.01f + 1) * q.x; }}},
    {DASH_ATK,
     {.whole =
          [](Asked q) {
              const int percent = q.n + static_cast<int>(q.t());
              return q.passive.IntState("m_moveStepCnt") * percent;
          }}},
    {STRENGTHEN_GREATSHOT_ATK, {.value = More}},
    {ANNIHILATION_ATTACK_PHYSICAL_DAMAGE, {.value = Plus}},
    {ANNIHILATION_ATTACK_MELEE_DAMAGE, {.value = Plus}},
    {ANNIHILATION_ATTACK_PROJECTILE_DAMAGE, {.value = Plus}},
    {ANNIHILATION_ATTACK_HORSE_DAMAGE, {.value = Plus}},
    {ATTACK_PHYSICAL_DAMAGE, {.value = Plus}},
    {DEATHBLOW, {.value = [](Asked q) { return (q.v() / 100 + 1) * q.x; }}},
    {FIGHT_HARD_ATK,
     {.value =
          [](Asked q) {
              const auto hits = static_cast<float>(q.passive.IntState("m_hitCount"));
              return q.x + q.v() * hits / -100 * q.x;
          }}},

    // Of whom it strikes.
    {DEF_STAT_CONVERT,
     {.result =
          [](Asked q) {
              const UserUnit& hero = q.other->userUnit();
              return RoundToInt(static_cast<float>((hero.inte() + hero.def()) * q.passive.spActionValue()) /
                                100);
          }}},
    {PHYS_DMG_RED_PCT, {.value = LessTotal}},
    {DRAGON_GRACE, {.value = LessTotal}},
    {DRAGON_BLESSING, {.value = LessTotal}},
    {PHYS_DMG_RED, {.value = [](Asked q) { return std::max(0.f, q.x - q.t()); }}},
    {RANGE_DMG_RED_PCT, {.versus = Where<IsShot, [](Asked q) { return q.x - q.t() * q.x / 100; }>}},
    {AUTHORITY,
     {.versus =
          [](Asked q) { return (ByMorale(q, q.hero().mor(), q.other->userUnit().mor()) / -100 + 1) * q.x; }}},
    {CASTLE, {.versus = Where<IsShot, [](Asked q) { return q.x + q.v() * q.x / -100; }>}},
    {ANNIHILATION_DEFENSE_PHYSICAL_DAMAGE, {.value = Plus}},
    {ANNIHILATION_DEFENSE_MELEE_DAMAGE, {.value = Plus}},
    {ANNIHILATION_DEFENSE_PROJECTILE_DAMAGE, {.value = Plus}},
    {ANNIHILATION_DEFENSE_HORSE_DAMAGE, {.value = Plus}},
    {MAX_DEF_PCT, {.value = NoMoreThanPart, .bySkill = Where<DoesSkillDamage, NoMoreThanPart>}},
    {GUARD, {.value = [](Asked q) { return (100 - q.v()) * q.x / 100; }}},
    {PHYS_DMG_RED_PCT_SONG, {.value = [](Asked q) { return std::max(0.f, q.x + q.v() * q.x / -100); }}},
};

}  // namespace
