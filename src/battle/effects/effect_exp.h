// Experience that the player's units, their weapons and their armour gain. The amount is worked out when the
// effect is first applied, since it depends on what has become of the enemy, and never again.
#pragma once

#include <functional>

#include "battle/effects/effect_integer.h"
#include "core/battle/troop_stat.h"
#include "player/units/user_unit.h"

class EffectExp : public EffectInteger {
public:
    EffectExp(const UnitData& unit, std::function<int()> amount)
        : EffectInteger(unit, unit, 0), m_amount(std::move(amount)) {}
    EffectExp(const UnitData& unit, int amount) : EffectExp(unit, [amount] { return amount; }) {}

    int prevLev() const { return m_prevLevel; }
    int lev() const { return m_level; }
    bool isLevelUp() const { return m_prevLevel < m_level; }
    bool NeedToRecord() const override { return m_delta != 0; }

protected:
    EffectExp() = default;
    UserUnit* Gainer() const;  // none for a unit that has fallen, or isn't the player's
    void Settle();

    int m_prevLevel = 0, m_level = 0;

private:
    std::function<int()> m_amount;  // works out the amount; empty once that is settled
};

class EffectUnitExpBase : public EffectExp {
public:
    using EffectExp::EffectExp;
    void _Apply() override;
    void _Revert() override;
    engine::Routine Animate() override;

private:
    bool m_hasBeenShown = false;
    int m_prevHp = 0, m_prevMp = 0;
    bool m_isCounted = false;         // the level-up has counted towards missions, which happens only once
    std::vector<int> m_earnedSkills;  // Skills ids
};

class EffectEquipmentExp : public EffectExp {
public:
    using EffectExp::EffectExp;
    void _Apply() override;
    void _Revert() override;
    engine::Routine Animate() override;

    virtual UserUnit::EquipSlot slot() const = 0;

private:
    TroopStat m_beforeStats;
};

// The classes differ in where the experience comes from.
template <std::uint8_t number>
class EffectUnitExpFrom final : public EffectUnitExpBase {
public:
    using EffectUnitExpBase::EffectUnitExpBase;
    RECORD(EffectUnitExpFrom, number, m_triggerUnit, m_targetUnit, m_delta)
};
template <std::uint8_t number, UserUnit::EquipSlot piece>
class EffectEquipmentExpFrom final : public EffectEquipmentExp {
public:
    using EffectEquipmentExp::EffectEquipmentExp;
    RECORD(EffectEquipmentExpFrom, number, m_triggerUnit, m_targetUnit, m_delta)
    UserUnit::EquipSlot slot() const override { return piece; }
};
using EffectUnitExp = EffectUnitExpFrom<13>;
using EffectUnitExpBySpAction = EffectUnitExpFrom<14>;
using EffectUnitExpBySkill = EffectUnitExpFrom<15>;
using EffectArmorExp = EffectEquipmentExpFrom<16, UserUnit::EquipSlot::Armor>;
using EffectArmorExpBySpAction = EffectEquipmentExpFrom<17, UserUnit::EquipSlot::Armor>;
using EffectArmorExpBySkill = EffectEquipmentExpFrom<18, UserUnit::EquipSlot::Armor>;
using EffectWeaponExp = EffectEquipmentExpFrom<19, UserUnit::EquipSlot::Weapon>;
using EffectWeaponExpBySpAction = EffectEquipmentExpFrom<20, UserUnit::EquipSlot::Weapon>;
