// What came of an attack or a skill: for each blow and each unit that it reached, whether it struck, how
// hard, and the effects that carry it out. The rules make it, and apply the effects; what is shown follows
// it.
//
// Giving a chance its value draws from the battle's random list at once, and decides it. One that is given
// again is decided anew.
#pragma once

#include <deque>

#include "battle/effects/effect_base.h"
#include "core/dictionary.h"
#include "core/enums/battle.h"
#include "core/enums/units.h"
#include "player/units/sp_action_base.h"

namespace UnitCommonFunc {

// The blow, or the cast, that is being worked out: passives that take part in it are remembered by it.
inline int currentAttackCount = 0;

}  // namespace UnitCommonFunc

// What one cause did to one unit.
class ResultPerUnit {
public:
    // A direct result is the strike itself; others come along with it.
    ResultPerUnit(UnitData& trigger, UnitData& target, int skillID, bool isDirectResult)
        : triggerUnitData(trigger),
          targetUnitData(target),
          skillID(skillID),
          isDirectResult(isDirectResult) {}

    UnitData& triggerUnitData;
    UnitData& targetUnitData;
    int skillID;  // Skills id; 0 for a normal attack
    const bool isDirectResult;

    // In percent.
    float attackSuccessRate() const { return m_attackSuccessRate; }
    void SetAttackSuccessRate(float rate);
    bool isAttackSucceeded() const { return m_isAttackSucceeded; }
    bool isAttackSuccessRateUpdated() const { return m_isAttackSuccessRateUpdated; }  // it has been given
    float criticalOccurrenceRate() const { return m_criticalOccurrenceRate; }
    void SetCriticalOccurrenceRate(float rate);
    bool isCriticalOccured() const { return m_isCriticalOccured; }

    int rawDamage = 0;
    std::shared_ptr<SpActionBase> spAction;  // that it came from, if any
    std::vector<EffectBase::Pointer> targetEffects, triggerEffects;
    EffectBase::Pointer autoUseitemEffect;  // what the target takes by itself after it

private:
    float m_attackSuccessRate = 0, m_criticalOccurrenceRate = 0;
    bool m_isAttackSucceeded = false, m_isAttackSuccessRateUpdated = false, m_isCriticalOccured = false;
};

// One blow of an attack, or one cast of a skill, and everybody that it reached.
class AttackBase {
public:
    struct TargetResult {
        int rawDamage = 0;                            // all that it took from the unit's hit points
        std::deque<ResultPerUnit> listResultPerUnit;  // the first one is what mattered
    };

    explicit AttackBase(int attackIdx) : attackIdx(attackIdx) {}
    virtual ~AttackBase() = default;

    const int attackIdx;  // 0, and 1 for the second blow or cast
    // In the order in which they were reached.
    Dictionary<UnitData*, TargetResult> resultPerUnit;

    // Results stay where they are: passives add theirs while others are at work.
    ResultPerUnit& AddResultPerUnit(UnitData& trigger, UnitData& target, bool isDirectResult,
                                    int skillID = 0);
    ResultPerUnit& AddResultPerUnit(UnitData& trigger, UnitData& target, float attackSuccessRate,
                                    bool isDirectResult, int skillID = 0);
    ResultPerUnit* GetFirstResultPerUnit();
    ResultPerUnit* GetFirstResultPerUnit(UnitData& target);

    // For units that it has reached; others are left out.
    void AddHPDamage(UnitData& target, int rawDamage);  // below 0: healed
    int GetTargetDamage(UnitData& target) const;
    void ClearTargetsDamage(std::span<UnitData* const> targets);
};

class Attack final : public AttackBase {
public:
    using AttackBase::AttackBase;
    int attackSuccessCount = 0, criticalOccuredCount = 0;  // of those that it struck
};

// All blows that a unit deals in one go.
class AttackProcess {
public:
    AttackProcess(UnitData& attacker, std::vector<UnitData*> targets, EnumData::AttackType attackType)
        : attackType(attackType), trigterUnitData(attacker), targetUnitDatas(std::move(targets)) {}

    EnumData::AttackType attackType;
    UnitData& trigterUnitData;
    const std::vector<UnitData*> targetUnitDatas;
    UnitData* baseTargetUnitData() const { return targetUnitDatas.empty() ? nullptr : targetUnitDatas[0]; }

    float secondAtkSuccessRate() const { return m_secondAtkSuccessRate; }
    void SetSecondAtkSuccessRate(float rate);
    bool isSecondAtkSucceeded() const { return m_isSecondAtkSucceeded; }

    std::deque<Attack> attackResults;
    int attackSuccessCount() const;
    int criticalOccuredCount() const;

    std::string ToString() const;         // a line for each blow, for the log …
    static inline bool isLogged = false;  // … into which it goes while developers want that

private:
    float m_secondAtkSuccessRate = 0;
    bool m_isSecondAtkSucceeded = false;
};

// What an attack, a skill or an item would do to a unit, as it is shown before it is done.
struct ExpectDmg {
    CLASS_ENUM(ExpectRelation, Strong, Normal, Weak)
    UnitData* unitData = nullptr;
    float dmgPct = 0;  // as a part of all that the unit can have; below 0 it gains so much
    int atkPct = 0;    // chance to hit; below 0: it never fails
    EnumData::UnitResType dmgType = EnumData::UnitResType::HP;
    ExpectRelation relation = ExpectRelation::Normal;  // of the attacker's class to the unit's
};
