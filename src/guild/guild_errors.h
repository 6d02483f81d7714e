// The texts for refusals of requests about guilds.
#pragma once

#include <string>
#include <string_view>

// A key of the texts; empty for errors that players aren't told.
std::string GetGuildErrorMsg(std::string_view errorType);
