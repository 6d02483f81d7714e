// Colours by hue, saturation and value.
#pragma once

#include <vector>

#include "engine/math.h"

struct MHsvColor {
    double H = 0, S = 0, V = 0;  // degrees, and twice 0 to 1
};

namespace MUtilColor {

engine::Color ConvertHsvToRgb(MHsvColor color);
MHsvColor ConvertRgbToHsv(engine::Color color);

}  // namespace MUtilColor
