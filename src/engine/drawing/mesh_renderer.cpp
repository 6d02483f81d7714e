/*
 * Draws a mesh of triangles made elsewhere, measured once when it is set, with the tint, texture
 * and blend that the base class works out from overrides and material.
 */
#include "engine/drawing/mesh_renderer.h"

namespace engine {

COMPONENT(MeshRenderer)

void MeshRenderer::Describe(ComponentClass& type) {
    Renderer::Describe(type);
    type.Copied(&MeshRenderer::m_mesh);
    type.Copied(&MeshRenderer::m_bounds);
}

Rect Mesh::Bounds() const {
    if (vertices.empty()) return {};
    Vec2 low = vertices.front().place, high = low;
    for (const Vertex& vertex : vertices) {
        low = {std::min(low.x, vertex.place.x), std::min(low.y, vertex.place.y)};
        high = {std::max(high.x, vertex.place.x), std::max(high.y, vertex.place.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void MeshRenderer::SetMesh(std::shared_ptr<const Mesh> mesh) {
    m_mesh = std::move(mesh);
    m_bounds = m_mesh ? m_mesh->Bounds() : Rect();
}

void MeshRenderer::Draw(Canvas& canvas) {
    if (!m_mesh || m_mesh->indices.empty()) return;
    // There is no picture of its own to pass, so the texture can come only from _MainTex.
    const Look look = LookOf(nullptr);
    canvas.Triangles(look.texture, m_mesh->vertices, m_mesh->indices, look.tint, look.blend);
}

}  // namespace engine
