// The conditions that a hero is under while it fights, and what happens when a new one meets them: opposites
// cancel out, a stronger one takes the place of a weaker, and there is one aura at a time.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "core/enums/sides.h"
#include "core/enums/units.h"
#include "player/units/unit_in_battle.h"

// The cause of a condition.
struct ConditionCause {
    int triggerSkillId = 0;  // Skills id; 0: not caused by a skill
    int occuredTurn = 0;
    Zorvik::UnitSide occuredTurnOwner = Zorvik::UnitSide::OWN;
    engine::Ref<UnitInBattle> triggerUnit = {};
};

class UnitCondition : public ConditionCause {
public:
    UnitCondition(int conditionId, const ConditionCause& cause);

    const int conditionId;
    std::array<int, 2> customValues{};  // for the condition's own use
    // The condition's place in the list when it was removed, to which it returns.
    std::size_t place = std::string::npos;

    int StackCount() const { return m_stackCount; }
    int MaxStackCount() const { return m_maxStackCount; }
    bool IsMaxStacked() const { return m_stackCount == m_maxStackCount; }
    void IncreaseStackCount(int amount) { m_stackCount = std::min(m_stackCount + amount, m_maxStackCount); }
    void DecreaseStackCount(int amount) { m_stackCount = std::max(m_stackCount - amount, 0); }

    int GetDescValue() const;  // the value in the condition's description
    float GetConditionPowerOfTriggerSkill() const;
    bool IsAura() const;

private:
    int m_stackCount = 1;
    const int m_maxStackCount;
};

class UnitConditions {
public:
    using Pointer = std::shared_ptr<UnitCondition>;
    struct Change {
        Pointer removed, added;  // either may be null
    };

    // Conditions in the order in which they came.
    const std::vector<Pointer>& conditions() const { return m_conditions; }
    const Pointer& FindUnitCondition(int conditionId) const;
    const Pointer& FindUnitCondition(EnumData::Conditions id) const { return FindUnitCondition(ToInt(id)); }
    bool HasConditions(int conditionId) const { return FindUnitCondition(conditionId) != nullptr; }
    bool HasConditions(EnumData::Conditions id) const { return HasConditions(ToInt(id)); }
    int GetConditionStack(int conditionId) const;
    // The next stronger, or weaker, condition of the same family that the unit has; 0 for none.
    int GetHighHierarchyConditionId(int conditionId) const;
    int GetLowHierarchyConditionId(int conditionId) const;
    bool HasCancelDefensePassiveCondition() const;
    // Whether the preparation for a skill allows its use: a skill of several turns has to be prepared first,
    // and while one is prepared no other can be used.
    bool CheckPreparationSkill(int skillId) const;

    Change AddUnitCondition(int conditionId, const ConditionCause& cause);
    void AddUnitCondition(Pointer condition);  // adds the condition as it is, without regard to opposites
    Pointer RemoveUnitCondition(int conditionId);
    void RemoveUnitCondition(const UnitCondition& condition);
    Pointer RemoveAuraUnitCondition();
    void RemoveAllUnitConditions();
    // Both return the condition whose count has changed; null when there was none to decrease.
    Pointer IncreaseConditionStack(const Pointer& condition, int amount);
    Pointer DecreaseConditionStack(int conditionId, int amount);

    // Call this after a change that stats go by: they are computed anew when they are next read.
    void InvalidateStat() { ++m_statVersion; }

    engine::Ref<UnitInBattle> unitData;  // null outside battles

protected:
    // Marks a computation as running while the object lives, because what the computation calls may ask for
    // its result.
    class Busy {
    public:
        explicit Busy(bool& flag) : m_flag(flag) { m_flag = true; }
        ~Busy() { m_flag = false; }
        Busy(const Busy&) = delete;

    private:
        bool& m_flag;
    };

    ~UnitConditions() = default;

    int m_statVersion = 0;

private:
    template <class Matches>
    Pointer RemoveFirst(const Matches& matches);
    Change Add(int conditionId, const ConditionCause& cause);
    Change LessenOpposite(int conditionId, int oppositeId, const ConditionCause& cause);

    std::vector<Pointer> m_conditions;
};

namespace Util {

// The change of movement by a skill's condition.
int GetSpecialAdjustValueByCondition(int conditionId, int skillId);

}  // namespace Util
