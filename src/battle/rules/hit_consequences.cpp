/*
 * Adds the side effects of blows and skills to an attack's results, and finally carries those
 * results out. Survive, HealByProtection and BreakPreparation just queue effects; points and
 * conditions change when ApplyResults runs. The first two subtract the planned damage from the
 * unit's present hit points, so they belong after the damage has been recorded and before it is
 * applied, or it would count twice.
 */
#include "battle/rules/hit_consequences.h"

#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_exp.h"
#include "battle/effects/effect_integer.h"
#include "battle/effects/effect_use_item.h"
#include "battle/units/unit_data.h"
#include "data/condition_util.h"
#include "data/kinds.h"

using EnumData::Conditions;
using enum EnumData::spAction;

static int HpAfter(const AttackBase& attack, UnitData& unit) {
    return unit.userUnit().res()[EnumData::UnitResType::HP] - attack.GetTargetDamage(unit);
}

static std::vector<EffectBase::Pointer>& AddOwnEffects(AttackBase& attack, const UnitData& attacker,
                                                       UnitData& unit) {
    // The unit is both trigger and target of this result. For the attacker the effects go to the
    // trigger's list, which ApplyResults works through before the target's.
    ResultPerUnit& own = attack.AddResultPerUnit(unit, unit, false);
    return &unit == &attacker ? own.triggerEffects : own.targetEffects;
}

std::shared_ptr<SpActionBase> UnitCommonFunc::Survive(AttackBase& attack, const UnitData& attacker,
                                                      UnitData& unit) {
    // When both passives can apply, NARROW_ESCAPE is the one returned, and so the one whose use
    // the caller counts.
    SpActionBase *const escapes = unit.Get(NARROW_ESCAPE), *const fights = unit.Get(NORIVAL_HISTORY);
    SpActionBase* const saves = escapes && escapes->canApply() ? escapes
                                : fights && fights->canApply() ? fights
                                                               : nullptr;
    if (!saves || HpAfter(attack, unit) > 0) return nullptr;
    auto& effects = AddOwnEffects(attack, attacker, unit);
    effects.push_back(std::make_shared<EffectHP>(nullptr, unit, unit, fights ? 100 : 1,
                                                 EffectHP::Kind{.isSurvivalHP = true}));
    if (escapes) effects.push_back(std::make_shared<EffectCondition>(unit, unit, Conditions::NARROW_ESCAPE));
    // The caller gets shared ownership of the passive, which must itself be held by a shared
    // pointer for this to work.
    return saves->shared_from_this();
}

void UnitCommonFunc::HealByProtection(AttackBase& attack, const UnitData& attacker, UnitData& unit) {
    const auto& protection = unit.userUnit().FindUnitCondition(Conditions::WHITETIGER_PROTECTION);
    // At 50 points, 49 damage leaves 1 and heals, while 50 leaves 0 and doesn't.
    if (!protection || attack.GetTargetDamage(unit) < 1 || HpAfter(attack, unit) < 1) return;
    const int heal = ConditionUtil::GetStackConditionValue(protection->conditionId, protection->StackCount());
    auto& effects = AddOwnEffects(attack, attacker, unit);
    effects.push_back(std::make_shared<EffectHP>(nullptr, unit, unit, heal,
                                                 EffectHP::Kind{.damageType = EffectHP::DamageType::heal}));
    effects.push_back(
        std::make_shared<EffectOneConditionRelease>(unit, unit, Conditions::WHITETIGER_PROTECTION));
}

void UnitCommonFunc::BreakPreparation(UnitData& by, UnitData& target,
                                      std::vector<EffectBase::Pointer>& effects) {
    if (target.HasConditions(Conditions::WALL_OF_FLAME_ID)) return;
    // The two conditions are checked separately, so a target with both gets two releases and two
    // confusions.
    for (const Conditions readiness : {Conditions::BIRD_PUSH_READY_ID, Conditions::BIRD_PULL_READY_ID}) {
        if (!target.HasConditions(readiness)) continue;
        effects.push_back(std::make_shared<EffectOneConditionRelease>(by, target, readiness));
        effects.push_back(std::make_shared<EffectCondition>(by, target, Conditions::CONFUSE_ID));
    }
}

float UnitCommonFunc::GetMultiTargetSuccessRateCorrection(const UnitData& attacker, bool isBaseTarget) {
    return !isBaseTarget && attacker.userUnit().jobType() == Ids::catapult ? 0.3f : 1;
}

// Lessons are learnt last: a unit learns more from a blow that kills, and what keeps a target alive is among
// the results, too.
void UnitCommonFunc::ApplyResults(AttackBase& attack, UnitData& attacker) {
    // These plain pointers stay valid because the results own the effects, so no effect may be
    // removed from them before the last loop.
    std::vector<EffectBase*> lessons;
    for (auto& [unit, reached] : attack.resultPerUnit)
        for (ResultPerUnit& result : reached.listResultPerUnit) {
            UnitData& target = result.targetUnitData;
            // Taken before any effect of this result, so that lastHitter changes just for the
            // result in which the target dies and not for later ones against a dead unit.
            const bool wasAlive = target.isAlive();
            for (const EffectBase::Pointer& effect : result.triggerEffects)
                if (dynamic_cast<const EffectUnitExp*>(effect.get()))
                    lessons.push_back(effect.get());
                else
                    effect->Apply();
            for (const EffectBase::Pointer& effect : result.targetEffects) effect->Apply();
            // This comes after the target's effects so that it sees the points they leave. The
            // cast is unchecked: autoUseitemEffect must hold an EffectAutoUseItem.
            if (result.autoUseitemEffect)
                static_cast<EffectAutoUseItem&>(*result.autoUseitemEffect).CacheHpMp();
            if (wasAlive && target.isDead()) target.lastHitter = &attacker;
        }
    for (EffectBase* const lesson : lessons) lesson->Apply();
}
