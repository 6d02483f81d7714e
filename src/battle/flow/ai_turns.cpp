/*
 * Chooses which units the computer leads, puts them in order and hands them to the AiManager as
 * one routine. StartAI is the centre: it runs the units, or, when none can act, gives the player's
 * turn back or passes the turn on to the next side. Entrust changes who leads the player's units
 * and calls StartAI itself when the computer takes over in the middle of a turn. The flags that
 * all of this reads and sets live in runningBattle.
 */
#include "battle/flow/ai_turns.h"

#include "battle/ai/ai_manager.h"
#include "battle/ai/unit_ai.h"
#include "battle/field/ignition.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/tables/jobs.h"
#include "ui/ui_components.h"

using EnumData::Conditions;
using Units = AiTurns::Units;
using Zorvik::UnitSide;

// Lower values act first. A unit without a class counts as 0 before its own correction.
static int PriorityOf(const UnitData& unit) {
    const Job* const job = unit.userUnit().job();
    return (job ? job->aiPriority : 0) + unit.userUnit().aiPriorityCorrect;
}
static bool IsReadyToAttack(const UnitData& unit) {
    return unit.userUnit().jobStyle() != EnumData::unitType::civilOfficial &&
           unit.IsAvailableAttack(unit.gridPos());
}
static bool IsHindered(const UnitData& unit) {
    return unit.HasAnyConditions(
        {Conditions::POISON_ID, Conditions::CONFUSE_ID, Conditions::NOMOVE_ID, Conditions::NOART_ID});
}

// Orders the units by the priority of their class, then as they have joined. Units in a bad way wait for the
// others, unless a unit before them can attack at once.
Units AiTurns::OrderUnitDatasToProcessAi(UnitSide side) {
    Units units = TroopMan::instance().GetUnitsBySide(side);
    std::erase_if(units, [](const UnitData* unit) {
        return unit->isExtraTile() || !nAI::HasTurn(*unit) || unit->isDead() || unit->isCompleteAction();
    });
    std::ranges::sort(units, {},
                      [](const UnitData* unit) { return std::pair(PriorityOf(*unit), unit->unitIndex); });
    // Only units before the first ready one can be put back. Take A hindered, B, C ready, D
    // hindered: the partition gives B A C D, the rotation B C D A. If nobody is ready, the
    // hindered units simply end up last.
    const auto ready =
        std::ranges::find_if(units, [](const UnitData* unit) { return IsReadyToAttack(*unit); });
    std::stable_partition(units.begin(), ready, [](const UnitData* unit) { return !IsHindered(*unit); });
    const auto hindered =
        std::find_if(units.begin(), ready, [](const UnitData* unit) { return IsHindered(*unit); });
    std::rotate(hindered, ready, units.end());
    return units;
}

// Units that stand close together act one after the other.
void AiTurns::ReorderAiUnitDatasForNeighbors(Units& units) {
    // Closeness is measured from the first unit of each group, not from one neighbour to the next.
    // The first unit outside the group starts another, and the order within a group stays.
    for (auto next = units.begin(); next != units.end();) {
        const IntVector2 anchor = (*next++)->gridPos();
        next = std::stable_partition(next, units.end(), [anchor](const UnitData* unit) {
            const IntVector2 away = unit->gridPos() - anchor;
            return std::abs(away.x) <= ClientConst::MAX_AIUNITS_NEIGHBOR_DISTANCE_X &&
                   std::abs(away.y) <= ClientConst::MAX_AIUNITS_NEIGHBOR_DISTANCE_Y;
        });
    }
}

static Units CollectAiUnits() {
    // When units take turns one by one, at most the unit in turn acts, whatever its side.
    if (runningBattle.isOrderedUnitTurn) {
        UnitData* const inTurn = UnitTurns().unitTurnOwner();
        return inTurn && inTurn->isAlive() ? Units{inTurn} : Units();
    }
    Units units = AiTurns::OrderUnitDatasToProcessAi(runningBattle.currentTurnOwner);
    if (!TheBattle().isAnnihilationWarMode()) AiTurns::ReorderAiUnitDatasForNeighbors(units);
    return units;
}

void AiTurns::StartAI() {
    Turns().StopAllUnitFlickering();
    if (runningBattle.isEndBattle) return;
    if (Units units = CollectAiUnits(); !units.empty()) {
        // Has to come before the routine starts, so that the player can't touch units while the
        // computer moves them.
        runningBattle.canTouchUnits = false;
        Turns().StartRoutine(nAI::AiManager::Process(std::move(units)));
    } else if (runningBattle.currentTurnOwner == UnitSide::OWN) {
        // The player's side isn't ended for lack of units; the player gets it back.
        TurnOffAI();
    } else if (runningBattle.isBattleStart) {
        // NUM as the owner means that no side is left in this round, so the next round has to be
        // opened before a side can act.
        Turns().EndTurnSide();
        if (runningBattle.currentTurnOwner == UnitSide::NUM) {
            Turns().EndTurn();
            Turns().NextTurn();
            Turns().AvailableTurnSide();
        }
        UIComponents::instance().UpdateButtonStates();
        Battle::Ignition::TestIgnitionSpread();
    }
}

// A turn that is still beginning needs no StartAI: its start hands it over to the player or to the computer.
static bool IsTurnBeginning() {
    using enum ControlStatus;
    const auto status = runningBattle.controlStatus;
    return status == END_OWN_TURN || status == TURN_TRANSITION || status == TURN_START;
}
// In a match the player's units are left to the computer in the opponent's turn, too, when only the opponent
// acts.
void AiTurns::Entrust(bool turn, bool battle) {
    // Read before the flags change. Comparing both states starts the computer only on a real
    // handover, so entrusting the battle during an entrusted turn doesn't start a second routine.
    const bool hasLed = !runningBattle.isUserMode();
    runningBattle.entrustTurn = turn;
    runningBattle.entrustBattle = battle;
    OnEntrustChanged.Raise();
    UIComponents::instance().UpdateButtonStates();
    if (!hasLed && !runningBattle.isUserMode() && !IsTurnBeginning()) StartAI();
}
void AiTurns::TurnOnAIAtMyTurn() { Entrust(true, runningBattle.entrustBattle); }
void AiTurns::TurnOnAI() { Entrust(runningBattle.entrustTurn, true); }
void AiTurns::TurnOffAI() { Entrust(false, false); }

void AiTurns::OnUnitAIComplete() {
    if (runningBattle.isEndBattle) return;
    // The player may have taken over during the action, so who leads is asked anew, and only the
    // computer goes on to another unit.
    runningBattle.canTouchUnits = runningBattle.isUserMode();
    if (!runningBattle.isUserMode()) nAI::AiManager::OnUnitAiComplete();
}
