// Numbers and colours as texts of the game data give them.
#pragma once

#include <string_view>

#include "engine/math.h"
#include "engine/texture.h"

namespace ParseUtil {

// Knows what "{0:#,##0}" writes: "1,234". An empty text is 0; any other text that is no number throws.
int ParseInt(std::string_view s);
// "RRGGBB" or "RRGGBBAA", with "#" anywhere. What is no colour is magenta.
engine::Rgba ParseRGBColor32(std::string_view s);
engine::Color ParseRGBColor(std::string_view s);

}  // namespace ParseUtil
