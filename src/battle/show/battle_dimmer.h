// While the player chooses a target, units that can't be chosen fade into the background.
#pragma once

#include <span>
#include <unordered_set>

#include "core/battle/running_battle.h"
#include "core/singleton.h"

class UnitData;

class BattleDimmer : public SceneSingleton<BattleDimmer> {
public:
    // Exempted units don't fade: the one that acts, and whom it can choose.
    void UpdateExemptedUnitsFromDimming(std::span<UnitData* const> exemptedUnits);
    void StartUnitDimming();  // fades only while the player leads an own unit
    void StopUnitDimming();

    void OnCreated() override;

private:
    void StopUnitDimmingByStatusType(ControlStatus status);

    std::unordered_set<const UnitData*> m_exempted;
};
