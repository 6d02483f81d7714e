/*
 * Draws a sprite once, stretched or as repeated tiles, around its object's place. Bounds settles
 * the area from size, pivot, flips and offset, and DrawPicture fills that same area, so the two
 * always agree. Draw calls it once for the picture and, with a status colour, a second time for
 * the cover. A covering splits each tile into a grid whose corners differ in opacity.
 */
#include "engine/drawing/sprite_renderer.h"

namespace engine {

COMPONENT(SpriteRenderer)

void SpriteRenderer::Describe(ComponentClass& type) {
    Renderer::Describe(type);
    type.Field("sprite", &SpriteRenderer::sprite, &SpriteRenderer::SetSprite);
    type.Field("flipX", &SpriteRenderer::flipX);
    type.Field("flipY", &SpriteRenderer::flipY);
    type.Field("offset", &SpriteRenderer::offset);
    type.Field("tiledSize", &SpriteRenderer::tiledSize);
    type.Field("stretchedSize", &SpriteRenderer::stretchedSize);
}

void SpriteRenderer::SetSprite(SpriteFrame sprite) {
    m_sprite = std::move(sprite);
    // Raised after the change, so that listeners read the new sprite. It is raised even if the
    // sprite is the same as before.
    spriteChanged.Raise(*this);
}

Rect SpriteRenderer::Bounds() const {
    if (!m_sprite) return {};
    // Tiling goes before stretching, and only x decides whether a size is set. Otherwise 32 pixels
    // at 16 per unit make 2 units.
    const Vec2 size = tiledSize.x > 0       ? tiledSize
                      : stretchedSize.x > 0 ? stretchedSize
                                            : m_sprite.size() / m_sprite.pixelsPerUnit;
    // Mirroring the pivot too keeps the object's place on the same point of the picture. With a
    // width of 2 and a pivot of 0.25, the area from -0.5 to 1.5 becomes -1.5 to 0.5.
    const Vec2 pivot{flipX ? 1 - m_sprite.pivot.x : m_sprite.pivot.x,
                     flipY ? 1 - m_sprite.pivot.y : m_sprite.pivot.y};
    return {offset.x - pivot.x * size.x, offset.y - pivot.y * size.y, size.x, size.y};
}

void SpriteRenderer::Draw(Canvas& canvas) {
    if (!m_sprite) return;
    const Look look = LookOf(m_sprite.texture);
    DrawPicture(canvas, look.texture, look.tint, look.blend, look.shares);
    if (look.cover) DrawPicture(canvas, look.cover, look.coverTint, Blend::alpha, look.shares);
}

namespace {

// One quad for each field of the grid, its corners as opaque as the shares say.
void DrawShared(Canvas& canvas, const Texture* texture, const Rect& area, const Rect& part, const Color& tint,
                Blend blend, const ShareGrid& shares) {
    constexpr int side = ShareGrid::side;
    std::array<Vertex, side * side * 4> vertices;
    std::size_t count = 0;
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            for (const auto [cx, cy] : {std::pair{x, y}, {x + 1, y}, {x + 1, y + 1}, {x, y + 1}}) {
                const float u = static_cast<float>(cx) / side, v = static_cast<float>(cy) / side;
                const float share = shares.rows[static_cast<std::size_t>(cy)][static_cast<std::size_t>(cx)];
                // Rows of shares and of the picture count from the top while the scene's y goes
                // up, hence 1 - v for the place only. Neighbouring fields read the same share at a
                // common corner, so no seams show.
                vertices[count++] = {{area.x + u * area.width, area.y + (1 - v) * area.height},
                                     Color{1, 1, 1, share},
                                     {part.x + u * part.width, part.y + v * part.height}};
            }
        }
    }
    canvas.Quads(texture, vertices, tint, blend);
}

}  // namespace

void SpriteRenderer::DrawPicture(Canvas& canvas, const Texture* texture, const Color& tint, Blend blend,
                                 const ShareGrid* shares) const {
    const Rect area = Bounds();
    const Vec2 whole = m_sprite.size() / m_sprite.pixelsPerUnit;
    // Without tiling the one tile is the whole area, and the loops below run at most once each.
    const Vec2 tile = tiledSize.x > 0 ? whole : area.size();
    // A tile without size would divide by zero and never move the loops on.
    if (tile.x <= 0 || tile.y <= 0) return;
    // Tiles that can't be seen are left out: a large area can have a hundred thousand.
    const Rect seen = canvas.Seen();
    // Starts one tile before the first that is seen, but never before the area. With tiles of 2
    // and a view starting 7 into the area, this gives (3 - 1) * 2 = 4.
    const auto first = [](float from, float side) {
        return std::max(std::floor(from / side) - 1, 0.0f) * side;
    };
    const float bottom = first(seen.y - area.y, tile.y), left = first(seen.x - area.x, tile.x);
    const float top = std::min(area.height, seen.y + seen.height - area.y + tile.y);
    const float right = std::min(area.width, seen.x + seen.width - area.x + tile.x);
    for (float y = bottom; y < top; y += tile.y) {
        for (float x = left; x < right; x += tile.x) {
            // The last tile is cut at the area's edge: in a width of 5, the third tile of 2 starts
            // at 4 and is 1 wide.
            const Rect place{area.x + x, area.y + y, std::min(tile.x, area.width - x),
                             std::min(tile.y, area.height - y)};
            // A tile that reached beyond the picture's edge, by however little, would be left out as a whole.
            const Vec2 pixels{std::min(place.width / tile.x, 1.0f) * m_sprite.part.width,
                              std::min(place.height / tile.y, 1.0f) * m_sprite.part.height};
            // Tiles are cut at their right and top, so a cut one keeps the left columns and lower
            // rows: half of a picture 16 pixels high starts at row 8.
            Rect part = m_sprite.Coordinates({0, m_sprite.part.height - pixels.y, pixels.x, pixels.y});
            // A negative width reads the same part from its other end.
            if (flipX) part = {part.x + part.width, part.y, -part.width, part.height};
            if (flipY) part = {part.x, part.y + part.height, part.width, -part.height};
            if (shares) {
                DrawShared(canvas, texture, place, part, tint, blend, *shares);
            } else {
                canvas.Quad(texture, place, part, tint, blend);
            }
        }
    }
}

}  // namespace engine
