// Results of an attack or a skill: for each blow and each unit that it reached, whether it struck, how hard,
// and the effects that carry it out. The rules make the results and apply their effects; what is shown
// follows them.
//
// Setting a rate draws from the battle's random list at once, and decides whether the chance comes true. A
// rate that is set again is decided anew.
#pragma once

#include <deque>

#include "battle/effects/effect_base.h"
#include "core/dictionary.h"
#include "core/enums/battle.h"
#include "core/enums/units.h"
#include "player/units/sp_action_base.h"

namespace UnitCommonFunc {

// The index of the blow or cast that is being worked out: units remember by it which passives took part.
inline int currentAttackCount = 0;

}  // namespace UnitCommonFunc

// The result of one cause for one unit.
class ResultPerUnit {
public:
    // A direct result is the strike itself; other results come along with it.
    ResultPerUnit(UnitData& trigger, UnitData& target, int skillID, bool isDirectResult)
        : triggerUnitData(trigger),
          targetUnitData(target),
          skillID(skillID),
          isDirectResult(isDirectResult) {}

    UnitData& triggerUnitData;
    UnitData& targetUnitData;
    int skillID;  // Skills id; 0 for a normal attack
    const bool isDirectResult;

    // Rates are in percent.
    float attackSuccessRate() const { return m_attackSuccessRate; }
    void SetAttackSuccessRate(float rate);
    bool isAttackSucceeded() const { return m_isAttackSucceeded; }
    // whether a rate has been set
    bool isAttackSuccessRateUpdated() const { return m_isAttackSuccessRateUpdated; }
    float criticalOccurrenceRate() const { return m_criticalOccurrenceRate; }
    void SetCriticalOccurrenceRate(float rate);
    bool isCriticalOccured() const { return m_isCriticalOccured; }

    int rawDamage = 0;
    std::shared_ptr<SpActionBase> spAction;  // the passive that the result came from, if any
    std::vector<EffectBase::Pointer> targetEffects, triggerEffects;
    EffectBase::Pointer autoUseitemEffect;  // the item that the target uses by itself after the hit

private:
    float m_attackSuccessRate = 0, m_criticalOccurrenceRate = 0;
    bool m_isAttackSucceeded = false, m_isAttackSuccessRateUpdated = false, m_isCriticalOccured = false;
};

// One blow of an attack, or one cast of a skill, and every unit that it reached.
class AttackBase {
public:
    struct TargetResult {
        int rawDamage = 0;                            // all that the blow took from the unit's hit points
        std::deque<ResultPerUnit> listResultPerUnit;  // the first result is the strike itself
    };

    explicit AttackBase(int attackIdx) : attackIdx(attackIdx) {}
    virtual ~AttackBase() = default;

    const int attackIdx;  // 0 for the first blow or cast, 1 for the second
    // Units in the order in which the blow reached them.
    Dictionary<UnitData*, TargetResult> resultPerUnit;

    // References to results stay valid: passives add theirs while others are at work.
    ResultPerUnit& AddResultPerUnit(UnitData& trigger, UnitData& target, bool isDirectResult,
                                    int skillID = 0);
    ResultPerUnit& AddResultPerUnit(UnitData& trigger, UnitData& target, float attackSuccessRate,
                                    bool isDirectResult, int skillID = 0);
    ResultPerUnit* GetFirstResultPerUnit();
    ResultPerUnit* GetFirstResultPerUnit(UnitData& target);

    // Damage of units that the blow hasn't reached is ignored.
    void AddHPDamage(UnitData& target, int rawDamage);  // damage below 0 heals
    int GetTargetDamage(UnitData& target) const;
    void ClearTargetsDamage(std::span<UnitData* const> targets);
};

class Attack final : public AttackBase {
public:
    using AttackBase::AttackBase;
    int attackSuccessCount = 0, criticalOccuredCount = 0;  // counts of units struck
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

    std::string ToString() const;         // a line for each blow, for the log
    static inline bool isLogged = false;  // whether attacks are logged, for developers

private:
    float m_secondAtkSuccessRate = 0;
    bool m_isSecondAtkSucceeded = false;
};

// A forecast of what an attack, a skill or an item would do to a unit.
struct ExpectDmg {
    CLASS_ENUM(ExpectRelation, Strong, Normal, Weak)
    UnitData* unitData = nullptr;
    float dmgPct = 0;  // damage as a part of the unit's maximum; below 0 the unit gains points
    int atkPct = 0;    // chance to hit; below 0: it never fails
    EnumData::UnitResType dmgType = EnumData::UnitResType::HP;
    ExpectRelation relation = ExpectRelation::Normal;  // the attacker's class against the unit's
};
