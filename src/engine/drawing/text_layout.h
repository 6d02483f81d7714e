// A text laid out in lines, ready to be drawn. Labels and signs in the scene are made of it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/canvas.h"
#include "engine/objects/object.h"

namespace engine {

struct Glyph;

enum class TextAlign { left, center, right };
bool ReadField(Object& owner, std::string_view text, TextAlign& value);  // by name

struct TextStyle {
    std::string font;  // a name of Fonts.txt; empty for the first one
    float size = 24;   // the letters' size, in units of the object
    Color color;
    bool hasGradient = false;  // the colour is multiplied by a gradient from each line's top to its bottom
    Color gradientTop, gradientBottom;
    float outline = 0;  // the outline's width
    Color outlineColor{0, 0, 0};
    TextAlign align = TextAlign::left;
    float width = 0;            // lines are broken at this width; never when 0
    float height = 0;           // the height that a shrinking text must fit into
    int maxLines = 0;           // further lines are left out; 0 for any number
    bool shrinks = false;       // takes smaller letters until the text fits into width, height and lines
    bool hasColorCodes = true;  // [RRGGBB] and [RRGGBBAA] change the colour, [-] takes the last one back
    Vec2 spacing;               // between letters, between lines

    friend bool operator==(const TextStyle&, const TextStyle&) = default;

    // Lets templates set the style that a component holds.
    template <class C>
    static void Describe(ComponentClass& type, TextStyle C::*style) {
        type.Field("font", style, &TextStyle::font);
        type.Field("size", style, &TextStyle::size);
        type.Field("color", style, &TextStyle::color);
        type.Field("hasGradient", style, &TextStyle::hasGradient);
        type.Field("gradientTop", style, &TextStyle::gradientTop);
        type.Field("gradientBottom", style, &TextStyle::gradientBottom);
        type.Field("outline", style, &TextStyle::outline);
        type.Field("outlineColor", style, &TextStyle::outlineColor);
        type.Field("align", style, &TextStyle::align);
        type.Field("width", style, &TextStyle::width);
        type.Field("height", style, &TextStyle::height);
        type.Field("maxLines", style, &TextStyle::maxLines);
        type.Field("shrinks", style, &TextStyle::shrinks);
        type.Field("hasColorCodes", style, &TextStyle::hasColorCodes);
        type.Field("spacing", style, &TextStyle::spacing);
    }
};

// Lays out when the text or its style has changed, and does next to nothing otherwise. Places are told from
// the text's top left corner, y up; they lie below it.
class TextLayout {
public:
    void Set(std::string_view text, const TextStyle& style);

    Vec2 size() const { return m_size; }
    int lineCount() const { return static_cast<int>(m_lines.size()); }
    float lineHeight() const;  // without the spacing
    // The upper end of a caret in front of that byte of the text; and the byte that is next to a place.
    Vec2 CaretAt(std::size_t byte) const;
    std::size_t ByteAt(Vec2 place) const;

    // The tint lies over all colours of the text.
    void Draw(Canvas& canvas, Vec2 topLeft, const Color& tint = {});

private:
    struct Letter {
        char32_t code;
        std::uint32_t byte;
        float x, advance;
        Rgba color;
    };
    struct Line {
        std::size_t first, end;  // the line's letters, without the spaces that hang over the edge
        std::size_t next;        // the first letter of the next line
        float x, width;
    };
    struct Run {
        const Texture* page;
        std::vector<Vertex> vertices;
    };

    void ReadLetters();
    bool BreakLines(float size, float width);  // false when a word had to be torn
    void BalanceLines();
    bool Fits() const;
    void MakeVertices(float scale);
    void AddGlyph(const Glyph& glyph, Vec2 pen, Rgba top, Rgba bottom, std::ptrdiff_t firstRun);

    std::string m_text;
    TextStyle m_style;
    float m_letterSize = 0;  // the style's size, or a smaller one that shrinking has found
    bool m_isSet = false;
    std::vector<Letter> m_letters;
    std::vector<Line> m_lines;
    Vec2 m_size;

    // The letters' quads, for the scale at which the text was drawn last.
    std::vector<Run> m_runs;
    float m_scale = 0, m_lastScale = 0;
    unsigned m_pagesVersion = 0;
};

}  // namespace engine
