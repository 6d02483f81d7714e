#include "battle/ai/action_process.h"

#include "battle/field/quick_path_finder_context.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/player_deeds.h"
#include "battle/rules/attack_targets.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "data/permanent_data.h"
#include "data/tables/skills.h"
#include "pvp/multiplay/battle_play_manager.h"
#include "script/event_scenario.h"

using EnumData::Skills;
using nAI::Action;
using Zorvik::UnitSide;
using ActionType = Action::ActionType;

// It is out of sight until its skill has struck, which lets it come down.
static engine::Routine TakeOff(engine::Ref<UnitData> unit) {
    if (!unit->figure || !Turns().view || runningBattle.fastforward()) co_return;
    unit->figure->Enqueue("WarpStart");
    unit->figure->ShowConditions(false);
    co_await unit->figure->AwaitStates();
}

static engine::Routine Go(Action action, IntVector2 gridPos) {
    ControlFlow& turns = Turns();
    UnitData& unit = *action.actor;
    if (turns.view) turns.view->MoveCamera(unit);
    const auto skill = static_cast<Skills>(action.skillID);
    const bool onlyTeleports = unit.unitId() == 1101110 || unit.unitId() == 1101111;
    const bool flies = skill == Skills::BIRD_FLY_PUSH || skill == Skills::BIRD_FLY_PULL ||
                       skill == Skills::BIRD_FLY;  // and comes down where it was
    if (onlyTeleports || action.teleportGridPos)
        co_await turns.Teleport(&unit, action.teleportGridPos.value_or(gridPos),
                                onlyTeleports ? 0 : action.skillID);
    else if (skill == Skills::BIRD_FLY)
        co_await TakeOff(&unit);
    else if (!flies)
        co_await turns.Move(&unit, gridPos);
}

// Some skills are the caster's own affair, or reach everybody.
static UnitData& TargetOf(const Action& action) {
    constexpr int wholeMap = 9;
    const int type = Tables().skills[action.skillID]->targetType;
    const bool isForCaster = type == ToInt(EnumData::TargetType::NONE) ||
                             type == ToInt(EnumData::TargetType::ME) || !action.target ||
                             UserUnit::GetSkillEffectRangeType(action.skillID) == wholeMap;
    return isForCaster ? *action.actor : *action.target;
}

static engine::Routine Perform(Action action) {
    ControlFlow& turns = Turns();
    UnitData& unit = *action.actor;
    turns.SetControlStatus(ControlStatus::SELECT_UNIT);
    turns.SetControllingUnit(&unit);
    runningScript.lastActUnit = &unit;
    co_await EventScenario::instance().RunAsRoutine();  // it may say something first
    if (runningBattle.isEndBattle || !unit.isAlive()) co_return;
    // The tiles belong to the search, which may go on while the unit walks.
    const IntVector2 gridPos = action.tiles[0].node->gridPos;
    const bool stays = action.type == ActionType::Move && gridPos == unit.gridPos();
    if (!stays && turns.view) co_await turns.view->ShowSelection(unit);
    if (!stays) co_await Go(action, gridPos);

    turns.targetUnitData = action.target;
    switch (action.type) {
        case ActionType::Move:
            co_await engine::NextFrame();
            if (unit.unitSide() == UnitSide::OWN)
                PlayerDeeds::CountAchievement(EnumData::AchievementCheckType::GET_MOVE);
            turns.UnitActionCompleted(unit);
            break;
        case ActionType::Attack:
            turns.Attack(unit, *action.target, EnumData::AttackType::normalAttack,
                         UnitCommonFunc::IsPincer(unit, *action.target, unit.gridPos()));
            break;
        case ActionType::Skill:
            turns.targetUnitData = &TargetOf(action);
            turns.SetControlSkillId(action.skillID);
            turns.UseSkill(unit, *turns.targetUnitData, action.skillID);
            break;
        case ActionType::Item:
            turns.SetControlItemId(action.itemID);
            turns.UseItem(unit, *action.target, action.itemID);
            break;
    }
}

engine::Routine nAI::CarryOut(Action action) {
    if (TheBattle().isMultiplayMode() && action.actor->unitSide() == UnitSide::OWN)
        co_await BattlePlayManager::instance().Insist(
            [action] { return BattlePlayManager::instance().EmitControl(action); });
    else
        co_await Perform(std::move(action));
}

engine::Routine nAI::ProcessPvpAI(Action action) {
    const bool isEntrusted = runningBattle.entrustTurn;  // stays this player's own choice
    co_await Perform(std::move(action));
    runningBattle.entrustTurn = isEntrusted;
}
