// Conditions that end, or lose some of their strength.
#pragma once

#include "battle/effects/effect_base.h"
#include "core/enums/units.h"
#include "player/units/unit_conditions.h"

class EffectConditionReleaseBase : public EffectBase {
public:
    static constexpr int wholeStack = -1;

    EffectConditionReleaseBase(const UnitData& trigger, const UnitData& target)
        : EffectBase(trigger, target) {}
    explicit EffectConditionReleaseBase(OptimizedBinaryReader& reader);
    RECORD_KEY(EffectConditionReleaseBase, 22)
    void Write(OptimizedBinaryWriter& writer) const override;

    void AddToRemoveList(const UnitConditions::Pointer& condition, int amount = wholeStack);
    bool NeedToRecord() const override { return !m_historyList.empty(); }
    void _Apply() override;
    void _Revert() override;
    void Redo() override { Release(); }
    engine::Routine Animate() override;

protected:
    struct History {
        UnitConditions::Pointer unitCondition;
        int releaseAmount = 0;
        int released = 0;  // the part of releaseAmount that the unit really had
    };
    std::vector<History> m_historyList;

private:
    void Release();
};

// Releases a single condition, whatever the reason.
class EffectOneConditionRelease final : public EffectConditionReleaseBase {
public:
    EffectOneConditionRelease(const UnitData& trigger, const UnitData& target, int conditionId,
                              int amount = wholeStack);
    EffectOneConditionRelease(const UnitData& trigger, const UnitData& target, EnumData::Conditions condition,
                              int amount = wholeStack)
        : EffectOneConditionRelease(trigger, target, ToInt(condition), amount) {}
    RECORD_KEY(EffectConditionReleaseBase, 25)
};

// Releases all good conditions, all bad ones, or both, except for some that nothing takes away.
class EffectReleaseAllConditions final : public EffectConditionReleaseBase {
public:
    EffectReleaseAllConditions(const UnitData& trigger, const UnitData& target, bool buff, bool debuff,
                               int amount);
    RECORD_KEY(EffectConditionReleaseBase, 23)
};

// Releases conditions that wear off as the unit's turn begins. Draws once for each that may.
class EffectConditionReleaseByTurn final : public EffectConditionReleaseBase {
public:
    explicit EffectConditionReleaseByTurn(const UnitData& unit);
    RECORD_KEY(EffectConditionReleaseBase, 24)
};
