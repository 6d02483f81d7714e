// Effects that give conditions to a unit.
#pragma once

#include "battle/effects/effect_base.h"
#include "core/enums/units.h"
#include "player/units/sp_action_base.h"
#include "player/units/unit_conditions.h"

struct EffectConditionOptions {
    bool isReflected = false;       // the condition was thrown back at the target
    bool isSpeedyAnmation = false;  // shown without waiting
    bool updatesSpActions = false;  // the condition changes which passives count
    int stackCount = 1;
};

// Passives of the target can throw a bad condition back at the unit that causes it, which is settled when the
// effect is made, or keep it off.
class EffectCondition final : public EffectBase {
public:
    using Conditions = EnumData::Conditions;

    EffectCondition(UnitData& trigger, UnitData& target, Conditions condition, int triggerSkillId = 0,
                    EffectConditionOptions options = {});
    RECORD(EffectCondition, 26, m_triggerUnit, m_targetUnit, m_condition, m_options.isSpeedyAnmation,
           m_triggerSkillId, m_options.stackCount)

    // Makes the effects of a condition that can stand for several: ALL_UP_ID and ALL_DOWN_ID are those of all
    // stats that matter to the target.
    static std::vector<Pointer> GetEffectCondition(UnitData& trigger, UnitData& target, Conditions condition,
                                                   int triggerSkillId = 0);

    bool NeedToRecord() const override { return !m_ignored && !m_isKeptOff.value_or(false); }
    void _Apply() override;
    void _Revert() override;
    engine::Routine Animate() override;

private:
    void ImmediatelyAnimateCondition() const;
    bool IsThrownBack() const;
    bool IsKeptOff(const UnitData& trigger, UnitData& target);

    Conditions m_condition{};
    int m_triggerSkillId = 0;
    EffectConditionOptions m_options;
    bool m_ignored = false;  // the condition was thrown back twice
    // Settled once, since a passive can keep the condition off by chance: records have only what has landed.
    std::optional<bool> m_isKeptOff;
    bool m_blocked = false;  // a passive of the target has kept the condition off, and shows it
    UnitConditions::Change m_change;
};

// An aura that a unit spreads around it: units near it get a passive for as long as they stay there.
class EffectConditionSong final : public EffectBase {
public:
    EffectConditionSong(UnitData& trigger, UnitData& target, EnumData::Conditions condition,
                        int triggerSkillId, bool isSpeedyAnmation = false);
    RECORD(EffectConditionSong, 51, m_triggerUnit, m_targetUnit, m_condition, m_isSpeedyAnmation,
           m_triggerSkillId)

    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;
    engine::Routine Animate() override;

private:
    void ImmediatelyAnimateCondition() const;

    EnumData::Conditions m_condition{};
    int m_triggerSkillId = 0;
    bool m_isSpeedyAnmation = false;
    UnitConditions::Change m_change;
    std::vector<std::shared_ptr<SpActionBase>> m_auraPassives;  // passives that the aura gave, to be shown
};
