// Colours by hue, saturation and value, and pictures to pick them from.
#pragma once

#include <vector>

#include "engine/drawing/texture.h"
#include "engine/objects/callback.h"

struct MHsvColor {
    double H = 0, S = 0, V = 0;  // H in degrees, S and V from 0 to 1
};

namespace MUtilColor {

engine::Color ConvertHsvToRgb(MHsvColor color);
MHsvColor ConvertRgbToHsv(engine::Color color);
std::string ToString(const MHsvColor& color);  // "{120,1,0.5}"

std::vector<engine::Color> GenerateHsvSpectrum();  // a colour for each degree; red stands at both ends
// all hues from the bottom to the top, beginning and ending with red
engine::Pixels GenerateHSVTexture(int width, int height);
// One hue: stronger to the right, brighter upwards.
engine::Pixels GenerateColorTexture(int width, int height, engine::Color mainColor);

}  // namespace MUtilColor

// A field with all hues, stronger upwards, from which a pointer picks one.
class MColorPicker {
public:
    explicit MColorPicker(int width, int height);

    const engine::Pixels& picture() const { return m_picture; }
    // place counts from the upper left corner, downwards; places beside the field change nothing
    void Pick(engine::Vec2 place);
    void SetBrightness(float change);  // change: -1 makes black, 1 white
    engine::Color setColor() const;
    engine::Event<engine::Color> ChangeColorAction;

private:
    void Tell();

    engine::Pixels m_picture;
    engine::Color m_picked{0, 0, 0}, m_told{0, 0, 0};
    float m_brightness = 0;
};
