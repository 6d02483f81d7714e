/*
 * Lays out a text in a widget's rectangle, draws it, and turns byte positions into places and
 * back. Layout derives the wanted style from the widget's present state and hands it to the shared
 * m_layout; Corner then tells where that layout stands. Fit writes the layout's size back to the
 * widget in the two resizing modes. Places are in the widget's axes, with y growing upwards.
 */
#include "engine/widgets/label.h"

#include "engine/drawing/font.h"

namespace engine {

COMPONENT(Label)

bool ReadField(Object&, std::string_view text, Label::Overflow& value) {
    // The names stand in the order of the enumerators; their place in the list is all that links
    // them to a value.
    return ReadNamed(text, {"shrink", "clamp", "clip", "resizeFreely", "resizeHeight"}, value);
}

void Label::Describe(ComponentClass& type) {
    Widget::Describe(type);
    type.Field("font", &Label::style, &TextStyle::font);
    type.Field("fontSize", &Label::style, &TextStyle::size);
    type.Field("hasGradient", &Label::style, &TextStyle::hasGradient);
    type.Field("gradientTop", &Label::style, &TextStyle::gradientTop);
    type.Field("gradientBottom", &Label::style, &TextStyle::gradientBottom);
    type.Field("outline", &Label::style, &TextStyle::outline);
    type.Field("outlineColor", &Label::style, &TextStyle::outlineColor);
    type.Field("spacing", &Label::style, &TextStyle::spacing);
    type.Field("maxLines", &Label::style, &TextStyle::maxLines);
    type.Field("hasColorCodes", &Label::style, &TextStyle::hasColorCodes);
    type.Field("align", &Label::m_align);
    type.Field("overflow", &Label::overflow);
    type.Field("text", &Label::text, &Label::SetText);
}

void Label::OnAwake(bool awake) {
    Widget::OnAwake(awake);
    if (awake) Fit();
}

void Label::SetText(std::string_view text) {
    if (m_text == text) return;
    m_text = text;
    // An inactive label is fitted later, when it awakes.
    if (object().IsActive()) Fit();
}

TextAlign Label::align() const {
    if (m_align) return *m_align;
    return pivot().x < 0.25f ? TextAlign::left : pivot().x > 0.75f ? TextAlign::right : TextAlign::center;
}

TextLayout& Label::Layout() const {
    // Colours of the text itself replace the label's, its opacity lies over all.
    TextStyle wanted = style;
    wanted.color = color().WithAlpha(1);
    wanted.align = align();
    const bool isOneLine =
        overflow == Overflow::resizeFreely || (overflow == Overflow::clip && style.maxLines == 1);
    wanted.width = isOneLine ? 0 : width();
    wanted.height = overflow == Overflow::shrink ? height() : 0;
    wanted.shrinks = overflow == Overflow::shrink;
    if (overflow == Overflow::clamp) {
        const Font& font = Fonts::Current().Find(style.font);
        const float line = (font.ascent() + font.descent()) * style.size;
        const int lines =
            std::max(1, static_cast<int>((height() + style.spacing.y + 1) / (line + style.spacing.y)));
        wanted.maxLines = wanted.maxLines > 0 ? std::min(wanted.maxLines, lines) : lines;
    }
    m_layout.Set(m_text, wanted);
    return m_layout;
}

void Label::Fit() {
    if (overflow == Overflow::resizeFreely) SetSize(Layout().size());
    if (overflow == Overflow::resizeHeight) SetHeight(Layout().size().y);
}

Vec2 Label::Corner(const TextLayout& layout) const {
    const Rect area = Bounds();
    // an empty text leaves room for the caret's line
    const Vec2 room = area.size() - Vec2{layout.size().x, std::max(layout.size().y, layout.lineHeight())};
    const float before = align() == TextAlign::left ? 0 : align() == TextAlign::right ? 1 : 0.5f;
    // Area from x -100, 200 wide, text 120 wide: 80 is free, so a centred text begins at -60.
    // Pivot y 1 puts it at the top, 0 at the bottom.
    const Vec2 corner{area.x + room.x * before, area.y + area.height - room.y * (1 - pivot().y)};
    if (overflow != Overflow::clip) return corner;
    // A text larger than the area starts at its left or upper edge whatever the alignment, so that
    // shift counts from there.
    return shift + Vec2{room.x >= 0 ? corner.x : area.x, room.y >= 0 ? corner.y : area.y + area.height};
}

void Label::Reveal(std::size_t byte) {
    const TextLayout& layout = Layout();
    const Rect area = Bounds();
    const Vec2 place = Corner(layout) + layout.CaretAt(byte), room = area.size() - layout.size();
    const float line = layout.lineHeight();
    // The caret hangs one line down from its place, so that line is added at the lower edge.
    shift += {std::max(0.0f, area.x - place.x) + std::min(0.0f, area.x + area.width - place.x),
              std::max(0.0f, area.y + line - place.y) + std::min(0.0f, area.y + area.height - place.y)};
    // A text 300 wide in an area of 200 may shift from -100 to 0; one that fits returns to 0.
    shift = {std::clamp(shift.x, std::min(room.x, 0.0f), 0.0f),
             std::clamp(shift.y, 0.0f, std::max(-room.y, 0.0f))};
}

Rect Label::PrintedArea() const {
    const TextLayout& layout = Layout();
    const Vec2 corner = Corner(layout);
    return {corner.x, corner.y - layout.size().y, layout.size().x, layout.size().y};
}

Vec2 Label::CaretAt(std::size_t byte) const {
    const TextLayout& layout = Layout();
    return Corner(layout) + layout.CaretAt(byte);
}

std::size_t Label::ByteAt(Vec2 place) const {
    const TextLayout& layout = Layout();
    return layout.ByteAt(place - Corner(layout));
}

void Label::Draw(Canvas& canvas) {
    // Style and overflow are plain fields that can change without a call, so the size is brought
    // up to date here, even when nothing is drawn.
    Fit();
    const float opacity = shownAlpha();
    if (opacity <= 0 || m_text.empty()) return;
    TextLayout& layout = Layout();
    if (overflow == Overflow::clip) canvas.PushClip(Bounds());
    layout.Draw(canvas, Corner(layout), Color{1, 1, 1, opacity});
    if (overflow == Overflow::clip) canvas.PopClip();
}

}  // namespace engine
