// Time boxes of the local game server.
#pragma once

#include "server/goods.h"

// Puts the box into a free slot of its kind; when there is none it waits among those that came by mail.
// Players of higher tiers find more in it. Returns false for an arena box without a free slot, which is lost.
bool GiveTimeBox(Call& call, int boxId, BoxSlots slots = BoxSlots::Own, int tier = 1);
