// Instances of players of the local game server.
#pragma once

#include "server/call.h"

struct Instance;

// Counts one more victory of this day; the last one closes the instance. Returns the player's record of the
// instance.
json::object& NoteVictory(Call& call, const Instance& row);
// Gives what each victory brings beside the provisions; twice as much with the subscription for it. Returns
// the experience that the lord has gained.
int GiveSpoils(Call& call, const Instance& row, json::object& rewards, int averageUnitLevel);
