// Colours by hue, saturation and value, and pictures to pick them from.
#pragma once

#include <vector>

#include "engine/drawing/texture.h"
#include "engine/objects/object.h"

struct MHsvColor {
    double H = 0, S = 0, V = 0;  // H in degrees, S and V from 0 to 1
};

namespace MUtilColor {

engine::Color ConvertHsvToRgb(MHsvColor color);
MHsvColor ConvertRgbToHsv(engine::Color color);
std::string ToString(const MHsvColor& color);  // "{120,1,0.5}"
std::string ToHex(engine::Color color);        // "RRGGBBAA", as templates write colours

std::vector<engine::Color> GenerateHsvSpectrum();  // a colour for each degree; red stands at both ends
// all hues from the bottom to the top, beginning and ending with red
engine::Pixels GenerateHSVTexture(int width, int height);
// One hue: stronger to the right, brighter upwards.
engine::Pixels GenerateColorTexture(int width, int height, engine::Color mainColor);

}  // namespace MUtilColor

// A field with all hues, stronger upwards, from which a finger picks one, and a slider that makes it darker
// or brighter.
class MColorPicker : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

    engine::Color setColor() const;
    engine::Event<engine::Color> ChangeColorAction;

private:
    void OnGrab(bool grabbed);
    void OnDrag();
    void Tell();

    engine::Color m_picked{0, 0, 0}, m_told{0, 0, 0};
};
