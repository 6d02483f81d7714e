// Finds mistakes in the content that loading it doesn't: ids that lead nowhere, lists that belong together
// but differ in length, levels that don't rise, missing rows that the client counts on, and pictures, sounds
// and templates that rows, templates or event scripts name and nobody has made. The rules stand in
// content_check.cpp and content_files.cpp, one line for each kind of thing. `./run --check-content` shows
// what is wrong.
#pragma once

#include <string>
#include <vector>

#include "engine/files/resources.h"

// Checks PermanentData and the files beside it. Gives one line for each mistake.
std::vector<std::string> CheckContent(const engine::Resources& content);
