// How often the player has done today what a day allows only so often.
#pragma once

#include "engine/log.h"

class UserDailyCounts {
public:
    int GetCanFreeClearInstanceCount() const { return NOT_BUILT("instances cleared free of charge today"); }
};
