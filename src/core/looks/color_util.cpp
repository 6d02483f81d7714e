/*
 * Picks colours from fixed steps and lists, and turns colours into hexadecimal text and back.
 * Parsing works on bytes in ParseRGBColor32; ParseRGBColor only converts its result to fractions,
 * so both treat bad text alike.
 */
#include "core/looks/color_util.h"

#include "core/texts/format.h"

engine::Color Util::GetTileAttrColor(int defence) {
    // Tested from the highest step down, so the order matters: 105 fails 120 and 110 and takes the
    // colour for 100.
    return defence >= 120   ? engine::Color{0, 0.19f, 1}
           : defence >= 110 ? engine::Color{0, 0.83f, 0.04f}
           : defence >= 100 ? engine::Color{}
           : defence >= 90  ? engine::Color{0.92f, 0.67f, 0}
                            : engine::Color{0.84f, 0, 0};
}

engine::Color Util::GetSquadFrameColor(int squad) {
    static constexpr engine::Rgba colors[] = {{186, 0, 0},    {255, 216, 0},   {0, 118, 255}, {31, 195, 0},
                                              {248, 22, 232}, {208, 208, 208}, {202, 88, 0},  {116, 0, 189}};
    // Squad 0 becomes -1 and wraps to a huge number, so one comparison catches both ends; squads 0
    // and 9 get the first colour.
    const auto place = static_cast<std::size_t>(squad - 1);
    return ToColor(colors[place < std::size(colors) ? place : 0]);
}

std::string Util::ColorToHex(engine::Rgba color) {
    // Alpha is left out, so a translucent colour does not survive the way to text and back.
    return Format("{0:X2}{1:X2}{2:X2}", color.r, color.g, color.b);
}

engine::Rgba ParseUtil::ParseRGBColor32(std::string_view s) {
    static constexpr engine::Rgba magenta(255, 0, 255);
    const std::string digits = text::Replace(s, "#", "");
    // Alpha stays 255 when the text has only six digits.
    std::uint8_t channels[4] = {0, 0, 0, 255};
    // Seven digits ask for a fourth pair that is incomplete, which ends in magenta.
    const std::size_t count = digits.size() > 6 ? 4 : 3;
    for (std::size_t i = 0; i < count; ++i) {
        if (digits.size() < 2 * i + 2) return magenta;
        const std::string_view pair = text::Trim(std::string_view(digits).substr(2 * i, 2));
        const char* const end = pair.data() + pair.size();
        // The whole pair must be read: "1G" stops at the G and is refused.
        if (pair.empty() || std::from_chars(pair.data(), end, channels[i], 16).ptr != end) return magenta;
    }
    return {channels[0], channels[1], channels[2], channels[3]};
}

engine::Color ParseUtil::ParseRGBColor(std::string_view s) {
    const engine::Rgba c = ParseRGBColor32(s);
    return Util::ToColor(c);
}
