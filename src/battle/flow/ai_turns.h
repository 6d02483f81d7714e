// The computer leads units: those of other sides, and the player's while the player leaves them to it.
#pragma once

#include <vector>

#include "core/enums/sides.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"

class UnitData;

class AiTurns : public SceneSingleton<AiTurns> {
public:
    using Units = std::vector<UnitData*>;

    void TurnOnAIAtMyTurn();  // the computer leads for the rest of the player's turn
    void TurnOnAI();          // the computer leads for the rest of the battle
    void TurnOffAI();
    engine::Event<> OnEntrustChanged;  // raised also when the turn passes to another side

    // ControlFlow calls StartAI when a turn begins that the computer leads, and OnUnitAIComplete after each
    // unit's action.
    void StartAI();
    static void OnUnitAIComplete();

    static Units OrderUnitDatasToProcessAi(Zorvik::UnitSide side);
    static void ReorderAiUnitDatasForNeighbors(Units& units);

private:
    void Entrust(bool turn, bool battle);
};
