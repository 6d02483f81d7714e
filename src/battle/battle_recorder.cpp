/*
 * Holds the body of the undo cost query, which answers through NOT_BUILT.
 */
#include "battle/battle_recorder.h"

#include "engine/log.h"

int BattleRecorder::Manager::UndoTurnCost() { return NOT_BUILT("undoing turns"); }
