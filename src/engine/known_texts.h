// The texts that the game looks up to translate them. text::AsWritten keeps what players write apart from
// them: a nation may be called like a button.
#pragma once

#include <string_view>

namespace text {

extern bool (*isKnownText)(std::string_view text);  // set by the translation of texts

}  // namespace text
