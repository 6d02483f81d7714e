// What testers that tap through the game see of it: names of objects that stay the same, and what can be
// tapped.
#pragma once

#include <string>
#include <string_view>

#include "engine/objects/object.h"
#include "engine/recent_log.h"

namespace sight {

// The path of an object below its root; copies of a template, and the cells of a list, are all called alike.
std::string PathOf(const engine::Object& object);
// Whether a component of the object has the operation, such as "OnClick".
bool Offers(const engine::Object& object, std::string_view operation);
// The screen that the widget belongs to: the child of the UI root above it.
const engine::Object* ScreenOf(const engine::Object& object);
// The back key has found nothing to leave.
bool IsAskedWhetherToQuit(const engine::Stage& stage);

// Keeps the log from the console while it lives, and tells what was logged as a warning or an error. The
// local server logs on its own thread meanwhile, so the lines are copies. Orders of matches that the server
// refuses are left out: the client of a player who is quicker than the other sends them again.
class Warnings {
public:
    std::vector<engine::LogLine> lines() const;

private:
    static std::int64_t Latest();
    const std::int64_t m_before = Latest();
    const engine::LogCapture m_capture;
};

}  // namespace sight
