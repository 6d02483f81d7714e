// What players write to each other.
#pragma once

#include <string_view>

namespace Util {

// Whether a message can be sent that has room for so many Korean letters, or twice as many Latin ones. The
// player is told what is wrong; nothing is said of an empty one when there is no text for that.
bool IsValidMessage(std::string_view message, int letters, std::string_view emptyText = "");

}  // namespace Util
