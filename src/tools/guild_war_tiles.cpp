/*
 * Shows a land of hexagonal tiles as a grid, finds the tile that was tapped and writes a chosen
 * tile type into the file of the land. PaintLand builds the group and connects its click event to
 * PaintTile. A press stores its place in the world, the release turns that into a tile and raises
 * the event, and PaintTile changes the file and then sets a marker. Init must run before taps are
 * handled, since grid, collider and tile search all depend on the size of the land.
 */
#include "tools/guild_war_tiles.h"

#include "core/looks/sprites_lib.h"
#include "data/tables/guild_war.h"
#include "engine/application.h"
#include "engine/device/collider.h"
#include "engine/device/pointers.h"
#include "engine/drawing/camera.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"
#include "engine/objects/stage.h"
#include "tools/map_writer.h"

COMPONENT(GuildWarTileGroup)

using engine::Mesh;
using engine::Vec2;

namespace {

constexpr int corners = static_cast<int>(std::size(GuildWarMapInfo::corners));

// Builds a fan of triangles around the first corner: six corners give four triangles, from 0, 1, 2
// to 0, 4, 5. The middle of the tile lies at 0.5, 0.5 in the texture, and v falls as y rises.
Mesh Hexagon() {
    Mesh mesh;
    for (const Vec2 corner : GuildWarMapInfo::corners)
        mesh.vertices.push_back(
            {corner,
             {},
             {0.5f + corner.x / GuildWarMapInfo::tileWidth, 0.5f - corner.y / GuildWarMapInfo::tileHeight}});
    for (int i = 1; i + 1 < corners; ++i) mesh.indices.insert(mesh.indices.end(), {0, i, i + 1});
    return mesh;
}

// Draws a line as a rectangle of two triangles. `side` is at right angles to the line and half its
// width long: for a way of (2, 0) it is (0, 0.0075). The two ends must differ, as the length is a
// divisor.
void AddLine(Mesh& mesh, Vec2 from, Vec2 to, engine::Color color) {
    constexpr float width = 0.015f;
    const Vec2 way = to - from, side = Vec2{-way.y, way.x} * (width / 2 / way.Length());
    // Indices count from the vertices already there, so many lines can share one mesh.
    const auto first = static_cast<int>(mesh.vertices.size());
    for (const Vec2 corner : {from - side, from + side, to + side, to - side})
        mesh.vertices.push_back({corner, color, {}});
    for (const int i : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + i);
}

}  // namespace

void GuildWarTileGroup::Describe(engine::ComponentClass& type) {
    MeshRenderer::Describe(type);
    type.Operation("OnMouseDown", &GuildWarTileGroup::OnMouseDown);
    type.Operation("OnMouseUpAsButton", &GuildWarTileGroup::OnMouseUpAsButton);
}

// The land is stored first because SetShowGrid reads it. The collider spans the whole land, and
// GetOrAdd lets a repeated call resize it instead of adding a second.
void GuildWarTileGroup::Init(const GuildWarMapInfo& land) {
    m_land = land;
    const engine::Rect area = land.GetHexTileWorldPositionRange();
    auto* const collider = object().GetOrAdd<engine::BoxCollider>();
    collider->SetSize(area.size());
    collider->SetCenter(area.center());
    SetShowGrid(true);
}

// Builds the grid anew each time. When it is to be hidden the loop doesn't run, and the empty mesh
// replaces the lines.
void GuildWarTileGroup::SetShowGrid(bool isShown) {
    constexpr int divider = 28;  // columns and rows between two red lines
    constexpr engine::Color white{1, 1, 1}, red{1, 0, 0};
    Mesh grid;
    for (int y = 0; isShown && y < m_land.TileYCount; ++y)
        for (int x = 0; x < m_land.TileXCount; ++x) {
            // Corners are relative to this middle. The remainder in the loop below joins the last
            // corner to the first, and columns or rows 0, 28, 56 and so on become red.
            const Vec2 middle = m_land.GetHexTileWorldPosition({x, y});
            for (std::size_t i = 0; i < corners; ++i)
                AddLine(grid, middle + GuildWarMapInfo::corners[i],
                        middle + GuildWarMapInfo::corners[(i + 1) % corners],
                        x % divider == 0 || y % divider == 0 ? red : white);
        }
    SetMesh(std::move(grid));
}

// Keeps the place in the world, not on the screen, so the tile stays the same if the camera moves
// before the release.
void GuildWarTileGroup::OnMouseDown() {
    const engine::Pointer* const pointer = engine::Pointers::Current().current();
    const engine::Camera* const camera = engine::Camera::Main();
    if (pointer && camera) m_pressed = camera->ScreenToWorld(pointer->pressedAt);
}
void GuildWarTileGroup::OnMouseUpAsButton() {
    const engine::Pointers& pointers = engine::Pointers::Current();
    // A drag or a release over the interface is no choice of a tile.
    if (!pointers.current() || pointers.current()->isDragging || pointers.IsOverUI()) return;
    const IntVector2 tile = m_land.GetHexTilePosByWorldPosition(m_pressed);
    // The collider is a rectangle, which hexagons don't fill, so a press at its edge can belong to
    // no tile of the land.
    if (tile.x >= 0 && tile.y >= 0 && tile.x < m_land.TileXCount && tile.y < m_land.TileYCount)
        onClicked.Raise(tile);
}

// Ids below 0 or from 16000000 on are replaced by firstTileType; whether the table has a row for
// the id is not checked here.
void GuildWarTileGroup::SetTileTypeIndex(int id) {
    constexpr int beyondTables = 16000000;
    m_tileType = id >= 0 && id < beyondTables ? id : firstTileType;
}
int GuildWarTileGroup::GetTileTexture() const {
    const GuildWarTile* const row = Rows<GuildWarTile>()[m_tileType];
    return row ? row->Texture : 0;
}

engine::Object& GuildWarTileGroup::CreateMarker(IntVector2 tile, std::shared_ptr<engine::Texture> outline,
                                                std::shared_ptr<engine::Texture> picture) {
    // Made at the first call and shared by all markers, whose meshes are the same.
    static const auto hexagon = std::make_shared<const Mesh>(Hexagon());
    engine::Object& marker = *engine::Stage::Current().Create("GuildWarMarker", &object());
    marker.SetLocalPosition(m_land.GetHexTileWorldPosition(tile));
    marker.SetLocalScale({0.96f, 0.96f});
    const auto show = [](engine::Object& part, std::shared_ptr<engine::Texture> texture, float alpha) {
        auto* const renderer = part.Add<MeshRenderer>();
        renderer->SetMesh(hexagon);
        renderer->SetSortingLayer("GUI");
        renderer->overrides.Set("_MainTex", std::move(texture));
        renderer->color.a = alpha;
    };
    // The picture is drawn by the marker itself and the outline by a child, so each has its own
    // renderer, texture and opacity. Without a picture the marker has just the outline.
    if (picture) show(marker, std::move(picture), 0.4f);
    show(*engine::Stage::Current().Create("Outline", &marker), std::move(outline), 1);
    return marker;
}

// Reads the file again at every tap, so the tiles painted before are kept. A place that the file
// doesn't list changes nothing.
static void PaintTile(GuildWarTileGroup& tiles, const std::filesystem::path& file, IntVector2 place) {
    GuildWarMapData land = GuildWarMapData::Parse(engine::ReadFile(file).value_or(""));
    const auto tile = std::ranges::find(land.Tiles, place, &GuildWarMapData::Entry::GridPos);
    if (tile == land.Tiles.end()) return;
    tile->Id = tiles.GetTileTypeIndex();
    // The marker follows after the writing has succeeded, so a marked tile is one whose type has
    // reached the file.
    if (!engine::WriteFile(file, WriteGuildWarMap(land)))
        return engine::LogWarning("not written: " + file.string());
    tiles.CreateMarker(place, SpritesLib::GetTexture("TextureAtlas/UI/GuildWar/Tile_03"),
                       SpritesLib::GetTexture("TextureAtlas/UI/GuildWar/Tile_04"));
}

bool PaintLand(const std::string& land, int tileType) {
    const std::filesystem::path* const file =
        engine::Application::instance().resources().Find("GuildWarMap/" + land + ".asset");
    // Checked before the stage is touched: an unknown land or type leaves a land that is already
    // shown as it is. Type 0 needs no row, as it just removes the painted land.
    if (!file || (tileType != 0 && !Rows<GuildWarTile>()[tileType])) return false;
    engine::Stage& stage = engine::Stage::Current();
    if (engine::Object* const former = stage.Find("PaintedLand")) former->Destroy();
    if (tileType == 0) return true;
    const GuildWarMapData map = GuildWarMapData::Parse(engine::ReadFile(*file).value_or(""));
    auto* const tiles = stage.Create("PaintedLand")->Add<GuildWarTileGroup>();
    tiles->SetSortingLayer("GUI");  // before all that takes taps on the land
    tiles->Init({map.XCount, map.YCount});
    tiles->SetTileTypeIndex(tileType);
    // The handler gets its own copy of the path, since it runs at later taps, when this function
    // has long returned.
    tiles->onClicked.Add({tiles, [tiles, file = *file](IntVector2 at) { PaintTile(*tiles, file, at); }});
    return true;
}
