// While the player chooses a target, units that can't be chosen fade into the background.
#pragma once

#include <span>
#include <unordered_set>

#include "core/battle/running_battle.h"
#include "core/singleton.h"

class UnitData;

class BattleDimmer : public SceneSingleton<BattleDimmer> {
public:
    // Who stays as they are: the one that acts, and whom it can choose.
    void UpdateExemptedUnitsFromDimming(std::span<UnitData* const> exemptedUnits);
    void StartUnitDimming();  // only for the player's own units, in the player's own hands
    void StopUnitDimming();

    void OnCreated() override;

private:
    void StopUnitDimmingByStatusType(ControlStatus status);

    std::unordered_set<const UnitData*> m_exempted;
};
