// Cancelling takes back the player's last choice, skipping leaves out what a unit could still do.

#include "battle/effects/effect_create_object.h"
#include "battle/flow/battle_match.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/record/undo.h"
#include "battle/record/unit_records.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "player/user_options.h"
#include "pvp/user_spells/user_spell_action.h"
#include "ui/depth_manager.h"

using Zorvik::UnitSide;

// ---- Skipping what a unit could still do

bool ControlFlow::CanSkipTurnStatus() const {
    using enum ControlStatus;
    if (atkType == EnumData::AttackType::postAttack) return false;
    switch (runningBattle.controlStatus.value_or(DONE)) {
        case TURN_START:
        case MOVING:
        case DOSOMETHING:
        case PINCER:
        case END_OWN_TURN:
        case DONE:
        case CHECK_RESULT:
        case TURN_TRANSITION:
            return false;
        default:
            return true;
    }
}

void ControlFlow::SkipControllingUnitAction() {
    BattleMatch* const match = BattleMatch::Current();
    UnitData* const unit = match ? UnitTurns().unitTurnOwner() : m_controllingUnit;
    if (unit && match)
        match->SkipTurn(*unit);
    else if (unit)
        UnitActionCompleted(*unit);
}

void ControlFlow::SkipTurn() {
    CancelAllAction(false);
    // Popups stay open while the player only watches a battle.
    const bool isPlayers = !runningMatch.isWatchingBattle && !runningMatch.isReplayBattle;
    if (isPlayers && runningBattle.currentTurnOwner == UnitSide::OWN)
        DepthManager::instance().PopAllNormalPopups();
    if (UnitData* const unit = UnitTurns().unitTurnOwner()) UnitActionCompleted(*unit);
}

// ---- One step back

// After a step back the status, the skill and the item decide what is shown: a list when nothing is chosen
// yet, or else where the chosen thing can be used.
bool ControlFlow::OnCancelAction(std::optional<IntVector2> tapped) {
    using enum ControlStatus;
    UnitData* const unit = m_controllingUnit;
    const bool isMatch = TheBattle().isMultiplayMode();
    const bool isOnItself = unit && tapped && unit->gridPos() == *tapped;
    const auto status = runningBattle.controlStatus.value_or(IDLE);
    if (!isMatch && status == MOVED && !UserOptions::instance().unitMoveWait && isOnItself) return true;
    runningBattle.canTouchUnits = runningBattle.isUserMode();
    if (status == USER_SPELL) {
        SetControllingUnit(nullptr);
        UserSpellAction::instance().ResetData();
        return true;
    }
    if (!unit) {
        if (!isMatch && status == SELECT_UNIT) SetControlStatus(IDLE);
        return !isMatch;
    }
    const auto backToUnit = [&] {
        SetControlStatus(unit->isCompleteMove() ? MOVED : SELECT_UNIT);
        runningBattle.canTouchUnits = false;
    };
    const auto takeMoveBack = [&] {
        if (unit->isCompleteMove()) BattleRecorder::Manager::CancelMovement();
        SetControlStatus(SELECT_UNIT);
        if (SpActionBase* const steps = unit->Get(EnumData::spAction::DASH_DEF)) steps->ResetIntState();
        unit->userUnit().InvalidateStat();
        CheckBattleMapObject(*unit);
    };
    const bool isByItem = isSkillByItem();
    switch (status) {
        case SELECT_UNIT:
            SetControllingUnit(nullptr);
            SetControlStatus(IDLE);
            break;
        case MOVED:
            if (isOnItself) {
                UnitActionCompleted(*unit);
                break;
            }
            takeMoveBack();
            break;
        case ATTACK:
        case PINCER:
            takeMoveBack();
            break;
        case ARTIFICE:
            if (runningBattle.controlSkillId == 0) {
                backToUnit();
                break;
            }
            SetControlSkillId(0);
            if (isByItem) SetControlItemId(0);
            SetControlStatus(isByItem ? USEITEM : ARTIFICE);
            break;
        case USEITEM:
            if (runningBattle.controlItemId == 0)
                backToUnit();
            else
                SetControlItemId(0);
            break;
        case MULTI_TARGET_ATK:
            SetControlStatus(MOVED);
            break;
        case MULTI_TARGET_ART:
            SetControlStatus(m_controlBeforeStatus == QUICK_ARTIFICE ? QUICK_ARTIFICE : ARTIFICE);
            OnControlSKillIdChanged.Raise();
            break;
        case QUICK_ARTIFICE:
        case QUICK_USEITEM:
            SetControlSkillId(0);
            SetControlItemId(0);
            backToUnit();
            break;
        default:
            return status != ARENA_SETTING;
    }
    return true;
}

void ControlFlow::CancelAllAction(bool cancelSelectUnit) {
    using enum ControlStatus;
    for (;;) {
        switch (runningBattle.controlStatus.value_or(IDLE)) {
            case SELECT_UNIT:
                if (!OnCancelAction() || !cancelSelectUnit) return;
                break;
            case USER_SPELL:
            case ARTIFICE:
            case USEITEM:
            case MULTI_TARGET_ATK:
            case MULTI_TARGET_ART:
            case QUICK_ARTIFICE:
            case QUICK_USEITEM:
                if (!OnCancelAction()) return;
                break;
            default:
                return;
        }
    }
}
