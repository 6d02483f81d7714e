#include "battle/ai/ai_manager.h"

#include "battle/ai/action_process.h"
#include "battle/ai/action_search.h"
#include "battle/flow/battle_match.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/orders.h"
#include "battle/units/unit_data.h"
#include "core/battle/scene_data_pipe.h"
#include "data/condition_util.h"
#include "data/tables/ai.h"
#include "data/tables/jobs.h"
#include "engine/log.h"

using EnumData::Conditions;
using EnumData::UnitActionChangeReason;
using nAI::ActionSearch;

namespace {

// How far a unit has come in its side's turn. The lower ones go first.
enum class Priority {
    HasMoved,        // moved by the player's hand: the unit finishes what was begun
    ChoosingAction,  // the unit's tile was taken: the unit goes on with the other actions that it has found
    Yieldee,         // makes room for another unit
    Yielder,         // waits until another unit has made room
    Waiting,
    NeedToRecover,  // in a bad way: others may help the unit first
    Complete
};

struct UnitTurn {
    UnitData* unit;
    Priority priority = Priority::Waiting;
    ActionSearch::Offer offer{{}, 0};
};

// The side's turn that is being played. The object goes with its battle.
struct SideTurn : SceneSingleton<SideTurn> {
    std::vector<UnitTurn> units;
    UnitData *running = nullptr, *prev = nullptr;  // the unit that acts now, and the one that acted last
    int count = 0;  // counts the turns, to tell an earlier one that is still waiting
    ActionSearch search;

    UnitTurn* Find(const UnitData* unit) {
        const auto turn = std::ranges::find(units, unit, &UnitTurn::unit);
        return turn == units.end() ? nullptr : &*turn;
    }
    void Begin(const std::vector<UnitData*>& aiUnits);
    UnitTurn* Front();
    bool Yield(UnitTurn& yielder, const nAI::Action& action);
};

SideTurn& Side() { return SideTurn::instance(); }

void SideTurn::Begin(const std::vector<UnitData*>& aiUnits) {
    ++count;
    units.clear();
    for (UnitData* const unit : aiUnits)
        if (unit->isAlive() && !unit->isCompleteAction()) units.push_back({unit});
    running = nullptr;
}

// Whether the player has moved the unit, and has left the rest to the computer.
bool HasMovedByHand(const UnitData& unit) {
    return unit.unitSide() == Zorvik::UnitSide::OWN && unit.isCompleteMove() &&
           Turns().controllingUnit() == &unit;
}

UnitTurn* SideTurn::Front() {
    const bool isWar = TheBattle().isAnnihilationWarMode();
    const auto rank = [&](const UnitTurn& turn) {
        const int away = prev && !isWar ? prev->gridPos().ManhattanDistance(turn.unit->gridPos()) : 0;
        return static_cast<int>(turn.priority) * 1000 + turn.unit->userUnit().priority() + away;
    };
    for (UnitTurn& turn : units)
        if (turn.unit->isDead() || turn.unit->isCompleteAction())
            turn.priority = Priority::Complete;
        else if (HasMovedByHand(*turn.unit))
            turn.priority = Priority::HasMoved;
    std::ranges::stable_sort(units, {}, rank);
    return units.empty() || units[0].priority == Priority::Complete ? nullptr : &units[0];
}

// Whether the unit on the tile that the action needs acts first, to make room.
bool SideTurn::Yield(UnitTurn& yielder, const nAI::Action& action) {
    const TileNode& tile = *action.tiles[0].node;
    UnitTurn* const yieldee = Find(&tile.unitData->baseUnit());
    if (!yieldee || yieldee->priority != Priority::Waiting ||
        yieldee->unit->HasAnyConditions(ConditionUtil::holding))
        return false;
    yielder.priority = Priority::Yielder;
    yieldee->priority = Priority::Yieldee;
    yieldee->offer = {tile.gridPos, search.yieldPoint()};
    return true;
}

// Some units have no turn of their own, or are told to stand by.
bool WantsToAct(const UnitData& unit) {
    if (unit.aiOrders.isSpawner) return true;
    const AITendency* const tendency = nAI::GetParts(unit).tendency;
    const Job* const job = unit.userUnit().job();
    return tendency && tendency->standBy == 0 && job && job->hasTurn != 0;
}

// The action that the unit takes now. None when only its place in the order has changed. An action without an
// actor means that the unit does nothing.
std::optional<nAI::Action> Choose(UnitTurn& turn) {
    SideTurn& side = Side();
    if (!WantsToAct(*turn.unit)) return nAI::Action();
    const Priority priority = turn.priority;
    if (priority != Priority::ChoosingAction) {
        if (priority != Priority::HasMoved && priority != Priority::NeedToRecover &&
            turn.unit->HasAnyConditions(
                {Conditions::CONFUSE_ID, Conditions::NOMOVE_ID, Conditions::NOART_ID})) {
            turn.priority = Priority::NeedToRecover;
            return std::nullopt;
        }
        side.search.FindBestAction(*turn.unit, std::exchange(turn.offer, {{}, 0}),
                                   priority == Priority::HasMoved);
    }
    const auto isRefused = [](const nAI::Action& action) {
        return !action.tiles[0].node->unitData && Orders::WhyNot(nAI::OrderOf(action));
    };
    const nAI::Action* best = side.search.bestAction();
    for (; best && isRefused(*best); best = side.search.bestAction()) side.search.RejectBestAction();
    if (!best) return nAI::Action();
    if (!best->tiles[0].node->unitData) return *best;
    if (!side.Yield(turn, *best)) {
        side.search.RejectPosition(best->tiles[0].node->gridPos);
        turn.priority = Priority::ChoosingAction;
    }
    return std::nullopt;
}

// Whether the player's last order is still under way.
bool IsBusy() {
    const auto status = runningBattle.controlStatus;
    return status == ControlStatus::MOVING || status == ControlStatus::DOSOMETHING ||
           status == ControlStatus::DONE;
}

engine::Routine DoNothing(UnitData* unit) {
    co_await engine::NextFrame();
    if (BattleMatch* const match = BattleMatch::Current())
        co_await match->Insist({.deed = Order::Deed::Stay, .unit = *unit});
    else
        Turns().UnitActionCompleted(*unit);
}

}  // namespace

engine::Routine nAI::AiManager::Process(std::vector<UnitData*> aiUnits) {
    Side().Begin(aiUnits);
    const int turn = Side().count;
    if (aiUnits.empty()) {
        co_await engine::NextFrame();
        Turns().EndTurnSide();
    }
    while (!runningBattle.isUserMode() && Side().count == turn && !Side().units.empty()) {
        if (Side().running || IsBusy() || (isStepByStep && !mayStep)) {
            co_await engine::NextFrame();
            continue;
        }
        UnitTurn* const front = Side().Front();
        if (!front) break;
        std::optional<Action> action = Action();  // an error in the search costs the unit its turn, no more
        engine::Guard("the computer's choice", [&] { action = Choose(*front); });
        if (!action) continue;
        mayStep = false;
        UnitData* const unit = Side().running = front->unit;
        if (action->actor)
            co_await CarryOut(*action);
        else
            co_await DoNothing(unit);
    }
}

void nAI::AiManager::OnUnitAiComplete() {
    SideTurn& side = Side();
    if (!side.running) return;
    if (UnitTurn* const turn = side.Find(side.running)) *turn = {side.running};  // the unit may act again
    side.prev = std::exchange(side.running, nullptr);
}

void nAI::AiManager::Reset() {
    Side().units.clear();
    Side().running = nullptr;
}
void nAI::AiManager::ResetOnTurnStart() { Side().prev = nullptr; }

void nAI::AiManager::ResetUnitAi(UnitData& unit, UnitActionChangeReason reason) {
    if (!SideTurn::hasInstance() || Side().units.empty()) return;
    UnitTurn* const turn = Side().Find(&unit);
    if (reason == UnitActionChangeReason::eventEntryReturn) {
        if (unit.unitSide() == runningBattle.currentTurnOwner && Side().running != &unit)
            unit.SetCompleteAction(true, reason);
    } else if (turn) {
        *turn = {&unit};
    } else if (reason == UnitActionChangeReason::skillReturn) {
        Side().units.push_back({&unit});
    }
}
