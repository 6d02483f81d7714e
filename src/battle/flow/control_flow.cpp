#include "battle/flow/control_flow.h"

void ControlFlow::SetCurrentTurn(int turn) {
    runningBattle.prevTurn = std::exchange(runningBattle.currentTurn, turn);
    if (turn >= 0) OnTurnCycleCompleted.Raise();
}
