// Instances of players of the local game server.
#pragma once

#include "server/call.h"

struct Instance;

// One more victory of this day. With the last it closes. The player's record of it.
json::object& NoteVictory(Call& call, const Instance& row);
// What it brings each time; twice as much with the subscription for it.
void GiveSpoils(Call& call, const Instance& row, json::object& rewards);
