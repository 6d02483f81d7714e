// Looks at a screen like a player who has just opened it.
#pragma once

#include <string>
#include <vector>

#include "engine/objects/object.h"

class TestApplication;

// What a player would complain about: texts that aren't translated, cut off, tiny or printed over others, and
// buttons that are hard to hit, covered or off the screen.
std::vector<std::string> Inspect(TestApplication& app, const engine::Object& screen);

// The look that the environment's LOOK gives to all tests, such as "Japanese-1280x960"; empty without it.
std::string Look();
// Keeps a picture without looking at it, in build/pictures or its folder for that look.
void KeepPicture(TestApplication& app, const std::string& name);
