// Taps on tiles, as orders to the selected unit: the steps that all clients of a match see.
#include "battle/field/quick_path_finder_context.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/orders.h"
#include "battle/rules/attack_targets.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/localized_text.h"

using Zorvik::UnitSide;
using enum ControlStatus;

// While a unit is only selected, a refused tap also cancels the selection. In the other statuses
// the unit keeps its status and the player can tap again.
static void Refuse(IntVector2 gridPos, const LocalizedText& reason) {
    if (Turns().view) Turns().view->ShowRefusal(reason, true);
    if (runningBattle.controlStatus == SELECT_UNIT) Turns().OnCancelAction(gridPos);
}

// The shape is laid from the unit's present tile towards the target, so after a move this has to
// be asked again from the new tile.
static bool StrikesAnArea(const UnitData& unit, const UnitData& target) {
    return unit.Has(EnumData::spAction::WHEELS_UP) ||
           UnitMetaData::GetEffectAreaShape(unit.userUnit().normalAttackEffectRangeType(), unit.gridPos(),
                                            target.gridPos())
                   .Length() > 1;
}

void Orders::AimAt(UnitData& target, ControlStatus status) {
    // The target is set before anybody hears of the status. Strike later needs the earlier status:
    // after ATTACK and then MULTI_TARGET_ATK, a second change to MULTI_TARGET_ATK would make it
    // look as if no plain attack had been asked for.
    Turns().targetUnitData = &target;
    // SetControlStatus would forget the status from before the aiming.
    if (runningBattle.controlStatus == status)
        Turns().OnStatusChanged.Raise(status);
    else
        Turns().SetControlStatus(status);
}

// Whoever is provoked can only go for the one who did it.
static bool RefusesFor(const UnitData& unit, const UnitData& target, IntVector2 gridPos) {
    if (!unit.provoker() || unit.provoker() == &target.baseUnit()) return false;
    Refuse(gridPos, "도발한 적만 노릴 수 있습니다.");
    return true;
}

// The nearest tile from which the unit reaches the target; of several the first.
static std::optional<IntVector2> FindPlaceToStrike(UnitData& unit, const UnitData& target, bool isPincer) {
    QuickPathFinderContext context;
    context.Init(unit);
    context.BuildFindingArea();
    std::optional<IntVector2> nearest;
    for (const TileNode& node : context.nodes()) {
        const IntVector2 from = node.gridPos;
        // For a pincer the tile must also adjoin the target and have a partner for it; a plain
        // attack needs only the reach.
        if (!node.isMovableTile() ||
            (isPincer && (!UnitCommonFunc::IsAroundAtTargetPos(target.gridPos(), from) ||
                          !UnitCommonFunc::IsPincer(unit, target, from))) ||
            !unit.IsAvailableAttackByTargetObj(from, target, false))
            continue;
        // Measured in a straight count of tiles, not along the path. Of the distances 3, 2, 2 the
        // second tile wins, since an equal one doesn't replace it. The unit's own tile has
        // distance 0, so a unit that already reaches the target stays.
        if (!nearest || from.ManhattanDistance(unit.gridPos()) < nearest->ManhattanDistance(unit.gridPos()))
            nearest = from;
    }
    return nearest;
}

// An attack that strikes an area shows the player first whom it would strike, unless others join in.
static engine::Routine GoAndStrike(Order attack) {
    // Going is an order of its own, so that the flow can stop between the move and the attack.
    co_await Orders::CarryOut({.deed = Order::Deed::Go, .unit = attack.unit, .from = attack.from});
    if (attack.unit.isCompleteAction()) co_return;  // an error on the way has cost the action
    // The unit has arrived; with the tile left in, the attack would send it there once more.
    attack.from.reset();
    if (attack.isAlone && StrikesAnArea(attack.unit, *attack.target))
        Orders::AimAt(*attack.target, MULTI_TARGET_ATK);
    else
        co_await Orders::CarryOut(attack);
}

static void OrderSelected(UnitData& unit, IntVector2 gridPos) {
    // In a match the side isn't asked here, as the taps of both players are carried out by this
    // code. WhyNot still refuses a unit that hasn't the turn.
    const bool leadsAll = runningBattle.isAllControlMode || TheBattle().isMultiplayMode();
    if (!leadsAll && unit.unitSide() != UnitSide::OWN) {
        // The entries follow the values of UnitSide, and at() throws for a value beyond them. The
        // empty one is for the player's own units, which don't get here.
        constexpr std::array refusals{"", "우군은 조작할 수 없습니다", "적군은 조작할 수 없습니다",
                                      "적의 원군은 조작할 수 없습니다"};
        return Refuse(gridPos, refusals.at(static_cast<std::size_t>(unit.unitSide())));
    }
    if (unit.isCompleteAction()) return Refuse(gridPos, "행동을 마친 유닛은 조작할 수 없습니다");
    // Only the opposing group is searched, so a tap on a friend's tile counts as a wish to go
    // there, and WhyNot decides on it.
    UnitData* const there =
        UnitCommonFunc::GetGridUnitData(gridPos, UnitCommonFunc::GetOppositGroup(unit.unitSide()));
    // Start and not Give: the clients of a match share the tap itself, so each carries it out
    // without asking the server.
    if (!there) return void(Orders::Start({.deed = Order::Deed::Go, .unit = unit, .from = gridPos}));
    UnitData& target = there->baseUnit();  // the tapped unit may be a part of a big one
    if (RefusesFor(unit, target, gridPos)) return;
    // All tiles are searched for a pincer first, so a pincer four tiles away is preferred to a
    // plain attack from the next tile. When neither search finds a place, nothing happens.
    for (const bool isPincer : {true, false})
        if (const auto from = FindPlaceToStrike(unit, target, isPincer)) {
            const Order attack{.deed = Order::Deed::Attack,
                               .unit = unit,
                               .target = &target,
                               .from = from,
                               .isAlone = !isPincer};
            // CarryOut doesn't check, so the whole order is checked here before the unit sets out.
            // A refused pincer isn't tried again as a plain attack.
            if (!Orders::WhyNot(attack)) Turns().StartRoutine(GoAndStrike(attack));
            return;
        }
}

// Other units join in the attack, unless the player has asked for a plain one.
static void Strike(UnitData& unit, UnitData& target) {
    // On the second tap of an area attack the status no longer tells what was asked for, so the
    // one before it decides: ATTACK means alone, PINCER means together.
    const bool isAlone =
        runningBattle.controlStatus == ATTACK ||
        (runningBattle.controlStatus == MULTI_TARGET_ATK && Turns().controlBeforeStatus() == ATTACK);
    Orders::Start({.deed = Order::Deed::Attack, .unit = unit, .target = &target, .isAlone = isAlone});
}

static void OrderAttack(UnitData& unit, IntVector2 gridPos) {
    if (unit.HasConditions(EnumData::Conditions::NOATK_ID))
        return Refuse(gridPos, "공격 금지 상태이상으로 공격할 수 없습니다.");
    UnitData* const there =
        UnitCommonFunc::GetGridUnitData(gridPos, UnitCommonFunc::GetOppositGroup(unit.unitSide()));
    // RefusesFor comes last because it speaks to the player: a tap on nobody, or on somebody out
    // of reach, is passed over in silence.
    if (!there || !unit.IsAvailableAttackByTargetObj(there->baseUnit()) || RefusesFor(unit, *there, gridPos))
        return;
    if (StrikesAnArea(unit, there->baseUnit()))
        Orders::AimAt(there->baseUnit(), MULTI_TARGET_ATK);
    else
        Strike(unit, there->baseUnit());
}

static void ConfirmAreaAttack(UnitData& unit, IntVector2 gridPos) {
    UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
    if (unit.isCompleteAction()) return;
    // A second tap on the unit already aimed at is the confirmation.
    if (target && target == Turns().targetUnitData) return Strike(unit, *target);
    if (target && unit.IsAvailableAttackByTargetObj(target->baseUnit())) {
        if (!RefusesFor(unit, *target, gridPos)) Orders::AimAt(*target, MULTI_TARGET_ATK);
        return;
    }
    // A tap that finds no target ends the aiming but not the action: back in MOVED, the unit can
    // choose again.
    Turns().targetUnitData = nullptr;
    Turns().SetControlStatus(MOVED);
    if (Turns().view) Turns().view->ShowRefusal("공격 대상이 없습니다.", false);
}

// Has to name the same statuses as the switch in TapTile, or the clients of a match would no
// longer carry out the same taps.
bool Orders::IsShared(ControlStatus status) {
    return status == SELECT_UNIT || status == MOVED || status == ATTACK || status == PINCER ||
           status == MULTI_TARGET_ATK;
}

void Orders::TapTile(UnitData& unit, IntVector2 gridPos) {
    if (unit.HasConditions(EnumData::Conditions::CONFUSE_ID)) return;
    // No status at all counts as IDLE, in which a tap does nothing.
    switch (runningBattle.controlStatus.value_or(IDLE)) {
        case SELECT_UNIT:
            return OrderSelected(unit, gridPos);
        case MOVED:
        case ATTACK:
        case PINCER:
            return OrderAttack(unit, gridPos);
        case MULTI_TARGET_ATK:
            return ConfirmAreaAttack(unit, gridPos);
        default:
            return;
    }
}
