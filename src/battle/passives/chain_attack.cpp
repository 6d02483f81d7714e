/*
 * Scales the value of a blow by the passive's percentage and finds units for the blows that
 * follow. The draw and the forecast share the Reachable filter, so both turn down the same units.
 */
#include "battle/passives/chain_attack.h"

#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"

static const bool offeredChainAttack = SpActionBase::Offer<SpAction585>(ToInt(SpAction585::ID));

// The total is a percentage of the value: 60 with a value of 200 gives 120.
float SpAction585::OnGetCalculatedFloat(float value, bool isSimulate) {
    const int total = isSimulate ? GetExpectedSpActionValue() : GetTotalSpActionValue();
    return static_cast<float>(total) * value * 0.01f;
}

static UnitData* Reachable(const UnitData& baseTarget, IntVector2 gridPos) {
    UnitData* const unit =
        UnitCommonFunc::GetGridUnitData(gridPos, UnitCommonFunc::GetUnitGroup(baseTarget.unitSide()));
    return unit && !unit->IsNoMoveUnit() && !unit->isDead() ? unit : nullptr;
}

UnitData* SpAction585::AddTargetUnitData(const UnitData& attacker, const UnitData& baseTarget) {
    std::vector<UnitData*> units;
    for (const IntVector2 gridPos : attacker.GetAttackableGrid(attacker.gridPos()))
        if (UnitData* const unit = Reachable(baseTarget, gridPos)) units.push_back(unit);
    if (units.empty()) return nullptr;
    RandomGenerater::ShuffleList(units, false);
    return units[static_cast<std::size_t>(RandomGenerater::Next(static_cast<int>(units.size()), false))];
}

bool SpAction585::HasNextTurnTargetUnit(const UnitData& attacker, const UnitData& baseTarget, IntVector2 left,
                                        IntVector2 entered) {
    return std::ranges::any_of(attacker.GetAttackableGrid(attacker.gridPos()), [&](IntVector2 gridPos) {
        // The tile entered counts without a lookup, as long as it is in reach. The tile left is
        // skipped, since the grid may still report the target there.
        return gridPos == entered || (gridPos != left && Reachable(baseTarget, gridPos));
    });
}
