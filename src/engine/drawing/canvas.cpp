#include "engine/drawing/canvas.h"

#include <SDL2/SDL_render.h>

namespace engine {

void Canvas::SetState(const Texture* texture, Blend blend) {
    if (texture == m_texture && blend == m_blend && m_clips.back() == m_clip) return;
    Flush();
    m_texture = texture;
    m_blend = blend;
    m_clip = m_clips.back();
}

bool Canvas::IsSeen(const Rect& area) const {
    const Area& clip = m_clips.back();
    const Rect seen{static_cast<float>(clip.x), static_cast<float>(clip.y), static_cast<float>(clip.width),
                    static_cast<float>(clip.height)};
    return clip.width > 0 && clip.height > 0 && (area.width <= 0 || seen.Overlaps(m_toScreen.Around(area)));
}

void Canvas::Flush() {
    if (!m_indices.empty() && m_clip.width > 0 && m_clip.height > 0) Submit();
    m_vertices.clear();
    m_indices.clear();
}

void Canvas::Submit() {
    auto* const texture = m_texture ? m_texture->Upload(m_renderer) : nullptr;
    const SDL_BlendMode blend = m_blend == Blend::additive ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
    if (texture) {
        SDL_SetTextureBlendMode(texture, blend);
    } else {
        SDL_SetRenderDrawBlendMode(m_renderer, blend);
    }
    const SDL_Rect clip{m_clip.x, m_clip.y, m_clip.width, m_clip.height};
    SDL_RenderSetClipRect(m_renderer, &clip);

    const Vertex& first = m_vertices.front();
    SDL_RenderGeometryRaw(m_renderer, texture, &first.place.x, sizeof(Vertex),
                          reinterpret_cast<const SDL_Color*>(&first.color), sizeof(Vertex), &first.texture.x,
                          sizeof(Vertex), static_cast<int>(m_vertices.size()), m_indices.data(),
                          static_cast<int>(m_indices.size()), sizeof(int));
}

void Canvas::AddQuadIndices(int offset) {
    const int first = static_cast<int>(m_vertices.size()) + offset;
    for (const int corner : {0, 1, 2, 0, 2, 3}) m_indices.push_back(first + corner);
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
    m_vertices.push_back({origin, shade, {u0, v1}});
    m_vertices.push_back({origin + right, shade, {u1, v1}});
    m_vertices.push_back({origin + right + up, shade, {u1, v0}});
    m_vertices.push_back({origin + up, shade, {u0, v0}});
}

void Canvas::AddVertices(std::span<const Vertex> vertices, const Color& tint, Vec2 shift) {
    const Rgba shade = tint;
    const bool isPlain = shade == Rgba();
    Placement place = m_toScreen;
    place.origin = place.Apply(shift);
    for (const Vertex& vertex : vertices) {
        m_vertices.push_back(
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
    const int first = static_cast<int>(m_vertices.size());
    for (const int index : indices) m_indices.push_back(first + index);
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
