// The light that glitters on the water of a guild war's land.
#pragma once

#include "engine/drawing/drawable.h"
#include "guildwar/entities/data_tables.h"
#include "guildwar/store/map_data.h"

class GuildWarWater : public engine::Drawable {
public:
    static void Describe(engine::ComponentClass& type);

    void Init(GuildWar::DataTables& tables, const GuildWarMapInfo& mapInfo);

    void OnUpdate() override;
    void Draw(engine::Canvas& canvas) override;

private:
    engine::Ref<GuildWar::DataTables> m_tables;
    GuildWarMapInfo m_mapInfo;
    engine::SpriteFrame m_glint;
    float m_time = 0;
};
