// What the publisher's log is told of the player's deck in a battle against another player.
#pragma once

#include <string>

std::string GetZtLogDataForMatch();  // as JSON; empty in other modes
