// The colours of texts that players see everywhere, and colours as texts and numbers.
#pragma once

#include <string>
#include <string_view>

#include "engine/drawing/texture.h"
#include "engine/math.h"

namespace Util {

inline constexpr engine::Rgba white(255, 255, 255), gray(128, 128, 128),
    fairRuledColor(0, 255, 32),    // a level that a fair rule changed
    yellowNameColor(255, 196, 0);  // the player's own name among others

constexpr engine::Color ToColor(engine::Rgba c) {
    return {c.r / 255.f, c.g / 255.f, c.b / 255.f, c.a / 255.f};
}
// How well a unit stands on ground that gives it so much defence, in percent.
engine::Color GetTileAttrColor(int defence);
engine::Color GetSquadFrameColor(int squad);  // from 1
std::string ColorToHex(engine::Rgba color);   // "RRGGBB"
// 0xRRGGBBAA
constexpr int ConvertColor32(engine::Rgba color) {
    return color.r << 24 | color.g << 16 | color.b << 8 | color.a;
}

}  // namespace Util

namespace ParseUtil {

// "RRGGBB" or "RRGGBBAA", with "#" anywhere. What is no colour is magenta.
engine::Rgba ParseRGBColor32(std::string_view s);
engine::Color ParseRGBColor(std::string_view s);

}  // namespace ParseUtil
