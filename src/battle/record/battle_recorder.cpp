#include "battle/record/battle_recorder.h"

namespace BattleRecorder::Manager {

History history;

void Record(std::shared_ptr<Action> action) {
    if (Turn* const turn = history.curTurn(); turn && action->NeedToRecord())
        turn->actions.push_back(std::move(action));
}

int UndoTurnCost() { return NOT_BUILT("undoing turns"); }

}  // namespace BattleRecorder::Manager
