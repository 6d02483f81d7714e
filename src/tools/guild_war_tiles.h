// The land of a guild war in the scene of a map editor: its grid, tiles to click, and marks on some of them.
// WriteGuildWarMap keeps what comes of it.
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
    void OnMouseUpAsButton();

    GuildWarMapInfo m_land;
    int m_tileType = firstTileType;
};
