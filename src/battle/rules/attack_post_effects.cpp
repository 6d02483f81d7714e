// Side effects of a blow. The steps stand in the order in which they draw.
#include "battle/effects/effect_charge_atk.h"
#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/sp_action_attack.h"
#include "battle/passives/chain_attack.h"
#include "battle/rules/attack_process.h"
#include "battle/rules/hit_consequences.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"

using EnumData::AttackType;
using EnumData::Conditions;
using EnumData::UnitResType;
using UnitCommonFunc::LandedBlow;
using enum EnumData::spAction;
using spAction = EnumData::spAction;

namespace {

// Stands for "no tile". Effects receive it as it is when a unit has nowhere to go, so test against
// it before using a position as a tile.
constexpr IntVector2 nowhere{-1, -1};

// Rounds instead of cutting off: 52 damage at 0.3 gives 15.6, so 16.
int ShareOf(int damage, float part) { return RoundToInt(static_cast<float>(damage) * part); }

// Works out the side effects of one blow and lives for that one call. The base holds references to
// the units and the result, so the copy made here still writes into the caller's result. Being a
// private base, it lets the steps use attacker, target and rawDamage as their own names. Most
// shares are taken from rawDamage, the damage before shields and sharing.
class PostEffects : LandedBlow {
public:
    explicit PostEffects(const LandedBlow& blow) : LandedBlow(blow) {}

    void Generate() {
        PayMagic();
        Drain();
        AddConditions();
        Steal();
        ThrowBack();
        Spread();
        Drive();
        ApplyTo(target, VERMILIONBIRD_FIREATTACK);
        Apply(attacker, VERMILIONBIRD_DAGGER);
        if (isBaseTarget)
            for (const spAction id : {FIRE_ATTACK, FIRE_CUT}) Apply(attacker, id);
        UnitCommonFunc::BreakPreparation(attacker, target, result.targetEffects);
        // Not done through Apply, because this passive needs the type of the attack as its value
        // where Apply passes 0.
        if (SpActionBase* const passive = attacker.Get(ATK16_ATK))
            passive->OnApplyPostEffect(result, &attack, static_cast<float>(ToInt(attackType)));
        Revenge();
        // The HP effect of the blow reads this postfix when it is built, so clear it only after
        // the damage effects have been generated.
        target.RemoveAppliedPassiveEffectPostfix();
    }

private:
    // GetSpActionAttackEffect may answer null when no effect comes about. Dropping it here spares
    // the callers a check.
    static void Add(std::vector<EffectBase::Pointer>& effects, EffectBase::Pointer effect) {
        if (effect) effects.push_back(std::move(effect));
    }
    // Takes the damage as a positive number and negates it, so a negative argument would turn into
    // a gain.
    void Hurt(std::vector<EffectBase::Pointer>& effects, UnitData& by, UnitData& unit, int damage) {
        effects.push_back(std::make_shared<EffectHP>(&attack, by, unit, -damage));
    }
    void Heal(std::vector<EffectBase::Pointer>& effects, UnitData& unit, int amount, bool isDrain) {
        const EffectHP::Kind kind{.damageType = EffectHP::DamageType::heal, .isHPDrain = isDrain};
        effects.push_back(std::make_shared<EffectHP>(&attack, attacker, unit, amount, kind));
    }
    void Apply(UnitData& unit, spAction id) {
        if (SpActionBase* const passive = unit.Get(id)) passive->OnApplyPostEffect(result, &attack, 0);
    }
    // Applies all passives of that id that took part in this blow, not only the one that Get finds.
    void ApplyTo(UnitData& unit, spAction id) {
        for (const auto& passive : unit.GetAppliedPassives(id))
            passive->OnApplyPostEffect(result, &attack, 0);
    }
    // The order of the last two units gives the direction: draining passives pass target and
    // attacker, reflecting ones attacker and target. Does nothing if the unit lacks the passive.
    void Calculate(UnitData& unit, spAction id, UnitData& from, UnitData& to) {
        if (SpActionBase* const passive = unit.Get(id))
            passive->OnCalculateBy2Unit2Value(from, to, attack, rawDamage, false);
    }
    // The answer is dropped on purpose, since the call itself is what matters. Both uses stand
    // right before an ApplyTo with the same id, and must stay there.
    void Mark(UnitData& unit, spAction id) {
        UnitData* const targets[] = {&target};
        if (SpActionBase* const passive = unit.Get(id)) passive->OnGetCalculatedBoolResult(false, targets);
    }

    void PayMagic() {
        const int mp = attacker.userUnit().res()[UnitResType::MP];
        if (mp < 1) return;
        const auto pay = [&](int percent) {
            // A percentage of the current MP, cut off but at least 1: at 10 percent, 45 MP costs 4
            // and 5 MP costs 1.
            const int cost = std::max(1, mp * percent / 100);
            result.triggerEffects.push_back(std::make_shared<EffectMP>(attacker, attacker, -cost));
        };
        // MP_ATK sets its own percentage and wins over MP_ATK_PCT, so the two costs never add up.
        if (const SpActionBase* const passive = attacker.Get(MP_ATK)) {
            pay(passive->spActionValue());
        } else if (attacker.Has(MP_ATK_PCT)) {
            pay(10);
        }
    }

    void Drain() {
        Calculate(attacker, BLOODSUCK_ATK, target, attacker);
        // Works on the first attack of a counter only, so a counter of several attacks drains once
        // by this passive.
        if (attack.attackIdx == 0 && attackType == AttackType::recounterAttack)
            Calculate(attacker, COUNTER_ATTACK_SURELY, target, attacker);
        Calculate(attacker, BLOODSUCK_ATK_RUNE, target, attacker);
        if (const auto& drains = attacker.userUnit().FindUnitCondition(Conditions::HPDRAIN_ID)) {
            // Heals at least 1, even when the share rounds to 0.
            const int heal = std::max(1, ShareOf(rawDamage, drains->GetConditionPowerOfTriggerSkill()));
            ResultPerUnit& own = attack.AddResultPerUnit(attacker, attacker, 100, false);
            Heal(own.triggerEffects, attacker, heal, true);
        }
        if (isBaseTarget) Calculate(attacker, MASSACRE, target, attacker);
        const SpActionBase* const charged = target.Get(DRAGON_CHARGE);
        // The same condition that made the blow a hit without damage now turns it into healing for
        // the target: 200 raw damage at a value of 30 heals 60.
        if (charged && attacker.HasConditions(Conditions::ELECTRIC_SHOCK_ID))
            Heal(result.targetEffects, target,
                 ShareOf(rawDamage, static_cast<float>(charged->spActionValue()) / 100), false);
    }

    float conditionRate() const {
        return UnitCommonFunc::GetMultiTargetSuccessRateCorrection(attacker, isBaseTarget);
    }
    void AddConditions() {
        const auto add = [&](std::initializer_list<spAction> ids, float rate) {
            for (const spAction id : ids)
                if (const SpActionBase* const passive = attacker.Get(id))
                    Add(result.targetEffects,
                        GetSpActionAttackEffect(*passive, attack, attacker, target, rate));
        };
        // The rate is corrected for attacks on several targets. The two rune lists below pass 1
        // instead and so escape that correction. Lists with the same rate stay apart because
        // joining them would change the order of the draws.
        const float rate = conditionRate();
        add({RAND_DOWN_ATK, ATK_DOWN_ATK, DEF_DOWN_ATK, INT_DOWN_ATK, AGI_DOWN_ATK, MOR_DOWN_ATK,
             MOVE_DOWN_ATK, STAT_RUIN_ATK, STAT_OVER_ATK},
            rate);
        add({STAT_ABNORMAL_ATK_RUNE}, 1);
        add({ITEM_RUIN_ATK, DEADLY_POISON_ATK, BLEEDING_ATK, CONFUSE_ATK, POISON_ATK, NONE_ARTIFICE_ATK,
             NONE_MOVE_ATK, TREASURE_RUIN_ATK},
            rate);
        Mark(attacker, ELECTRIC_SHOCK_PER);
        ApplyTo(target, ELECTRIC_SHOCK_PER);
        add({RAND_CONDITION_ATK}, rate);
        add({CONDITION_ABNORMAL_ATK_RUNE}, 1);
        add({NO_ATK, NOT_USE_ITEM}, rate);

        ApplyTo(target, DEBUF_DMG_ON_ATK);
        ApplyTo(target, ABSORB_DMG_ON_ATK);
        Mark(target, DEBUF_ON_DEF);
        ApplyTo(target, DEBUF_ON_DEF);
        Apply(attacker, BLINDNESS_ON_ATK);
        Apply(attacker, BURNS_ON_ATK);
    }

    void Steal() {
        const SpActionBase* const thief = attacker.Get(COIN_STEAL);
        if (!thief || target.Has(COIN_STEAL_DEF)) return;
        // The loot is capped by the raw damage: a value of 100 on a blow of 40 takes 40 silver.
        if (const int silver = std::min(thief->spActionValue(), rawDamage); silver > 0)
            result.targetEffects.push_back(std::make_shared<EffectCoin>(attacker, target, silver));
    }

    void ThrowBack() {
        Calculate(target, PHYSICAL_REFLECTION, attacker, target);
        if (attackType == AttackType::supportAttack)
            Calculate(target, SUPPORT_ATK_REFLECTION, attacker, target);
        Calculate(target, MELEE_DMG_REFLECTION_RUNE, attacker, target);
        Calculate(target, PROJECTILE_DMG_REFLECTION_RUNE, attacker, target);
        const int hp = attacker.userUnit().res()[UnitResType::HP];
        // From 10 HP up, a tenth is at least 1, so this never adds an empty effect: 95 HP costs
        // the attacker 9.
        if (attacker.Has(DESPERATE_MEASURE) && hp >= 10)
            Hurt(result.triggerEffects, target, attacker, hp / 10);
    }

    // The attack spreads to units around the target.
    void Spread() {
        if (!isBaseTarget) return;
        Calculate(attacker, MESOCYCLONE_DMG_ON_ATK, attacker, target);
        Calculate(attacker, METASTASIS_ATK, attacker, target);
        // Waits for the last attack, so that a series scatters the neighbours once.
        SpActionBase* const breaks = isLast ? attacker.Get(BREAK_FORMATION_ATTACK) : nullptr;
        if (!breaks) return;
        const IntVector2 centre = target.gridPos();
        std::vector<UnitData*> units;
        for (const IntVector2 gridPos :
             UnitMetaData::GetEffectAreaGrid(breaks->OnGetStaticValue(), centre, centre)) {
            UnitData* const unit =
                gridPos == centre ? nullptr : UnitCommonFunc::GetUnitDataByGridPos(gridPos);
            // Takes the units on the target's own side and leaves out facilities. The target
            // itself was already dropped as the centre.
            if (unit && !UnitCommonFunc::IsHostile(unit->unitSide(), target.unitSide()) &&
                !unit->Has(FACILITY))
                units.push_back(unit);
        }
        // The damage depends on how many units were caught, so they must all be gathered before
        // the first effect is made.
        const int damage = breaks->OnGetCalculatedInt(static_cast<int>(units.size()), false);
        for (UnitData* const unit : units) {
            // Doubles the distance from the centre: with the centre at (5,5), a unit at (6,5) goes
            // to (7,5). If it can't stand there it keeps its tile but takes the same damage.
            const IntVector2 outward = unit->gridPos() + (unit->gridPos() - centre);
            const IntVector2 to = unit->CanMoveOn(outward) ? outward : unit->gridPos();
            ResultPerUnit& own = attack.AddResultPerUnit(*unit, *unit, 100, false);
            own.targetEffects.push_back(
                std::make_shared<EffectChargeAtk>(&attack, *unit, *unit, to, -damage, false));
        }
    }

    // ---- Units pulled closer, pushed away or stepping back. A unit that can't be moved is hurt instead.

    struct Drift {
        // Pull, Push and Withdraw fill this one after another and add to the same damage. The tile
        // may stay nowhere although isPulled or isMoved is set, as happens with a facility.
        IntVector2 to = nowhere;
        int damage = 0;
        bool isPulled = false, isMoved = false;
    };

    void Pull(Drift& drift) const {
        if (!attacker.Has(RAKE_ATTACK)) return;
        const auto line = UnitMetaData::GetDirectionalGrids(2, target.gridPos(), attacker.gridPos(), true);
        // The size is tested before line[1] is read, so keep this order. Before the last attack of
        // a series the pull always turns into damage.
        if (!isLast || target.Has(IMPREGNABLE_FORTRESS) || line.size() < 2 || !target.CanMoveOn(line[1])) {
            drift.damage = ShareOf(rawDamage, 0.3f);
            return;
        }
        if (!target.Has(FACILITY)) drift.to = line[1];
        drift.isPulled = true;
    }

    bool IsPushed(Drift& drift, int wave) const {
        const bool charges = attacker.Has(CHARGE_ATK) || attacker.Has(BRILLIANT_FEAT);
        // A series pushes with its last attack, unless the attacker has BRILLIANT_FEAT.
        // FIRE_REVENGE holds against a wave alone, but not if the attacker also charges.
        if ((!isLast && !attacker.Has(BRILLIANT_FEAT)) ||
            (wave >= 1 && target.Has(FIRE_REVENGE) && !charges) || target.Has(IMPREGNABLE_FORTRESS))
            return false;
        const auto line = UnitMetaData::GetDirectionalGrids(2, attacker.gridPos(), target.gridPos(), false);
        if (line.size() < 2) return false;
        if (drift.isPulled) {  // the target is pulled and pushed at once
            // The two moves cancel out, so the target keeps its tile. It still counts as moved and
            // takes no damage for a failed push.
            drift.to = target.gridPos();
            return true;
        }
        if (!target.CanMoveOn(line[1])) return false;
        // A facility has no tile to go to, yet the push counts as done, which spares it the
        // collision damage.
        if (!target.Has(FACILITY)) drift.to = line[1];
        return true;
    }
    void Push(Drift& drift, int wave) {
        SpActionBase* const feat = attacker.Get(BRILLIANT_FEAT);
        if (wave <= 0 && !attacker.Has(CHARGE_ATK) && !feat) return;
        drift.isMoved = IsPushed(drift, wave);
        if (drift.isMoved) return;
        // The causes add up: a raw damage of 100 with a charge and a wave of 20 gives 30 + 20 =
        // 50, on top of what a failed pull left. A negative wave adds nothing.
        if (attacker.Has(CHARGE_ATK)) drift.damage += ShareOf(rawDamage, 0.3f);
        if (feat) drift.damage += feat->OnGetCalculatedResult(target);
        drift.damage += std::max(wave, 0);
    }

    // The tile where an attacker lands that steps back; nowhere when it can't.
    IntVector2 StepBack(int range) const {
        const auto line =
            UnitMetaData::GetDirectionalGrids(range + 1, target.gridPos(), attacker.gridPos(), false);
        // Reading line[range] takes range + 1 tiles, hence the longer line: a range of 2 needs
        // three. Without BRILLIANT_FEAT a shorter or blocked line means no step back at all.
        if (!attacker.Has(BRILLIANT_FEAT))
            return static_cast<int>(line.size()) > range && attacker.CanMoveOn(line)
                       ? line[static_cast<std::size_t>(range)]
                       : nowhere;
        if (line.size() < 2) return nowhere;
        if (attacker.CanMoveOn(line)) return line.back();
        const auto reachable = attacker.GetMovableGrid();
        // When the straight way is blocked, the reachable tile nearest to its end is taken, the
        // first one on a tie.
        const auto nearest = std::ranges::min_element(
            reachable, {}, [&](IntVector2 gridPos) { return gridPos.ManhattanDistance(line.back()); });
        return nearest == reachable.end() ? nowhere : *nearest;
    }
    void Withdraw(Drift& drift) {
        const bool hasFeat = attacker.Has(BRILLIANT_FEAT), retreats = attacker.Has(RETREAT_ATK);
        if (!hasFeat && !retreats) return;
        const auto* const chain = attacker.Get<SpAction585>();
        // An attacker with attacks left in its chain stays in place, unless the push has moved the
        // target and no next one would be found. This reads isMoved and the new tile, so Push must
        // have run before.
        const bool isDone = !chain || chain->remainAttackCnt < 1 ||
                            (drift.isMoved && !SpAction585::HasNextTurnTargetUnit(
                                                  attacker, target, target.gridPos(), drift.to));
        const IntVector2 to = !attacker.IsNoMoveUnit() && isLast && isDone
                                  ? StepBack(hasFeat ? attacker.userUnit().move() : 2)
                                  : nowhere;
        // A retreat that can't take place hurts the target instead, also when it is merely too
        // early in a series. Together with BRILLIANT_FEAT the damage comes even if the attacker
        // does step back.
        if (retreats && (hasFeat || to == nowhere)) drift.damage += ShareOf(rawDamage, 0.2f);
        result.triggerEffects.push_back(
            std::make_shared<EffectChargeAtk>(&attack, attacker, attacker, to, 0, false));
    }

    // The target hands a part of the collision damage back. Answers what is left of it.
    int Impute(int damage, int wave) {
        ResultPerUnit& own = attack.AddResultPerUnit(target, attacker, false);
        const bool burns = wave >= 1 && target.Has(FIRE_REVENGE), stands = target.Has(IMPREGNABLE_FORTRESS);
        if (!burns && !stands) return damage;
        const float most = 0.2f * static_cast<float>(target.userUnit().atk());
        const int fixed = burns ? wave : 0;
        // FIRE_REVENGE returns the wave whole; IMPREGNABLE_FORTRESS returns the rest up to a fifth
        // of the target's attack. With both, damage 50, wave 20 and attack 100, that is 20 + 20 =
        // 40 back and 10 left.
        const float rest = stands ? std::min(static_cast<float>(std::max(0, damage - fixed)), most) : 0;
        const int back = TruncToInt(static_cast<float>(fixed) + rest);
        own.targetEffects.push_back(
            std::make_shared<EffectHPByImpute>(attack, target, attacker, -back, false));
        return std::max(0, damage - back);
    }

    int Shout() {
        // Counted once per action: on the first attack, not on counters or support, and within a
        // chain just on the main target.
        if (attackType == AttackType::recounterAttack || attackType == AttackType::supportAttack ||
            attack.attackIdx != 0)
            return 0;
        SpActionBase* const shout = attacker.Get(RUNE_WHITETIGER_SHOUT);
        const auto* const chain = attacker.Get<SpAction585>();
        if (!shout || (chain && !chain->isMainTargetAttack)) return 0;
        const int damage = shout->OnGetCalculatedResult(target);
        shout->OnApplyPostEffect(result, &attack, 0);
        return damage;
    }

    void Drive() {
        if (std::ranges::none_of(
                std::initializer_list<spAction>{RAKE_ATTACK, CHARGE_ATK, WAVE_DMG_0N_ATK, RETREAT_ATK,
                                                BRILLIANT_FEAT, RUNE_WHITETIGER_SHOUT},
                [&](spAction id) { return attacker.Has(id); }))
            return;
        Drift drift;
        SpActionBase* const waves = attacker.Get(WAVE_DMG_0N_ATK);
        const int wave = waves ? waves->OnGetCalculatedResult(target) : 0;
        // Keep this order: Push reads whether the target was pulled, and Withdraw reads whether
        // and where it was pushed.
        Pull(drift);
        Push(drift, wave);
        Withdraw(drift);
        // The cap for facilities comes before the shout is added, so the shout isn't held down to
        // 1. Nor is it lessened by Impute.
        int damage = target.Has(FACILITY) ? std::min(drift.damage, 1) : drift.damage;
        const bool isImmune = target.Has(MOVING_ATTACK_IMMUNE);
        // A target that gave way has no collision to hand back.
        if (!drift.isMoved && !isImmune) damage = Impute(damage, wave);
        const int shout = Shout();
        // An immune target escapes the move and the collision damage, but a shout still hurts it
        // as a plain loss of HP.
        if (!isImmune) {
            result.targetEffects.push_back(std::make_shared<EffectChargeAtk>(
                &attack, target, target, drift.to, -(damage + shout), false));
        } else if (shout >= 1) {
            Hurt(result.targetEffects, attacker, target, shout);
        }
    }

    // ---- Reactions of the target

    void Revenge() {
        // HP above the damage of this attack means that the target survives. What follows this
        // block is for a target that falls.
        if (target.userUnit().res()[UnitResType::HP] > attack.GetTargetDamage(target)) {
            if (attacker.HasConditions(Conditions::ELECTRIC_SHOCK_ID)) Apply(target, RECHARGE);
            return;
        }
        // A squared distance of 2 takes in the eight tiles around: a diagonal neighbour gives 1 +
        // 1 = 2, two tiles straight give 4. Farther attackers get no revenge.
        if (!isLast || (attacker.gridPos() - target.gridPos()).SqrMagnitude() > 2) return;
        Calculate(target, RETRIBUTION, attacker, target);
        // The roles are swapped, so the falling target is the one that inflicts the condition.
        if (const SpActionBase* const passive = target.Get(RETRIBUTION_CONDITION))
            Add(result.targetEffects,
                GetSpActionAttackEffect(*passive, attack, target, attacker, conditionRate()));
    }
};

}  // namespace

void UnitCommonFunc::GenerateAttackDamagePostEffect(const LandedBlow& blow) {
    // The raw damage decides, so a blow that the shields absorbed whole still has its side
    // effects.
    if (blow.rawDamage < 1 || (blow.isAddEffectGrids && blow.attacker.Has(WHEELS_UP))) return;
    PostEffects(blow).Generate();
}
