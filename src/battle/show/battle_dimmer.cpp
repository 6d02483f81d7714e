/*
 * Fades the living units that aren't exempted, and shows every figure plainly again once the
 * control status turns to IDLE, DOSOMETHING or DONE. The exempted units must be set before
 * StartUnitDimming(), which reads them just once: a later change shows only at the next start.
 */
#include "battle/show/battle_dimmer.h"

#include "battle/flow/control_flow.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/running_match.h"

void BattleDimmer::OnCreated() {
    Turns().OnStatusChanged.Add({this, &BattleDimmer::StopUnitDimmingByStatusType});
}

void BattleDimmer::UpdateExemptedUnitsFromDimming(std::span<UnitData* const> exemptedUnits) {
    m_exempted = {exemptedUnits.begin(), exemptedUnits.end()};
}

void BattleDimmer::StartUnitDimming() {
    const auto& unit = runningBattle.controllingUnit;
    if (!runningBattle.isUserMode() || !unit || unit->side != Zorvik::UnitSide::OWN ||
        runningMatch.isContinuedBattle || runningMatch.isLoadingBattleForWatching)
        return;
    for (const UnitData* const each : TroopMan::instance().allUnitData())
        if (each->figure && !each->IsDead()) each->figure->SetDimmed(!m_exempted.contains(each));
}

void BattleDimmer::StopUnitDimming() {
    // The dead are included here, unlike above, since a unit may have died while it was faded.
    for (const UnitData* const each : TroopMan::instance().allUnitData())
        if (each->figure) each->figure->SetDimmed(false);
}

void BattleDimmer::StopUnitDimmingByStatusType(ControlStatus status) {
    using enum ControlStatus;
    if (status == IDLE || status == DOSOMETHING || status == DONE) StopUnitDimming();
}
