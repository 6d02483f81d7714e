// The steps in which features read the reply to a login.
#pragma once

#include "core/steps.h"
#include "net/http_request.h"

enum class LoginStep {
    dropBattleSave,  // the server may have declared the saved battle void
    readPedlarShop,
    readInterruptedMatch,
    checkMissions,
    scheduleNotices,
    readGuild,
    readSiegeDeck,
    count
};

inline Reply loginReply;  // set while the login steps run
