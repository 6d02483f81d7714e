/*
 * Gathers shapes as triangles in the target's pixels and gives them to SDL in batches. Each shape
 * first goes through SetState, which closes the open batch with Flush when texture, blend or clip
 * change; then its indices and vertices are added. Submit sees closed batches only, so the last
 * one must be flushed before it. DifferencesFrom compares two finished drawings triangle by
 * triangle and gives a few rectangles that cover what changed.
 */
#include "engine/drawing/canvas.h"

#include <SDL2/SDL_render.h>

#include <cstring>

namespace engine {
namespace {

SDL_Rect ToSdl(const Drawing::Area& area) { return {area.x, area.y, area.width, area.height}; }
Rect ToRect(const Drawing::Area& area) {
    return {static_cast<float>(area.x), static_cast<float>(area.y), static_cast<float>(area.width),
            static_cast<float>(area.height)};
}

}  // namespace

void Canvas::SetState(const Texture* texture, Blend blend) {
    // PushClip and PopClip change only the stack; a new clip takes effect here, at the next shape.
    // The stack must not be empty.
    if (texture == m_texture && blend == m_blend && m_clips.back() == m_clip) return;
    // Closes the batch under the old texture, blend and clip, so it has to come before they are
    // replaced.
    Flush();
    m_texture = texture;
    m_blend = blend;
    m_clip = m_clips.back();
}

// Builds the reverse placement from three undone points: the origin and one pixel along each axis.
// For a turned object the result is the upright box around the clip, so it can hold more than is
// really seen.
Rect Canvas::Seen() const {
    const Vec2 origin = m_toScreen.Undo(Vec2()).xy();
    const Placement fromScreen{m_toScreen.Undo(Vec2{1, 0}).xy() - origin,
                               m_toScreen.Undo(Vec2{0, 1}).xy() - origin, origin};
    return fromScreen.Around(ToRect(m_clips.back()));
}

bool Canvas::IsSeen(const Rect& area) const {
    const Area& clip = m_clips.back();
    return clip.width > 0 && clip.height > 0 &&
           (area.width <= 0 || ToRect(clip).Overlaps(m_toScreen.Around(area)));
}

// Texture, blend and clip stay as they were: without vertices there is no open batch that they
// could spoil.
void Canvas::Begin() {
    m_drawing.vertices.clear();
    m_drawing.indices.clear();
    m_drawing.batches.clear();
    m_firstVertex = 0;
}

void Canvas::Flush() {
    auto& [vertices, indices, batches] = m_drawing;
    if (vertices.size() == m_firstVertex) return;
    if (m_clip.width > 0 && m_clip.height > 0) {
        // The texture is uploaded when its batch closes, not when the shape is added, so it must
        // live until then.
        SDL_Texture* const texture = m_texture ? m_texture->Upload(m_renderer) : nullptr;
        // The content number tells apart two states of a texture that keeps its SDL_Texture, so
        // that DifferencesFrom notices a changed picture.
        batches.push_back({texture, m_texture ? m_texture->m_content : 0, m_blend, m_clip, vertices.size(),
                           indices.size()});
    } else {
        // Nothing shows in an empty clip, so the arrays are cut back to where the last batch
        // ended.
        vertices.resize(m_firstVertex);
        indices.resize(batches.empty() ? 0 : batches.back().indicesEnd);
    }
    m_firstVertex = vertices.size();
}

void Canvas::Submit(const Area& part) const {
    const SDL_Rect seen = ToSdl(part);
    std::size_t vertex = 0, index = 0;
    for (const Drawing::Batch& batch : m_drawing.batches) {
        // Each exchange gives the batch's start and stores its end as the next start. With ends at
        // 4 and 10, the second batch starts at 4. This comes before the continue, so batches that
        // are skipped still move both on.
        const Vertex& first = m_drawing.vertices[std::exchange(vertex, batch.verticesEnd)];
        const int* const indices = &m_drawing.indices[std::exchange(index, batch.indicesEnd)];
        const SDL_Rect whole = ToSdl(batch.clip);
        SDL_Rect clip;
        if (!SDL_IntersectRect(&whole, &seen, &clip)) continue;
        SDL_RenderSetClipRect(m_renderer, &clip);

        const SDL_BlendMode blend = batch.blend == Blend::additive ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
        // SDL takes the blend mode from the texture if there is one, otherwise from the renderer.
        if (batch.texture) {
            SDL_SetTextureBlendMode(batch.texture, blend);
        } else {
            SDL_SetRenderDrawBlendMode(m_renderer, blend);
        }
        // SDL reads places, colours and texture coordinates straight out of the vertices, a whole
        // Vertex apart. Rgba must therefore be laid out like SDL_Color.
        SDL_RenderGeometryRaw(
            m_renderer, batch.texture, &first.place.x, sizeof(Vertex),
            reinterpret_cast<const SDL_Color*>(&first.color), sizeof(Vertex), &first.texture.x,
            sizeof(Vertex), static_cast<int>(&m_drawing.vertices[0] + batch.verticesEnd - &first), indices,
            static_cast<int>(&m_drawing.indices[0] + batch.indicesEnd - indices), sizeof(int));
    }
    // Otherwise the last batch's clip would also cut whatever is drawn next.
    SDL_RenderSetClipRect(m_renderer, nullptr);
}

namespace {

// Points into its drawing, which must neither change nor go away while triangles are in use.
struct Triangle {
    const Drawing::Batch* batch;
    std::array<const Vertex*, 3> corners;

    friend bool operator==(const Triangle& a, const Triangle& b) {
        const auto look = [](const Drawing::Batch& batch) {
            // The batch's ends are left out, since they shift whenever something is added before
            // it.
            return std::tie(batch.texture, batch.content, batch.blend, batch.clip);
        };
        const auto isSame = [](const Vertex* x, const Vertex* y) {
            // Compares bytes, so 0 and -0 differ; that costs some drawing but misses no change.
            return std::memcmp(x, y, sizeof(Vertex)) == 0;
        };
        return look(*a.batch) == look(*b.batch) && std::ranges::equal(a.corners, b.corners, isSame);
    }
    // The pixels that the triangle can colour.
    SDL_Rect Around() const {
        Rect box{corners[0]->place.x, corners[0]->place.y};
        for (const Vertex* const corner : corners) box = box.With({corner->place.x, corner->place.y});
        // Leaves a pixel to spare on each side. From 10.2 to 20.7, left is 9 and the end is 19 + 3
        // = 22, so pixels 9 to 21 are covered.
        const auto before = [](float place) { return static_cast<int>(std::floor(place)) - 1; };
        const int left = before(box.x), top = before(box.y);
        const SDL_Rect all{left, top, before(box.x + box.width) + 3 - left,
                           before(box.y + box.height) + 3 - top},
            clip = ToSdl(batch->clip);
        SDL_Rect seen;
        return SDL_IntersectRect(&all, &clip, &seen) ? seen : SDL_Rect{};
    }
};

std::vector<Triangle> TrianglesOf(const Drawing& drawing) {
    std::vector<Triangle> all;
    all.reserve(drawing.indices.size() / 3);
    const Vertex* vertices = drawing.vertices.data();
    std::size_t index = 0;
    for (const Drawing::Batch& batch : drawing.batches) {
        for (const int* at = &drawing.indices[index]; index < batch.indicesEnd; index += 3, at += 3)
            all.push_back({&batch, {vertices + at[0], vertices + at[1], vertices + at[2]}});
        // Indices count from their batch's first vertex, so the base moves on with each batch,
        // while index runs through all of them.
        vertices = drawing.vertices.data() + batch.verticesEnd;
    }
    return all;
}

// Areas that cover all that was added. Those near each other become one.
class CoveringAreas {
public:
    void Add(const SDL_Rect& area) {
        if (SDL_RectEmpty(&area)) return;
        // If the other area holds this one, their union is the other area itself, and the waste is
        // exactly minus this one's pixels: 100 by 100 around 10 by 10 gives 10000 - 10000 - 100 =
        // -100.
        const auto covers = [&](const SDL_Rect& other) { return Waste(other, area) <= -PixelsOf(area); };
        if (std::ranges::any_of(m_all, covers)) return;
        m_all.push_back(area);
        // A joined area may now be near enough to another, so this goes on until no pair is worth
        // joining.
        while (JoinNearest()) {
        }
    }
    const std::vector<SDL_Rect>& all() const { return m_all; }

private:
    static std::int64_t PixelsOf(const SDL_Rect& area) { return std::int64_t{area.w} * area.h; }
    // The pixels that are drawn more when two areas are drawn as one.
    static std::int64_t Waste(const SDL_Rect& a, const SDL_Rect& b) {
        SDL_Rect both;
        SDL_UnionRect(&a, &b, &both);
        // Negative where the areas overlap, as the shared pixels are then counted twice.
        return PixelsOf(both) - PixelsOf(a) - PixelsOf(b);
    }
    bool JoinNearest() {
        constexpr std::size_t most = 8;
        constexpr std::int64_t worthAnArea = 10'000;  // pixels that cost as much as to draw one area more
        // Above eight areas the cheapest pair is joined whatever it wastes; up to eight, only one
        // that wastes less than 10,000 pixels.
        std::int64_t least = m_all.size() > most ? std::numeric_limits<std::int64_t>::max() : worthAnArea;
        std::pair<std::size_t, std::size_t> nearest;
        for (std::size_t a = 1; a < m_all.size(); ++a) {
            for (std::size_t b = 0; b < a; ++b) {
                const std::int64_t waste = Waste(m_all[a], m_all[b]);
                if (waste >= least) continue;
                least = waste;
                nearest = {a, b};
            }
        }
        const auto [a, b] = nearest;
        // The loops pair only different areas, so equal numbers mean that none was found.
        if (a == b) return false;
        SDL_UnionRect(&m_all[a], &m_all[b], &m_all[b]);
        // b is smaller than a, so the joined area keeps its place when a is erased.
        m_all.erase(m_all.begin() + static_cast<std::ptrdiff_t>(a));
        return true;
    }

    std::vector<SDL_Rect> m_all;
};

}  // namespace

// What both drawings begin and end with is the same. In between, triangles have changed one by one, or some
// have come or gone.
std::vector<Drawing::Area> Drawing::DifferencesFrom(const Drawing& other, const Area& whole) const {
    if (batches == other.batches && indices == other.indices && vertices.size() == other.vertices.size() &&
        std::memcmp(vertices.data(), other.vertices.data(), vertices.size() * sizeof(Vertex)) == 0)
        return {};
    const std::vector<Triangle> now = TrianglesOf(*this), before = TrianglesOf(other);
    const auto first = std::ranges::mismatch(now, before);
    // Goes backwards, but not past the first difference, so no triangle counts for both ends. From
    // A B C to A B X C, only X has come and nothing has gone.
    const auto last = std::mismatch(now.rbegin(), std::reverse_iterator(first.in1), before.rbegin(),
                                    std::reverse_iterator(first.in2));
    const std::span come(first.in1, last.first.base()), gone(first.in2, last.second.base());
    CoveringAreas changed;
    const SDL_Rect all = ToSdl(whole);
    // Both directions are needed: a triangle that moved must be drawn at its new place and wiped
    // from its old one.
    for (const auto& [triangles, others] : {std::pair(come, gone), std::pair(gone, come)})
        for (std::size_t i = 0; i < triangles.size(); ++i) {
            // Equal counts let triangles be compared in pairs. Otherwise the pairs don't line up,
            // and all of them count as changed.
            if (come.size() == gone.size() && triangles[i] == others[i]) continue;
            SDL_Rect part = triangles[i].Around();
            if (SDL_IntersectRect(&part, &all, &part)) changed.Add(part);
        }
    std::vector<Area> parts;
    for (const SDL_Rect& area : changed.all()) parts.push_back({area.x, area.y, area.w, area.h});
    return parts;
}

// Without a graphics card, SDL draws two triangles right only as one rectangle: when they meet between its
// upper left and its lower right corner.
void Canvas::AddQuadIndices(int offset) {
    // Counts the vertices already in the batch, so it must run after SetState and before the
    // quad's own vertices are added.
    const int first = static_cast<int>(m_drawing.vertices.size() - m_firstVertex) + offset;
    const auto& [x, y, origin] = m_toScreen;
    // Objects have y up and the screen has y down, so the product is negative unless the object is
    // mirrored. Mirroring swaps the corners, and the other diagonal then runs from upper left to
    // lower right.
    const bool isMirrored = x.x * y.y > x.y * y.x;
    for (const int corner : isMirrored ? std::array{0, 1, 2, 0, 2, 3} : std::array{0, 1, 3, 1, 2, 3})
        m_drawing.indices.push_back(first + corner);
}

void Canvas::Quad(const Texture* texture, const Rect& place, const Rect& coordinates, const Color& color,
                  Blend blend) {
    SetState(texture, blend);
    AddQuadIndices(0);
    const Rgba shade = color;
    const Vec2 origin = m_toScreen.Apply(Vec2{place.x, place.y});
    const Vec2 right = m_toScreen.xAxis * place.width, up = m_toScreen.yAxis * place.height;
    const float u0 = coordinates.x, u1 = coordinates.x + coordinates.width;
    const float v0 = coordinates.y, v1 = coordinates.y + coordinates.height;
    // The lower corners take v1, as texture coordinates count from the picture's top.
    m_drawing.vertices.push_back({origin, shade, {u0, v1}});
    m_drawing.vertices.push_back({origin + right, shade, {u1, v1}});
    m_drawing.vertices.push_back({origin + right + up, shade, {u1, v0}});
    m_drawing.vertices.push_back({origin + up, shade, {u0, v0}});
}

void Canvas::AddVertices(std::span<const Vertex> vertices, const Color& tint, Vec2 shift) {
    const Rgba shade = tint;
    const bool isPlain = shade == Rgba();
    Placement place = m_toScreen;
    // The shift is in the object's axes. Moving the origin once saves adding it to each vertex: at
    // 100 pixels per unit, a shift of 2 moves it by 200 pixels.
    place.origin = place.Apply(shift);
    for (const Vertex& vertex : vertices) {
        m_drawing.vertices.push_back(
            {place.Apply(vertex.place), isPlain ? vertex.color : vertex.color * shade, vertex.texture});
    }
}

void Canvas::Quads(const Texture* texture, std::span<const Vertex> vertices, const Color& tint, Blend blend,
                   Vec2 shift) {
    SetState(texture, blend);
    // Here i is the quad's offset among vertices that are added only afterwards. One to three left
    // over at the end get no indices and aren't drawn.
    for (std::size_t i = 0; i + 4 <= vertices.size(); i += 4) AddQuadIndices(static_cast<int>(i));
    AddVertices(vertices, tint, shift);
}

void Canvas::Triangles(const Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices,
                       const Color& tint, Blend blend) {
    SetState(texture, blend);
    const int first = static_cast<int>(m_drawing.vertices.size() - m_firstVertex);
    // The caller's indices start at 0 for its own vertices. With 8 vertices already in the batch,
    // its 2 becomes 10.
    for (const int index : indices) m_drawing.indices.push_back(first + index);
    AddVertices(vertices, tint, {});
}

// Rounds on the screen and goes back: at 100 pixels per unit from origin 0, 0.123 becomes 12.3,
// then 12, then 0.12.
Vec2 Canvas::SnapToPixel(Vec2 place) const {
    const Vec2 pixel = m_toScreen.Apply(place);
    return m_toScreen.Undo(Vec2{std::round(pixel.x), std::round(pixel.y)}).xy();
}

void Canvas::PushClip(const Rect& area) {
    const Rect around = m_toScreen.Around(area);
    // Rounds the edges rather than the size, so that areas sharing an edge neither overlap nor
    // leave a gap: 0 to 10.4 and 10.4 to 20.8 become 0 to 10 and 10 to 21.
    int left = static_cast<int>(std::lround(around.x)), top = static_cast<int>(std::lround(around.y));
    int right = static_cast<int>(std::lround(around.x + around.width));
    int bottom = static_cast<int>(std::lround(around.y + around.height));
    if (!m_clips.empty()) {
        const Area& outer = m_clips.back();
        left = std::max(left, outer.x);
        top = std::max(top, outer.y);
        right = std::min(right, outer.x + outer.width);
        bottom = std::min(bottom, outer.y + outer.height);
    }
    // Clips that don't meet would give a negative size; 0 marks them as empty, which IsSeen and
    // Flush check for.
    m_clips.push_back({left, top, std::max(right - left, 0), std::max(bottom - top, 0)});
}

// Needs a PushClip before it; one pop too many would take away the viewport itself.
void Canvas::PopClip() { m_clips.pop_back(); }

}  // namespace engine
