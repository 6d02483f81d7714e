// Passives that change the damage of normal attacks: those of the attacker, and those of its target.
#include "battle/passives/passive_rows.h"
#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/rounding.h"
#include "data/tables/jobs.h"

using EnumData::UnitResType;
using enum EnumData::spAction;

namespace {

float LessTotal(Asked q) { return std::max(0.f, LessPart(q)); }
float MinusTotal(Asked q) { return std::max(0.f, q.x - q.t()); }

int Points(Asked q, UnitResType type) { return q.hero().res()[type]; }
int Distance(Asked q) { return q.passive.unitData()->gridPos().ManhattanDistance(q.other->gridPos()); }
int PerStep(Asked q) { return q.passive.IntState("m_moveStepCnt") * (q.n + static_cast<int>(q.t())); }
int StepsLeft(Asked q, std::string_view counter) { return q.hero().move() - q.passive.IntState(counter); }

// A percentage of the target's maximum hit points.
int PartOfHitPoints(Asked q) {
    const std::int64_t most = q.other->userUnit().maxRes()[UnitResType::HP];
    return static_cast<int>(most * q.passive.spActionValue() / 100);
}
float NoMoreThanPart(Asked q) {
    const float most = static_cast<float>(q.hero().maxRes()[UnitResType::HP]) * q.t() / 100;
    return most > 0 ? std::min(q.x, most) : q.x;
}

// Half the lead in morale, in percent, up to the passive's value.
float ByMorale(Asked q, int high, int low) {
    const float lead = static_cast<float>(high - low) / static_cast<float>(low) * 0.5f * 100;
    return static_cast<float>(std::max(0, std::min(q.passive.spActionValue(), CeilToInt(lead))));
}

const PassiveRows damageOfAttacks{
    // Passives of the attacker.
    {DEF_IGNORE, {.result = PartOfHitPoints}},
    {ART_DEF_IGNORE, {.result = PartOfHitPoints}},
    {HORSE_ATK, {.value = PlusOwnPart}},
    {PHYSICAL_ATK_UP, {.value = PlusPart, .foretellsAll = true}},
    {ANNIHILATION_PHYSICAL_ATK_UP, {.value = PlusOwnPart}},
    {MAJESTIC,
     {.versus =
          [](Asked q) { return (ByMorale(q, q.hero().mor(), q.other->userUnit().mor()) / 100 + 1) * q.x; }}},
    {MP_ATK,
     {.versus =
          [](Asked q) {
              const auto mp = static_cast<float>(Points(q, UnitResType::MP));
              const bool isHalved = TheBattle().isThousandBattleMode();
              return q.x +
                     (isHalved ? std::nearbyint(mp * ClientConst::thousandBattleMpAttackMultiplier) : mp);
          }}},
    {COMMAND_PHYSIC_ATK_ASS, {.value = More}},
    {CONTINUOUS_ATK_UP, {.value = More}},
    {FIRM_PROMISE, {.value = [](Asked q) { return (q.v() * 0.01f + 1) * q.x; }}},
    {STRENGTHEN_GREATSHOT_ATK, {.value = More}},
    {ANNIHILATION_ATTACK_PHYSICAL_DAMAGE, {.value = Plus}},
    {ANNIHILATION_ATTACK_MELEE_DAMAGE, {.value = Plus}},
    {ANNIHILATION_ATTACK_PROJECTILE_DAMAGE, {.value = Plus}},
    {ANNIHILATION_ATTACK_HORSE_DAMAGE, {.value = Plus}},
    {ATTACK_PHYSICAL_DAMAGE, {.value = Plus}},
    {DEATHBLOW, {.value = [](Asked q) { return (q.v() / 100 + 1) * q.x; }}},
    {MELEE_DMG_UP_RUNE, {.value = Where<Fences, PlusTotal>, .foretellsAll = true}},
    {PROJECTILE_DMG_UP_RUNE, {.value = Where<Shoots, PlusTotal>, .foretellsAll = true}},
    {MIN_DAMAGE_UP, {.value = [](Asked q) { return std::max(q.v(), q.x); }}},
    {FIGHT_HARD_ATK,
     {.value =
          [](Asked q) {
              const auto hits = static_cast<float>(q.passive.IntState("m_hitCount"));
              return q.x + q.v() * hits / -100 * q.x;
          }}},
    // MAIN_ATK_UP answers what is added to the first of two blows, and taken from the second.
    {MAIN_ATK_UP, {.value = [](Asked q) { return q.x * 0.01f * q.v(); }}},
    // Passives that go by the distance between attacker and target.
    {NEAR_ATK_UP,
     {.versus =
          [](Asked q) {
              const int loss = q.passive.spActionValue() * (Distance(q) - 1);
              return std::max(0.f, q.x - static_cast<float>(loss) * 0.01f);
          }}},
    {APPROACH_SHOT,
     {.versus =
          [](Asked q) {
              const auto nearness = static_cast<float>(std::max(5 - Distance(q), 0));
              return (std::min(nearness * 0.05f, 0.2f) + 1) * q.x;
          }}},
    {HARD_ATK,
     {.versus =
          [](Asked q) {
              const auto distance = static_cast<float>(Distance(q));
              return (std::min(distance * q.t(nullptr) * 0.01f, 0.3f) + 1) * q.x;
          }}},
    // Passives that go by how far the attacker has come in this action, or could still go.
    {DASH_ATK, {.whole = PerStep}},
    // WHEELS_UP halves the damage of units that are struck in passing.
    {WHEELS_UP, {.value = [](Asked q) { return q.x * 0.5f; }, .whole = PerStep}},
    {AIM_SHOT,
     {.whole =
          [](Asked q) {
              return q.n + std::min(StepsLeft(q, "m_moveStepCnt") * static_cast<int>(q.t()), 40);
          }}},
    {REMAIN_MOVE_TO_POWER,  // changes the attack stat, not the damage
     {.whole =
          [](Asked q) {
              const int percent = std::max(StepsLeft(q, "m_moveStep"), 0) * static_cast<int>(q.t());
              return q.n + q.n * percent / 100;
          }}},
    // Passives that go by the points that the attacker has left. It pays a tenth of them.
    {DESPERATE_MEASURE,
     {.versus =
          [](Asked q) {
              const int hp = Points(q, UnitResType::HP);
              return hp < 10 ? q.x : q.x + std::nearbyint(static_cast<float>(hp) * q.v() * 0.01f);
          }}},
    {MP_ATK_PCT,
     {.versus =
          [](Asked q) { return q.x + static_cast<float>(Points(q, UnitResType::MP)) * q.t() * 0.01f; }}},
    // Passives that go by the target's state. The last two work for skills as well.
    {FINAL_BLOW,
     {.versus =
          [](Asked q) {
              return q.other->userUnit().GetResPercentage(UnitResType::HP) < 0.35f ? PlusTotal(q) : q.x;
          }}},
    {NO_NEED_FOR_WORDS,
     {.versus =
          [](Asked q) {
              return q.x + std::min(static_cast<float>(q.other->userUnit().inte()) * q.t() * 0.01f, 200.f);
          }}},
    {WEAKPOINT_ATK,
     {.versus =
          [](Asked q) {
              const bool isWeak = q.other->userUnit().HasConditions(q.passive.condition1);
              return isWeak ? q.x + q.v() * q.x * 0.01f : q.x;
          }}},
    {MATTERS_WORSE,
     {.versus =
          [](Asked q) {
              const auto conditions = static_cast<float>(q.other->GetDebuffConditionCount());
              return q.x + std::min(0.5f, q.v() * 0.01f * conditions) * q.x;
          }}},

    // Passives of the target.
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
    {PHYS_DMG_RED, {.value = MinusTotal}},
    {MELEE_DMG_RED_RUNE, {.versus = Where<IsFenced, MinusTotal>}},
    {PROJECTILE_DMG_RED_RUNE, {.versus = Where<IsShot, MinusTotal>}},
    {RANGE_DMG_RED_PCT, {.versus = Where<IsShot, LessPart>}},
    {AUTHORITY,
     {.versus =
          [](Asked q) { return (ByMorale(q, q.hero().mor(), q.other->userUnit().mor()) / -100 + 1) * q.x; }}},
    {CASTLE, {.versus = Where<IsShot, LessOwnPart>}},
    {ANNIHILATION_DEFENSE_PHYSICAL_DAMAGE, {.value = Plus}},
    {ANNIHILATION_DEFENSE_MELEE_DAMAGE, {.value = Plus}},
    {ANNIHILATION_DEFENSE_PROJECTILE_DAMAGE, {.value = Plus}},
    {ANNIHILATION_DEFENSE_HORSE_DAMAGE, {.value = Plus}},
    {MAX_DEF_PCT, {.value = NoMoreThanPart, .bySkill = Where<DoesDamage, NoMoreThanPart>}},
    {GUARD, {.value = [](Asked q) { return (100 - q.v()) * q.x / 100; }}},
    {CRI_DMG_RED_PCT, {.value = [](Asked q) { return (1 - q.v() / 100) * q.x; }}},
    {SPECIAL_ATK_DEF_PCT,  // the chance to avert a critical or a second blow
     {.value =
          [](Asked q) {
              const int drawn = RandomGenerater::Next(100, q.isSimulate);
              return static_cast<float>(drawn) < q.t(nullptr) ? 0 : q.x;
          }}},
    {VERMILIONBIRD_PINCER_IMMUNE, {.value = [](Asked q) { return q.x - q.v() * q.x * 0.01f; }}},
    {SUPPORT_ATK_ON_DEF_PER,
     {.value = [](Asked q) { return q.x + q.t(nullptr) * q.x * -0.01f; }, .foretellsAll = true}},
    {AGILE_OF_WILD, {.versus = [](Asked q) { return (1 - q.v() * 0.01f) * q.x; }}},
    {FACILITY,
     {.result =
          [](Asked q) {
              const JobType* const type = Rows<JobType>()[q.other->userUnit().jobType()];
              return type ? type->dmgToObj : 0;
          }}},
    {PHYS_DMG_RED_PCT_SONG, {.value = [](Asked q) { return std::max(0.f, LessOwnPart(q)); }}},

    // Weaknesses of the target: it takes more damage from everything, from attacks that support others, or
    // from any attack.
    {DMG_UP_ALL, {.value = PlusPart}},
    {SUPPORT_ATK_DMG_UP, {.value = PlusPart}},
    {WEAK_IN_PROJECTILE, {.value = PlusPart}},
};

// After a miss the unit's next blows are surer, and harder.
struct SpAction694 final : SpActionBase {
    void OnBlow(UnitData&, bool isHit) override {
        SetIntState(misses, isHit ? 0 : std::min(3, Misses() + 1));
    }
    float OnGetCalculatedFloat(float rate, bool isSimulate) override {
        const int total =
            isSimulate ? GetExpectedSpActionValue() : GetTotalSpActionValue(false, std::array{unitData()});
        return WithinLimits((static_cast<float>(total * Misses()) / 100 + 1) * rate);
    }
    float OnGetCalculatedAttackDamage(float damage, bool) override {
        return static_cast<float>(Misses() * 100) * damage / 100 + damage;
    }

private:
    static constexpr std::string_view misses = "m_missCount";
    int Misses() const { return IntState(misses); }
};

// A unit that was missed strikes back less hard, until the exchange is over and ResetIntState is called. In a
// chain of blows it takes three misses.
class SpAction617 final : public SpActionBase {
public:
    void ResetIntState() override { m_misses = 0, m_missed = {}; }
    void OnBlow(UnitData& target, bool isHit) override {
        if (!isHit && (++m_misses == 3 || !unitData()->Has(THREE_HIT_SPEARMANSHIP))) m_missed = &target;
    }
    float OnGetCalculatedFloatByUnitData(UnitData& attacker, float damage, bool) override {
        if (!m_missed || !m_missed->IsSameUnit(attacker)) return damage;
        return (1 - static_cast<float>(spActionValue()) * 0.01f) * damage;
    }

private:
    int m_misses = 0;
    engine::Ref<UnitData> m_missed;
};

const bool offeredDamages[] = {
    SpActionBase::Offer<SpAction694>(ToInt(CHANGE_TACTICS)),
    SpActionBase::Offer<SpAction617>(ToInt(SURPRISE_ATK)),
};

}  // namespace
