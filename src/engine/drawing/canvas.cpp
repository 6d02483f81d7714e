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
    if (texture == m_texture && blend == m_blend && m_clips.back() == m_clip) return;
    Flush();
    m_texture = texture;
    m_blend = blend;
    m_clip = m_clips.back();
}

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
        SDL_Texture* const texture = m_texture ? m_texture->Upload(m_renderer) : nullptr;
        batches.push_back({texture, m_texture ? m_texture->m_content : 0, m_blend, m_clip, vertices.size(),
                           indices.size()});
    } else {
        vertices.resize(m_firstVertex);
        indices.resize(batches.empty() ? 0 : batches.back().indicesEnd);
    }
    m_firstVertex = vertices.size();
}

void Canvas::Submit(const Area& part) const {
    const SDL_Rect seen = ToSdl(part);
    std::size_t vertex = 0, index = 0;
    for (const Drawing::Batch& batch : m_drawing.batches) {
        const Vertex& first = m_drawing.vertices[std::exchange(vertex, batch.verticesEnd)];
        const int* const indices = &m_drawing.indices[std::exchange(index, batch.indicesEnd)];
        const SDL_Rect whole = ToSdl(batch.clip);
        SDL_Rect clip;
        if (!SDL_IntersectRect(&whole, &seen, &clip)) continue;
        SDL_RenderSetClipRect(m_renderer, &clip);

        const SDL_BlendMode blend = batch.blend == Blend::additive ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
        if (batch.texture) {
            SDL_SetTextureBlendMode(batch.texture, blend);
        } else {
            SDL_SetRenderDrawBlendMode(m_renderer, blend);
        }
        SDL_RenderGeometryRaw(
            m_renderer, batch.texture, &first.place.x, sizeof(Vertex),
            reinterpret_cast<const SDL_Color*>(&first.color), sizeof(Vertex), &first.texture.x,
            sizeof(Vertex), static_cast<int>(&m_drawing.vertices[0] + batch.verticesEnd - &first), indices,
            static_cast<int>(&m_drawing.indices[0] + batch.indicesEnd - indices), sizeof(int));
    }
    SDL_RenderSetClipRect(m_renderer, nullptr);
}

// Compares triangle by triangle as long as both drawings are built alike: then something has moved, or has
// changed its colour or picture. Where something has come or gone, the whole picture is drawn anew.
Drawing::Area Drawing::DifferenceFrom(const Drawing& other, const Area& whole) const {
    const auto ends = [](const Batch& batch) { return std::pair(batch.verticesEnd, batch.indicesEnd); };
    if (indices != other.indices || !std::ranges::equal(batches, other.batches, {}, ends, ends)) return whole;

    std::optional<Rect> changed;
    std::size_t vertex = 0, index = 0;
    for (std::size_t i = 0; i < batches.size(); ++i) {
        const bool isOther = batches[i] != other.batches[i];
        for (; index < batches[i].indicesEnd; index += 3) {
            const auto corners = std::span(indices).subspan(index, 3);
            const auto hasMoved = [&](int corner) {
                const std::size_t at = vertex + static_cast<std::size_t>(corner);
                return std::memcmp(&vertices[at], &other.vertices[at], sizeof(Vertex)) != 0;
            };
            if (!isOther && std::ranges::none_of(corners, hasMoved)) continue;
            for (const int corner : corners) {
                for (const Drawing* const drawing : {this, &other}) {
                    const Vec2 place = drawing->vertices[vertex + static_cast<std::size_t>(corner)].place;
                    const Rect point{place.x, place.y};
                    changed = changed ? changed->With(point) : point;
                }
            }
        }
        vertex = batches[i].verticesEnd;
    }
    if (!changed) return {};
    const SDL_Rect all = ToSdl(whole), around{static_cast<int>(std::floor(changed->x)) - 1,
                                              static_cast<int>(std::floor(changed->y)) - 1,
                                              static_cast<int>(std::ceil(changed->width)) + 3,
                                              static_cast<int>(std::ceil(changed->height)) + 3};
    SDL_Rect part;
    if (!SDL_IntersectRect(&all, &around, &part)) return {};
    return {part.x, part.y, part.w, part.h};
}

// Without a graphics card, SDL draws two triangles right only as one rectangle: when they meet between its
// upper left and its lower right corner.
void Canvas::AddQuadIndices(int offset) {
    const int first = static_cast<int>(m_drawing.vertices.size() - m_firstVertex) + offset;
    const auto& [x, y, origin] = m_toScreen;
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
    m_drawing.vertices.push_back({origin, shade, {u0, v1}});
    m_drawing.vertices.push_back({origin + right, shade, {u1, v1}});
    m_drawing.vertices.push_back({origin + right + up, shade, {u1, v0}});
    m_drawing.vertices.push_back({origin + up, shade, {u0, v0}});
}

void Canvas::AddVertices(std::span<const Vertex> vertices, const Color& tint, Vec2 shift) {
    const Rgba shade = tint;
    const bool isPlain = shade == Rgba();
    Placement place = m_toScreen;
    place.origin = place.Apply(shift);
    for (const Vertex& vertex : vertices) {
        m_drawing.vertices.push_back(
            {place.Apply(vertex.place), isPlain ? vertex.color : vertex.color * shade, vertex.texture});
    }
}

void Canvas::Quads(const Texture* texture, std::span<const Vertex> vertices, const Color& tint, Blend blend,
                   Vec2 shift) {
    SetState(texture, blend);
    for (std::size_t i = 0; i + 4 <= vertices.size(); i += 4) AddQuadIndices(static_cast<int>(i));
    AddVertices(vertices, tint, shift);
}

void Canvas::Triangles(const Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices,
                       const Color& tint, Blend blend) {
    SetState(texture, blend);
    const int first = static_cast<int>(m_drawing.vertices.size() - m_firstVertex);
    for (const int index : indices) m_drawing.indices.push_back(first + index);
    AddVertices(vertices, tint, {});
}

Vec2 Canvas::SnapToPixel(Vec2 place) const {
    const Vec2 pixel = m_toScreen.Apply(place);
    return m_toScreen.Undo(Vec2{std::round(pixel.x), std::round(pixel.y)}).xy();
}

void Canvas::PushClip(const Rect& area) {
    const Rect around = m_toScreen.Around(area);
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
    m_clips.push_back({left, top, std::max(right - left, 0), std::max(bottom - top, 0)});
}

void Canvas::PopClip() { m_clips.pop_back(); }

}  // namespace engine
