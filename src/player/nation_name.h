// Names of nations. Names in the game data are translated; names that players have chosen are shown as they
// are.
#pragma once

#include <cstdint>

#include "engine/drawing/text.h"

constexpr std::uint64_t firstPlayerUid = 10000;  // smaller uids belong to lords of the game data

// The name as an argument of a LocalizedText.
inline std::string NationName(std::uint64_t uid, std::string_view name) {
    return uid < firstPlayerUid ? std::string(name) : text::AsWritten(name);
}
