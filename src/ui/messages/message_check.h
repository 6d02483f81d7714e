// Checks of the texts that players write: messages and names.
#pragma once

#include <string_view>

#include "core/texts/localized_text.h"

namespace Util {

// Whether a message can be sent. It may have so many Korean letters, or twice as many Latin ones. The player
// is told what is wrong; for an empty message that is emptyText, if there is one.
bool IsValidMessage(std::string_view message, int letters, std::string_view emptyText = "");

// Why a name can't be given to a deck or a set of treasures; empty when it can.
LocalizedText FaultOfSetName(std::string_view name);

}  // namespace Util
