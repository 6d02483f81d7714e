/*
 * Makes the extra effects that an attacker's passives have on the unit struck, and the cures at
 * the start of a turn. GetSpActionAttackEffect finds the passive in a table, settles its chance
 * and calls the row's function, which returns a single effect or a group. Random stats and
 * conditions are drawn while the effects are made, so applying or reverting them uses the stored
 * result. The ruin effects undo themselves by applying the opposite change.
 */
#include "battle/effects/sp_action_attack.h"

#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_integer.h"
#include "battle/effects/skill_effect.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"
#include "data/condition_util.h"

using EnumData::Conditions;
using EnumData::spAction;
using EnumData::UnitResType;

// ---- Stats and levels

SPActionStatRuinAtk::SPActionStatRuinAtk(const UnitData& trigger, const UnitData& target)
    : EffectBase(trigger, target) {
    // One of the five stats is set to -1. _Apply adds this to the buff stat and _Revert subtracts
    // it, which gives the point back.
    int* const stats[] = {&m_stolenStat.str, &m_stolenStat.cha, &m_stolenStat.wis, &m_stolenStat.dex,
                          &m_stolenStat.luck};
    *stats[RandomGenerater::Next(5, false)] = -1;
}
void SPActionStatRuinAtk::_Apply() {
    UserUnit& hero = m_targetUnit->userUnit();
    hero.SetBuffStat(hero.buffStat() + m_stolenStat);
}
void SPActionStatRuinAtk::_Revert() {
    UserUnit& hero = m_targetUnit->userUnit();
    hero.SetBuffStat(hero.buffStat() - m_stolenStat);
}

// Serves both directions: _Apply passes the stored delta and _Revert its negative. Empty item
// slots are skipped.
void SPActionItemRuinAtk::ChangeLevels(int delta) const {
    const UserUnit& hero = m_targetUnit->userUnit();
    for (const UserUnit::ItemPointer& item : {hero.weaponItem(), hero.armorItem()})
        if (item) item->StealItemLev(delta);
}

// ---- Attacks

using Pointer = EffectBase::Pointer;

// The condition is a template argument so that each instance has the plain signature that the
// table's function pointers need.
template <Conditions condition>
static Pointer Give(AttackBase&, UnitData& trigger, UnitData& target) {
    return std::make_shared<EffectCondition>(trigger, target, condition);
}
// The draw function runs only when the effect is made, after the passive's chance has succeeded.
template <Conditions (*draw)()>
static Pointer GiveOne(AttackBase&, UnitData& trigger, UnitData& target) {
    return std::make_shared<EffectCondition>(trigger, target, draw());
}
static Pointer LowerTwoStats(AttackBase&, UnitData& trigger, UnitData& target) {
    const auto both = std::make_shared<EffectBase>(trigger, target);
    for (int i = 0; i < 2; ++i)  // both can be the same
        both->AddEffect(
            std::make_shared<EffectCondition>(trigger, target, ConditionUtil::GetRandStatDownCondition()));
    return both;
}
template <class Effect>
static Pointer Ruin(AttackBase&, UnitData& trigger, UnitData& target) {
    return std::make_shared<Effect>(trigger, target);
}

// A loss covers only what the target has above its maximum without the bonus. With a maximum of
// 100 and a flat bonus of 20, a unit at 90 loses 10, while one at 70 loses nothing. Passives that
// don't come from a treasure are skipped.
void TakeTreasurePoints(EffectBase& effect, AttackBase* attack, UnitData& trigger, UnitData& target) {
    const UserUnit& hero = target.userUnit();
    const auto loss = [&](UnitResType type, spAction amount, spAction percent) {
        const int current = hero.res()[type];
        int sum = 0;
        for (const spAction id : {amount, percent}) {
            const SpActionBase* const passive = target.Get(id);
            if (!passive || !passive->isFromTreasure()) continue;
            const int value = passive->spActionValue();
            const int bonus = id == amount ? value : RoundToInt(static_cast<float>(current * value) * 0.01f);
            sum += std::min(0, hero.maxRes()[type] - bonus - current);
        }
        return sum;
    };
    const int hp = loss(UnitResType::HP, spAction::ASS_HP, spAction::ASS_HP_PCT);
    const int mp = loss(UnitResType::MP, spAction::ASS_MP, spAction::ASS_MP_PCT);
    // Changes are negative or zero, and a zero adds no effect, so the group can stay empty.
    if (hp < 0)
        effect.AddEffect(std::make_shared<EffectHP>(attack, trigger, target, hp,
                                                    EffectHP::Kind{.isArtificeAttack = true}));
    if (mp < 0) effect.AddEffect(std::make_shared<EffectMP>(trigger, target, mp));
}
// The target's treasures no longer count, and it loses their points.
static Pointer RuinTreasures(AttackBase& attack, UnitData& trigger, UnitData& target) {
    const auto effect = std::make_shared<EffectBase>(trigger, target);
    // The loss is worked out from the target's passives as they are now; the condition that makes
    // the treasures stop counting is added after it.
    TakeTreasurePoints(*effect, &attack, trigger, target);
    effect->AddEffect(std::make_shared<EffectCondition>(trigger, target, Conditions::DRAGON_EYE_ID, 0,
                                                        EffectConditionOptions{.updatesSpActions = true}));
    return effect;
}

namespace {

// roll goes by the passive's own rate, rollTotal by that of all its entries together
enum class Chance { roll, rollTotal, always };
struct AttackEffect {
    spAction passive;
    Pointer (*effect)(AttackBase& attack, UnitData& trigger, UnitData& target);
    Chance chance = Chance::roll;
};

}  // namespace

// Links each passive to the function that makes its effect. Rows without a chance use roll. A new
// passive needs a row here, or GetSpActionAttackEffect returns null for it.
static constexpr AttackEffect attackEffects[] = {
    {spAction::RAND_DOWN_ATK, GiveOne<ConditionUtil::GetRandStatDownCondition>},
    {spAction::ATK_DOWN_ATK, Give<Conditions::ATK_DOWN>},
    {spAction::DEF_DOWN_ATK, Give<Conditions::DEF_DOWN>},
    {spAction::INT_DOWN_ATK, Give<Conditions::INT_DOWN>},
    {spAction::AGI_DOWN_ATK, Give<Conditions::AGI_DOWN>},
    {spAction::MOR_DOWN_ATK, Give<Conditions::MOR_DOWN>},
    {spAction::MOVE_DOWN_ATK, Give<Conditions::MOVE_DOWN>},
    {spAction::STAT_RUIN_ATK, Ruin<SPActionStatRuinAtk>},
    {spAction::STAT_OVER_ATK, LowerTwoStats},
    {spAction::STAT_ABNORMAL_ATK_RUNE, LowerTwoStats, Chance::rollTotal},
    {spAction::ITEM_RUIN_ATK, Ruin<SPActionItemRuinAtk>},
    {spAction::DEADLY_POISON_ATK, Give<Conditions::DEADLY_POISON_ID>},
    {spAction::BLEEDING_ATK, Give<Conditions::BLEEDING>},
    {spAction::CONFUSE_ATK, Give<Conditions::CONFUSE_ID>},
    {spAction::POISON_ATK, Give<Conditions::POISON_ID>},
    {spAction::NONE_ARTIFICE_ATK, Give<Conditions::NOART_ID>},
    {spAction::NONE_MOVE_ATK, Give<Conditions::NOMOVE_ID>},
    {spAction::TREASURE_RUIN_ATK, RuinTreasures},
    {spAction::RAND_CONDITION_ATK, GiveOne<ConditionUtil::GetRandAbnormalCondition>},
    {spAction::CONDITION_ABNORMAL_ATK_RUNE, GiveOne<ConditionUtil::GetRandAbnormalCondition>,
     Chance::rollTotal},
    {spAction::NO_ATK, Give<Conditions::NOATK_ID>},
    {spAction::NOT_USE_ITEM, Give<Conditions::NOITEM_ID>},
    {spAction::RETRIBUTION_CONDITION, GiveOne<ConditionUtil::GetRandAbnormalCondition>, Chance::always},
};

// Null means either that the passive has no row or that its draw failed, so callers have to expect
// it. Rows marked always skip both draws and ignore rateCorrection.
Pointer GetSpActionAttackEffect(const SpActionBase& passive, AttackBase& attack, UnitData& trigger,
                                UnitData& target, float rateCorrection) {
    for (const AttackEffect& each : attackEffects) {
        if (ToInt(each.passive) != passive.id()) continue;
        if (each.chance == Chance::roll && !passive.OnSuccessRateApplicable(rateCorrection)) return nullptr;
        if (each.chance == Chance::rollTotal) {
            // The draw runs from 0 to 99 and must stay below the corrected total. A total of 30
            // with a correction of 0.5 gives 15, so 0 to 14 succeed: a chance of 15%.
            const auto drawn = static_cast<float>(RandomGenerater::Next(100, false));
            UnitData* const marked = &target;
            if (drawn >=
                static_cast<float>(passive.GetTotalSpActionValue(false, {&marked, 1})) * rateCorrection)
                return nullptr;
        }
        return each.effect(attack, trigger, target);
    }
    return nullptr;
}

// ---- Cures

static void Cure(EffectBase& effect, UnitData& healer, UnitData& unit) {
    // The release is only added here, not yet applied, so the FREEZING check below still sees the
    // condition that it may end. The 0 passed to SkillEffectReturn is there because no skill is
    // behind it.
    effect.AddEffect(std::make_shared<EffectReleaseAllConditions>(healer, unit, false, true, 1));
    if (unit.HasConditions(Conditions::FREEZING))
        effect.AddEffect(std::make_shared<SkillEffectReturn>(healer, unit, 0));
}
Pointer GetTurnConditionHeal(UnitData& unit) {
    auto effect = std::make_shared<EffectBase>(unit, unit);
    Cure(*effect, unit, unit);
    return effect;
}
// The unit is the healer of each friend, and all cures share one group. Without friends around,
// the group is returned empty rather than null.
Pointer GetTurnRangeConditionHeal(UnitData& unit) {
    auto effect = std::make_shared<EffectBase>(unit, unit);
    for (UnitData* const each : UnitCommonFunc::FriendsAround(unit)) Cure(*effect, unit, *each);
    return effect;
}
