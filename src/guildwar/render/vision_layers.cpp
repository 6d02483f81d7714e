/*
 * Builds one mesh for the fog and one for the spots, and has the minimap's camera draw them. Init
 * must run before Refresh, which reads the tables unchecked. Refresh compares two sequence numbers
 * with those of its last call and rebuilds only the mesh whose number has changed; Init sets both
 * back to -1 for a new start.
 */
#include "guildwar/render/vision_layers.h"

#include "guildwar/store/hex.h"

COMPONENT(GuildWarVisionLayers)

using GuildWar::HexDirection;
using GuildWar::TileKey;

namespace {

// Corner i is shared with the neighbours in the directions i + 4 and i + 5.
constexpr int corners = 6;
constexpr engine::Color fogColor{0.08f, 0.11f, 0.16f, 0.62f};

// Adds a hexagon as a fan around its middle.
void AddHexagon(engine::Mesh& mesh, engine::Vec2 center, const engine::Color& middle,
                const std::array<engine::Color, corners>& rim) {
    // The mesh may already hold other hexagons, so indices count from the first vertex of this
    // one.
    const auto first = static_cast<int>(mesh.vertices.size());
    mesh.vertices.push_back({center, middle, {}});
    for (std::size_t i = 0; i < corners; ++i)
        mesh.vertices.push_back({center + GuildWarMapInfo::corners[i], rim[i], {}});
    // Vertex 0 is the middle and 1 to 6 are the rim. The remainder closes the fan: the last
    // triangle is 0, 6, 1.
    for (int i = 0; i < corners; ++i)
        for (const int index : {0, i + 1, (i + 1) % corners + 1}) mesh.indices.push_back(first + index);
}

}  // namespace

void GuildWarVisionLayers::Describe(engine::ComponentClass& type) {
    type.Field("fog", &GuildWarVisionLayers::m_fog);
    type.Field("spots", &GuildWarVisionLayers::m_spots);
    type.Field("minimap", &GuildWarVisionLayers::m_camera);
}

void GuildWarVisionLayers::Init(GuildWar::DataTables& tables, const GuildWarMapInfo& mapInfo) {
    constexpr int width = 512;
    m_tables = &tables;
    m_mapInfo = mapInfo;
    m_visibleSeq = m_objectSeq = -1;
    const engine::Rect land = mapInfo.GetHexTileWorldPositionRange();
    // The height keeps the land's proportions: land twice as wide as high gives 512 by 256 pixels.
    m_minimap = engine::Texture::ForDrawing(width, RoundToInt(width * land.height / land.width));
    if (!m_camera) return;
    m_camera->target = m_minimap;
    m_camera->object().SetPosition(land.center());
    m_camera->SetSize(land.height / 2);
}

void GuildWarVisionLayers::Refresh() {
    const int visible = m_tables->clientVisionData.visibleSeqKey(),
              objects = m_tables->clientVisionData.UpdateObjectTiles();
    // Both numbers are stored before anything is drawn, so a change in one can't hide a change in
    // the other.
    const bool isSightNew = std::exchange(m_visibleSeq, visible) != visible,
               areObjectsNew = std::exchange(m_objectSeq, objects) != objects;
    if (isSightNew && m_fog) m_fog->SetMesh(Fog());
    if (areObjectsNew && m_spots) m_spots->SetMesh(Spots());
    // Comes after both meshes are set, or the minimap would show the old ones until the next
    // change.
    if ((isSightNew || areObjectsNew) && m_camera) m_camera->Render();
}

// Positions off the map have no tile and count as full fog, which is what covers the surroundings.
float GuildWarVisionLayers::FogAt(TileKey tile) const {
    const GuildWar::TileData* const there = m_tables->tileDataTables[tile];
    return there && there->isInClientVision() ? 0 : 1;
}

// The fog thins out towards the tiles in sight, and covers the clouds around the land.
engine::Mesh GuildWarVisionLayers::Fog() const {
    constexpr int clouds = 7;  // in tiles, as far as the camera sees them
    engine::Mesh mesh;
    for (int y = -clouds; y < m_mapInfo.TileYCount + clouds; ++y)
        for (int x = -clouds; x < m_mapInfo.TileXCount + clouds; ++x) {
            const TileKey tile(x, y);
            const float here = FogAt(tile);
            std::array<float, corners> around;
            for (int i = 0; i < corners; ++i)
                around[static_cast<std::size_t>(i)] = FogAt(HexNeighbor(tile, HexDirection{i}));
            std::array<engine::Color, corners> rim;
            float most = here;
            for (std::size_t i = 0; i < corners; ++i) {
                // Averages the three tiles that meet at this corner. Each of them gets the same
                // value there, so the fog has no seams. With one of the three in sight, the corner
                // has 2/3 of the full opacity, about 0.41.
                const float fog = (here + around[(i + 4) % corners] + around[(i + 5) % corners]) / 3;
                rim[i] = fogColor.WithAlpha(fogColor.a * fog);
                most = std::max(most, fog);
            }
            // A tile in sight still needs its hexagon when a neighbour is fogged, as its rim is
            // then partly covered. Only those clear at the middle and at all corners are left out.
            if (most > 0)
                AddHexagon(mesh, m_mapInfo.GetHexTileWorldPosition(tile),
                           fogColor.WithAlpha(fogColor.a * here), rim);
        }
    return mesh;
}

engine::Mesh GuildWarVisionLayers::Spots() const {
    engine::Mesh mesh;
    for (const GuildWar::TileData* const tile : m_tables->tileDataTables) {
        if (!tile->objectColor()) continue;
        std::array<engine::Color, corners> rim;
        // Rim and middle have the same colour, so a spot is flat, unlike the fog.
        rim.fill(*tile->objectColor());
        AddHexagon(mesh, m_mapInfo.GetHexTileWorldPosition(tile->GridPos), *tile->objectColor(), rim);
    }
    return mesh;
}
