// Results of a skill, cast by cast. They are like those of an attack (attack_result.h).
#pragma once

#include "battle/rules/attack_result.h"

// One cast of a skill, and every unit that it reached.
class SkillAttack final : public AttackBase {
public:
    SkillAttack(int skillID, int attackIdx) : AttackBase(attackIdx), skillID(skillID) {}

    const int skillID;
    UnitData* baseTargetUnitData() const;  // the first unit that the cast reached, if any
    std::vector<IntVector2> pulledTo;      // tiles that passives have pulled units to, one each

    // Counts of the skill's effects on units: all, those that succeeded, and the critical ones among these.
    struct Count {
        int castings = 0, hits = 0, criticals = 0;
        Count& operator+=(const Count& other);
    };
    Count CountEffects() const;
    bool IsHitted(UnitData& target) const;
};

// All casts of one use of a skill.
class SkillProcess {
public:
    SkillProcess(int skillID, UnitData& caster, std::vector<UnitData*> targets)
        : skillID(skillID),
          triggerUnitData(caster),
          targetUnitDatas(std::move(targets)),
          triggerResultByCast(caster, caster, 0, true) {}

    int skillID;
    UnitData& triggerUnitData;
    const std::vector<UnitData*> targetUnitDatas;
    UnitData* baseTargetUnitData() const { return targetUnitDatas.empty() ? nullptr : targetUnitDatas[0]; }

    // The chance in percent that the skill is cast again. Setting it draws, and decides it.
    float streakSuccessRate() const { return m_streakSuccessRate; }
    void SetStreakSuccessRate(float rate);
    bool isStreakCastSucceeded() const { return m_isStreakCastSucceeded; }

    std::deque<SkillAttack> attacks;    // casts that found a living target
    ResultPerUnit triggerResultByCast;  // the cost and the experience of the caster
    SkillAttack::Count CountEffects() const;

private:
    float m_streakSuccessRate = 0;
    bool m_isStreakCastSucceeded = false;
};
