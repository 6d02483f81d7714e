/*
 * Sets how near and how far the camera of the guild war can go, and keeps its view on the land.
 * Init must bring the land's size first, as the limits of both zoom and place are derived from it.
 */
#include "guildwar/battlefield/battle_field_camera_controller.h"

#include "core/battle/running_script.h"
#include "core/client_const.h"
#include "engine/objects/tween.h"
#include "ui/input_state.h"

COMPONENT(GuildWarBattleFieldCameraController)

using engine::Vec2;

static constexpr float closestSize = ClientConst::ORTHOGRAPHICSIZE_ZOOM_IN;

void GuildWarBattleFieldCameraController::Init(Vec2 landSize) {
    m_landSize = landSize;
    const Vec2 half = landSize / 2;
    // Dividing by AspectMagic keeps the visible width equal on all screens: size times aspect
    // gives closestSize * 16 / 9. The farthest view ends where the land's height or width is
    // filled: a land of 40 by 16 at aspect 2 gives min(8, 20 / 2) = 8.
    SetSizes(closestSize / AspectMagic(), std::min(half.y, half.x / camera().aspect()),
             ClientConst::ORTHOGRAPHICSIZE_DEFAULT / AspectMagic());
}

Vec2 GuildWarBattleFieldCameraController::HalfWorldMap(float size) const {
    constexpr float clouds = 0.5f;
    return Vec2{m_landSize.x + clouds * size * AspectMagic(),
                m_landSize.y + clouds * size + (size - closestSize) * 0.6f} /
           2;
}

Vec2 GuildWarBattleFieldCameraController::ClampPosition(Vec2 place, float orthographicSize) const {
    const float size = Clamped(orthographicSize);
    const Vec2 half = HalfWorldMap(size);
    // A land smaller than the screen stands in the middle.
    const float x = std::max(half.x - size * camera().aspect(), 0.0f), y = std::max(half.y - size, 0.0f);
    return {std::clamp(place.x, -x, x), std::clamp(place.y, -y, y)};
}

bool GuildWarBattleFieldCameraController::IsInputBlocked() const {
    const bool isGliding = engine::Tween::Count({object(), "moveTo"}) > 0;
    return isGliding || runningScript.isTutorial || !Util::IsUsingMainCameraInput();
}
