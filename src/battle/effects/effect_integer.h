// Effects that change a number of a unit: its points, or what its player carries off.
#pragma once

#include "battle/effects/effect_base.h"
#include "core/enums/items.h"
#include "core/enums/units.h"

class AttackBase;

class EffectInteger : public EffectBase {
public:
    EffectInteger(BattleRecorder::UnitObject trigger, BattleRecorder::UnitObject target, int delta)
        : EffectBase(trigger, target), m_delta(delta) {}

    int delta() const { return m_delta; }          // asked for; below 0 a loss
    int fromValue() const { return m_fromValue; }  // what it was when this was last applied …
    int toValue() const { return m_toValue; }      // … and became

    bool NeedToRecord() const override { return m_fromValue != m_toValue; }
    void Write(OptimizedBinaryWriter& writer) const override;

protected:
    int m_delta, m_fromValue = 0, m_toValue = 0;
};

// A hit, a heal, a drain. What it does to a passive or under a condition that turns damage around is settled
// when it is made.
class EffectHP : public EffectInteger {
public:
    struct Kind {
        bool isCritical = false;
        bool isArtificeAttack = false;  // by a skill
        bool isHPDrain = false;         // heals whatever forbids healing …
        bool isSurvivalHP = false;      // … and so does what keeps a unit alive
    };
    // The attack that it belongs to sums up the damage to each unit.
    EffectHP(AttackBase* attack, UnitData* trigger, UnitData* target, int delta, Kind kind);
    // As a record tells it.
    EffectHP(BattleRecorder::UnitObject trigger, BattleRecorder::UnitObject target, int delta);

    std::uint8_t key() const override { return 10; }
    void _Apply() override;
    void _Revert() override;

private:
    Kind m_kind;
};
