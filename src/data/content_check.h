// Finds mistakes in the game data that loading it doesn't: ids that lead nowhere, lists that belong together
// but differ in length, levels that don't rise, and missing rows that the client counts on. The rules stand
// in content_check.cpp, one line for each kind of thing. `./run --check-content` shows what is wrong.
#pragma once

#include <string>
#include <vector>

// One line for each mistake in PermanentData.
std::vector<std::string> CheckContent();
