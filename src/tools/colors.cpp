#include "tools/colors.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/text.h"

engine::Color MUtilColor::ConvertHsvToRgb(MHsvColor color) {
    // Each part of a colour falls with the distance from the hue where it is strongest.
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

std::string MUtilColor::ToString(const MHsvColor& color) {
    return "{" + text::From(color.H) + "," + text::From(color.S) + "," + text::From(color.V) + "}";
}

// ---- Pictures

namespace {

// Makes each pixel from its place, which counts from the lower left corner, 0 to 1.
template <class ColorAt>
engine::Pixels Paint(int width, int height, ColorAt colorAt) {
    engine::Pixels picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.At(x, height - 1 - y) =
                colorAt(static_cast<double>(x) / width, static_cast<double>(y) / height);
    return picture;
}

}  // namespace

std::vector<engine::Color> MUtilColor::GenerateHsvSpectrum() {
    std::vector<engine::Color> colors;
    for (int hue = 0; hue < 360; ++hue)
        colors.push_back(ConvertHsvToRgb({static_cast<double>(hue % 359), 1, 1}));
    return colors;
}

engine::Pixels MUtilColor::GenerateHSVTexture(int width, int height) {
    const std::vector<engine::Color> spectrum = GenerateHsvSpectrum();
    return Paint(width, height, [&](double, double y) {
        return spectrum[static_cast<std::size_t>(y * static_cast<double>(spectrum.size()))];
    });
}

engine::Pixels MUtilColor::GenerateColorTexture(int width, int height, engine::Color mainColor) {
    const double hue = ConvertRgbToHsv(mainColor).H;
    return Paint(width, height, [hue](double x, double y) { return ConvertHsvToRgb({hue, x, y}); });
}

MColorPicker::MColorPicker(int width, int height)
    : m_picture(Paint(width, height, [](double x, double y) {
          return MUtilColor::ConvertHsvToRgb({x * 360, y, 1});
      })) {}

void MColorPicker::Pick(engine::Vec2 place) {
    const int x = static_cast<int>(std::floor(place.x)), y = static_cast<int>(std::floor(place.y));
    if (x < 0 || y < 0 || x >= m_picture.width || y >= m_picture.height) return;
    const engine::Rgba pixel = m_picture.At(x, y);
    m_picked = {pixel.r / 255.f, pixel.g / 255.f, pixel.b / 255.f};
    Tell();
}
void MColorPicker::SetBrightness(float change) {
    m_brightness = change;
    Tell();
}

engine::Color MColorPicker::setColor() const {
    const auto part = [this](float value) { return std::clamp(value + m_brightness, 0.f, 1.f); };
    return {part(m_picked.r), part(m_picked.g), part(m_picked.b)};
}

void MColorPicker::Tell() {
    if (const engine::Color color = setColor(); color != std::exchange(m_told, color))
        ChangeColorAction.Raise(color);
}
