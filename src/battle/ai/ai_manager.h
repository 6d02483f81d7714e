// Plays a side's turn for the computer, and the player's turn while the player leaves it to the computer:
// chooses the order of the units, and carries out their actions.
#pragma once

#include "core/enums/units.h"
#include "engine/objects/routine.h"

class UnitData;

namespace nAI::AiManager {

// Plays the units. Their order breaks ties: units close to each other act one after the other, units in a bad
// condition come last, and a unit on a tile that another one wants leaves first.
engine::Routine Process(std::vector<UnitData*> aiUnits);
void OnUnitAiComplete();  // called when the unit in turn has acted
void Reset();             // called when the side's turn is over
void ResetOnTurnStart();

// For developers: each unit waits until it is told to act.
inline bool isStepByStep = false, mayStep = false;

// Called when a unit can act anew, or has come in the middle of its side's turn, in which it won't act.
void ResetUnitAi(UnitData& unit, EnumData::UnitActionChangeReason reason);

}  // namespace nAI::AiManager
