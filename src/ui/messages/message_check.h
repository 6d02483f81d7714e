// What players write: to each other, and as names.
#pragma once

#include <string_view>

#include "core/texts/localized_text.h"

namespace Util {

// Whether a message can be sent that has room for so many Korean letters, or twice as many Latin ones. The
// player is told what is wrong; nothing is said of an empty one when there is no text for that.
bool IsValidMessage(std::string_view message, int letters, std::string_view emptyText = "");

// Why a deck, or a set of treasures, can't be called that; empty when it can.
LocalizedText FaultOfSetName(std::string_view name);

}  // namespace Util
