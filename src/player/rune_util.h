// What all that shows runes shares.
#pragma once

#include "core/localized_text.h"

namespace RuneUtil {

// The name with what the rune's passive puts before it, in the order of the player's language.
inline std::string GetRuneNameWithPrefix(std::string_view name, std::string_view prefix) {
    return LocalizedText("접두사는{0} 보패이름은{1} 순서대로 해주세요", prefix, name).Build();
}

}  // namespace RuneUtil
