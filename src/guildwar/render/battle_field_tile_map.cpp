#include "guildwar/render/battle_field_tile_map.h"

#include "battle/show/map_border.h"
#include "core/catalogue.h"
#include "engine/sprite_renderer.h"

COMPONENT(GuildWarBattleFieldTileMap)

using engine::Vec2;

static constexpr CatalogueEntry<engine::SpriteFrame> mapTexture{"TextureAtlas/GuildWarMap/{0}_{1}"};

void GuildWarBattleFieldTileMap::Describe(engine::ComponentClass& type) {
    type.Field("land", &GuildWarBattleFieldTileMap::m_land);
    type.Field("mapBorder", &GuildWarBattleFieldTileMap::m_mapBorder);
    type.Field("vision", &GuildWarBattleFieldTileMap::m_vision);
    type.Field("tiles", &GuildWarBattleFieldTileMap::m_tiles);
}

void GuildWarBattleFieldTileMap::RenderingDataInit(GuildWar::DataTables& tables, const std::string& mapName) {
    m_tables = &tables;
    m_mapInfo = GuildWarMapInfo(tables.tileDataTables.mapSizeX, tables.tileDataTables.mapSizeY);
    ChangeGuildWarMapTexture(mapName);
    if (m_mapBorder) {
        const Vec2 half = m_mapInfo.Size() / 2;
        m_mapBorder->GuildWarSetup(half.x, half.y);
    }
    m_vision->Init(tables, m_mapInfo);
    m_tiles->Init(tables, m_mapInfo);
}

// The pictures are quarters, from the upper left.
void GuildWarBattleFieldTileMap::ChangeGuildWarMapTexture(const std::string& mapName) {
    constexpr float overlap = 0.01f;  // no seams
    const Vec2 size = m_mapInfo.Size() / 2;
    for (int i = 1; m_land && i <= 4; ++i) {
        engine::Object* const part = m_land->Find(Format("GuildWarMap_0{0}", i));
        auto* const picture = part ? part->Get<engine::SpriteRenderer>() : nullptr;
        if (!picture) continue;
        picture->SetSprite(mapTexture(mapName, i));
        picture->stretchedSize = size + Vec2{overlap, overlap};
        part->SetLocalPosition({i % 2 == 1 ? -size.x / 2 : size.x / 2, i <= 2 ? size.y / 2 : -size.y / 2});
    }
}

// Which tiles it shows, with a margin: what stands there moves, the rest only changes places.
void GuildWarBattleFieldTileMap::RefreshCamera() {
    const engine::Camera* const camera = engine::Camera::Main();
    if (!m_tables || !camera) return;
    constexpr int margin = 2;
    const GuildWar::TileKey center = m_mapInfo.GetHexTilePosByWorldPosition(camera->object().position().xy());
    const auto reach = [](float half, float tile) { return CeilToInt(half / tile) + margin; };
    m_tables->cameraData.SetCamera(center.x, center.y,
                                   reach(camera->size() * camera->aspect(), GuildWarMapInfo::tileWidth),
                                   reach(camera->size(), GuildWarMapInfo::rowHeight));
}

void GuildWarBattleFieldTileMap::UpdateDatas() {
    if (m_tables) m_vision->Refresh();
}
