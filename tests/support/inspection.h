// Looks at a screen like a player who has just opened it.
#pragma once

#include <string>
#include <vector>

#include "engine/objects/object.h"

class TestApplication;

// What a player would complain about: texts that aren't translated, cut off, tiny or printed over others, and
// buttons that are hard to hit, covered or off the screen.
std::vector<std::string> Inspect(TestApplication& app, const engine::Object& screen);
