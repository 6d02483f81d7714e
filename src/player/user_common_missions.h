// The player's missions outside of battles.
#pragma once

#include "engine/log.h"

class UserCommonMissions {
public:
    // Has the server look which missions the player's save flags open.
    void OnCheckCommonMission() { NOT_BUILT("missions that save flags open"); }
};
