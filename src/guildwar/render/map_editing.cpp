/*
 * Holds the pieces for painting a map by hand. Tiles and building sites write themselves as XML
 * through one shared function, the tile group keeps the kind to paint next, and markers lay
 * hexagons over a tile.
 */
#include "guildwar/render/map_editing.h"

#include <pugixml.hpp>

#include "data/permanent_data.h"
#include "data/tables/guild_war.h"

COMPONENT(GuildWarTileData)
COMPONENT(GuildWarBuildPlaceData)
COMPONENT(GuildWarTileGroup)
COMPONENT(GuildWarTileMarker)

static void Write(pugi::xml_node list, const char* kind, const char* idName, int id, IntVector2 at) {
    // Nodes are handles into the document, so what is appended here is already part of the
    // caller's list. The id comes first, then a Position with X and Y.
    pugi::xml_node entry = list.append_child(kind);
    entry.append_child(idName).text() = id;
    pugi::xml_node position = entry.append_child("Position");
    position.append_child("X").text() = at.x;
    position.append_child("Y").text() = at.y;
}
void GuildWarTileData::ToXML(pugi::xml_node tiles) const { Write(tiles, "Tile", "TileId", Id, GridPos); }
void GuildWarBuildPlaceData::ToXML(pugi::xml_node builds) const { Write(builds, "Build", "Id", Id, GridPos); }

void GuildWarTileGroup::SetTileTypeIndex(int id) {
    constexpr int beyond = 16000000;
    // An id from 0 to 15999999 is kept; -1 or 16000000 falls back to the first kind. An accepted
    // id may still be missing from the table, for which GetTileTexture gives 0.
    m_tileType = id >= 0 && id < beyond ? id : firstType;
}
int GuildWarTileGroup::GetTileTexture() const {
    const GuildWarTile* const tile = PermanentData::instance().guildWarTiles[m_tileType];
    return tile ? tile->Texture : 0;
}

// The picture is turned by a quarter: its right edge lies at the upper corner.
static engine::Mesh Hexagon() {
    // Six corners run clockwise from the upper one, and the four triangles all share corner 0.
    return {{{{0, 0.48f}, {}, {1, 0.5f}},
             {{0.415f, 0.24f}, {}, {0.75f, 0}},
             {{0.415f, -0.24f}, {}, {0.25f, 0}},
             {{0, -0.48f}, {}, {0, 0.5f}},
             {{-0.415f, -0.24f}, {}, {0.25f, 1}},
             {{-0.415f, 0.24f}, {}, {0.75f, 1}}},
            {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5}};
}
static engine::MeshRenderer* AddHexagon(engine::Object& object, float alpha) {
    auto* const renderer = object.Add<engine::MeshRenderer>();
    renderer->SetSortingLayer("GUI");
    renderer->SetMesh(Hexagon());
    renderer->color.a = alpha;
    return renderer;
}

GuildWarTileMarker& GuildWarTileMarker::CreateMarker(engine::Object& group,
                                                     std::shared_ptr<engine::Texture> outline,
                                                     std::shared_ptr<engine::Texture> tile) {
    engine::Object& object = *group.CreateChild("GuildWarMarker");
    object.SetLocalScale({0.96f, 0.96f});
    auto& marker = *object.Add<GuildWarTileMarker>();
    // The outline sits on a child because the marker's own object is kept for the tile picture.
    // Both shrink with the marker's scale.
    marker.m_tileOutline = AddHexagon(*object.CreateChild("Outline"), 1);
    marker.UpdateOutline(std::move(outline), std::move(tile));
    return marker;
}

void GuildWarTileMarker::UpdateOutline(std::shared_ptr<engine::Texture> outline,
                                       std::shared_ptr<engine::Texture> tile) {
    if (m_tileOutline) m_tileOutline->overrides.Set("_MainTex", std::move(outline));
    if (!tile) return;
    // The tile's hexagon is made with the first picture; later calls only change its texture.
    if (!m_tile) m_tile = AddHexagon(object(), 0.4f);
    m_tile->overrides.Set("_MainTex", std::move(tile));
}
