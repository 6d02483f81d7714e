// What a land of the guild war is drawn with by hand, for a tool that isn't part of the client: tiles and
// building sites that can be tapped and written down, what is painted with, and a mark on a tile.
#pragma once

#include "engine/callback.h"
#include "engine/mesh_renderer.h"
#include "guildwar/store/map_data.h"

namespace pugi {
class xml_node;
}

// Something on a tile, told row by row.
template <class Self>
class GuildWarMapEntry : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) {
        type.Operation("OnMouseUpAsButton", &GuildWarMapEntry::OnMouseUpAsButton);
    }
    IntVector2 GridPos;
    int Id = 0;
    engine::Callback<void(Self&)> clickCallBack;

    friend auto operator<=>(const GuildWarMapEntry& a, const GuildWarMapEntry& b) {
        return std::pair(a.GridPos.y, a.GridPos.x) <=> std::pair(b.GridPos.y, b.GridPos.x);
    }

private:
    void OnMouseUpAsButton() { clickCallBack(static_cast<Self&>(*this)); }
};

class GuildWarTileData : public GuildWarMapEntry<GuildWarTileData> {  // a GuildWarTiles id
public:
    void ToXML(pugi::xml_node tiles) const;
};
class GuildWarBuildPlaceData : public GuildWarMapEntry<GuildWarBuildPlaceData> {  // a GuildWarPlaces id
public:
    void ToXML(pugi::xml_node builds) const;
};

// The tiles, and the kind that is painted next.
class GuildWarTileGroup : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}

    GuildWarMapInfo mapData;
    engine::Ref<engine::Object> tiles;
    bool ShowGrid = true, ShowTileType = false;

    int GetTileTypeIndex() const { return m_tileType; }
    void SetTileTypeIndex(int id);  // the first kind in place of what can't be one
    int GetTileTexture() const;

private:
    static constexpr int firstType = 15000001;
    int m_tileType = firstType;
};

// An outline around a tile, and a picture that shines through within.
class GuildWarTileMarker : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    static GuildWarTileMarker& CreateMarker(engine::Object& group, std::shared_ptr<engine::Texture> outline,
                                            std::shared_ptr<engine::Texture> tile = nullptr);
    void UpdateOutline(std::shared_ptr<engine::Texture> outline,
                       std::shared_ptr<engine::Texture> tile = nullptr);  // none: it stays as it is

private:
    engine::Ref<engine::MeshRenderer> m_tileOutline, m_tile;
};
