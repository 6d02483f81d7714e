// The land of a guild war in its scene, with everything that stands and moves on it.
#pragma once

#include "guildwar/render/renderer_build.h"
#include "guildwar/render/renderer_corps.h"
#include "guildwar/render/renderer_tiles.h"
#include "guildwar/render/vision_layers.h"
#include "guildwar/render/water.h"

class GuildWarBattleFieldTileMap : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void RenderingDataInit(GuildWar::DataTables& tables, const std::string& mapName);
    // Called at the end of each frame, once everything has moved.
    void UpdateDatas();

    const GuildWarMapInfo& mapInfo() const { return m_mapInfo; }
    // The minimap covers mapInfo().GetHexTileWorldPositionRange(), as the player's guild sees it.
    const std::shared_ptr<engine::Texture>& minimap() const { return m_vision->minimap(); }
    engine::Event<GuildWar::TileKey>& OnClicked() { return m_tiles->OnClicked; }

    void AddPing(const GuildWarPing& ping, GuildWar::TileKey tile);

    void OnUpdate() override { RefreshCamera(); }

private:
    void ChangeGuildWarMapTexture(const std::string& mapName);
    void RefreshCamera();
    // A corps or building that has gone and come again within a step gets a new picture.
    void RenderingBuilding(GuildWar::BuildingData& building);
    void RenderingCorps(GuildWar::CorpsData& corps);
    void UpdateTileEffects();

    void OnDirectionCombatSource(const GuildWar::DirectionCombatSource& blow);
    void OnDirectionCombatTarget(const GuildWar::DirectionCombatTarget& blow);
    void OnDirectionChangeHp(const GuildWar::DirectionChangeHp& change);
    // The renderer of the corps or building that an event names; empty when there is none.
    std::vector<GuildWarRendererObject*> RenderersOf(int corpsId, int placeId) const;
    std::string EffectName(std::string_view name, int type, GuildWar::TileKey from,
                           GuildWar::TileKey to) const;

    engine::Ref<GuildWar::DataTables> m_tables;
    GuildWarMapInfo m_mapInfo;
    engine::Ref<engine::Object> m_land;  // the land's four pictures
    engine::Ref<class MapBorder> m_mapBorder;
    engine::Ref<GuildWarVisionLayers> m_vision;
    engine::Ref<GuildWarRendererTiles> m_tiles;
    engine::Ref<GuildWarWater> m_water;
    engine::Ref<engine::Object> m_objects, m_marks;  // buildings and corps; what lies on tiles
    std::unordered_map<int, engine::Ref<GuildWarRendererBuild>> m_rendererBuildings;  // by place
    std::unordered_map<int, engine::Ref<GuildWarRendererCorps>> m_rendererCorps;
    std::unordered_map<GuildWar::TileEffectKey, engine::Ref<engine::Object>, GuildWar::KeyHash> m_tileEffects;
};
