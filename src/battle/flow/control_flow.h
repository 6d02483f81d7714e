// Leads a battle from turn to turn. What it decides stands in runningBattle.
#pragma once

#include "core/running_battle.h"
#include "core/singleton.h"
#include "engine/callback.h"
#include "engine/log.h"

class UnitData;

class ControlFlow : public SceneSingleton<ControlFlow> {
public:
    engine::Event<ControlStatus> OnStatusChanged;  // the new one
    engine::Event<> OnBattleEnd;
    engine::Event<> OnUnitActionCompleted;
    engine::Event<> OnTurnCycleCompleted;  // a turn has got its number
    engine::Event<> OnTurnOwnerChanged;    // to a side, not to none between sides

    std::vector<UnitData*> unitTurnOrder;  // in battles where units take turns one by one
    void SetCurrentTurn(int turn);

    // The recorder has taken back actions of this turn, or a whole one. In an emergency nobody has asked for
    // it.
    void OnRevertAction(int /*numUndoActions*/, bool /*emergency*/) {
        NOT_BUILT("turns whose actions were undone");
    }
    void OnRevertTurn() { NOT_BUILT("undone turns"); }
};
