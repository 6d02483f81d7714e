#include "tools/colors.h"

#include <algorithm>
#include <cmath>

engine::Color MUtilColor::ConvertHsvToRgb(MHsvColor color) {
    // How far each part lies from the hue where it is strongest.
    const auto part = [&color](double offset) {
        const double k = std::fmod(offset + color.H / 60, 6);
        return static_cast<float>(color.V - color.V * color.S * std::clamp(std::min(k, 4 - k), 0., 1.));
    };
    return {part(5), part(3), part(1)};
}

MHsvColor MUtilColor::ConvertRgbToHsv(engine::Color color) {
    const double r = color.r, g = color.g, b = color.b;
    const double most = std::max({r, g, b}), span = most - std::min({r, g, b});
    if (span == 0) return {0, 0, most};
    const double sector = most == r ? (g - b) / span : most == g ? 2 + (b - r) / span : 4 + (r - g) / span;
    return {sector < 0 ? sector * 60 + 360 : sector * 60, span / most, most};
}
