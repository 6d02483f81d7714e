// What the event script of a battle says of it before it is played.
#pragma once

#include "script/event_cmd_base.h"

namespace BattleScript {

// With its texts. Throws for a map (BattleMaps id) that no script leads.
EventScenes Read(int battleMapId);

// How it is won and lost, into runningScript. A script that doesn't tell leaves what is there.
void ExtractConditions(const EventScenes& scenes);

}  // namespace BattleScript
