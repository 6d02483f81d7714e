// Effects that passives add to a normal attack on its target, and cures of conditions as a turn begins.
#pragma once

#include "battle/effects/effect_base.h"
#include "core/battle/troop_stat.h"
#include "player/units/sp_action_base.h"

class AttackBase;

// Lowers a general stat of the target for this battle.
class SPActionStatRuinAtk final : public EffectBase {
public:
    SPActionStatRuinAtk(const UnitData& trigger, const UnitData& target);  // draws the stat
    RECORD(SPActionStatRuinAtk, 30, m_triggerUnit, m_targetUnit, m_stolenStat.str, m_stolenStat.cha,
           m_stolenStat.wis, m_stolenStat.dex, m_stolenStat.luck)
    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;

private:
    GeneralStat m_stolenStat;
};

// The target's weapon and armour lose a level.
class SPActionItemRuinAtk final : public EffectBase {
public:
    using EffectBase::EffectBase;
    RECORD(SPActionItemRuinAtk, 29, m_triggerUnit, m_targetUnit, m_delta)
    bool NeedToRecord() const override { return true; }
    void _Apply() override { ChangeLevels(m_delta); }
    void _Revert() override { ChangeLevels(-m_delta); }

private:
    void ChangeLevels(int delta) const;
    int m_delta = -1;
};

// The effect of an attacker's passive on the unit that was struck. Draws whether there is any; none for
// passives that add nothing.
EffectBase::Pointer GetSpActionAttackEffect(const SpActionBase& passive, AttackBase& attack,
                                            UnitData& trigger, UnitData& target, float rateCorrection);

// Takes away the points that treasures add to the target's, as far as it still has them.
void TakeTreasurePoints(EffectBase& effect, AttackBase* attack, UnitData& trigger, UnitData& target);

// Passives 129 and 144 weaken all bad conditions, of the unit or of its friends around it. Frozen units can
// act again.
EffectBase::Pointer GetTurnConditionHeal(UnitData& unit);
EffectBase::Pointer GetTurnRangeConditionHeal(UnitData& unit);
