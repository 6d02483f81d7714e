// What features take from the reply to a login.
#pragma once

#include "core/steps.h"
#include "net/http_request.h"

enum class LoginStep {
    dropBattleSave,  // the server may say that it is worth nothing any more
    readPedlarShop,
    readInterruptedMatch,
    checkMissions,
    scheduleNotices,
    readGuild,
    readSiegeDeck,
    count
};

inline Reply loginReply;  // while these run
