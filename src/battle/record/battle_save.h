// The save of a battle that is going on: what it was begun with, and its history. From these the battle goes
// on after the client was left, or has crashed.
#pragma once

#include "engine/objects/routine.h"

class UnitData;

namespace BattleRecorder::Manager {

// The header is written with the first save of a battle, the history with each.
void Save(bool withHistory);
// Saves what the player has just paid for, beside the battle as it was saved last: an action can be under
// way.
void SaveUses();
void SaveStartBattle();  // also writes a new header
void SaveStartBattleWithoutHistory();
inline bool isHeaderWritten = false;

// ---- After login

// Whether the device has a save of this player that can still go on. Any other save is deleted. SceneDataPipe
// gets the battle's mode and serial, and with LoadBattleSetting all that the battle was begun with.
bool ValidateSaveFile();
bool LoadBattleSetting();
// The serial of the account's saved battle, for the login; 0 when the server's answer to its start got lost,
// and none without a battle. The save of another account is deleted.
std::optional<std::uint64_t> ReadBattleSrl(std::string_view authId);

// ---- On the battle map, once it has its units

// Does everything again that has happened. Answers the unit that the player should see first. Without any
// turns the battle begins anew; SceneDataPipe::exceptionWhileLoading tells why it can't go on.
engine::RoutineOf<UnitData*> LoadHistoryAndApply();
// Whether an update has changed the script, the map or the heroes of the battle that was loaded last. Its
// history then says nothing any more: the battle has no turns.
inline bool hasContentChanged = false;

// ---- After the battle

void DeleteSaveFile();
// Sends the broken save to the developers, by way of the server. The client then begins anew.
engine::Routine SendSaveFileToServer();

}  // namespace BattleRecorder::Manager
