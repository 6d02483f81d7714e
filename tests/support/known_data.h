// What the client knows of its player, beside the records of the local server.
#pragma once

#include <string>
#include <vector>

class Holder;

// Finds what a new login would change: each record that only one side has, or that differs. Empty while both
// sides agree.
std::vector<std::string> DifferencesFromServer(Holder& player);
