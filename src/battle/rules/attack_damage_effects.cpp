// The damage of a blow is divided here between the target, its shields and those who take a part of it.
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_exp.h"
#include "battle/effects/effect_integer.h"
#include "battle/rules/attack_process.h"
#include "battle/rules/experience.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/battle/scene_data_pipe.h"
#include "player/my_user_data.h"
#include "player/user_info.h"

using EnumData::Conditions;
using EnumData::UnitResType;
using UnitCommonFunc::LandedBlow;
using enum EnumData::spAction;

// Magic points and silver can take damage before the hit points do.
static int Shield(const LandedBlow& blow, int damage) {
    const UnitData& target = blow.target;
    // Amounts come in positive and are negated here. A zero amount adds no effect.
    const auto pay = [&]<class Effect>(std::type_identity<Effect>, int amount) {
        if (amount > 0)
            blow.result.targetEffects.push_back(
                std::make_shared<Effect>(blow.attacker, blow.target, -amount));
    };
    const int mp = target.userUnit().res()[UnitResType::MP];
    int burnt = 0;
    if (SpActionBase* const burns = mp > 0 ? blow.attacker.Get(DESTROY_MP_ATK) : nullptr) {
        burns->OnApplyPostEffect(blow.result, nullptr, 0);
        burnt = burns->OnGetStaticValue();
    }
    // The burning of magic points above happens even when no damage is left to shield.
    if (damage <= 0) return damage;
    // What the attacker burns counts first: with 30 MP and 30 burnt, none of the shields below
    // work.
    const bool isShielded = mp - burnt >= 1;
    if (isShielded && target.Has(HIGH_MP_DEF)) {
        // This shield costs the target its whole MP and stops the blow whatever its size.
        pay(std::type_identity<EffectMP>(), mp);
        return 0;
    }
    const auto payWithMagic = [&] {
        const int part = std::min(mp, damage);
        pay(std::type_identity<EffectMP>(), part);
        damage -= part;
    };
    if (isShielded && target.Has(MP_DEF)) payWithMagic();
    if (damage >= 1 && isShielded && target.Has(COIN_DEF)) {
        // Both devices of a match must come to the same, and each knows only its own player's silver.
        const int part =
            TheBattle().isMultiplayMode() ? blow.rawDamage : std::min(Mine().info->silver(), blow.rawDamage);
        pay(std::type_identity<EffectCoin>(), part);
        // Silver never brings the damage below 1. With 50 raw and 50 current damage, 30 silver
        // leaves 20, while 80 silver pays 50 and leaves 1, which the caller then drops for a
        // COIN_DEF target.
        damage = std::max(damage - part, 1);
    }
    if (damage >= 1 && isShielded && blow.attacker.Has(DRAGON_BLESSING)) payWithMagic();
    return damage;
}

// The escort is a unit beside the target that has sworn to take its blows.
static UnitData* Escort(const UnitData& target) {
    const auto& oath = target.userUnit().FindUnitCondition(Conditions::ESCORT_ID);
    if (!oath) return nullptr;
    const auto around =
        UnitCommonFunc::Get9UnitOnZOC(target, true, UnitCommonFunc::GetUnitGroup(target.unitSide()));
    // The oath names one unit, so another neighbour of the same side doesn't count. If the sworn
    // unit is not among those around, the target takes the blow itself.
    const auto found =
        std::ranges::find_if(around, [&](const UnitData* unit) { return oath->triggerUnit.get() == unit; });
    return found == around.end() ? nullptr : *found;
}

void UnitCommonFunc::GenerateAttackDamageEffect(const LandedBlow& blow) {
    UnitData &attacker = blow.attacker, &target = blow.target;
    auto& effects = blow.result.targetEffects;
    const EffectHP::Kind kind{.isCritical = blow.result.isCriticalOccured(),
                              .effectPostfix = std::string(target.GetAppliedPassiveEffectPostfix())};
    if (blow.rawDamage > 0 && target.Has(DRAGON_CHARGE) &&
        attacker.HasConditions(Conditions::ELECTRIC_SHOCK_ID)) {
        // The blow ends here without an HP loss. The healing that goes with this pair of passive
        // and condition is added by Drain among the post effects.
        effects.push_back(std::make_shared<EffectNoDamageHit>(attacker, target, kind));
        return;
    }

    int damage = blow.rawDamage;
    for (const Conditions wall : {Conditions::WALL_OF_FLAME_ID, Conditions::WALL_OF_FLAME_RUNE_ID})
        if (target.HasConditions(wall)) {
            // Each wall that stands is released, so a target with both loses one of each to the
            // same blow. The damage left is 1, not 0, and still goes through the steps below.
            effects.push_back(std::make_shared<EffectOneConditionRelease>(attacker, target, wall, 1));
            damage = 1;
        }
    // Passives that let others take a part of the damage, if they take part at all this time.
    UnitData* const targets[] = {&target};
    const auto hasApplied = [&](EnumData::spAction id) { return !target.GetAppliedPassives(id).empty(); };
    const auto share = [&](EnumData::spAction id) {
        if (SpActionBase* const passive = target.Get(id))
            damage = passive->OnGetCalculatedIntBy2Unit2Value(attacker, target, blow.attack, damage,
                                                              blow.rawDamage, false);
    };
    const auto shareIfItWorks = [&](EnumData::spAction id) {
        SpActionBase* const passive = target.Get(id);
        // The order matters: the passive is asked first, and the list of applied passives is read
        // after that call. Both must agree before the damage changes.
        if (passive && passive->OnGetCalculatedBoolResult(false, targets) && hasApplied(id)) share(id);
    };
    // Each step works on what the one before left. IMPUTE_DAMAGE comes before the shields, so they
    // pay for less; DAMAGE_SHARE and BOND see what the shields let through.
    shareIfItWorks(IMPUTE_DAMAGE);
    damage = Shield(blow, damage);
    shareIfItWorks(DAMAGE_SHARE);
    share(BOND);
    // A blow absorbed whole shows no HP effect and skips the escort and the reactions. Zero damage
    // for another reason goes on and adds an HP effect of 0.
    if (damage <= 0 && (hasApplied(IMPUTE_DAMAGE) || target.Has(MP_DEF) || target.Has(HIGH_MP_DEF) ||
                        attacker.Has(DRAGON_BLESSING)))
        return;
    if (damage <= 1 && target.Has(COIN_DEF)) return;

    if (UnitData* const escort = Escort(target)) {
        ResultPerUnit& result = blow.attack.AddResultPerUnit(attacker, *escort, 100, false);
        // The escort gets a result entry of its own, with the damage left after the target's
        // shields and sharing.
        result.targetEffects.push_back(std::make_shared<EffectHP>(&blow.attack, attacker, *escort, -damage));
        // The lambda holds a reference to the entry, so the entry must stay where it is for as
        // long as the effect may call it.
        result.targetEffects.push_back(
            std::make_shared<EffectArmorExp>(*escort, [&result] { return CaculateArmorExp(result); }));
        // The target still gets its HP effect below, with 0, and the reactions still run.
        damage = 0;
    }
    const auto react = [&](UnitData& unit, EnumData::spAction id) {
        if (SpActionBase* const passive = unit.Get(id)) passive->OnApplyPostEffect(blow.result, nullptr, 0);
    };
    if (hasApplied(GUARD_WEAKNESS)) react(target, GUARD_WEAKNESS);
    react(attacker, MOKERY_ATK);
    if (blow.isBaseTarget) {
        react(attacker, DISTURB_ATK);
        // This passive is given the raw damage, so shields and escorts don't lessen what it works
        // with.
        if (SpActionBase* const passive = attacker.Get(OVERGROWTH))
            passive->OnCalculateBy2Unit2Value(attacker, target, blow.attack, blow.rawDamage, false);
    }
    effects.push_back(std::make_shared<EffectHP>(&blow.attack, attacker, target, -damage, kind));
}
