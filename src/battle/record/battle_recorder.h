// Keeps what a battle did, turn by turn, so that it can be undone, and gone on with after the client was
// left.
#pragma once

#include <memory>

#include "battle/record/history_element.h"
#include "engine/callback.h"
#include "engine/log.h"

namespace BattleRecorder {

struct Turn : HistoryElement {
    std::vector<std::shared_ptr<Action>> actions;  // as they happened
};

struct History {
    std::vector<std::unique_ptr<Turn>> turns;  // the last one is going on
    Turn* curTurn() const { return turns.empty() ? nullptr : turns.back().get(); }
};

namespace Manager {

extern History history;

// After the action was applied. It is kept when it is worth it, and when a turn is going on.
void Record(std::shared_ptr<Action> action);

// Undo has moved the battle to another point of the turn, or to the turn before.
inline engine::Event<> OnTimelineChange;

int UndoTurnCost();  // in gold

// The battle that the account has left unfinished on this device; 0 without one. That of another account is
// dropped.
inline std::uint64_t ReadBattleSrl(std::string_view /*authId*/) { return NOT_BUILT("unfinished battles"); }

}  // namespace Manager
}  // namespace BattleRecorder
