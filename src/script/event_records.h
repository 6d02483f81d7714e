// Records what event scripts do to a battle. Each function is called when the change was made.
#pragma once

class EventCmdBase;
class EventScene;

namespace BattleRecorder::Manager {

// Records a command of the script that leads the battle; those of other scripts leave no trace.
void RecordEventExecution(const EventCmdBase& command);
void RecordEventSceneClose(const EventScene& scene, bool closed);
void RecordEventMenuOnChange(bool isMenuOn);
void RecordEventVariableChange(int index, int value, int prevValue);
constexpr int undecided = -1;  // the player didn't have the flag before
void RecordSaveFlagChange(int flagId, int value, int before);
void RecordEventTriggerOccured(int index);

}  // namespace BattleRecorder::Manager
