// Time boxes of the local game server.
#pragma once

#include "server/call.h"

// Puts the box into a free slot of its kind; when there is none it waits among those that came by mail.
// Players of higher tiers find more in it.
void GiveTimeBox(Call& call, int boxId, int tier = 1);
