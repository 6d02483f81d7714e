// The data of the player whom this one is about to fight.
#pragma once

#include "player/user_data.h"

class OpponentUserData : public UserData {
public:
    static OpponentUserData& instance();
};
