// The player's choices, and what the server configures for everybody.
#pragma once

#include "core/singleton.h"

class UserOptions : public Singleton<UserOptions> {
public:
    std::string customLoadingFIlePath;  // the address below which the custom loading pictures lie
    bool vibration = false;             // the device may vibrate
};
