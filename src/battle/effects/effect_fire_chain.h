// Fire that leaps from one unit to another.
#pragma once

#include "battle/effects/effect_integer.h"

class EffectFireChain final : public EffectHP {
public:
    EffectFireChain(AttackBase* attack, const UnitData& from, UnitData& target, int delta, int skillId)
        : EffectHP(attack, from, target, delta, {.isArtificeAttack = true}), m_skillId(skillId) {}
    RECORD(EffectFireChain, 61, m_triggerUnit, m_targetUnit, m_delta, m_skillId)

    engine::Routine Animate() override;

private:
    int m_skillId = 0;  // Skills id
};
