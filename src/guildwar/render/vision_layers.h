// Fog over the part of the land that the player's guild doesn't see. The minimap is the same land from above,
// with a spot for each corps and building in sight.
#pragma once

#include "engine/drawing/camera.h"
#include "engine/drawing/mesh_renderer.h"
#include "guildwar/entities/data_tables.h"
#include "guildwar/store/map_data.h"

class GuildWarVisionLayers : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void Init(GuildWar::DataTables& tables, const GuildWarMapInfo& mapInfo);
    void Refresh();  // draws anew what has changed
    // Covers the land's hexagons; none before the first drawing.
    const std::shared_ptr<engine::Texture>& minimap() const { return m_minimap; }

private:
    float FogAt(GuildWar::TileKey tile) const;
    engine::Mesh Fog() const;
    engine::Mesh Spots() const;

    engine::Ref<GuildWar::DataTables> m_tables;
    GuildWarMapInfo m_mapInfo;
    engine::Ref<engine::MeshRenderer> m_fog, m_spots;
    engine::Ref<engine::Camera> m_camera;  // draws only when it is told to
    std::shared_ptr<engine::Texture> m_minimap;
    int m_visibleSeq = -1, m_objectSeq = -1;
};
