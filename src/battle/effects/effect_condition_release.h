// Effects that end conditions.
#pragma once

#include "battle/effects/effect_base.h"

// Of one kind.
class EffectOneConditionRelease : public EffectBase {
public:
    EffectOneConditionRelease(BattleRecorder::UnitObject trigger, BattleRecorder::UnitObject target,
                              int conditionId)
        : EffectBase(trigger, target), m_conditionId(conditionId) {}
    void _Apply() override { NOT_BUILT("the end of conditions"); }

private:
    int m_conditionId;
};
