/*
 * Shows the land as a small picture with a frame over the part the camera sees, and passes touches
 * and marks between that picture and the battlefield controller. OnStarted sizes the picture
 * first, because the frame, the touch positions and the ping effects are all worked out from its
 * size. The frame and the buttons are read anew at every update, while pings come in through the
 * controller's onPing event. Places go through offsets from the centre, of the land on one side
 * and of the picture on the other.
 */
#include "guildwar/hud/minimap.h"

#include "data/tables/guild_war.h"
#include "engine/device/pointers.h"
#include "engine/widgets/sprite.h"
#include "guildwar/battlefield/battle_field_controller.h"
#include "guildwar/render/battle_field_tile_map.h"
#include "ui/widget_util.h"

COMPONENT(UIGuildWarMinimap)

using engine::Rect;
using engine::Vec2;

// One null check on the result covers both the field and the controller.
static GuildWarBattleFieldController* Scene() {
    return GuildWarBattleFieldController::Field() ? GuildWarBattleFieldController::instance() : nullptr;
}

void UIGuildWarMinimap::Describe(engine::ComponentClass& type) {
    type.Field("map", &UIGuildWarMinimap::m_map);
    type.Field("cameraArea", &UIGuildWarMinimap::m_cameraArea);
    type.Field("pings", &UIGuildWarMinimap::m_pings);
    type.Operation("ClickMap", &UIGuildWarMinimap::OnMinimapClicked);
    type.Operation("OnDrag", &UIGuildWarMinimap::OnDrag);
    type.Operation("PingExclam", &UIGuildWarMinimap::StartPingExclam);
    type.Operation("PingFlag", &UIGuildWarMinimap::StartPingFlag);
    type.Operation("CancelPing", &UIGuildWarMinimap::CancelPing);
    type.Operation("Toggle", &UIGuildWarMinimap::Toggle);
}

// The minimap has the proportions of the land.
void UIGuildWarMinimap::OnStarted() {
    if (!Scene() || !m_map) return;
    const auto& picture = Scene()->tileMap().minimap();
    // The width from the layout is kept and the height follows the picture: a width of 300 with a
    // 600 by 400 picture gives a height of 200.
    const float width = m_map->size().x;
    m_map->SetTexture(picture);
    m_map->SetSize({width, width * picture->size().y / picture->size().x});
    // This comes after the early return because AddPing uses the scene and m_map without checking
    // them.
    Scene()->onPing.Add({this, &UIGuildWarMinimap::AddPing});
}

void UIGuildWarMinimap::OnUpdate() {
    UpdateCameraArea();
    UpdateButtonState();
}

void UIGuildWarMinimap::UpdateCameraArea() {
    const engine::Camera* const camera = engine::Camera::Main();
    auto* const frame = m_cameraArea ? m_cameraArea->Get<engine::Sprite>() : nullptr;
    if (!Scene() || !camera || !m_map || !frame) return;
    const Rect land = Scene()->tileMap().mapInfo().GetHexTileWorldPositionRange(), view = camera->View();
    const Vec2 scale{m_map->size().x / land.width, m_map->size().y / land.height};
    // Clips one axis of the view to the land and gives the centre of what is left, measured from
    // the land's centre, and its length. For land from 0 to 100 and a view from 80 that is 40
    // long, first is 80 and last is 100, which gives an offset of 40 and a length of 20. A view
    // wholly outside the land gets length 0.
    const auto part = [](float start, float length, float from, float whole) {
        const float first = std::clamp(start - from, 0.0f, whole),
                    last = std::clamp(start + length - from, 0.0f, whole);
        return std::pair((first + last - whole) / 2, last - first);
    };
    const auto [x, width] = part(view.x, view.width, land.x, land.width);
    const auto [y, height] = part(view.y, view.height, land.y, land.height);
    // The offset counts from the land's centre, so the frame's parent must have its origin at the
    // middle of the map.
    m_cameraArea->SetLocalPosition(Vec2{x, y} * scale);
    frame->SetSize(Vec2{width, height} * scale);
}

void UIGuildWarMinimap::UpdateButtonState() {
    const auto* const field = GuildWarBattleFieldController::Field();
    const GuildWarPing* const ping = field ? field->GetTargetPing() : nullptr;
    const bool mayPing = field && field->IsInWar();
    Util::SetButtonEnable(object().Find("Buttons/Exclam"), mayPing);
    Util::SetButtonEnable(object().Find("Buttons/Flag"), mayPing);
    // One id marks Exclam and any other ping marks Flag, so a new kind of ping would light up Flag
    // until it gets its own case.
    Util::SetObjectVisible(object().Find("Buttons/Exclam/Select"), ping && ping->id == 15520001);
    Util::SetObjectVisible(object().Find("Buttons/Flag/Select"), ping && ping->id != 15520001);
    Util::SetObjectVisible(object().Find("Buttons/Cancel"), ping != nullptr);
}

// ---- Touches

Vec2 UIGuildWarMinimap::UnitScalePosition() const {
    const engine::Pointer* const pointer = engine::Pointers::Current().current();
    if (!pointer || !m_map || !pointer->camera) return {};
    const engine::Vec3 place = pointer->camera->ScreenToWorld(pointer->position);
    const Vec2 local = m_map->object().placement().Undo(place).xy();
    // Dividing by half the size puts the sides at -1 and 1: on a map 200 wide, a local x of 50
    // becomes 0.5.
    return {local.x * 2 / m_map->size().x, local.y * 2 / m_map->size().y};
}
void UIGuildWarMinimap::OnMinimapClicked() {
    if (Scene()) Scene()->OnMinimapClicked(UnitScalePosition());
}
// The buttons hand their drags on to here.
void UIGuildWarMinimap::OnDrag() {
    const engine::Pointer* const pointer = engine::Pointers::Current().current();
    // The press must belong to the map itself, so a drag handed on from a button does not move the
    // view.
    const bool isOnMap = pointer && m_map && pointer->pressed == &m_map->object();
    if (Scene() && isOnMap) Scene()->OnMinimapDragging(UnitScalePosition());
}

// ---- Marks

void UIGuildWarMinimap::StartPing(int pingId) {
    auto* const field = GuildWarBattleFieldController::Field();
    // The war is checked here as well as in UpdateButtonState, since a button's state is as old as
    // the last update. Cancelling has no such condition.
    if (field && field->IsInWar()) field->StartPing(pingId);
}
void UIGuildWarMinimap::CancelPing() {
    if (auto* const field = GuildWarBattleFieldController::Field()) field->CancelPing();
}
void UIGuildWarMinimap::AddPing(const GuildWarPing& ping, GuildWar::TileKey tile) {
    // A ping that arrives while the layer is inactive is dropped, not kept for later.
    if (!m_pings || !m_pings->IsActive()) return;
    const GuildWarMapInfo& info = Scene()->tileMap().mapInfo();
    const Rect land = info.GetHexTileWorldPositionRange();
    const Vec2 place = info.GetHexTileWorldPosition(tile) - land.center();
    // Uses the same scaling as the camera frame: with land 100 wide and a map 200 wide, a tile 25
    // to the right of the centre is marked at 50. The effect's name is the ping's own prefab name
    // with a suffix, so each ping prefab needs a counterpart under that name.
    GuildWar::ShowGuildWarEffect(
        std::string(ping.pingPrefab) + "_Minimap", *m_pings, true,
        {place.x * m_map->size().x / land.width, place.y * m_map->size().y / land.height});
}

void UIGuildWarMinimap::Toggle() {
    m_isOpen = !m_isOpen;
    Util::SetObjectVisible(object().Find("Panel"), m_isOpen);
}
