// A text that stands in the scene like a sprite.
#pragma once

#include "engine/drawing/drawable.h"
#include "engine/drawing/text_layout.h"

namespace engine {

class TextMesh : public Drawable {
public:
    TextMesh();
    static void Describe(ComponentClass& type);

    const std::string& text() const { return m_text; }
    void SetText(std::string_view text) { m_text = text; }
    TextStyle style;  // the letters' size is told in units of the object
    // the point of the text that stands at the object's place, from the text's lower left corner
    Vec2 anchor{0.5f, 0.5f};
    Color tint;  // lies over all colours of the text

    void Draw(Canvas& canvas) override;
    Rect Bounds() const override;

private:
    std::string m_text;
    mutable TextLayout m_layout;
};

}  // namespace engine
