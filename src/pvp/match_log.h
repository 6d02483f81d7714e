// The player's deck in a battle against another player, for the publisher's log.
#pragma once

#include <string>

std::string GetZtLogDataForMatch();  // JSON; empty in modes without a deck
