/*
 * Carries out a normal attack from the choice of its targets to the experience that it earns.
 * CaculateAttackProcess lists the targets, draws the chance of a second blow, and lets an Exchange
 * deal one or two blows. A blow goes through the living targets in list order; for each, Strike
 * draws hit and critical, produces the effects and lets passives react. The results are gathered
 * in the AttackProcess, which the Exchange shares by reference and fills as it goes. The order of
 * targets, draws and passive calls is part of the result, since draws come from one random list.
 */
#include "battle/rules/attack_process.h"

#include "battle/effects/effect_exp.h"
#include "battle/effects/effect_integer.h"
#include "battle/effects/effect_use_item.h"
#include "battle/passives/counters.h"
#include "battle/rules/attack_rules.h"
#include "battle/rules/experience.h"
#include "battle/rules/hit_consequences.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"

using EnumData::AttackType;
using EnumData::Conditions;
using UnitCommonFunc::Blow;
using UnitCommonFunc::LandedBlow;
using enum EnumData::spAction;

namespace {

// The units that an attack reaches, first the one that it is aimed at.
struct Targets {
    std::vector<UnitData*> units;
    std::size_t inPassing = 0;  // how many units at the end of the list are only swept along (passive 570)
};
// The aimed-at unit always takes index 0, because baseTargetUnitData and the isBaseTarget flag of
// a landed blow rely on that place. Both areas are worked out from where the two units stand now,
// before any blow moves them.
Targets FindTargets(UnitData& attacker, UnitData& baseTarget) {
    Targets targets{{&baseTarget}};
    const auto add = [&](IntVector2 gridPos) {
        UnitData* const unit =
            UnitCommonFunc::GetGridUnitData(gridPos, UnitCommonFunc::GetOppositGroup(attacker.unitSide()));
        // An empty cell, the aimed-at unit, which is listed already, and units that can't be moved
        // are refused. The false result also keeps them out of the inPassing count.
        if (!unit || unit == &baseTarget || unit->IsNoMoveUnit()) return false;
        targets.units.push_back(unit);
        return true;
    };
    const int areaType = attacker.userUnit().normalAttackEffectRangeType();
    for (const IntVector2 gridPos :
         UnitMetaData::GetEffectAreaGrid(areaType, attacker.gridPos(), baseTarget.gridPos()))
        add(gridPos);
    // These cells must be added last: Exchange finds the swept units by counting back from the end
    // of the list. With the aimed-at unit, two units in the area and one swept, the list has 4
    // entries and inPassing is 1, so index 3 is the first one in passing.
    if (attacker.Has(WHEELS_UP))
        for (const IntVector2 gridPos :
             UnitMetaData::GetWheelsEffectGrid(attacker.gridPos(), baseTarget.gridPos()))
            targets.inPassing += add(gridPos);
    return targets;
}

// Lives for one call of CaculateAttackProcess and holds references to the attacker and the
// process, so it must not outlive them. Deal has to be called in the order of the blows.
class Exchange {
public:
    Exchange(UnitData& attacker, AttackProcess& process, AttackType startType, bool isTargetFirstMover,
             std::size_t inPassing)
        : m_attacker(attacker),
          m_process(process),
          m_startType(startType),
          m_isTargetFirstMover(isTargetFirstMover),
          m_firstInPassing(process.targetUnitDatas.size() - inPassing) {}

    // Deals one blow to all targets that are alive when the loop reaches them. attackIdx counts
    // from 0, so with a count of 2 the blow with index 1 is the last.
    void Deal(int attackIdx, int count) {
        Attack& attack = m_process.attackResults.emplace_back(attackIdx);
        bool isAnybody = false;
        for (std::size_t i = 0; i < m_process.targetUnitDatas.size(); ++i) {
            if (m_process.targetUnitDatas[i]->isDead()) continue;
            isAnybody = true;
            Strike(attack, i, attackIdx + 1 == count);
        }
        // The effects are applied only after every target has been struck. The survival passives
        // are counted after that, and std::exchange empties their list so that a second blow
        // doesn't count them again.
        UnitCommonFunc::ApplyResults(attack, m_attacker);
        for (const auto& passive : std::exchange(m_survivals, {})) passive->CountApplied();
        // When all targets were dead already, the empty blow is taken out again, so attackResults
        // holds only blows that reached somebody. The reference attack is invalid from here on.
        if (!isAnybody) {
            m_process.attackResults.pop_back();
            return;
        }
        // Counted once for a blow, however many targets it had and whether or not it hit them.
        PassiveCounters::CountHit(m_attacker, OVERWHELMING_STRENGTH);
    }

private:
    void Strike(Attack& attack, std::size_t index, bool isLast) {
        UnitData& target = *m_process.targetUnitDatas[index];
        UnitData& baseTarget = *m_process.baseTargetUnitData();
        // The strike itself must be the first result of the target, since readers take the front
        // of the list for it. Results that passives add later leave this reference valid.
        ResultPerUnit& result = attack.AddResultPerUnit(m_attacker, target, true);
        const bool ignores = m_attacker.CanApplyPenetrationShot(
            static_cast<int>(m_process.targetUnitDatas.size()), static_cast<int>(index));
        Blow blow{.attacker = m_attacker,
                  .defender = target,
                  .type = m_process.attackType,
                  .startType = m_startType,
                  .attackCount = attack.attackIdx,
                  .baseTarget = &baseTarget,
                  .ignoresCriticalDefense = ignores,
                  .ignoresIndirectDefense = ignores};
        DecideWhetherItLands(blow, result);

        const bool isHit = result.isAttackSucceeded();
        // The critical chance is drawn only after a hit, so a miss uses up fewer random numbers.
        // The blow must know whether it is critical before the raw damage is worked out from it.
        if (isHit) {
            ++attack.attackSuccessCount;
            result.SetCriticalOccurrenceRate(UnitCommonFunc::GetCriticalSuccessRate(m_attacker, target));
            attack.criticalOccuredCount += result.isCriticalOccured();
            blow.isCritical = result.isCriticalOccured();
            blow.isAddEffectGrids = !m_attacker.Has(WHEELS_UP) || index >= m_firstInPassing;
            result.rawDamage = UnitCommonFunc::GetRawAttackDamage(blow);
            const LandedBlow landed{m_attacker,
                                    target,
                                    result,
                                    attack,
                                    result.rawDamage,
                                    index == 0,
                                    m_process.attackType,
                                    isLast,
                                    blow.isAddEffectGrids};
            GenerateAttackDamageEffect(landed);
            GenerateAttackDamagePostEffect(landed);
        } else {
            // A miss leaves an effect too, of the damage type miss, so that there is something to
            // show for it.
            result.targetEffects.push_back(std::make_shared<EffectHP>(
                &attack, m_attacker, target, 0, EffectHP::Kind{.damageType = EffectHP::DamageType::miss}));
        }
        React(attack, target, result, isHit);
        GiveExperience(target, result);
        // Both units are asked, since damage that is thrown back can bring down the attacker as
        // well. The healing has a loop of its own, so neither unit is healed before both have been
        // through Survive. The attacker takes part once for each target struck at.
        for (UnitData* const unit : {&m_attacker, &target})
            if (auto survival = UnitCommonFunc::Survive(attack, m_attacker, *unit))
                m_survivals.push_back(std::move(survival));
        for (UnitData* const unit : {&m_attacker, &target})
            UnitCommonFunc::HealByProtection(attack, m_attacker, *unit);
    }

    // Each rate that is given draws. The rate by the target's conditions counts even when another was given
    // before.
    void DecideWhetherItLands(const Blow& blow, ResultPerUnit& result) {
        // The bonus for undone actions is added before the draw. It is 0 for a rate of 0 or less,
        // so a certain miss stays one.
        const auto give = [&](std::optional<float> rate) {
            if (rate)
                result.SetAttackSuccessRate(
                    *rate + UnitCommonFunc::GetUndoActionAttackSuccessRate(*rate, m_attacker.unitSide()));
        };
        give(UnitCommonFunc::GetAtkSuccessRateByBaseTargetSP(*blow.baseTarget, blow.type,
                                                             m_isTargetFirstMover));
        if (!result.isAttackSuccessRateUpdated())
            give(UnitCommonFunc::GetAtkSuccessRateBySP(blow, &m_process));
        // If a passive gave 0 and the defender is confused, two numbers are drawn and the later
        // rate of 100 stands. Skipping the first draw would shift all draws after it.
        give(UnitCommonFunc::GetAtkSuccessRateByCondition(blow.defender));
        // Reached only when neither passives nor conditions gave a rate. GetAttackSuccessRate asks
        // them once more, finds nothing and works out the rate by agility.
        if (!result.isAttackSuccessRateUpdated()) give(UnitCommonFunc::GetAttackSuccessRate(blow));
    }

    // Runs after hits and misses alike, once the strike has been decided. CHANGE_TACTICS and
    // ATK_DEFENCT also take part in WorkOutRate, so what they note here can't change the chance of
    // this strike, only that of later ones.
    void React(Attack& attack, UnitData& target, ResultPerUnit& result, bool isHit) {
        for (const auto id : {CHANGE_TACTICS, SURPRISE_ATK})
            if (SpActionBase* const passive = m_attacker.Get(id)) passive->OnBlow(target, isHit);
        const auto apply = [&](UnitData& unit, EnumData::spAction id) {
            if (SpActionBase* const passive = unit.Get(id)) passive->OnApplyPostEffect(result, &attack, 0);
        };
        for (const auto id : {BLOW_OF_CONCENTRATION, BLOW_OF_SHOUTS, BLOW_OF_SOLIDITY}) apply(m_attacker, id);
        if (isHit) apply(target, SOLMERANTH);
        PassiveCounters::CountHit(target, ATK_DEFENCT);
    }

    void GiveExperience(UnitData& target, ResultPerUnit& result) {
        // Wraps the amount as a function of the result, so that it can be worked out when the
        // effect asks for it and not now. The function refers to the result, which therefore has
        // to outlive the effect's use of it.
        const auto by = [&result](int (*amount)(const ResultPerUnit&)) {
            return [&result, amount] { return amount(result); };
        };
        result.targetEffects.push_back(
            std::make_shared<EffectArmorExp>(target, by(UnitCommonFunc::CaculateArmorExp)));
        result.triggerEffects.push_back(
            std::make_shared<EffectWeaponExp>(m_attacker, by(UnitCommonFunc::CaculateWeaponExp)));
        result.triggerEffects.push_back(
            std::make_shared<EffectUnitExp>(m_attacker, by(UnitCommonFunc::CaculateUnitExp)));
        result.autoUseitemEffect = std::make_shared<EffectAutoUseItem>(target, target);
    }

    UnitData& m_attacker;
    AttackProcess& m_process;
    const AttackType m_startType;
    const bool m_isTargetFirstMover;
    const std::size_t m_firstInPassing;
    // Passives that Survive returned during the present blow; Deal empties the list after applying
    // the results.
    std::vector<std::shared_ptr<SpActionBase>> m_survivals;
};

// Asked before each blow, the first included, because a blow can kill the attacker or leave it
// with a condition. Whether the aimed-at unit still lives isn't asked: a second blow can still
// strike the others, and Deal drops it if nobody is left.
bool CanGoOn(UnitData& attacker, const UnitData& baseTarget) {
    return attacker.isAlive() && !attacker.HasAnyConditions({Conditions::CONFUSE_ID, Conditions::NOATK_ID}) &&
           (!attacker.HasConditions(Conditions::DISTURB) ||
            attacker.IsAvailableAttackByTargetObj(baseTarget));
}

}  // namespace

std::unique_ptr<AttackProcess> UnitCommonFunc::CaculateAttackProcess(UnitData& attacker, UnitData& baseTarget,
                                                                     AttackType attackType,
                                                                     AttackType startAttackType,
                                                                     bool isTargetFirstMover) {
    Targets targets = FindTargets(attacker, baseTarget);
    auto process = std::make_unique<AttackProcess>(attacker, std::move(targets.units), attackType);
    // The second blow is drawn for before the first is dealt, so nothing that the first blow
    // changes affects its chance. The draw takes place even if the second blow is later prevented.
    process->SetSecondAtkSuccessRate(GetDoubleAttackRate(attacker, baseTarget, attackType));
    const int count = process->isSecondAtkSucceeded() ? 2 : 1;
    // Needs the finished process, since the constructor reads the number of its targets.
    // targets.units has been moved away by now, but inPassing is a plain number and still holds.
    Exchange exchange(attacker, *process, startAttackType, isTargetFirstMover, targets.inPassing);
    for (int i = 0; i < count; ++i)
        if (CanGoOn(attacker, baseTarget)) exchange.Deal(i, count);
    return process;
}
