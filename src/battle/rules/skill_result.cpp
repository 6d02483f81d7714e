/*
 * Adds up what a skill did, from the effects on one unit through a whole cast to all casts of one
 * use, and draws whether the skill is cast again.
 */
#include "battle/rules/skill_result.h"

#include "battle/skills/skill_base.h"
#include "core/battle/random_generater.h"
#include "core/rounding.h"

using Count = SkillAttack::Count;

static Count CountEffects(const AttackBase::TargetResult& target) {
    Count count;
    for (const ResultPerUnit& result : target.listResultPerUnit)
        for (const EffectBase::Pointer& effect : result.targetEffects) {
            const auto* const skill = dynamic_cast<const SkillBase*>(effect.get());
            if (!skill) continue;
            ++count.castings;
            count.hits += skill->isHitted();
            // The critical mark belongs to the whole result, so two hits and a miss in a critical
            // result count as 3 castings, 2 hits and 2 criticals.
            count.criticals += skill->isHitted() && result.isCriticalOccured();
        }
    return count;
}

Count& Count::operator+=(const Count& other) {
    castings += other.castings, hits += other.hits, criticals += other.criticals;
    return *this;
}

UnitData* SkillAttack::baseTargetUnitData() const {
    return resultPerUnit.empty() ? nullptr : resultPerUnit.begin()->first;
}
Count SkillAttack::CountEffects() const {
    Count count;
    for (const auto& [unit, target] : resultPerUnit) count += ::CountEffects(target);
    return count;
}
bool SkillAttack::IsHitted(UnitData& target) const {
    const TargetResult* const result = resultPerUnit.Find(&target);
    return result && ::CountEffects(*result).hits > 0;
}

void SkillProcess::SetStreakSuccessRate(float rate) {
    m_streakSuccessRate = rate;
    // The draw runs from 0 to 99: a rate of 30 succeeds on 0 to 29, and one of 0 or less fails.
    m_isStreakCastSucceeded = RandomGenerater::Next(0, 100, false) < RoundToInt(rate);
}
Count SkillProcess::CountEffects() const {
    Count count;
    for (const SkillAttack& attack : attacks) count += attack.CountEffects();
    return count;
}
