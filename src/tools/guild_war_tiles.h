// The land of a guild war for those who edit it: its grid, tiles to click, and marks on some of them.
#pragma once

#include "engine/drawing/mesh_renderer.h"
#include "engine/objects/callback.h"
#include "guildwar/store/map_data.h"

class GuildWarTileGroup : public engine::MeshRenderer {
public:
    static void Describe(engine::ComponentClass& type);

    void Init(const GuildWarMapInfo& land);
    void SetShowGrid(bool isShown);
    engine::Event<IntVector2> onClicked;

    // The GuildWarTiles id that is painted with.
    static constexpr int firstTileType = 15000001;
    int GetTileTypeIndex() const { return m_tileType; }
    void SetTileTypeIndex(int id);  // an id that is no tile selects the first tile
    int GetTileTexture() const;     // 0 when the tables lack the tile

    // Makes a translucent hexagon with an outline; without a picture it is only the outline.
    engine::Object& CreateMarker(IntVector2 tile, std::shared_ptr<engine::Texture> outline,
                                 std::shared_ptr<engine::Texture> picture = nullptr);

private:
    void OnMouseDown();
    void OnMouseUpAsButton();

    GuildWarMapInfo m_land;
    engine::Vec2 m_pressed;  // on the land, which can glide on until the release
    int m_tileType = firstTileType;
};

// Shows the grid of a land, such as "GuildWar_1", over the scene. Taps then make tiles of this kind
// (GuildWarTiles id) in the land's file, until it is called with 0. False when there is no such land or kind.
bool PaintLand(const std::string& land, int tileType);
