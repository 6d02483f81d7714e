/*
 * Converts colours between RGB and HSV, with hue in degrees and the other parts from 0 to 1, and
 * paints pictures with the results. The picker shows such a picture, turns the pointer's place on
 * it into m_picked, and applies the brightness slider only when the colour is read, so moving the
 * slider doesn't lose the pick. Changes end in Tell, which raises ChangeColorAction when the
 * colour differs from the last one told.
 */
#include "tools/colors.h"

#include <algorithm>
#include <cmath>

#include "core/looks/color_util.h"
#include "core/scene_util.h"
#include "core/texts/format.h"
#include "engine/device/pointers.h"
#include "engine/drawing/text.h"
#include "engine/widgets/progress_bar.h"
#include "ui/widget_util.h"

COMPONENT(MColorPicker)

engine::Color MUtilColor::ConvertHsvToRgb(MHsvColor color) {
    // Each part of a colour falls with the distance from the hue where it is strongest.
    const auto part = [&color](double offset) {
        // Hue counts in six sectors of 60 degrees, and fmod closes the circle. For hue 120 with
        // full S and V, k is 1 for red, 5 for green and 3 for blue; the clamp gives 1, 0 and 1, so
        // the result is pure green.
        const double k = std::fmod(offset + color.H / 60, 6);
        return static_cast<float>(color.V - color.V * color.S * std::clamp(std::min(k, 4 - k), 0., 1.));
    };
    return {part(5), part(3), part(1)};
}

MHsvColor MUtilColor::ConvertRgbToHsv(engine::Color color) {
    const double r = color.r, g = color.g, b = color.b;
    const double most = std::max({r, g, b}), span = most - std::min({r, g, b});
    // Greys have no hue, and returning here also avoids dividing by zero below; black is covered,
    // as its span is 0 too.
    if (span == 0) return {0, 0, most};
    // The strongest part chooses the base sector 0, 2 or 4. Magenta (1, 0, 1) gives -1, thus -60,
    // which becomes 300.
    const double sector = most == r ? (g - b) / span : most == g ? 2 + (b - r) / span : 4 + (r - g) / span;
    return {sector < 0 ? sector * 60 + 360 : sector * 60, span / most, most};
}

std::string MUtilColor::ToString(const MHsvColor& color) {
    return "{" + text::From(color.H) + "," + text::From(color.S) + "," + text::From(color.V) + "}";
}

std::string MUtilColor::ToHex(engine::Color color) {
    const engine::Rgba bytes(color);
    // The alpha follows as two more digits, FF for an opaque colour.
    return Util::ColorToHex(bytes) + Format("{0:X2}", bytes.a);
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
        // As y stays below 1, the index stays inside the 360 entries; halfway up it is 180.
        return spectrum[static_cast<std::size_t>(y * static_cast<double>(spectrum.size()))];
    });
}

engine::Pixels MUtilColor::GenerateColorTexture(int width, int height, engine::Color mainColor) {
    // Only the hue of mainColor counts; saturation grows to the right and brightness upwards.
    const double hue = ConvertRgbToHsv(mainColor).H;
    return Paint(width, height, [hue](double x, double y) { return ConvertHsvToRgb({hue, x, y}); });
}

// ---- The picker

void MColorPicker::Describe(engine::ComponentClass& type) {
    type.Operation("OnGrab", &MColorPicker::OnGrab);
    type.Operation("OnDrag", &MColorPicker::OnDrag);
    type.Operation("Tell", &MColorPicker::Tell);
}

void MColorPicker::OnStarted() {
    auto* const field = Util::GetSpecificComponent<engine::TextureView>(&object(), "Field");
    if (!field) return;
    const engine::Vec2 size = field->size();
    // Hue runs to the right and saturation upwards, at full brightness. OnDrag computes the same
    // from the pointer, so the two must change together.
    const auto colorAt = [](double x, double y) { return MUtilColor::ConvertHsvToRgb({x * 360, y, 1}); };
    field->SetTexture(std::make_shared<engine::Texture>(
        Paint(static_cast<int>(size.x), static_cast<int>(size.y), colorAt)));
}

void MColorPicker::OnGrab(bool grabbed) {
    // A press already picks, without any movement; letting go changes nothing.
    if (grabbed) OnDrag();
}
void MColorPicker::OnDrag() {
    const engine::Pointer* const pointer = engine::Pointers::Current().current();
    const auto* const field = Util::GetSpecificComponent<engine::TextureView>(&object(), "Field");
    if (!pointer || !field) return;
    const engine::Rect area = field->Bounds();
    // Brings the pointer into the field's own coordinates, in which its bounds are given.
    const engine::Vec2 place = field->object().placement().Undo(pointer->place).xy();
    // Outside the field the last pick stays.
    if (!area.Contains(place)) return;
    // A quarter of the way across and halfway up gives hue 90 and saturation 0.5.
    m_picked = MUtilColor::ConvertHsvToRgb(
        {(place.x - area.x) / area.width * 360, (place.y - area.y) / area.height, 1});
    Tell();
}

// The slider's ends make black and white; in its middle the colour stays as it was picked.
engine::Color MColorPicker::setColor() const {
    const auto* const slider = Util::GetSpecificComponent<engine::Slider>(&object(), "Brightness");
    const float change = slider ? slider->value() * 2 - 1 : 0;
    // With the slider at 0.75 the change is 0.5: a part of 0.2 becomes 0.7, and one of 0.8 stops
    // at 1.
    const auto part = [change](float value) { return std::clamp(value + change, 0.f, 1.f); };
    return {part(m_picked.r), part(m_picked.g), part(m_picked.b)};
}

void MColorPicker::Tell() {
    const engine::Color color = setColor();
    // Stores the new colour while comparing, so repeated drags on one spot don't call the
    // listeners again.
    if (color == std::exchange(m_told, color)) return;
    Util::SetUISpriteColor(object().Find("Swatch"), color);
    ChangeColorAction.Raise(color);
}
