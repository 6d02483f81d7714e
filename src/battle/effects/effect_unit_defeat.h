// A unit has fallen, which counts towards missions.
#pragma once

#include "battle/effects/effect_base.h"
#include "battle/units/unit_data.h"
#include "player/missions/common_missions_distribution.h"

// Counts a fallen unit towards the missions on apply and takes it off again on revert. Both
// describe the unit from its state at the time of the call, so side, id, job, cost and priority
// must still be the same for the two to match.
class EffectUnitDefeatMission final : public EffectBase {
public:
    explicit EffectUnitDefeatMission(const UnitData& unit) : EffectBase(unit, unit) {}
    RECORD(EffectUnitDefeatMission, 60, m_triggerUnit, m_targetUnit)
    bool NeedToRecord() const override { return true; }
    void _Apply() override { CommonMissionsDistribution::ApplyUnitDefeatInfo(Defeated()); }
    void _Revert() override { CommonMissionsDistribution::RevertUnitDefeatInfo(Defeated()); }

private:
    DefeatedUnit Defeated() const {
        const UserUnit& hero = m_targetUnit->userUnit();
        return {m_targetUnit->unitSide(), m_targetUnit->unitId(), hero.jobType(), hero.unitConsumptionCost(),
                hero.priority() > 0};
    }
};
