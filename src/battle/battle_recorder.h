// Keeps what a battle did, so that it can be undone.
#pragma once

namespace BattleRecorder::Manager {

int UndoTurnCost();  // in gold

}  // namespace BattleRecorder::Manager
