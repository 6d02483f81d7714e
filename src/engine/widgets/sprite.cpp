/*
 * Draws pictures as textured rectangles: a named frame of an atlas, sliced, stretched or tiled,
 * and a whole texture or a part of it. Setting a name or path only marks the picture as not
 * loaded; frame() and texture() fetch it when it is next asked for. A Sprite then divides its area
 * into pieces, mirrors each within that area and trims it to the filled share. Screen positions
 * count upwards, places in a picture downwards from its top, so vertical coordinates are turned
 * round on the way.
 */
#include "engine/widgets/sprite.h"

namespace engine {

COMPONENT(Sprite)
COMPONENT(TextureView)

namespace {

// A piece of a picture within a widget: a rectangle of the scene and the texture coordinates of its edges.
struct Piece {
    float left, bottom, right, top;
    float u0, u1, v0, v1;  // v0 belongs to the top

    void Draw(Canvas& canvas, const Texture* texture, const Color& color) const {
        if (right <= left || top <= bottom) return;
        canvas.Quad(texture, {left, bottom, right - left, top - bottom}, {u0, v0, u1 - u0, v1 - v0}, color);
    }
    // Reflects the piece about the middle of the area, so it lands on the other side, and swaps
    // its texture coordinates, so that its content is reflected too. In an area from 10 to 110 the
    // sum is 120, and a piece from 10 to 40 moves to 80 to 110.
    void Mirror(const Rect& area, Flip flip) {
        if (flip == Flip::horizontal || flip == Flip::both) {
            const float sum = 2 * area.x + area.width, oldLeft = left;
            left = sum - right;
            right = sum - oldLeft;
            std::swap(u0, u1);
        }
        if (flip == Flip::vertical || flip == Flip::both) {
            const float sum = 2 * area.y + area.height, oldBottom = bottom;
            bottom = sum - top;
            top = sum - oldBottom;
            std::swap(v0, v1);
        }
    }
    // Trims the piece to the window and moves its texture coordinates in proportion. A piece from
    // 0 to 100 with u from 0 to 1, cut at 25, ends with u1 at 0.25. One wholly outside ends up
    // with its edges crossed, and Draw drops it. The piece must have a width and a height, because
    // the slope divides by them.
    void Cut(const Rect& window) {
        const auto clip = [](float& low, float& high, float& atLow, float& atHigh, float from, float to) {
            const float slope = (atHigh - atLow) / (high - low);
            if (to < high) atHigh -= slope * (high - to), high = to;
            if (from > low) atLow += slope * (from - low), low = from;
        };
        clip(left, right, u0, u1, window.x, window.x + window.width);
        clip(bottom, top, v1, v0, window.y, window.y + window.height);
    }
};

// The part of the area that stays visible: with 0.25 from the right, an area 200 wide gives up its
// first 150 units.
Rect Filled(const Rect& all, Sprite::FillFrom from, float amount) {
    const Vec2 rest = all.size() * (1 - std::clamp(amount, 0.0f, 1.0f));
    switch (from) {
        case Sprite::FillFrom::left:
            return {all.x, all.y, all.width - rest.x, all.height};
        case Sprite::FillFrom::right:
            return {all.x + rest.x, all.y, all.width - rest.x, all.height};
        case Sprite::FillFrom::bottom:
            return {all.x, all.y, all.width, all.height - rest.y};
        case Sprite::FillFrom::top:
            return {all.x, all.y + rest.y, all.width, all.height - rest.y};
    }
    return all;
}

// Where the columns or rows of a sliced frame begin and end, on the screen and in the picture.
struct Slices {
    float place[4], picture[4];

    Slices(float start, float length, float pictureLength, float before, float after, float scale) {
        const float both = (before + after) * scale;
        // Borders that don't fit shrink together until they meet: two of 30 in a length of 40
        // become 20 each, and the middle has no length left.
        if (both > length) scale *= length / both;
        const float places[] = {start, start + before * scale, start + length - after * scale,
                                start + length};
        const float pictures[] = {0, before, pictureLength - after, pictureLength};
        std::ranges::copy(places, place);
        std::ranges::copy(pictures, picture);
    }
};

}  // namespace

bool ReadField(Object&, std::string_view text, Flip& value) {
    return ReadNamed(text, {"none", "horizontal", "vertical", "both"}, value);
}
bool ReadField(Object&, std::string_view text, Sprite::Drawing& value) {
    return ReadNamed(text, {"sliced", "stretched", "tiled"}, value);
}
bool ReadField(Object&, std::string_view text, Sprite::FillFrom& value) {
    return ReadNamed(text, {"left", "right", "bottom", "top"}, value);
}

void Sprite::Describe(ComponentClass& type) {
    Widget::Describe(type);
    type.Field("atlas", &Sprite::atlas, &Sprite::SetAtlas);
    type.Field("sprite", &Sprite::sprite, &Sprite::SetSprite);
    type.Field("drawing", &Sprite::drawing);
    type.Field("flip", &Sprite::flip);
    type.Field("fillAmount", &Sprite::fillAmount);
    type.Field("fillFrom", &Sprite::fillFrom);
}

void Sprite::SetAtlas(std::string_view path) {
    if (m_atlas == path) return;
    m_atlas = path;
    m_isLoaded = false;
}
void Sprite::SetSprite(std::string_view name) {
    if (m_sprite == name) return;
    m_sprite = name;
    m_isLoaded = false;
}
// Dropping the names lets a later SetSprite with the former name count as a change and load again.
void Sprite::SetFrame(SpriteFrame frame) {
    m_atlas.clear();
    m_sprite.clear();
    m_frame = std::move(frame);
    m_isLoaded = true;
}

const SpriteFrame& Sprite::frame() const {
    if (!m_isLoaded) {
        // Set before the result is known, so a missing picture is looked for once and not at each
        // drawing.
        m_isLoaded = true;
        m_frame = m_sprite.empty() ? SpriteFrame() : Textures::Current().LoadFrame(m_atlas, m_sprite);
    }
    return m_frame;
}

void Sprite::SetNaturalSize() {
    if (frame()) SetSize(frame().size() * (100 / frame().pixelsPerUnit));
}

void Sprite::Draw(Canvas& canvas) {
    const Color color = shownColor();
    // The call of frame() also loads m_frame, which the lines below read directly.
    if (color.a <= 0 || fillAmount <= 0 || !frame()) return;
    const Rect all = Bounds(), window = Filled(all, fillFrom, fillAmount);
    const Texture* const texture = m_frame.texture.get();
    const Vec2 sheet = texture->size();
    const float scale = 100 / m_frame.pixelsPerUnit;

    // Pieces are told in the frame's pixels, from its top left corner.
    const auto draw = [&](float left, float bottom, float right, float top, float u0, float u1, float v0,
                          float v1) {
        if (right <= left || top <= bottom) return;
        Piece piece{left,
                    bottom,
                    right,
                    top,
                    (m_frame.part.x + u0) / sheet.x,
                    (m_frame.part.x + u1) / sheet.x,
                    (m_frame.part.y + v0) / sheet.y,
                    (m_frame.part.y + v1) / sheet.y};
        // Mirroring comes before the cut, so fillFrom means a side of the widget and not of the
        // picture.
        piece.Mirror(all, flip);
        if (fillAmount < 1) piece.Cut(window);
        piece.Draw(canvas, texture, color);
    };

    const Vec2 picture = m_frame.size();
    const Border& border = m_frame.border;
    if (drawing == Drawing::tiled) {
        const Vec2 tile = picture * scale;
        // A tile without size would keep the loops from ending.
        if (tile.x <= 0 || tile.y <= 0) return;
        for (float x = 0; x < all.width; x += tile.x) {
            for (float y = 0; y < all.height; y += tile.y) {
                // Tiles at the right and upper edges are cut, not squeezed: with tiles of 100, a
                // width of 250 ends in one of 50 that shows the left half.
                const Vec2 part{std::min(tile.x, all.width - x), std::min(tile.y, all.height - y)};
                draw(all.x + x, all.y + y, all.x + x + part.x, all.y + y + part.y, 0, part.x / scale,
                     picture.y - part.y / scale, picture.y);
            }
        }
    } else if (drawing == Drawing::stretched || border == Border()) {
        draw(all.x, all.y, all.x + all.width, all.y + all.height, 0, picture.x, 0, picture.y);
    } else {
        const Slices columns(all.x, all.width, picture.x, border.left, border.right, scale);
        const Slices rows(all.y, all.height, picture.y, border.bottom, border.top, scale);
        for (int row = 0; row < 3; ++row) {
            for (int column = 0; column < 3; ++column) {
                // Rows count from the bottom but v from the top: with a picture 50 high and a
                // lower border of 10, row 0 takes v from 40 to 50.
                draw(columns.place[column], rows.place[row], columns.place[column + 1], rows.place[row + 1],
                     columns.picture[column], columns.picture[column + 1], picture.y - rows.picture[row + 1],
                     picture.y - rows.picture[row]);
            }
        }
    }
}

void TextureView::Describe(ComponentClass& type) {
    Widget::Describe(type);
    type.Field("texture", &TextureView::path, &TextureView::SetPath);
    type.Field("part", &TextureView::part);
    type.Field("flip", &TextureView::flip);
}

void TextureView::SetPath(std::string_view path) {
    if (m_path == path) return;
    m_path = path;
    m_isLoaded = false;
}
void TextureView::SetTexture(std::shared_ptr<Texture> texture) {
    m_path.clear();
    m_texture = std::move(texture);
    m_isLoaded = true;
}
const std::shared_ptr<Texture>& TextureView::texture() const {
    if (!m_isLoaded) {
        m_isLoaded = true;
        m_texture = m_path.empty() ? nullptr : Textures::Current().Load(m_path);
    }
    return m_texture;
}
void TextureView::SetNaturalSize() {
    if (texture()) SetSize(texture()->size() * part.size());
}

void TextureView::Draw(Canvas& canvas) {
    const Color color = shownColor();
    if (color.a <= 0 || !texture()) return;
    const Rect all = Bounds();
    // The part counts from the lower edge: y 0 with height 0.25 gives v from 0.75 to 1.
    Piece piece{all.x,
                all.y,
                all.x + all.width,
                all.y + all.height,
                part.x,
                part.x + part.width,
                1 - part.y - part.height,
                1 - part.y};
    piece.Mirror(all, flip);
    piece.Draw(canvas, m_texture.get(), color);
}

}  // namespace engine
