/*
 * Works out the chances, in percent, that a blow lands, is critical or is followed by a second
 * one. Nothing is drawn for the result here; the caller hands the rate to the results, which draw.
 * For hitting, conditions and passives that decide outright come before the rate by agility, which
 * a chain of passives then changes step by step. Critical and double rates grow in bands with the
 * ratio of the two units' values, unless a passive sets them.
 */
#include "battle/rules/attack_rules.h"
#include "battle/rules/passive_chain.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/tech_effects.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"

using EnumData::AttackType;
using EnumData::BattleMode;
using EnumData::Conditions;
using EnumData::spAction;

static bool IsCounter(AttackType type) {
    return type == AttackType::counterAttack || type == AttackType::recounterAttack;
}
// Luck counts for a fifth: agility 100 with luck 50 gives 110. The rates below choose their band
// by agility alone and use this value only to place the rate within the band.
static float Agility(const UnitData& unit) {
    return static_cast<float>(unit.userUnit().agi() + unit.userUnit().luck() / 5);
}

// ---- Whether a blow lands

std::optional<float> UnitCommonFunc::GetAtkSuccessRateByCondition(const UnitData& defender) {
    if (!defender.HasAnyConditions(
            {Conditions::CONFUSE_ID, Conditions::WALL_OF_FLAME_ID, Conditions::WALL_OF_FLAME_RUNE_ID}))
        return std::nullopt;
    return 100.0f;
}

// The first passive that applies wins, so the defender's MELEE_IMMUNE beats the attacker's
// SURELY_ATK. The result is a final rate, to which no other passive adds.
std::optional<float> UnitCommonFunc::GetAtkSuccessRateBySP(const Blow& blow, AttackProcess* attackProcess) {
    UnitData &attacker = blow.attacker, &defender = blow.defender;
    if (defender.Has(spAction::MELEE_IMMUNE)) return StaticValue(defender, spAction::MELEE_IMMUNE);
    if (attacker.Has(spAction::SURELY_ATK)) return StaticValue(attacker, spAction::SURELY_ATK);
    if (defender.Has(spAction::INDIRECT_ATK_DEF) && !blow.ignoresIndirectDefense &&
        !defender.HasConditions(Conditions::INDIRECT_ATK_DEF_CANCELLATION) &&
        attacker.userUnit().isProjectile())
        return StaticValue(defender, spAction::INDIRECT_ATK_DEF);
    if (attacker.Has(spAction::PHYSICAL_SURELY) && !blow.ignoresSurelyHit)
        return StaticValue(attacker, spAction::PHYSICAL_SURELY);
    // The passives below need the whole attack to judge by, so a caller without a process gets
    // only the outright rates above.
    if (!attackProcess) return std::nullopt;

    // Lies below every real rate, so that 0, a certain miss, still counts as an answer. Each
    // passive is given the rate so far and its answer replaces it.
    constexpr float undecided = -1;
    float rate = undecided;
    const auto ask = [&](SpActionBase& passive) {
        rate = passive.GetAttackSuccessRate(attacker, defender, blow.attackCount, *attackProcess, rate);
    };
    SpActionBase* const comeback = attacker.Get(spAction::REGAIN_STRENGTH_COME_BACK);
    if (comeback) ask(*comeback);
    // Helps only when striking back at a counterattack, and gives way while the comeback passive
    // is at work.
    if (SpActionBase* const surely = attacker.Get(spAction::COUNTER_ATTACK_SURELY);
        surely && blow.type == AttackType::recounterAttack && !(comeback && comeback->isAtWork))
        ask(*surely);
    return rate > undecided ? std::optional(rate) : std::nullopt;
}

// Judged by the unit aimed at, not by each defender, so the 0 holds for all units that the
// counterattack reaches. In a real attack, a rate by the defender's conditions still replaces it.
std::optional<float> UnitCommonFunc::GetAtkSuccessRateByBaseTargetSP(const UnitData& baseTarget,
                                                                     AttackType type,
                                                                     bool isTargetFirstMover) {
    if (type != AttackType::counterAttack || !isTargetFirstMover ||
        !baseTarget.Has(spAction::NONE_COUNTER_ATK))
        return std::nullopt;
    return 0.0f;
}

// Leaving luck aside, the bands meet at their borders: 85 for equal agility, 95 from double, 55 at
// half and 40 at a third. Agility 150 against 100 gives 50 * 10 / 100 + 85 = 90, and 75 against
// 100 gives 25 * 30 / 50 + 55 = 70. Below a third the rate sinks to 35 at the least. Luck can push
// a rate past a border: 100 against 100 with luck 50 gives about 84.
float UnitCommonFunc::GetBasicAtkSuccessRate(const UnitData& attacker, const UnitData& defender) {
    const int attackerAgi = attacker.userUnit().agi(), defenderAgi = defender.userUnit().agi();
    const float high = Agility(attacker), low = Agility(defender);
    // A defender with agility 0 ends up here, which keeps the divisions below from dividing by
    // zero.
    if (attackerAgi >= 2 * defenderAgi) return 95;
    if (attackerAgi >= defenderAgi) return (high - low) * 10 / low + 85;
    if (attackerAgi >= defenderAgi / 2) return (high - 0.5f * low) * 30 / (0.5f * low) + 55;
    return std::max(-5.0f, (high - low / 3) * 30 / (low / 3)) + 40;
}

// The chance by agility and passives, when nothing has decided the blow outright.
static float WorkOutRate(const UnitCommonFunc::Blow& blow) {
    using enum spAction;
    UnitData &attacker = blow.attacker, &defender = blow.defender;
    const AttackType type = blow.type;
    // The chain carries the rate through the passives, each working on the value that the former
    // left. Adding, halving and limits are mixed, so changing the order of the steps changes the
    // result.
    PassiveChain rate{attacker, defender, blow.isSimulate};
    rate.value = UnitCommonFunc::GetBasicAtkSuccessRate(attacker, defender);

    rate.Attacker({ATK_HIT_ASS});
    if (attacker.Has(HIGH_SPIRIT) && blow.isBaseTarget()) {
        rate.AttackerVersus({HIGH_SPIRIT});
        // The limit holds only for this step; passives further down can lift the rate above 100
        // again.
        rate.value = std::min(rate.value, 100.0f);
    }
    rate.Defender({ATK_DEF_ASS});
    rate.DefenderVersus({MELEE_DEF_RATE_UP_RUNE, PROJECTILE_DEF_RATE_UP_RUNE});
    rate.Defender({ALL_DEF_ASS});
    rate.AttackersHitRatio({WATERWAR_ASS});
    if (attacker.userUnit().ContainsTilePassive(attacker.GetTileId()))
        rate.AttackersHitRatio({MAP_MOUNTAIN_EFFECT_ASS, MAP_DESERT_EFFECT_ASS, MAP_CASTLE_EFFECT_ASS,
                                MAP_SNOWY_EFFECT_ASS, MAP_RIVER_EFFECT_ASS});
    // Halves only what has come together so far. A rate of 90 becomes 45, and a later bonus of 10
    // makes it 55, not 50.
    if (defender.HasConditions(Conditions::NARROW_ESCAPE)) rate.value *= 0.5f;
    rate.Attacker({COMMAND_ATK_ACC_ASS, SURPRISE_ATTACK});
    if (type == AttackType::postAttack || type == AttackType::recounterAttack ||
        type == AttackType::pincerAttack || type == AttackType::supportAttack)
        rate.Attacker({BREAK_ATTACK});
    if (IsCounter(type)) rate.Defender({VERMILIONBIRD_RED_CATK});
    rate.Attacker(
        {ATK_DEF_RATE_DOWN, CHANGE_TACTICS, MELEE_ATK_DEF_RATE_DOWN_RUNE, PROJECTILE_ATK_DEF_RATE_DOWN_RUNE});
    rate.Defender({ATK_DEFENCT});
    if (attacker.Has(LONG_DISTANCE_ARCHERY)) {
        const auto farther = attacker.GetExpendedAttackableGrid(attacker.gridPos());
        // The distance to the aimed-at unit decides, so units that are struck along with it share
        // the bonus wherever they stand.
        const IntVector2 target = (blow.baseTarget ? *blow.baseTarget : defender).gridPos();
        if (std::ranges::find(farther, target) != farther.end()) rate.Attacker({LONG_DISTANCE_ARCHERY});
    }
    // The floor keeps a deficit from eating into the passives that follow: from -10, a later bonus
    // of 10 leads to 10 and not to 0. After those passives there is no further limit.
    rate.value = std::max(0.0f, TechEffectJudgment::GetValue_2500006(defender, rate.value));
    rate.value = std::max(0.0f, TechEffectJudgment::GetValue_2500026(defender, rate.value));
    rate.Defender({ANNIHILATION_DODGE_PHYSICAL, ANNIHILATION_DODGE_ALL});
    rate.Attacker({ANNIHILATION_HIT_PHYSICAL, ANNIHILATION_HIT_ALL});
    return rate.value;
}

// Conditions come before passives, as in a real attack, where their rate has the last word.
// Passives that need an attack process and the bonus for undone actions are left out; the caller
// has to add the latter.
float UnitCommonFunc::GetAttackSuccessRate(const Blow& blow) {
    if (const auto rate = GetAtkSuccessRateByCondition(blow.defender)) return *rate;
    if (const auto rate = GetAtkSuccessRateBySP(blow, nullptr)) return *rate;
    return WorkOutRate(blow);
}

// Gives 10 points for each action undone this turn, up to the limit: three make 30 if the limit
// allows it. Competitive modes, units of other sides, rates that are 0 or less and skills that
// IsRetreatHitTheSkill names get nothing.
float UnitCommonFunc::GetUndoActionAttackSuccessRate(float attackSuccessRate, Zorvik::UnitSide attackUnitSide,
                                                     int skillId) {
    const BattleMode mode = TheBattle().battleMode();
    for (const BattleMode competitive :
         {BattleMode::AnnihilationWar, BattleMode::ThousandBattle, BattleMode::BattleField,
          BattleMode::GuildSiegeWar, BattleMode::GuildSiegeWarSham, BattleMode::Competition_Annihilation,
          BattleMode::Competition_Brawl})
        if (mode == competitive) return 0;
    if (attackSuccessRate <= 0 || attackUnitSide != Zorvik::UnitSide::OWN ||
        SkillUtil::IsRetreatHitTheSkill(skillId))
        return 0;
    const auto undone = static_cast<float>(runningBattle.usedUndoActionCountByTurn);
    return std::min(undone * 10, ClientConst::maxUndoActionSuccessRate);
}

// ---- Critical and double blows

float UnitCommonFunc::GetCriticalSuccessRate(const UnitData& attacker, const UnitData& defender) {
    const auto high = static_cast<float>(attacker.userUnit().mor());
    const auto low = static_cast<float>(defender.userUnit().mor());
    float rate = 1;
    // The passive's rate replaces the one by comparison, even if it is lower.
    if (SpActionBase* const passive = attacker.Get(spAction::GREATSHOT_ATK)) {
        rate = passive->OnGetStaticFloat();
    } else if (high >= 3 * low) {
        rate = 50;
    } else if (high >= 2 * low) {
        rate = (high - 2 * low) * 40 / low + 10;
    } else if (high >= low) {
        rate = (high - low) * 9 / low + 1;
    }
    return attacker.OnGetCalculatedFloat(spAction::ANNIHILATION_GREATSHOT_ATK, rate);
}

float UnitCommonFunc::GetDoubleAttackRate(const UnitData& attacker, const UnitData& defender,
                                          AttackType type) {
    // These attackers never get a second blow. Returning at once also keeps the passive at the end
    // from raising the 0.
    if (attacker.Has(spAction::DEATHBLOW) || attacker.Has(spAction::THREE_HIT_SPEARMANSHIP)) return 0;
    const int attackerAgi = attacker.userUnit().agi(), defenderAgi = defender.userUnit().agi();
    const float high = Agility(attacker), low = Agility(defender);
    float rate = 1;
    // LEAD_ATK doesn't work when striking back; such an attacker goes on to CHAIN_ATK and then to
    // agility. By agility, 150 against 100 gives 50 * 10 / 100 + 1 = 6, and 250 against 100 gives
    // 50 * 80 / 100 + 10 = 50.
    if (SpActionBase* const lead = attacker.Get(spAction::LEAD_ATK); lead && !IsCounter(type)) {
        rate = lead->OnGetStaticFloat();
    } else if (SpActionBase* const chain = attacker.Get(spAction::CHAIN_ATK)) {
        rate = chain->OnGetStaticFloat();
    } else if (attackerAgi >= 3 * defenderAgi) {
        rate = 90;
    } else if (attackerAgi >= 2 * defenderAgi) {
        rate = (high - 2 * low) * 80 / low + 10;
    } else if (attackerAgi >= defenderAgi) {
        rate = (high - low) * 10 / low + 1;
    }
    // Comes after the choice above because it replaces whatever rate was found there, CHAIN_ATK's
    // included.
    if (IsCounter(type) && attacker.Has(spAction::CONTINUOUS_ATK))
        rate = StaticValue(attacker, spAction::CONTINUOUS_ATK);
    return attacker.OnGetCalculatedFloat(spAction::ANNIHILATION_CHAIN_ATK, rate);
}
