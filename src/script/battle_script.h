// The description of a battle in its event script, read before the battle begins.
#pragma once

#include "script/event_cmd_base.h"

namespace BattleScript {

// Reads the script with its texts. Throws for a map (BattleMaps id) that no script leads.
EventScenes Read(int battleMapId);

// Writes the conditions of victory and defeat into runningScript; a script without them changes nothing.
void ExtractConditions(const EventScenes& scenes);

}  // namespace BattleScript
