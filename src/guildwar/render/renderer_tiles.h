// The tiles that the player can choose among, and the taps on all of them.
#pragma once

#include "engine/drawing/drawable.h"
#include "engine/objects/callback.h"
#include "guildwar/battlefield/battle_field_manager.h"
#include "guildwar/store/map_data.h"

// One component both draws and listens, so marks and taps share the same map geometry in
// m_mapInfo. Draw reads the candidates afresh from the tables in each frame, so a changed choice
// needs no call here. Whoever wants the taps listens to OnClicked, which passes the tile's key.
class GuildWarRendererTiles : public engine::Drawable {
public:
    static void Describe(engine::ComponentClass& type);

    void Init(GuildWar::DataTables& tables, const GuildWarMapInfo& mapInfo);
    engine::Event<GuildWar::TileKey> OnClicked;

    void OnUpdate() override;
    void Draw(engine::Canvas& canvas) override;

private:
    // The values index m_tileSprites and number the sprites, so a new one needs its picture at the
    // same number. None has to stay first and COUNT last.
    CLASS_ENUM(TileSpriteType, None, AttackRange, SelectableTarget, Selected, Movable, SkillRange, MoveRange,
               COUNT)
    static TileSpriteType SpriteOf(const GuildWar::GuildWarBattleFieldManager& field,
                                   const GuildWar::TileCandidatesData::Candidate& candidate);
    void DrawMark(engine::Canvas& canvas, GuildWar::TileKey tile, TileSpriteType type,
                  engine::Color color) const;
    void OnMouseDown();
    void OnMouseUpAsButton();

    engine::Ref<GuildWar::DataTables> m_tables;
    GuildWarMapInfo m_mapInfo;
    std::array<engine::SpriteFrame, ToInt(TileSpriteType::COUNT)> m_tileSprites;
    double m_mousedownTime = 0;
    engine::Vec2 m_pressed;  // the place on the land
    float m_time = 0;
};
