// The loop of turns: what follows an action, when a side's turn is over, and which side comes next.

#include "battle/ai/ai_manager.h"
#include "battle/effects/effect_turn.h"
#include "battle/field/arrow_rain.h"
#include "battle/field/battle_map_object.h"
#include "battle/field/battle_missions.h"
#include "battle/field/battle_weather.h"
#include "battle/field/ignition.h"
#include "battle/flow/ai_turns.h"
#include "battle/flow/battle_clock.h"
#include "battle/flow/battle_match.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/record/battle_recorder.h"
#include "battle/record/unit_records.h"
#include "battle/rules/sides.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_match.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "modes/raids/raid_battle.h"
#include "modes/world_boss/world_boss_battle.h"
#include "pvp/brawl/brawl_tags.h"
#include "pvp/user_spells/user_spell_rule.h"
#include "script/event_scenario.h"
#include "ui/ui_components.h"

using EnumData::BattleMode;
using EnumData::UnitActionChangeReason;
using Zorvik::UnitSide;

// Lets the event script do whatever is due now.
engine::Routine ControlFlow::RunEvents() { co_await EventScenario::instance().RunAsRoutine(); }

static void LetPlayerTouchUnits() { runningBattle.canTouchUnits = runningBattle.isUserMode(); }

// ---- Sides

UnitSide ControlFlow::SideAfter(UnitSide side) const {
    if (side == UnitSide::NUM) return FirstSide();
    const bool isLastOfGroup = side == UnitSide::ALLY || side == UnitSide::ENEMYALLY;
    if (!isLastOfGroup) return static_cast<UnitSide>(ToInt(side) + 1);
    const bool isOwnGroup = side == UnitSide::ALLY;
    if (isOwnGroup != runningBattle.isOwnGroupFirst) return UnitSide::NUM;
    return isOwnGroup ? UnitSide::ENEMY : UnitSide::OWN;
}

// The first side that has anybody, from the current one on or (frontCheck) from the one after it; none when
// the turn is over.
UnitSide ControlFlow::GetAvailableTurnSide(UnitSide current, bool frontCheck) const {
    if (frontCheck) current = SideAfter(current);
    while (current != UnitSide::NUM && TroopMan::instance().GetAvailableUnitCnt(current) == 0)
        current = SideAfter(current);
    return current;
}

bool ControlFlow::IsPriorTurn(UnitSide side) const {
    const bool isOwnGroup = side == UnitSide::OWN || side == UnitSide::ALLY;
    return !runningBattle.isOrderedUnitTurn && isOwnGroup == runningBattle.isOwnGroupFirst;
}

void ControlFlow::SetCurrentTurnOwner(UnitSide side) {
    const bool isNew = std::exchange(runningBattle.currentTurnOwner, side) != side;
    if (isNew && side != UnitSide::NUM) {
        ProcessTurnStart();
        OnTurnOwnerChanged.Raise();
    }
    AiTurns::instance().OnEntrustChanged.Raise();
}

void ControlFlow::NextTurnSide(UnitSide current, bool frontCheck) {
    runningBattle.entrustTurn = false;
    LetPlayerTouchUnits();
    BeginTurnOf(runningBattle.isOrderedUnitTurn ? UnitTurns().NextUnit(frontCheck)
                                                : GetAvailableTurnSide(current, frontCheck));
}

// The turn's owner is recorded before anything that happens in the turn, since the later entries go by it.
void ControlFlow::BeginTurnOf(UnitSide side) {
    std::make_shared<EffectTurnOwner>(side)->Apply();
    runningBattle.currentTurnOwner = UnitSide::NUM;
    SetCurrentTurnOwner(side);
}

void ControlFlow::AvailableTurnSide() {
    NextTurnSide(runningBattle.isOrderedUnitTurn ? UnitSide::NUM : FirstSide(), false);
}

void ControlFlow::StopAllUnitFlickering() {
    m_notification.Stop();
    for (const UnitData* const unit : TroopMan::instance().allUnitData())
        if (unit->figure) unit->figure->SetFlickering(false);
}

static void LetActAgain(const ControlFlow::Units& units) {
    for (UnitData* const unit : units)
        if (unit->isAlive()) unit->SetCompleteAction(false, UnitActionChangeReason::turnChange);
}

void ControlFlow::EndTurnSide() {
    if (BattleMatch* const match = BattleMatch::Current()) match->OnTurnEnd();
    SetControlStatus(ControlStatus::END_OWN_TURN);
    UnitData* const owner = UnitTurns().unitTurnOwner();
    const TroopMan& troops = TroopMan::instance();
    Units units = troops.GetUnitsBySide(owner ? owner->unitSide() : runningBattle.currentTurnOwner);
    if (owner && !std::ranges::all_of(units, &UnitData::isCompleteAction)) units = {owner};
    StopAllUnitFlickering();
    LetActAgain(units);
    nAI::AiManager::Reset();
    NextTurnSide(runningBattle.currentTurnOwner, true);
    runningBattle.usedUndoActionCountByTurn = 0;
}

// ---- Turns

void ControlFlow::SetCurrentTurn(int turn) {
    runningBattle.prevTurn = std::exchange(runningBattle.currentTurn, turn);
    if (turn >= 0) OnTurnCycleCompleted.Raise();
}

// Takes the turn's number from the record: what comes with a new turn has happened already.
void ControlFlow::StayInRecordedTurn() {
    runningBattle.currentTurn = runningBattle.prevTurn =
        static_cast<int>(BattleRecorder::Manager::history.turns.size()) - 1;
}

// Every unit is ready for its next turn. The present turn has begun for its unit when the record ends with a
// marker: it may have acted already, when it can act twice.
void ControlFlow::StayInRecordedUnitTurn() {
    UnitTurns().InitUnitTurn();
    m_hasTurnBegun = dynamic_cast<BattleRecorder::TimelineMarker*>(BattleRecorder::Manager::GetLastAction());
    for (UnitData* const unit : UnitTurns().unitTurnOrder) {
        const bool goesOn = m_hasTurnBegun && unit == UnitTurns().unitTurnOwner();
        unit->SetCompleteMove(false);
        unit->SetCompleteAction(false, goesOn ? Reason::revert : Reason::turnChange);
    }
    BattleRecorder::Manager::KeepUnitsAgain();
}

void ControlFlow::EndTurn() {
    TroopMan::instance().OnEndTurn();
    BattleRecorder::Manager::OnFinishTurn();
    if (BattleMatch* const match = BattleMatch::Current()) match->ResetRandomIndex();
    BattleWeather::instance().BeginTurn();
    if (runningBattle.isOrderedUnitTurn) return;
    for (const UnitData* const unit : TroopMan::instance().GetUnitsBySide(UnitSide::OWN))
        if (unit->figure) unit->figure->ShowRoleMarker(true);
}

void ControlFlow::NextTurn() {
    std::make_shared<EffectTurn>(runningBattle.currentTurn + 1)->Apply();
    BattleMissions::instance().RecordMissionStatus(EnumData::BattleMissionType::Win);
    if (!TheBattle().isCompetitionAnnihilationMode()) return;
    if (UserSpellRule::IsOn() && !Battle::ArrowRain::instance().finished())
        UserSpellRule::instance().PayTurnCompleted();
    if (runningMatch.isContinuedBattle || runningMatch.isLoadingBattleForWatching)
        Battle::ArrowRain::instance().DoOnlyDamage();
}

// ---- Passing the turn to another side for a script

bool ControlFlow::NeedToPassTurnTo(UnitSide side) const {
    if (side != runningBattle.currentTurnOwner) return true;
    return std::ranges::any_of(TroopMan::instance().GetUnitsBySide(side), [](const UnitData* unit) {
        return unit->isAlive() && unit->isCompleteAction();
    });
}

void ControlFlow::SetPendingTurnSide(UnitSide side) {
    if (!NeedToPassTurnTo(side)) return;
    m_pendingTurnOwner = side;
    if (std::exchange(runningBattle.entrustTurn, false)) UIComponents::instance().UpdateButtonStates();
}

// Sides in between lose their turn. To come back to a side that has had its turn, the battle goes on to the
// next turn.
void ControlFlow::PassTurnSideTo() {
    if (m_pendingTurnOwner == UnitSide::NUM) return;
    SetControlStatus(ControlStatus::END_OWN_TURN);
    StopAllUnitFlickering();
    nAI::AiManager::Reset();
    UnitSide side = runningBattle.currentTurnOwner;
    do {
        const Units units = TroopMan::instance().GetUnitsBySide(side);
        for (UnitData* const unit : units)
            if (unit->isAlive() && !unit->isCompleteAction()) CompleteAction(*unit, Reason::normal);
        LetActAgain(units);
        if (side == UnitSide::ENEMYALLY) {
            EndTurn();
            NextTurn();
            side = UnitSide::OWN;
        } else {
            side = static_cast<UnitSide>(ToInt(side) + 1);
        }
    } while (side != m_pendingTurnOwner);
    m_pendingTurnOwner = UnitSide::NUM;
    BeginTurnOf(side);
}

// ---- Actions

// Completes the action for the unit itself: its side captures what the unit stands on, and the unit can do no
// more.
void ControlFlow::CompleteAction(UnitData& unit, Reason reason) {
    BattleMissions::instance().UpdateSurviveMission();
    BattleMapObject::CaptureBattleMapObjects(unit);
    unit.SetCompleteAction(true, reason);
    BattleRecorder::Manager::OnUnitActionComplete(unit);
    if (WorldBossBattleController::hasInstance()) WorldBossBattleController::instance().SendDamageToServer();
    if (RaidBattleController::hasInstance()) RaidBattleController::instance().SendDamageToServer();
    if (unit.figure) unit.figure->ShowRoleMarker(false);
}

void ControlFlow::UnitActionCompleted(UnitData& unit) {
    atkType = flowAtkType = EnumData::AttackType::normalAttack;
    CompleteAction(unit, Reason::normal);
    SetControlStatus(ControlStatus::DONE);
    LetPlayerTouchUnits();
    OnUnitActionCompleted.Raise();
    StartRoutine(ActionComplete(&unit));
}

engine::Routine ControlFlow::UnitActionCompleted(Units units, Reason reason) {
    for (UnitData* const unit : units) {
        if (unit->isCompleteAction()) continue;  // two enemies can keep the same unit from acting
        CompleteAction(*unit, reason);
        SetControlStatus(ControlStatus::DONE);
        LetPlayerTouchUnits();
        OnUnitActionCompleted.Raise();
        co_await ActionComplete(unit);
    }
}

engine::Routine ControlFlow::ActionComplete(UnitData* unit) {
    // A passive can end the unit's action before the player can decide anything.
    const bool isTurnStarting = m_controlBeforeStatus == ControlStatus::TURN_START;
    runningScript.lastActUnit = unit;
    if (!runningBattle.isUserMode()) co_await engine::NextFrame();
    if (const auto burns = Battle::Ignition::Burn(*unit)) co_await Carry(burns);
    const UnitSide owner = runningBattle.currentTurnOwner;
    const int turn = m_turnStarts;
    co_await RunEvents();
    co_await ProcessComaUnits();
    co_await engine::NextFrame();
    co_await RunEvents();
    runningScript.lastActUnit = nullptr;
    SetControllingUnit(nullptr);
    SetControlSkillId(0);
    SetControlItemId(0);
    targetUnitData = nullptr;
    if (SpActionBase* const counting = unit->Get(EnumData::spAction::ATK_DEFENCT);
        counting &&
        (runningBattle.isOrderedUnitTurn ? unit == UnitTurns().unitTurnOwner() : unit->unitSide() == owner))
        counting->ResetIntState();

    PassTurnSideTo();
    if (runningBattle.currentTurnOwner != owner || m_turnStarts != turn) co_return;  // another turn has begun
    if (TheBattle().isArenaMode()) std::make_shared<EffectStoreRandomTableIndex>()->Apply();

    if (TroopMan::instance().GetTurnCompleted(owner)) {
        UnitData* const done = UnitTurns().unitTurnOwner();
        if (done) UnitTurns().OnUnitTurnComplete(*done);
        AiTurns::OnUnitAIComplete();
        EndTurnSide();
        const UnitData* const next = UnitTurns().unitTurnOwner();
        const bool isReplaced = next && next == BrawlTags::taggingUnitData();
        // The next turn has begun already when it has no banner, and its time runs.
        const bool hasBegun = runningBattle.controlStatus == ControlStatus::IDLE;
        if (TheBattle().isMultiplayMode() && !isReplaced && !hasBegun) BattleClock::instance().StopTimer();
    } else {
        SetControlStatus(isTurnStarting ? ControlStatus::TURN_START : ControlStatus::IDLE);
        AiTurns::OnUnitAIComplete();
    }
    if (runningBattle.currentTurnOwner == UnitSide::NUM) {  // nobody is left to act in this turn
        EndTurn();
        NextTurn();
        co_await RunEvents();
        AvailableTurnSide();
    }
    UIComponents::instance().UpdateButtonStates();
    Battle::Ignition::TestIgnitionSpread();
}

void ControlFlow::OnRevertTurn() {
    ++usedUndoTurnCount;
    StayInRecordedTurn();
    SetControllingUnit(nullptr);
    runningBattle.canTouchUnits = false;  // units can't be touched until the turn has begun again
    runningBattle.entrustTurn = false;    // the player wants another turn than that of the computer
    SetControlStatus(ControlStatus::TURN_TRANSITION);
    m_hasTurnBegun = true;
    runningBattle.currentTurnOwner = UnitSide::NUM;
    SetCurrentTurnOwner(UnitSide::OWN);
    for (UnitData* const unit : TroopMan::instance().allUnitData())  // actions of other sides aren't recorded
        if (unit->unitSide() != UnitSide::OWN) unit->SetCompleteAction(false, UnitActionChangeReason::revert);
    BattleRecorder::Manager::KeepUnitsAgain();
    BattleMissions::instance().RecordMissionStatus(EnumData::BattleMissionType::Win);
    OnTurnReverted.Raise();
    StopAllUnitFlickering();
}
