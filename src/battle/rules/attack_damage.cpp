/*
 * Works out the damage of one physical blow. GetRawAttackDamage starts from the two units' stats
 * and sends a running value through classes, passives, the kind of attack, chance, luck, late
 * passives and conditions. The steps mix factors with sums, and some set the value to zero, so
 * their order is part of the rules. Two passives, FACILITY and DEF_IGNORE, leave that path early
 * with results of their own. Simulated blows take the same path, with isSimulate handed on to
 * passives and random draws.
 */
#include "battle/rules/attack_result.h"
#include "battle/rules/attack_rules.h"
#include "battle/rules/game_mode.h"
#include "battle/rules/passive_chain.h"
#include "battle/rules/sides.h"
#include "battle/rules/tech_effects.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/client_const.h"
#include "data/condition_util.h"
#include "data/kinds.h"
#include "data/permanent_data.h"
#include "data/tables/jobs.h"

using EnumData::AttackType;
using EnumData::Conditions;
using UnitCommonFunc::Blow;
using enum EnumData::spAction;

namespace {

// A stat's value on the tile where the unit stands.
int OnTile(const UnitData& unit, int stat) {
    // The tile's value is a percentage: a stat of 200 on a tile of 110 becomes 220.
    return RoundToInt(static_cast<float>(unit.GetTileJobDefenese() * stat) / 100);
}
// Takes a passive's percentage off a stat: 200 with a value of 25 leaves 150. Without the passive
// the stat stays whole, so callers can pass the result of Get directly.
int Without(int stat, const SpActionBase* passive) {
    if (!passive) return stat;
    return RoundToInt(static_cast<float>(stat) * (1 - static_cast<float>(passive->spActionValue()) / 100));
}

// Returns the damage before any class or passive that works on damage: a part from the level, plus
// the weighted lead of attack over defence. Passives that change the stats themselves are settled
// here.
float BaseDamage(const Blow& blow) {
    const UnitData &attacker = blow.attacker, &defender = blow.defender;
    const UserUnit& hero = attacker.userUnit();
    // The conversion takes the better of the two stats, so it can never weaken the attacker.
    int atk = attacker.Has(ATK_STAT_CONVERT) ? std::max(hero.inte(), hero.atk()) : hero.atk();
    // Only a normal attack, or a recounter in a fight that one began, goes through
    // REMAIN_MOVE_TO_POWER.
    if (blow.type == AttackType::normalAttack ||
        (blow.type == AttackType::recounterAttack && blow.startType == AttackType::normalAttack))
        atk = attacker.OnGetCalculatedInt(REMAIN_MOVE_TO_POWER, atk, blow.isSimulate);
    // The converted value replaces the defence; the reductions below then apply to it as well.
    SpActionBase* const converted = defender.Get(DEF_STAT_CONVERT);
    int def = converted ? converted->OnGetCalculatedResult(blow.defender) : defender.userUnit().def();
    def = Without(def, attacker.Get(DESTRUCTION_ATK));
    // Blows count from 0, so 1 is the second. Its reduction works on what the first has left: 200
    // less 25 percent is 150, and less 20 percent of that is 120.
    if (blow.attackCount == 1) def = Without(def, attacker.Get(DOUBLE_SWORDSMANSHIP));

    // The research into a weapon is in its bearer's attack already, and counts once more in each blow.
    const int power =
        TechEffectJudgment::GetIncreasedAtkAsTech(attacker.uid(), *hero.job(), OnTile(attacker, atk));
    // pRawDmg is in ten-thousandths, so 5000 weighs one half. A hero of level 20 with power 300
    // against 200 does 50 + 100 * 0.5 = 100. Against 420 the sum would be -10, and the lower bound
    // makes it 1.
    const float weight = static_cast<float>(CurrentGameModeRule().pRawDmg) / 10000;
    return std::max(1.0f, static_cast<float>(hero.level() + 30) +
                              static_cast<float>(power - OnTile(defender, def)) * weight);
}

// The damage changes with the attacker's class and the defender's.
void ApplyClasses(const Blow& blow, PassiveChain& damage) {
    const UserUnit &attacker = blow.attacker.userUnit(), &defender = blow.defender.userUnit();
    const auto take = [&damage](int percent) {
        damage.value = damage.value * static_cast<float>(percent) / 100;
    };
    // Catapults have a column of their own in the defender's job; other projectiles share one, and
    // melee attackers skip this factor.
    if (attacker.isProjectile())
        take(attacker.isCatapult() ? defender.job()->catapultFold : defender.job()->projectileFold);
    if (!blow.attacker.Has(JOB_RELATION_IGNORE)) take(UnitCommonFunc::GetJobRelation(attacker, defender));
    // HORSE_ATK_IGNORE on the defender shuts out both the passive and the research against
    // cavalry, not just one of them.
    if (Util::IsJobTypeGroup(defender.jobType(), EnumData::JobTypeGroup::Cavalry) &&
        !blow.defender.Has(HORSE_ATK_IGNORE)) {
        damage.Attacker({HORSE_ATK});
        damage.value = TechEffectJudgment::GetValue_2500028(blow.attacker, damage.value);
    }
}

// Applies the passives that come before the kind of attack is weighed. Each call works on the
// value left by the one before, so moving a line changes results wherever sums and percentages
// meet.
void ApplyPassives(const Blow& blow, PassiveChain& damage) {
    const UnitData &attacker = blow.attacker, &defender = blow.defender;
    damage.Attacker({PHYSICAL_ATK_UP});
    damage.AttackersDamage({CHANGE_TACTICS});
    damage.AttackerVersus({APPROACH_SHOT, MAJESTIC});
    damage.Attacker({ANNIHILATION_PHYSICAL_ATK_UP});
    damage.AttackersDamage({WATERWAR_ASS});

    damage.Defender({PHYS_DMG_RED_PCT});
    // The tenth comes off only while a side hostile to the defender has its turn: 200 becomes 180.
    // In the defender's own turn, as when it is struck by a counterattack, nothing changes.
    if (defender.Has(GO_GETTER) &&
        UnitCommonFunc::IsHostile(defender.unitSide(), runningBattle.currentTurnOwner))
        damage.value -= 0.1f * damage.value;
    damage.Defender({DRAGON_GRACE, DRAGON_BLESSING, DMG_UP_ALL});
    if (blow.type == AttackType::supportAttack) damage.Defender({SUPPORT_ATK_DMG_UP});
    damage.Defender({WEAK_IN_PROJECTILE, PHYS_DMG_RED});
    damage.DefenderVersus(
        {MELEE_DMG_RED_RUNE, RANGE_DMG_RED_PCT, PROJECTILE_DMG_RED_RUNE, AUTHORITY, CASTLE});

    // These passives get the attacker itself as the unit to calculate with, not the defender,
    // which is why they do not go through AttackerVersus.
    const auto ofItself = [&](EnumData::spAction id) {
        damage.value =
            attacker.OnGetCalculatedFloatByUnitData(id, blow.attacker, damage.value, blow.isSimulate);
    };
    // MP_ATK takes the place of MP_ATK_PCT; the two never add up.
    if (attacker.Has(MP_ATK)) {
        ofItself(MP_ATK);
    } else {
        damage.AttackerVersus({MP_ATK_PCT});
    }
    ofItself(DESPERATE_MEASURE);
    damage.AttackerVersus({FINAL_BLOW, NO_NEED_FOR_WORDS});
    // In a counterattack the defender is the unit that struck before, so these are its passives
    // against being struck back.
    if (blow.type == AttackType::counterAttack) damage.DefenderVersus({SURPRISE_ATK, AGILE_OF_WILD});
    damage.value = TechEffectJudgment::GetValue_2501019(defender, damage.value);
    damage.value = TechEffectJudgment::GetValue_2500027(defender, damage.value, attacker);
    damage.Attacker({COMMAND_PHYSIC_ATK_ASS});
    damage.AttackerVersus({WEAKPOINT_ATK, MATTERS_WORSE});
}

// The damage of second blows and of counterattacks is lower, unless passives prevent that.
void ApplyAttackType(const Blow& blow, PassiveChain& damage) {
    const UnitData& attacker = blow.attacker;
    const bool isSecond = blow.attackCount == 1;
    // GetAddAtkDamage may return the damage unchanged for a much more agile attacker, so calling
    // this does not always lower anything.
    const auto lessen = [&] {
        damage.value = UnitCommonFunc::GetAddAtkDamage(attacker, blow.defender, damage.value);
    };
    const auto lessenCounter = [&] {
        if (!attacker.Has(STRENGTHEN_COUNTER_ATK) && !attacker.Has(IMPREGNABLE_FORTRESS)) lessen();
    };
    // For pincer and support attacks, where a second blow is always weakened and then gets its own
    // bonus.
    const auto lessenSecond = [&] {
        if (!isSecond) return;
        lessen();
        damage.Attacker({CONTINUOUS_ATK_UP});
    };
    switch (blow.type) {
        case AttackType::preemptiveAttack:
        case AttackType::normalAttack:
        case AttackType::postAttack:
            if (!isSecond) break;
            // LEAD_ATK and CHAIN_ATK each weaken the second blow, so a unit with both is lessened
            // twice. With neither, the second blow keeps its full damage.
            if (attacker.Has(LEAD_ATK)) lessen();
            if (attacker.Has(CHAIN_ATK)) lessen();
            damage.Attacker({CONTINUOUS_ATK_UP});
            break;
        case AttackType::counterAttack:
            if (isSecond) lessen();
            // A counterattack on a target outside the attacker's normal reach is scaled by
            // research. Values below 1 mean no change, and two values multiply: 80 and 50 turn 100
            // into 40.
            if (!attacker.Has(UNLIMIT_COUNTER_ATK) && !attacker.IsAvailableAttackByTargetObj(blow.defender))
                for (const int percent : {TechEffectJudgment::GetValue_2500014(attacker, blow.defender),
                                          TechEffectJudgment::GetValue_2500024(attacker)})
                    if (percent >= 1) damage.value = damage.value * static_cast<float>(percent) / 100;
            damage.Attacker({STRENGTHEN_COUNTER_ATK_PCT});
            // This comes on top of the cut for a second blow above, so a second counterattack can
            // be lessened twice.
            lessenCounter();
            break;
        case AttackType::pincerAttack:
            // A pincer attack does seven tenths: 100 becomes 70 before a second blow is lessened
            // further.
            damage.value = damage.value * 7 / 10;
            lessenSecond();
            damage.Attacker({FIRM_PROMISE});
            break;
        case AttackType::recounterAttack:
            if (isSecond) lessen();
            damage.Attacker({STRENGTHEN_COUNTER_ATK_PCT});
            lessenCounter();
            // A recounter in a fight that began as a support attack meets the same defences as the
            // support attack itself.
            if (blow.startType == AttackType::supportAttack)
                damage.Defender({VERMILIONBIRD_PINCER_IMMUNE, SUPPORT_ATK_ON_DEF_PER});
            break;
        case AttackType::supportAttack:
            damage.value = damage.value * 6 / 10;
            lessenSecond();
            damage.Defender({VERMILIONBIRD_PINCER_IMMUNE, SUPPORT_ATK_ON_DEF_PER});
            damage.Attacker({FIRM_PROMISE});
            break;
    }
}

// The dash bonus grows with the way that the attacker has come. Of several passives the last one here counts.
float DashBonus(const Blow& blow) {
    const UnitData& attacker = blow.attacker;
    int bonus = 0, base = 0;
    // WHEELS_UP gives a bonus of its own and also a base, which DASH_ATK and AIM_SHOT build on
    // when they replace that bonus.
    if (SpActionBase* const wheels = attacker.Get(WHEELS_UP)) {
        bonus = wheels->OnGetCalculatedInt(0, blow.isSimulate);
        base = wheels->GetTotalSpActionValue(blow.isSimulate);
    }
    if (SpActionBase* const dash = attacker.Get(DASH_ATK))
        bonus = dash->OnGetCalculatedInt(base, blow.isSimulate);
    // A counterattack counts as aimed only if a preemptive attack began the fight. Recounters and
    // support attacks never do; the other kinds always do.
    const bool isAimed =
        blow.type == AttackType::counterAttack
            ? blow.startType == AttackType::preemptiveAttack
            : blow.type != AttackType::recounterAttack && blow.type != AttackType::supportAttack;
    if (SpActionBase* const aim = attacker.Get(AIM_SHOT); aim && isAimed)
        bonus = aim->OnGetCalculatedInt(base, blow.isSimulate);
    // A bonus of 25 gives a factor of 1.25; without any of these passives it is 1.
    return static_cast<float>(bonus) * 0.01f + 1;
}

// Luck: critical and second blows, and the passives that lessen their damage or avert it.
void ApplyLuck(const Blow& blow, PassiveChain& damage, bool isGuarded, bool isForced) {
    const UnitData &attacker = blow.attacker, &defender = blow.defender;
    SpActionBase* const comeback = attacker.Get(REGAIN_STRENGTH_COME_BACK);
    // Any of the three keeps the defender from averting the blow through the two calls of avoid
    // below.
    const bool isPierced = isGuarded || isForced || (comeback && comeback->isAtWork);
    // The full defences bring the damage to 0. The percentage one runs after them and so matters
    // only for a defender without either.
    const auto avoid = [&](EnumData::spAction id) {
        if (defender.Has(id) || defender.Has(SPECIAL_ATK_DEF)) damage.value = 0;
        damage.Defender({SPECIAL_ATK_DEF_PCT});
    };
    const AttackType type = blow.type;
    const bool isOwnBlow = type == AttackType::preemptiveAttack || type == AttackType::normalAttack;
    if (blow.isCritical) {
        // With 80 more luck than the defender, 100 becomes 100 * 1.5 * 1.2 = 180.
        damage.value = damage.value * 1.5f * UnitCommonFunc::GetLuckFactor(attacker, defender);
        damage.Attacker({STRENGTHEN_GREATSHOT_ATK});
        damage.Defender({CRI_DMG_RED_PCT});
        // Averting a critical blow is limited to preemptive, normal and counterattacks, and each
        // of these exceptions alone is enough to rule it out.
        if ((isOwnBlow || type == AttackType::counterAttack) && !isPierced && !blow.ignoresCriticalDefense &&
            !defender.HasConditions(Conditions::CRI_ATK_DEF_CANCELLATION) &&
            !attacker.Has(GREATSHOT_DEF_IGNORE))
            avoid(GREATSHOT_DEF);
    }
    if (attacker.Has(PHYSICAL_SURELY)) {
        // A sure hit pays for its certainty: the chance it would have had scales the damage, so 80
        // percent turns 100 into 80. The flag goes on a copy to leave the caller's blow as it was;
        // without it the rate would take the sure hit into account.
        Blow unsure = blow;
        unsure.ignoresSurelyHit = true;
        unsure.baseTarget = nullptr;
        damage.value = damage.value * UnitCommonFunc::GetAttackSuccessRate(unsure) * 0.01f;
    }
    if (isOwnBlow && blow.attackCount == 1) {
        if (isGuarded) damage.Defender({GUARD});
        if (!isPierced && !defender.HasConditions(Conditions::DOUBLE_ATK_DEF_CANCELLATION))
            avoid(CONTINUOUS_ATK_DEF);
    }
    // Earlier steps can subtract, and a negative value would turn the bonuses that follow upside
    // down.
    damage.value = std::max(0.0f, damage.value);
    // The state serves one blow. isPierced has already taken it over, so clearing it here loses
    // nothing.
    if (comeback) comeback->isAtWork = false;
}

void ApplyLastPassives(const Blow& blow, PassiveChain& damage, bool isGuarded) {
    const UnitData &attacker = blow.attacker, &defender = blow.defender;
    damage.value = TechEffectJudgment::GetValue_2500010(attacker, damage.value);
    damage.value = TechEffectJudgment::GetValue_2500019(attacker, defender, damage.value);
    damage.value += static_cast<float>(TechEffectJudgment::GetValue_2500023(attacker));

    damage.Attacker({ANNIHILATION_ATTACK_PHYSICAL_DAMAGE});
    damage.Defender({ANNIHILATION_DEFENSE_PHYSICAL_DAMAGE});
    // One kind is chosen for both sides, so a projectile never meets the defence against melee,
    // nor the other way round.
    const bool isProjectile = attacker.userUnit().isProjectile();
    damage.Attacker(
        {isProjectile ? ANNIHILATION_ATTACK_PROJECTILE_DAMAGE : ANNIHILATION_ATTACK_MELEE_DAMAGE});
    damage.Defender(
        {isProjectile ? ANNIHILATION_DEFENSE_PROJECTILE_DAMAGE : ANNIHILATION_DEFENSE_MELEE_DAMAGE});
    if (Util::IsJobTypeGroup(defender.userUnit().jobType(), EnumData::JobTypeGroup::Cavalry)) {
        damage.Attacker({ANNIHILATION_ATTACK_HORSE_DAMAGE});
        damage.Defender({ANNIHILATION_DEFENSE_HORSE_DAMAGE});
    }

    damage.Attacker({ATTACK_PHYSICAL_DAMAGE, MELEE_DMG_UP_RUNE, PROJECTILE_DMG_UP_RUNE});
    damage.AttackerVersus({DMG_ON_ATK, DEBUF_DMG_ON_ATK, ABSORB_DMG_ON_ATK, VERMILIONBIRD_DAGGER});
    damage.Defender({MAX_DEF_PCT});
    // THREE_HIT_SPEARMANSHIP displaces DEATHBLOW rather than adding to it.
    damage.Attacker({attacker.Has(THREE_HIT_SPEARMANSHIP) ? THREE_HIT_SPEARMANSHIP : DEATHBLOW});
    if (blow.type == AttackType::postAttack) damage.Attacker({FIGHT_HARD_ATK});
    // What the first blow gains, a later one loses: with a part of 20, 100 becomes 120 in the
    // first blow and 80 in the second.
    if (SpActionBase* const first = attacker.Get(MAIN_ATK_UP)) {
        const float part = first->OnGetCalculatedFloat(damage.value, blow.isSimulate);
        damage.value += blow.attackCount == 0 ? part : -part;
    }
    if (isGuarded) damage.Defender({GUARD});
    damage.Defender({PHYS_DMG_RED_PCT_SONG});
    damage.AttackerVersus({NEAR_ATK_UP, VERMILIONBIRD_FIREATTACK});
    // Only the unit that was aimed at takes this, not others caught by the same attack.
    if (blow.isBaseTarget()) damage.AttackerVersus({FIRE_ATTACK});
}

void ApplyConditions(const Blow& blow, PassiveChain& damage) {
    const UserUnit& hero = blow.defender.userUnit();
    // The power is a fraction. A patience of 0.2 turns 100 into 80, and a composure of 0.1 then
    // works on those 80 and gives 88.
    if (const auto& patience = hero.FindUnitCondition(Conditions::PATIENCE))
        damage.value -= damage.value * patience->GetConditionPowerOfTriggerSkill();
    if (const auto& composure = hero.FindUnitCondition(Conditions::COMPOSURE))
        damage.value += damage.value * composure->GetConditionPowerOfTriggerSkill();

    constexpr int mark = ToInt(Conditions::MARK_OF_FLAME_ID), enoughToBurst = 2;
    if (blow.isBaseTarget()) {
        damage.AttackerVersus({HIGH_SPIRIT});
        if (hero.GetConditionStack(mark) >= enoughToBurst) damage.AttackerVersus({FIRE_CUT});
    }
    // The stacks of the mark add their percentage for every target, base target or not: a value of
    // 30 turns 100 into 130.
    damage.value +=
        damage.value *
        static_cast<float>(ConditionUtil::GetStackConditionValue(mark, hero.GetConditionStack(mark))) / 100;
}

}  // namespace

int UnitCommonFunc::GetJobRelation(const UserUnit& attacker, const UserUnit& defender) {
    // The relation is a percentage, and a pair of jobs without an entry is neutral at 100.
    return Tables().jobRelations[attacker.jobType()].Find(defender.jobType()).value_or(100);
}
// A lead of 200 in luck gives 1.5. Being behind never drops the factor under 1.
float UnitCommonFunc::GetLuckFactor(const UnitData& attacker, const UnitData& defender) {
    const int lead = attacker.userUnit().luck() - defender.userUnit().luck();
    return std::max(1.0f, static_cast<float>(lead) / 400 + 1);
}
// Turns a draw from 0 upwards into a shift around the damage: 0, 1 and 2 take off 0, 1 and 2,
// while 3 and 4 add 1 and 2.
float UnitCommonFunc::Spread(float damage, int random) {
    return damage + static_cast<float>(random < 3 ? -random : random - 2);
}

// An attacker with at least three times the defender's agility keeps full damage: 90 against 30 is
// enough, 89 is not. Otherwise the set percentage applies.
float UnitCommonFunc::GetAddAtkDamage(const UnitData& attacker, const UnitData& defender, float damage) {
    const bool isFullDamage = 3 * defender.userUnit().agi() <= attacker.userUnit().agi();
    return isFullDamage ? damage : damage * ClientConst::doubleAttackEffectRate / 100;
}

int UnitCommonFunc::GetRawAttackDamage(const Blow& blow) {
    UnitData &attacker = blow.attacker, &defender = blow.defender;
    // Set before the first passive is asked, so the shared count fits this blow even on the early
    // returns.
    currentAttackCount = blow.attackCount;
    PassiveChain damage{attacker, defender, blow.isSimulate};
    // A facility decides its own damage, and a critical blow merely adds 1, as the bool counts as
    // a number: 40 becomes 41.
    if (SpActionBase* const facility = defender.Get(FACILITY))
        return facility->OnGetCalculatedResult(attacker) + blow.isCritical;
    // This way passes over classes, luck, chance and conditions, and also over the lower bound at
    // the end.
    if (SpActionBase* const ignorant = attacker.Get(DEF_IGNORE)) {
        damage.value = static_cast<float>(ignorant->OnGetCalculatedResult(defender));
        damage.AttackerVersus({NEAR_ATK_UP});
        damage.Defender({MAX_DEF_PCT});
        return RoundToInt(damage.value);
    }
    // Read once before the chain runs, so that luck and the late passives judge by the same state
    // of the guard.
    const SpActionBase* const guard = defender.Get(GUARD);
    const bool isGuarded = guard && guard->isAtWork;

    damage.value = BaseDamage(blow);
    ApplyClasses(blow, damage);
    ApplyPassives(blow, damage);
    ApplyAttackType(blow, damage);
    const GameModeRule& rule = CurrentGameModeRule();
    const int random = RandomGenerater::Next(rule.randDmg, blow.isSimulate);
    // The dash bonus multiplies the spread too: 100 with a shift of 2 and a factor of 1.25 gives
    // 127.5.
    damage.value = Spread(damage.value, random) * DashBonus(blow);
    damage.AttackerVersus({HARD_ATK});
    bool isForced = false;
    // The passive's value is a chance in percent: with 30, a draw below 30 forces the hit. Without
    // the passive nothing is drawn.
    if (const SpActionBase* const forced = attacker.Get(FORCED_ATK))
        isForced = RandomGenerater::Next(100, blow.isSimulate) < forced->spActionValue();
    ApplyLuck(blow, damage, isGuarded, isForced);
    ApplyLastPassives(blow, damage, isGuarded);
    ApplyConditions(blow, damage);

    if (blow.isAddEffectGrids) damage.Attacker({WHEELS_UP});
    damage.DefenderVersus({GUARD_WEAKNESS});
    // MIN_DAMAGE_UP stands in for the mode's own factor, which is in ten-thousandths: 8000 turns
    // 100 into 80.
    if (attacker.Has(MIN_DAMAGE_UP)) {
        damage.Attacker({MIN_DAMAGE_UP});
    } else {
        damage.value = damage.value * static_cast<float>(rule.multipleDmg) / 10000;
    }
    // The bound comes after everything else, so even a blow that was averted to 0 ends at no less
    // than minDmgHp.
    return RoundToInt(std::max(float{ClientConst::minDmgHp}, damage.value));
}
