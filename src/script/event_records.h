// What event scripts do to a battle, in its record. Each operation is called when the change was made.
#pragma once

class EventCmdBase;
class EventScene;

namespace BattleRecorder::Manager {

// Of the script that leads the battle: others leave no trace.
void RecordEventExecution(const EventCmdBase& command);
void RecordEventSceneClose(const EventScene& scene, bool closed);
void RecordEventMenuOnChange(bool isMenuOn);
void RecordEventVariableChange(int index, int value, int prevValue);
void RecordEventTriggerOccured(int index);

}  // namespace BattleRecorder::Manager
