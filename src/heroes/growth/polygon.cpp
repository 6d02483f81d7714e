/*
 * Turns stats into a five-cornered mesh around the object's origin. GetVertices computes the
 * corners, Draw joins them to the middle as five triangles, and SetStat stores new stats before it
 * redraws, since the corners are read from the stored copy.
 */
#include "heroes/growth/polygon.h"

#include "core/enum_field.h"
#include "engine/drawing/mesh_renderer.h"

COMPONENT(Polygon)

void Polygon::Describe(engine::ComponentClass& type) {
    type.Field("polygonType", &Polygon::polygonType);
    type.Field("radius", &Polygon::m_radius);
    type.Field("color", &Polygon::m_color);
}

void Polygon::SetStat(const GeneralStat& stat) {
    m_stat = stat;
    Draw();
}

std::array<engine::Vec2, 5> Polygon::GetVertices() const {
    constexpr float full = 255, degree = 0.017453292f;
    const int stats[] = {m_stat.wis, m_stat.str, m_stat.cha, m_stat.dex, m_stat.luck};
    std::array<engine::Vec2, 5> corners;
    for (std::size_t i = 0; i < corners.size() && polygonType != Type::None; ++i) {
        // A stat of 51 gives 51 / 255 = 0.2, so with radius 100 its corner lies 20 from the
        // middle. Values outside 0 to 255 are clamped.
        const float share =
            polygonType == Type::Base ? 1 : std::clamp(static_cast<float>(stats[i]) / full, 0.0f, 1.0f);
        const float angle = (18 + 72 * static_cast<float>(i)) * degree;
        corners[i] = {m_radius * share * std::cos(angle), m_radius * share * std::sin(angle)};
    }
    return corners;
}

// Triangles begin at the pentagon's middle, from where all corners are visible whatever the stats are.
void Polygon::Draw() const {
    engine::Mesh mesh;
    const engine::Rgba color = m_color;
    mesh.vertices.push_back({{}, color, {}});
    const auto corners = GetVertices();
    for (int i = 0; i < std::ssize(corners); ++i) {
        mesh.vertices.push_back({corners[static_cast<std::size_t>(i)], color, {}});
        // The remainder closes the ring: the last triangle, i = 4, is 0, 5, 1.
        mesh.indices.insert(mesh.indices.end(), {0, i + 1, (i + 1) % 5 + 1});
    }
    object().GetOrAdd<engine::MeshRenderer>()->SetMesh(std::move(mesh));
}
