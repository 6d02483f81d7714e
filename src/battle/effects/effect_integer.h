// Effects that change a number of a unit.
#pragma once

#include "battle/effects/effect_base.h"
#include "core/enums/units.h"

class AttackBase;
class UnitFigure;

class EffectInteger : public EffectBase {
public:
    EffectInteger(const UnitData& trigger, const UnitData& target, int delta)
        : EffectBase(trigger, target), m_delta(delta) {}

    int delta() const { return m_delta; }          // the change that was asked for; below 0 a loss
    int fromValue() const { return m_fromValue; }  // the number before this was last applied
    int toValue() const { return m_toValue; }      // the number after this was last applied

    bool NeedToRecord() const override { return m_fromValue != m_toValue; }

protected:
    EffectInteger() = default;

    int m_delta = 0, m_fromValue = 0, m_toValue = 0;
};

// Changes a unit's points. onPointsChanged is for bosses whose points are shared by many battles.
class EffectPointsBase : public EffectInteger {
public:
    using UnitResType = EnumData::UnitResType;
    static inline engine::Event<const EffectPointsBase&, bool /*isReverted*/> onPointsChanged;

    virtual UnitResType resType() const = 0;
    void _Apply() override;
    void _Revert() override;
    engine::Routine Animate() override;

protected:
    using EffectInteger::EffectInteger;
    virtual int ValueAfter(const UnitData& target) const;  // the value after the effect
};

// A hit, a heal or a drain. Passives and conditions that turn damage around are asked when the effect is
// made.
class EffectHP : public EffectPointsBase {
public:
    // How the number of points is shown.
    CLASS_ENUM(DamageType, normal, gold, poison, mpDamage, mpRecover, heal, miss, burn, epDamage, epRecover)
    struct Kind {
        DamageType damageType = DamageType::normal;
        bool isCritical = false;
        bool isArtificeAttack = false;   // the damage is done by a skill
        bool isHPDrain = false;          // heals despite conditions that forbid it
        bool isSurvivalHP = false;       // heals despite passives that forbid it
        bool isRetreat = false;          // the unit leaves the battle
        std::string effectPostfix = {};  // the postfix for the name of the clip that shows the hit
    };
    // The attack, if any, sums up the damage to each unit.
    EffectHP(AttackBase* attack, const UnitData& trigger, UnitData& target, int delta, Kind kind);
    EffectHP(AttackBase* attack, const UnitData& trigger, UnitData& target, int delta);
    RECORD_KEY(EffectHP, 10)
    explicit EffectHP(OptimizedBinaryReader& reader);
    void Write(OptimizedBinaryWriter& writer) const override;

    UnitResType resType() const override { return UnitResType::HP; }
    const Kind& kind() const { return m_kind; }
    void _Apply() override;
    void _Revert() override;
    engine::Routine Animate() override;

protected:
    EffectHP() = default;
    int ValueAfter(const UnitData& target) const override;

private:
    Kind m_kind;
};

// Damage that a unit takes instead of another. In some modes it spares the last unit that is left.
class EffectHPByImpute final : public EffectHP {
public:
    EffectHPByImpute(AttackBase& attack, const UnitData& trigger, UnitData& target, int delta,
                     bool isArtificeAttack);
    void _Apply() override;
    void _Revert() override;
    engine::Routine Animate() override;
    bool apply() const { return m_apply != false; }

private:
    bool SparesTheLast() const;

    AttackBase* m_attack;  // none once the effect was applied
    int m_imputeTargetHp;
    std::optional<bool> m_apply;
};

// Magic points and energy points.
template <EnumData::UnitResType type, std::uint8_t number>
class EffectPoints final : public EffectPointsBase {
public:
    using EffectPointsBase::EffectPointsBase;
    RECORD(EffectPoints, number, m_triggerUnit, m_targetUnit, m_delta)
    UnitResType resType() const override { return type; }
};
using EffectMP = EffectPoints<EnumData::UnitResType::MP, 12>;
using EffectEP = EffectPoints<EnumData::UnitResType::EP, 50>;

// Silver takes the damage, except for a single hit point.
class EffectCoin final : public EffectInteger {
public:
    using EffectInteger::EffectInteger;
    RECORD(EffectCoin, 21, m_triggerUnit, m_targetUnit, m_delta)
    bool NeedToRecord() const override { return m_delta != 0; }
    void _Apply() override;
    void _Revert() override;
    engine::Routine Animate() override;
};

// A hit that is only shown.
class EffectNoDamageHit final : public EffectBase {
public:
    EffectNoDamageHit(const UnitData& trigger, const UnitData& target, EffectHP::Kind kind)
        : EffectBase(trigger, target), kind(std::move(kind)) {}
    engine::Routine Animate() override;
    const EffectHP::Kind kind;
};
