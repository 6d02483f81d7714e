// Undo takes back what the player has done: actions of this turn, which costs food when the day's free ones
// are used up, or the whole turn, which costs gold.
#pragma once

#include "battle/record/battle_recorder.h"
#include "engine/objects/routine.h"

namespace BattleRecorder::Manager {

// ---- Actions. While the player looks for a point to go back to, the battle is shown as it was there.

void OnOpenUI();
void ChangeTimeline(const TimelineMarker* marker);  // marker: none shows the battle as it is now
void OnCancelUndo();
// Goes on from the point that is shown: whatever came after it never happened. In an emergency the battle
// does so by itself after it was loaded, and nothing is counted or saved.
void OnConfirmUndo(bool emergency);
// A turn in which the battle was left can have no unit that can still act: the last action is taken back
// then, or the whole turn when its start has kept everybody from acting.
void StepBackWhenAllHaveActed();
int ShownSequence();                               // the sequence of the last action in what is shown
int NumUndoActions(const TimelineMarker* marker);  // how many actions an undo to the marker takes back
int UndoCost();                                    // the price of going on from the point that is shown
engine::Routine PayUndoCost(engine::Callback<void()> successCallback);

// ---- Turns

int UndoTurnCost();
engine::Routine PayUndoTurnCost(engine::Callback<void()> onFail);
void RevertOneTurn();  // goes back to the player's first action in the turn before

// Whether an undo of either kind is being paid for: the battle doesn't end before it is done.
bool IsPaying();

}  // namespace BattleRecorder::Manager
