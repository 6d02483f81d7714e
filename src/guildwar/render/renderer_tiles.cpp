/*
 * Draws marks on the candidate tiles and turns short presses on the land into clicks on a tile.
 * Init hands over the tables and the map and fetches the sprites; Draw shows nothing before that.
 * In each frame Draw lets SpriteOf choose a mark from the candidate's state and the field's
 * selection state, and DrawMark places it. Presses take their own path: OnMouseDown stores when
 * and where one began, and OnMouseUpAsButton judges it by both before it raises OnClicked.
 */
#include "guildwar/render/renderer_tiles.h"

#include "core/looks/catalogue.h"
#include "data/tables/guild_war.h"
#include "engine/application.h"
#include "engine/device/collider.h"
#include "guildwar/battlefield/battle_field_camera_controller.h"
#include "guildwar/battlefield/battle_field_controller.h"

COMPONENT(GuildWarRendererTiles)

using GuildWar::GuildWarBattleFieldManager;
using GuildWar::TileState;

// Colours by the height of a tile, from the lowest.
static constexpr engine::Color moveHeightTileColor[] = {
    {0.42f, 0.94f, 1}, {0.42f, 0.94f, 1}, {0.29f, 0.82f, 1}, {0.14f, 0.64f, 1}, {0.22f, 0.49f, 1}};

static constexpr CatalogueEntry<engine::SpriteFrame> tileSprite{"TextureAtlas/UI/GuildWar/Tile_{0:00}"};

void GuildWarRendererTiles::Describe(engine::ComponentClass& type) {
    Drawable::Describe(type);
    type.Operation("OnMouseDown", &GuildWarRendererTiles::OnMouseDown);
    type.Operation("OnMouseUpAsButton", &GuildWarRendererTiles::OnMouseUpAsButton);
}

void GuildWarRendererTiles::Init(GuildWar::DataTables& tables, const GuildWarMapInfo& mapInfo) {
    m_tables = &tables;
    m_mapInfo = mapInfo;
    // One large box takes the presses for all tiles; which tile was meant is worked out from the
    // position.
    object().GetOrAdd<engine::BoxCollider>()->SetSize({2000, 2000});
    // The number of the enum value goes into the sprite's name. Counting starts at 1, so the entry
    // of None stays empty and DrawMark passes over it.
    for (int i = 1; i < ToInt(TileSpriteType::COUNT); ++i)
        m_tileSprites[static_cast<std::size_t>(i)] = tileSprite(i);
}

// ---- Marks

GuildWarRendererTiles::TileSpriteType GuildWarRendererTiles::SpriteOf(
    const GuildWarBattleFieldManager& field, const GuildWar::TileCandidatesData::Candidate& candidate) {
    using enum GuildWarBattleFieldManager::SelectionStates;
    using enum TileSpriteType;
    const bool isEnabled = candidate.state == TileState::Enabled;
    const GuildWar::CorpsData* const corps = field.GetSelectedCorps();
    const bool isStart =
        corps && candidate.tile->OnCorps() == corps && !isEnabled;  // an enabled tile is a target, too
    // Comes before the test for None, so that the selected corps' own tile is marked even when its
    // candidate state is None.
    if (isStart || candidate.state == TileState::Selected) return Selected;
    if (candidate.state == TileState::None) return None;
    switch (field.GetSelectionState()) {
        case SelectUserFunctionTargetTile:
            return isEnabled ? Selected : None;
        case SelectCorpsMove:
            return isEnabled ? Movable : MoveRange;
        case SelectCorpsFunctionTargetTile: {
            // The category only tells apart the tiles that aren't enabled; enabled ones get the
            // same mark for skills and attacks.
            const auto category =
                GuildWar::EFunctionCategory{field.GetTargetCorpsFunction()->functionCategory};
            return isEnabled                                        ? SelectableTarget
                   : category == GuildWar::EFunctionCategory::Skill ? SkillRange
                                                                    : AttackRange;
        }
        default:
            return None;
    }
}

void GuildWarRendererTiles::OnUpdate() { m_time += engine::Application::instance().time().delta; }

void GuildWarRendererTiles::Draw(engine::Canvas& canvas) {
    const auto* const field = GuildWarBattleFieldController::Field();
    if (!m_tables || !field) return;
    for (const auto& candidate : m_tables->tileCandidatesData.tileCandidates()) {
        const TileSpriteType type = SpriteOf(*field, candidate);
        engine::Color color;
        // Heights beyond the table take its nearest end: with five colours, height 7 uses entry 4
        // and height -1 uses entry 0.
        if (type == TileSpriteType::Movable && candidate.tile->p_tile)
            color = moveHeightTileColor[std::clamp(candidate.tile->p_tile->height, 0,
                                                   static_cast<int>(std::size(moveHeightTileColor)) - 1)];
        // The opacity swings between 0.76 and 1, once in about 1.26 seconds (2 pi / 5), whatever
        // mark the enabled tile has.
        if (candidate.state == TileState::Enabled) color.a = 0.88f + 0.12f * std::sin(m_time * 5);
        DrawMark(canvas, candidate.tile->GridPos, type, color);
    }
}

void GuildWarRendererTiles::DrawMark(engine::Canvas& canvas, GuildWar::TileKey tile, TileSpriteType type,
                                     engine::Color color) const {
    const engine::SpriteFrame& sprite = m_tileSprites[static_cast<std::size_t>(ToInt(type))];
    if (!sprite) return;
    constexpr engine::Vec2 size{GuildWarMapInfo::tileWidth, GuildWarMapInfo::tileHeight};
    // The map gives the middle of the tile but the quad starts at a corner, hence the half size.
    const engine::Vec2 corner = m_mapInfo.GetHexTileWorldPosition(tile) - size / 2;
    canvas.Quad(sprite, {corner.x, corner.y, size.x, size.y}, color);
}

// ---- Taps

void GuildWarRendererTiles::OnMouseDown() {
    m_mousedownTime = engine::Application::instance().time().sinceStart;
    const engine::Pointer* const pointer = engine::Pointers::Current().current();
    const auto* const camera = GuildWarBattleFieldCameraController::instance();
    // Converted at once, with the camera as it stands now; after a drag the same pixel would lie
    // over another tile.
    if (pointer && camera)
        m_pressed = camera->object().Get<engine::Camera>()->ScreenToWorld(pointer->pressedAt);
}

// Long and wandering touches only move the camera. It has moved during short ones, too, so what counts is the
// tile that was pressed.
void GuildWarRendererTiles::OnMouseUpAsButton() {
    constexpr double longest = 0.5;  // seconds
    constexpr float furthest = 20;   // pixels
    const engine::Pointers& pointers = engine::Pointers::Current();
    const engine::Pointer* const pointer = pointers.current();
    const auto* const camera = GuildWarBattleFieldCameraController::instance();
    if (!pointer || !camera || pointers.IsOverUI() || camera->isPinching()) return;
    if (engine::Application::instance().time().sinceStart - m_mousedownTime > longest) return;
    // Measured on the screen, not on the land, so the zoom doesn't matter. A touch that ends 12
    // pixels across and 16 up has gone exactly 20 and still counts.
    if ((pointer->position - pointer->pressedAt).Length() > furthest) return;
    OnClicked.Raise(m_mapInfo.GetHexTilePosByWorldPosition(m_pressed));
}
