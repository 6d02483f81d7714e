// What nations are called. Those of the game data have names in every language, those of players only their
// own.
#pragma once

#include <cstdint>

#include "engine/drawing/text.h"

constexpr std::uint64_t firstPlayerUid = 10000;  // lords of the game data come before

// As a value of a message.
inline std::string NationName(std::uint64_t uid, std::string_view name) {
    return uid < firstPlayerUid ? std::string(name) : text::AsWritten(name);
}
