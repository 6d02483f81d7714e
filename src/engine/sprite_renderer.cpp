#include "engine/sprite_renderer.h"

namespace engine {

COMPONENT(SpriteRenderer)

void SpriteRenderer::Describe(ComponentClass& type) {
    Renderer::Describe(type);
    type.Field("sprite", &SpriteRenderer::sprite, &SpriteRenderer::SetSprite);
    type.Field("flipX", &SpriteRenderer::flipX);
    type.Field("flipY", &SpriteRenderer::flipY);
    type.Field("offset", &SpriteRenderer::offset);
    type.Field("tiledSize", &SpriteRenderer::tiledSize);
}

void SpriteRenderer::SetSprite(SpriteFrame sprite) {
    m_sprite = std::move(sprite);
    spriteChanged.Raise(*this);
}

Rect SpriteRenderer::Bounds() const {
    if (!m_sprite) return {};
    const Vec2 size = tiledSize.x > 0 ? tiledSize : m_sprite.size() / m_sprite.pixelsPerUnit;
    const Vec2 pivot{flipX ? 1 - m_sprite.pivot.x : m_sprite.pivot.x,
                     flipY ? 1 - m_sprite.pivot.y : m_sprite.pivot.y};
    return {offset.x - pivot.x * size.x, offset.y - pivot.y * size.y, size.x, size.y};
}

void SpriteRenderer::Draw(Canvas& canvas) {
    if (!m_sprite) return;
    const Look look = LookOf(m_sprite.texture);
    DrawPicture(canvas, look.texture, look.tint, look.blend);
    if (look.cover) DrawPicture(canvas, look.cover, look.coverTint, Blend::alpha);
}

void SpriteRenderer::DrawPicture(Canvas& canvas, const Texture* texture, const Color& tint,
                                 Blend blend) const {
    const Rect area = Bounds();
    const Vec2 whole = m_sprite.size() / m_sprite.pixelsPerUnit;
    const Vec2 tile = tiledSize.x > 0 ? whole : area.size();
    if (tile.x <= 0 || tile.y <= 0) return;
    for (float y = 0; y < area.height; y += tile.y) {
        for (float x = 0; x < area.width; x += tile.x) {
            const Vec2 size{std::min(tile.x, area.width - x), std::min(tile.y, area.height - y)};
            const Vec2 pixels = size * m_sprite.pixelsPerUnit;
            Rect part = m_sprite.Coordinates({0, m_sprite.part.height - pixels.y, pixels.x, pixels.y});
            if (flipX) part = {part.x + part.width, part.y, -part.width, part.height};
            if (flipY) part = {part.x, part.y + part.height, part.width, -part.height};
            canvas.Quad(texture, {area.x + x, area.y + y, size.x, size.y}, part, tint, blend);
        }
    }
}

}  // namespace engine
