// Why the server refuses what a guild's member wants.
#pragma once

#include <string>
#include <string_view>

// A key for players; empty for what they aren't told.
std::string GetGuildErrorMsg(std::string_view errorType);
