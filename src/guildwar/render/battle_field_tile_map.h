// The land of a guild war in its scene, with everything that stands and moves on it.
#pragma once

#include "guildwar/render/renderer_tiles.h"
#include "guildwar/render/vision_layers.h"

class GuildWarBattleFieldTileMap : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void RenderingDataInit(GuildWar::DataTables& tables, const std::string& mapName);
    // At the end of each frame, once everything has moved.
    void UpdateDatas();

    const GuildWarMapInfo& mapInfo() const { return m_mapInfo; }
    // All that mapInfo().GetHexTileWorldPositionRange() tells of, as the player's guild sees it.
    const std::shared_ptr<engine::Texture>& minimap() const { return m_vision->minimap(); }
    engine::Event<GuildWar::TileKey>& OnClicked() { return m_tiles->OnClicked; }

    void OnUpdate() override { RefreshCamera(); }

private:
    void ChangeGuildWarMapTexture(const std::string& mapName);
    void RefreshCamera();

    GuildWar::DataTables* m_tables = nullptr;
    GuildWarMapInfo m_mapInfo;
    engine::Ref<engine::Object> m_land;  // its four pictures
    engine::Ref<class MapBorder> m_mapBorder;
    engine::Ref<GuildWarVisionLayers> m_vision;
    engine::Ref<GuildWarRendererTiles> m_tiles;
};
