// The name of the player's own nation, as an argument of a LocalizedText. Before it has one, it goes by its
// lord's.
#pragma once

#include <string>

std::string OwnNationName();
