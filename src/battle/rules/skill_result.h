// What came of a skill: like that of an attack (attack_result.h), cast by cast.
#pragma once

#include "battle/rules/attack_result.h"

// One cast, and everybody whom it reached.
class SkillAttack final : public AttackBase {
public:
    SkillAttack(int skillID, int attackIdx) : AttackBase(attackIdx), skillID(skillID) {}

    const int skillID;
    UnitData* baseTargetUnitData() const;  // the first whom it reached, if any
    std::vector<IntVector2> pulledTo;      // tiles that passives have pulled units to, one each

    // Of the skill's effects on them: all, those that succeeded, and those of these that were great ones.
    struct Count {
        int castings = 0, hits = 0, criticals = 0;
        Count& operator+=(const Count& other);
    };
    Count CountEffects() const;
    bool IsHitted(UnitData& target) const;
};

// All casts of one use.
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

    // Whether it is cast again, in percent; decided when it is given.
    float streakSuccessRate() const { return m_streakSuccessRate; }
    void SetStreakSuccessRate(float rate);
    bool isStreakCastSucceeded() const { return m_isStreakCastSucceeded; }

    std::deque<SkillAttack> attacks;    // those that found somebody who lived
    ResultPerUnit triggerResultByCast;  // what it did to the caster: its cost, and experience
    SkillAttack::Count CountEffects() const;

private:
    float m_streakSuccessRate = 0;
    bool m_isStreakCastSucceeded = false;
};
