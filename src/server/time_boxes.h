// Time boxes of the local game server.
#pragma once

#include "server/call.h"

// Puts it into a free slot of its kind; when there is none it waits among those that came by mail.
void GiveTimeBox(Call& call, int boxId);
