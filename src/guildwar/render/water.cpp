/*
 * Draws up to three glints on each water tile in the camera's sight. No state is kept for a glint:
 * place, brightness and drift follow from its tile, its number and the time that OnUpdate adds up.
 */
#include "guildwar/render/water.h"

#include "engine/application.h"

COMPONENT(GuildWarWater)

using engine::Vec2;

void GuildWarWater::Describe(engine::ComponentClass& type) {
    Drawable::Describe(type);
    type.Field("sprite", &GuildWarWater::m_glint);
}

void GuildWarWater::Init(GuildWar::DataTables& tables, const GuildWarMapInfo& mapInfo) {
    m_tables = &tables;
    m_mapInfo = mapInfo;
}

void GuildWarWater::OnUpdate() { m_time += engine::Application::instance().time().delta; }

void GuildWarWater::Draw(engine::Canvas& canvas) {
    if (!m_tables || !m_glint) return;
    constexpr int glints = 3;  // on a tile
    constexpr Vec2 size{0.6f, 0.13f}, spread{0.3f, 0.3f};
    for (const GuildWar::TileData* const tile : m_tables->tileDataTables) {
        if (!tile->isWater() || !tile->isInCameraSight()) continue;
        const Vec2 center = m_mapInfo.GetHexTileWorldPosition(tile->GridPos);
        for (int i = 0; i < glints; ++i) {
            // Fixed for a glint, so it keeps its place and rhythm between frames. Glint 1 on tile
            // (2, 1) has 14 + 13 + 5 = 32.
            const auto seed = static_cast<float>(tile->GridPos.x * 7 + tile->GridPos.y * 13 + i * 5);
            const float shine = std::sin(m_time * 1.2f + seed);
            // The lower half of the wave is dark, so a glint is gone for half of its 5.2 seconds.
            if (shine <= 0) continue;
            const float drift = 0.08f * std::cos(m_time * 1.2f + seed);
            const Vec2 place =
                center + Vec2{spread.x * std::sin(seed * 3.3f) + drift, spread.y * std::sin(seed * 5.1f)};
            const Vec2 corner = place - size / 2;
            canvas.Quad(m_glint, {corner.x, corner.y, size.x, size.y}, {0.85f, 0.95f, 1, 0.9f * shine});
        }
    }
}
