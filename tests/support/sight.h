// What testers that tap through the game see of it: names of objects that stay the same, and what can be tapped.
#pragma once

#include <string>
#include <string_view>

#include "engine/objects/object.h"

namespace sight {

// The path of an object below its root; copies of a template, and the cells of a list, are all called alike.
std::string PathOf(const engine::Object& object);
// Whether a component of the object has the operation, such as "OnClick".
bool Offers(const engine::Object& object, std::string_view operation);
// The screen that the widget belongs to: the child of the UI root above it.
const engine::Object* ScreenOf(const engine::Object& object);
// The back key has found nothing to leave.
bool IsAskedWhetherToQuit(const engine::Stage& stage);

}  // namespace sight
