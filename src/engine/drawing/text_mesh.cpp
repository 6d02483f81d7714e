/*
 * Stands a laid out text in the scene, with its anchor at the object's place.
 */
#include "engine/drawing/text_mesh.h"

namespace engine {

COMPONENT(TextMesh)

TextMesh::TextMesh() {
    style.size = 0.3f;
    style.align = TextAlign::center;
}

void TextMesh::Describe(ComponentClass& type) {
    Drawable::Describe(type);
    type.Field("text", &TextMesh::m_text);
    type.Field("anchor", &TextMesh::anchor);
    TextStyle::Describe(type, &TextMesh::style);
}

Rect TextMesh::Bounds() const {
    // Fields may have changed since the last call; Set returns early if not.
    m_layout.Set(m_text, style);
    const Vec2 size = m_layout.size();
    return {-anchor.x * size.x, -anchor.y * size.y, size.x, size.y};
}

void TextMesh::Draw(Canvas& canvas) {
    const Rect bounds = Bounds();
    // The layout hangs from its upper left corner, while Bounds starts at the lower one.
    m_layout.Draw(canvas, {bounds.x, bounds.y + bounds.height}, tint);
}

}  // namespace engine
