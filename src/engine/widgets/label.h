// Text in a widget's rectangle. The pivot tells the side at which it stands.
#pragma once

#include "engine/drawing/text_layout.h"
#include "engine/widgets/widget.h"

namespace engine {

class Label : public Widget {
public:
    static void Describe(ComponentClass& type);

    const std::string& text() const { return m_text; }
    void SetText(std::string_view text);

    // Font, size, outline, gradient, spacing, lines. What follows from the widget is set by the label itself:
    // colour, width and height.
    TextStyle style;
    // The treatment of a text that doesn't fit: smaller letters, lines left out, cut off at the edges, or the
    // widget grows.
    enum class Overflow { shrink, clamp, clip, resizeFreely, resizeHeight } overflow = Overflow::shrink;
    Vec2 shift;                     // of a text that is cut off
    void Reveal(std::size_t byte);  // moves a text that is cut off so that this part is seen
    // The side at which lines begin; the pivot's unless it was told.
    TextAlign align() const;

    // The area of the text itself, in the widget's axes.
    Rect PrintedArea() const;
    float lineHeight() const { return Layout().lineHeight(); }
    // Where a caret in front of that byte has its upper end, and the byte that is next to a place.
    Vec2 CaretAt(std::size_t byte) const;
    std::size_t ByteAt(Vec2 place) const;

    void Draw(Canvas& canvas) override;

protected:
    void OnAwake(bool awake) override;

private:
    TextLayout& Layout() const;
    Vec2 Corner(const TextLayout& layout) const;  // the text's upper left corner
    void Fit();                                   // grows or shrinks with the text

    std::string m_text;
    std::optional<TextAlign> m_align;
    mutable TextLayout m_layout;
};

}  // namespace engine
