/*
 * Finds the enemies that a unit can strike together with a partner, draws a random attack after a
 * move, and forecasts a single blow. The pincer queries go from the unit's attackable tiles to the
 * enemies on them, and IsPincerable then looks for a partner around each enemy. IsPincer and
 * IsAvailablePincer ask CanBeginPincer first, while GetPincerableUnits and IsPincerableAround
 * leave that to the caller. Answers depend on the control status and the turn order at the time of
 * the call.
 */
#include "battle/rules/attack_targets.h"

#include "battle/flow/unit_turn_order.h"
#include "battle/rules/attack_rules.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/client_const.h"
#include "data/tables/jobs.h"

using EnumData::UnitResType;
using Units = std::vector<UnitData*>;

// ---- Pincer attacks

static bool IsPincerable(const UnitData& unit, const UnitData& target) {
    if (target.IsNoMoveUnit() || target.Has(EnumData::spAction::VERMILIONBIRD_PINCER_IMMUNE)) return false;
    const Units around = UnitCommonFunc::Get9UnitOnZOC(target);
    // The tile under test isn't passed in, so outside SELECT_UNIT the unit itself has to be among
    // those found around the target. In SELECT_UNIT it may still stand elsewhere, and this test is
    // left out.
    if (runningBattle.controlStatus != ControlStatus::SELECT_UNIT &&
        std::ranges::find(around, &unit) == around.end())
        return false;
    return std::ranges::any_of(around, [&](const UnitData* partner) {
        return UnitCommonFunc::CanUnitParticipatePincer(unit, *partner, target) &&
               UnitTurns().StillHasItsTurn(*partner);
    });
}

Units UnitCommonFunc::GetPincerableUnits(const UnitData& unit, IntVector2 from) {
    Units targets;
    for (const IntVector2 gridPos : unit.GetAttackableGrid(from)) {
        UnitData* const target = GetGridUnitData(gridPos, GetOppositGroup(unit.unitSide()));
        // The same enemy can't enter the list twice, even if several tiles lead to it.
        if (target && std::ranges::find(targets, target) == targets.end() && IsPincerable(unit, *target))
            targets.push_back(target);
    }
    return targets;
}
bool UnitCommonFunc::CanBeginPincer(const UnitData& unit) {
    const bool isMainSide =
        unit.unitSide() == Zorvik::UnitSide::OWN || unit.unitSide() == Zorvik::UnitSide::ENEMY;
    return isMainSide && unit.CanAttack() && unit.userUnit().job()->canPincers != 0;
}
bool UnitCommonFunc::IsPincer(const UnitData& unit, const UnitData& target, IntVector2 from) {
    if (!CanBeginPincer(unit)) return false;
    const Units targets = GetPincerableUnits(unit, from);
    // The target is found by its address, so a copy of the unit would not match.
    return std::ranges::find(targets, &target) != targets.end();
}
bool UnitCommonFunc::IsAvailablePincer(const UnitData& unit, IntVector2 from) {
    return CanBeginPincer(unit) && !GetPincerableUnits(unit, from).empty();
}
bool UnitCommonFunc::IsPincerableAround(const UnitData& unit) {
    return std::ranges::any_of(GetPincerableUnits(unit, unit.gridPos()), [&](const UnitData* target) {
        return IsAroundAtTargetPos(unit.gridPos(), target->gridPos());
    });
}

// ---- Attacks after a move

std::optional<UnitCommonFunc::MoveAndAttack> UnitCommonFunc::GetMoveAndAttackable(
    const UnitData& unit, std::vector<IntVector2> movableGrids) {
    if (!unit.CanAttack()) return std::nullopt;
    // Tiles are drawn before enemies, so the odds follow the tiles: an enemy in reach of three
    // tiles is likelier than one in reach of a single other tile.
    for (const IntVector2 from : RandomGenerater::ShuffleList(movableGrids, false))
        if (Units targets = unit.GetAttackable(from); !targets.empty())
            return MoveAndAttack{RandomGenerater::ShuffleList(targets, false).front(), from};
    return std::nullopt;
}

// ---- Forecasts

ExpectDmg UnitCommonFunc::GetExpectAtkInfo(UnitData& attacker, UnitData& defender, const UnitData& baseTarget,
                                           EnumData::AttackType type, int targetCount, int targetIndex,
                                           bool isAddEffectGrids) {
    const bool isPenetrating = attacker.CanApplyPenetrationShot(targetCount, targetIndex);
    Blow blow{.attacker = attacker,
              .defender = defender,
              .type = type,
              .startType = type,
              .isSimulate = true,
              .ignoresCriticalDefense = isPenetrating,
              .ignoresIndirectDefense = isPenetrating,
              .isAddEffectGrids = isAddEffectGrids};
    // The damage is computed before baseTarget is set, so only the success rate takes the base
    // target into account.
    const int damage = GetRawAttackDamage(blow);
    blow.baseTarget = &baseTarget;
    float rate = GetAttackSuccessRate(blow);
    constexpr float almostSure = ClientConst::maxUndoActionVisualRatio;
    // The bonus lifts a rate up to the cap and no further. If the cap were 95, 90 with a bonus of
    // 10 would give 95, while 100 would stay 100.
    if (rate < almostSure)
        rate = std::min(rate + GetUndoActionAttackSuccessRate(rate, attacker.unitSide()), almostSure);

    using enum ExpectDmg::ExpectRelation;
    const int relation = GetJobRelation(attacker.userUnit(), defender.userUnit());
    // The damage is a share of the maximum, not of the points left, and isn't cut here: 150
    // against a maximum of 100 gives 1.5.
    return {.unitData = &defender,
            .dmgPct = static_cast<float>(damage) /
                      static_cast<float>(defender.userUnit().maxRes()[UnitResType::HP]),
            .atkPct = FloorToInt(rate),
            .dmgType = UnitResType::HP,
            .relation = relation > 100    ? Strong
                        : relation == 100 ? Normal
                                          : Weak};
}
