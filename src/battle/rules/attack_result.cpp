/*
 * Stores what the blows of an attack did and turns rates into outcomes. The setters of rates draw
 * at once and keep both the rate and the outcome. Results are filed by unit within a blow, with a
 * damage sum for each unit beside them, and an attack adds up its blows for counts and for the log
 * line.
 */
#include "battle/rules/attack_result.h"

#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"
#include "core/texts/format.h"

// The rate has to be greater than the number drawn, so 0 or less always fails. A number is drawn
// even when the outcome is certain, which keeps the random list in step.
static bool Draw(float rate) { return rate > static_cast<float>(RandomGenerater::Next(0, 100, false)); }

void ResultPerUnit::SetAttackSuccessRate(float rate) {
    m_attackSuccessRate = rate;
    m_isAttackSucceeded = Draw(rate);
    m_isAttackSuccessRateUpdated = true;
}
void ResultPerUnit::SetCriticalOccurrenceRate(float rate) {
    m_criticalOccurrenceRate = rate;
    m_isCriticalOccured = Draw(rate);
}

ResultPerUnit& AttackBase::AddResultPerUnit(UnitData& trigger, UnitData& target, bool isDirectResult,
                                            int skillID) {
    // The first result for a unit creates its entry; later ones go behind it. A deque doesn't move
    // its elements when it grows at the end, so references given out earlier stay good.
    return resultPerUnit[&target].listResultPerUnit.emplace_back(trigger, target, skillID, isDirectResult);
}
ResultPerUnit& AttackBase::AddResultPerUnit(UnitData& trigger, UnitData& target, float attackSuccessRate,
                                            bool isDirectResult, int skillID) {
    ResultPerUnit& result = AddResultPerUnit(trigger, target, isDirectResult, skillID);
    result.SetAttackSuccessRate(attackSuccessRate);
    return result;
}

// Takes the null that Find gives for a unit without an entry, so callers needn't check.
static ResultPerUnit* First(AttackBase::TargetResult* target) {
    return target && !target->listResultPerUnit.empty() ? &target->listResultPerUnit.front() : nullptr;
}
ResultPerUnit* AttackBase::GetFirstResultPerUnit() {
    return resultPerUnit.empty() ? nullptr : First(&resultPerUnit.begin()->second);
}
ResultPerUnit* AttackBase::GetFirstResultPerUnit(UnitData& target) {
    return First(resultPerUnit.Find(&target));
}

void AttackBase::AddHPDamage(UnitData& target, int rawDamage) {
    if (TargetResult* const result = resultPerUnit.Find(&target)) result->rawDamage += rawDamage;
}
// 0 can mean that the unit wasn't reached, that it lost nothing, or that damage and healing
// cancelled out.
int AttackBase::GetTargetDamage(UnitData& target) const {
    const TargetResult* const result = resultPerUnit.Find(&target);
    return result ? result->rawDamage : 0;
}
// Clears the sums for the units only; the rawDamage in their single results stays.
void AttackBase::ClearTargetsDamage(std::span<UnitData* const> targets) {
    for (UnitData* const target : targets)
        if (TargetResult* const result = resultPerUnit.Find(target)) result->rawDamage = 0;
}

void AttackProcess::SetSecondAtkSuccessRate(float rate) {
    m_secondAtkSuccessRate = rate;
    m_isSecondAtkSucceeded = Draw(rate);
}

// The pointer to member chooses which count to add up. A unit struck by both blows counts twice.
static int Sum(const std::deque<Attack>& attacks, int Attack::*count) {
    int sum = 0;
    for (const Attack& attack : attacks) sum += attack.*count;
    return sum;
}
int AttackProcess::attackSuccessCount() const { return Sum(attackResults, &Attack::attackSuccessCount); }
int AttackProcess::criticalOccuredCount() const { return Sum(attackResults, &Attack::criticalOccuredCount); }

std::string AttackProcess::ToString() const {
    const UnitData* const target = baseTargetUnitData();
    // doubleAttack tells whether a second blow was dealt, not whether its chance came true: it is
    // false if the attacker died after the first.
    std::string text =
        Format("{0} -> {1} ({2}), doubleAttack: {3}", trigterUnitData.ToString(),
               target ? target->ToString() : "", EnumName(attackType), attackResults.size() > 1);
    for (const Attack& blow : attackResults) {
        // Without this, begin and front below would read from an empty container. Only the first
        // unit of a blow is logged, with its damage sum and the rates of its strike.
        if (blow.resultPerUnit.empty()) continue;
        const AttackBase::TargetResult& first = blow.resultPerUnit.begin()->second;
        const ResultPerUnit& result = first.listResultPerUnit.front();
        text += Format("\n\tattack {0} - dmg(raw): {1}, hitRate: {2}, hit: {3}, crit: {4}", blow.attackIdx,
                       first.rawDamage, result.attackSuccessRate(), result.isAttackSucceeded(),
                       result.isCriticalOccured());
    }
    return text;
}
