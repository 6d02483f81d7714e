// A blow that also drives its target to another tile, if it can stand there.
#pragma once

#include "battle/effects/effect_integer.h"

class EffectChargeAtk final : public EffectHP {
public:
    EffectChargeAtk(AttackBase* attack, const UnitData& trigger, UnitData& target, IntVector2 toGrid,
                    int delta, bool isArtificeAttack);
    RECORD(EffectChargeAtk, 11, m_triggerUnit, m_targetUnit, m_toGrid, m_delta)

    bool NeedToRecord() const override { return m_beSweptByAttacker || EffectHP::NeedToRecord(); }
    void _Apply() override;
    void _Revert() override;
    engine::Routine Animate() override;

private:
    void Place(IntVector2 gridPos);

    IntVector2 m_toGrid, m_prevPos;
    bool m_beSweptByAttacker = false;
};
