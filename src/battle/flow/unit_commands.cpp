// Commands to units: to move, to attack, to use a skill or an item.
#include "battle/effects/effect_create_object.h"
#include "battle/effects/effect_use_item.h"
#include "battle/field/map_common_func.h"
#include "battle/field/quick_path_finder_context.h"
#include "battle/flow/attack_flow.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/skill_attack_flow.h"
#include "battle/passives/counters.h"
#include "battle/record/unit_records.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/running_script.h"
#include "ui/show_info_msg.h"

using enum EnumData::spAction;

// Carries out orders to a unit: moves on foot or by warp, attacks, skills and items. Move and
// MoveByEvent look for a path and give it to Walk. Walk and Teleport set the new grid position
// first, then call Arrive to bring the battle's state up to date, and show the auras it returns
// last. Attack, UseSkill and UseItem start their work inside CarryOut, which completes the unit's
// action if that work throws. The grid position changes whether or not a view or a figure is there
// to show it.
engine::Routine ControlFlow::Pause(float seconds) {
    if (view && seconds > 0) co_await engine::Seconds(seconds);
}

// The unit's own tile doesn't count as taken, so an order to stay in place goes through.
static bool IsTakenByOther(IntVector2 gridPos, const UnitData& unit) {
    const UnitData* const there = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
    return there && there != &unit;
}
// The wait lasts as long as the message. A unit without a figure has nowhere to show it, so the
// refusal then takes no time.
static engine::Routine TellThatItIsTaken(const UnitData* unit) {
    constexpr float seen = 0.8f;
    if (!unit->figure) co_return;
    ShowInfoMsg::On(unit->figure->object(), "이동할 수 없는 구간입니다.", seen);
    co_await engine::RealSeconds(seen);
}

// A unit that stands on the tile keeps others from going there. The unit counts as moved also when it stays
// where it is.
engine::Routine ControlFlow::Move(UnitData* unit, IntVector2 toGridPos) {
    // Asked before anything is changed: a refused order leaves touch, control status and records
    // as they were.
    if (IsTakenByOther(toGridPos, *unit)) {
        co_await TellThatItIsTaken(unit);
        co_return;
    }
    runningBattle.canTouchUnits = false;
    QuickPathFinderContext context;
    context.Init(*unit);
    context.BuildFindingArea();
    co_await Walk(unit, context.FindTileNodePath(toGridPos));
}

engine::Routine ControlFlow::MoveByEvent(UnitData* unit, IntVector2 toGridPos) {
    constexpr int anywhere = 255;
    QuickPathFinderContext context;
    context.Init(*unit, anywhere, true);
    context.BuildFindingArea(true, true);
    const IntVector2 from = unit->gridPos();
    // The goal is a tile that the search has found reachable, which may differ from the one asked
    // for. If it is the unit's own tile, the routine ends without Arrive, so unlike in Move
    // nothing is recorded and the status doesn't become MOVED.
    const IntVector2 goal =
        toGridPos == from ? from : MapCommonFunc::GetClosestMovableGridPos(from, toGridPos, context);
    if (goal == from) co_return;
    SetControllingUnit(unit);
    if (view) view->MoveCamera(*unit);
    co_await Walk(unit, context.FindTileNodePath(goal));
}

engine::Routine ControlFlow::Walk(UnitData* unit, std::vector<IntVector2> path) {
    // Position and direction are kept from before the walk, because Arrive records the movement
    // with them after both may have changed.
    const IntVector2 from = unit->gridPos();
    const Zorvik::UnitDirection faced = unit->faceDirection;
    if (!path.empty()) {
        SetControlStatus(ControlStatus::MOVING);
        // A script decides by itself whether its moves are hurried.
        const bool isSeen =
            !(runningScript.isRunning ? runningScript.isFastForwardProcess : runningBattle.fastforward());
        if (unit->figure && isSeen) co_await unit->figure->Walk(path);
        // The unit ends up facing along its last step. On a path of three tiles that step leads
        // from the second to the third; on a path of one tile it starts where the unit stood.
        const IntVector2 before = path.size() > 1 ? path[path.size() - 2] : from;
        unit->SetGridPos(path.back());
        if (!isSeen && view) co_await view->FollowUnit(*unit, 0);
        if (isSeen)
            unit->Turn(
                UnitCommonFunc::getUnitDirection(CoordinateSystem::convertGridPosToWorldPos(before),
                                                 CoordinateSystem::convertGridPosToWorldPos(path.back())));
    }
    // An empty path arrives too, with 0 steps.
    const auto auras = Arrive(*unit, from, faced, static_cast<int>(path.size()));
    if (view && !runningBattle.fastforward()) co_await view->ShowArrival(*unit, auras);
}

engine::Routine ControlFlow::Teleport(UnitData* unit, IntVector2 toGridPos, int skillId) {
    constexpr float cameraTakes = 0.5f;
    const bool isShown = view && unit->figure && !runningBattle.fastforward();
    if (isShown && skillId != 0) co_await view->ShowSkillName(*unit, skillId);
    // Looked up after the skill's name has been shown, so a unit that has come to the tile
    // meanwhile counts.
    if (IsTakenByOther(toGridPos, *unit)) {
        co_await TellThatItIsTaken(unit);
        co_return;
    }
    const IntVector2 from = unit->gridPos();
    runningBattle.canTouchUnits = false;
    SetControlStatus(ControlStatus::MOVING);
    const bool isFarther = toGridPos != from;
    // The figure must finish vanishing at the old tile before the grid position changes. A warp to
    // the unit's own tile skips both animations but still arrives.
    if (isShown && isFarther) {
        unit->figure->Enqueue("WarpStart");
        unit->figure->ShowConditions(false);
        co_await unit->figure->AwaitStates();
    }
    unit->SetGridPos(toGridPos);
    // A warp counts as one step at any distance and doesn't turn the unit, so its present
    // direction is also the earlier one.
    const auto auras = Arrive(*unit, from, unit->faceDirection, 1);
    if (view && isFarther) co_await view->FollowUnit(*unit, isShown ? cameraTakes : 0);
    // The figure is tested again, since the routine has waited since isShown was worked out.
    if (isShown && isFarther && unit->figure) {
        unit->figure->Enqueue("WarpEnd");
        unit->figure->ShowConditions(true);
        co_await unit->figure->AwaitStates();
    }
    if (isShown) co_await view->ShowArrival(*unit, auras);
}

// Answers the passives that auras have given by this arrival.
BattleView::Passives ControlFlow::Arrive(UnitData& unit, IntVector2 from, Zorvik::UnitDirection faced,
                                         int steps) {
    // Needs the new grid position, which both callers set beforehand; otherwise auras would be
    // worked out for the tile just left.
    auto auras = TroopMan::instance().UpdateAllSongAura();
    SetControlStatus(ControlStatus::MOVED);
    PassiveCounters::SetMoveSteps(unit, steps);
    CheckBattleMapObject(unit);
    BattleRecorder::Manager::RecordMovement(unit, from, faced);
    unit.userUnit().InvalidateStat();
    return auras;
}

// The order is taken by value, so this routine keeps it alive until it ends. After a success
// nothing is done here: completing the action is up to the order, as RunUseItem does. After an
// exception the flag is cleared and the action completed here, so that the battle doesn't wait for
// this unit.
engine::Routine ControlFlow::CarryOut(UnitData* unit, engine::Routine order) {
    bool hasFailed = false;
    try {
        co_await order;
    } catch (...) {
        hasFailed = true;
        engine::LogCurrentException("what a unit was told to do");
    }
    if (!hasFailed || !unit) co_return;
    unit->userUnit().inProgressingFlow = false;
    UnitActionCompleted(*unit);
}

void ControlFlow::Attack(UnitData& unit, UnitData& target, EnumData::AttackType type, bool isPincer) {
    unit.userUnit().inProgressingFlow = true;
    StartRoutine(CarryOut(&unit, RunAttack(&unit, &target, type, isPincer)));
}
engine::Routine ControlFlow::RunAttack(UnitData* unit, UnitData* target, EnumData::AttackType type,
                                       bool isPincer) {
    // The flow lives in this routine's frame and so lasts until Run has ended; as a local of
    // Attack it would be gone at the first wait.
    AttackFlow flow(*unit, *target, type, isPincer);
    co_await flow.Run();
}

void ControlFlow::UseSkill(UnitData& unit, UnitData& target, int skillId) {
    unit.userUnit().inProgressingFlow = true;
    // Other than 0 when an item brings the skill about. Such a skill isn't recorded as the unit's
    // last one. The local copy keeps the choice below the same, whatever the started routine does
    // to the field.
    const int itemId = runningBattle.controlItemId;
    if (itemId == 0) BattleRecorder::Manager::RecordLastSkill(unit, skillId);
    StartRoutine(CarryOut(&unit, RunUseSkill(&unit, &target, skillId)));
    if (itemId == 0) return;
    runningBattle.lastControlItemId = itemId;
    // Applied directly and not through Carry, so no change is shown for the item itself.
    std::make_shared<EffectUseItem>(unit, target, itemId)->Apply();  // the item is used up
}
engine::Routine ControlFlow::RunUseSkill(UnitData* unit, UnitData* target, int skillId) {
    SkillAttackFlow flow(*unit, *target, skillId);
    co_await flow.Run();
}

void ControlFlow::UseItem(UnitData& unit, UnitData& target, int itemId) {
    StartRoutine(CarryOut(&unit, RunUseItem(&unit, &target, itemId)));
}
engine::Routine ControlFlow::RunUseItem(UnitData* unit, UnitData* target, int itemId) {
    co_await Carry(std::make_shared<EffectUseItem>(*unit, *target, itemId));
    UnitActionCompleted(*unit);
    runningBattle.lastControlItemId = itemId;
}

// Runs passives that act when their unit falls, once the blow has been shown.
engine::Routine ControlFlow::DoLastDeeds(UnitData* fallen) {
    // A unit that is alive by now does none of these deeds.
    if (fallen->isAlive()) co_return;
    for (const EnumData::spAction id :
         {DRAGON_ANGER, CREATE_FIRE_ON_RETREAT, FIRE_ANGER, LAST_BREATH_PCT_RUNE, LAST_FIGHT_RUNE}) {
        // Looked up anew in each round, since the deed before may have changed what the unit has.
        SpActionBase* const passive = fallen->Get(id);
        if (!passive) continue;
        // Only CREATE_FIRE_ON_RETREAT is asked whether it is due; for the others it is enough that
        // the unit has them. The order of the test spares them the question, which can draw a
        // random number.
        const bool isDue =
            id != CREATE_FIRE_ON_RETREAT || passive->OnGetCalculatedBoolResult(false, std::array{fallen});
        if (isDue) co_await Do(passive);
    }
    if (view) view->ShowLastDeeds(*fallen);
}
