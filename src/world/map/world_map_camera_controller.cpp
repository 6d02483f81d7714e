/*
 * Keeps the camera over the world map within the map's edges and fits its range of sizes to the
 * window, while the map's current step decides whether the player may move it.
 */
#include "world/map/world_map_camera_controller.h"

#include "core/battle/coordinate_system.h"
#include "core/battle/running_script.h"
#include "core/client_const.h"
#include "core/scene_util.h"
#include "ui/input_state.h"
#include "world/map/world_map_controller.h"

COMPONENT(WorldMapCameraController)

static constexpr engine::Vec2 halfMap = halfWorldMap;

void WorldMapCameraController::OnStarted() { StartRoutine(FitScreen()); }

// The furthest view shows as much of the map as fits. The window's shape can change at any time.
engine::Routine WorldMapCameraController::FitScreen() {
    constexpr float logicalAspect = 9.0f / 16;
    for (float fitted = 0;; co_await engine::NextFrame()) {
        const float aspect = Util::GetAspectMagic();
        // A skipped pass still waits for the next frame, as the wait stands in the loop's own
        // step.
        if (aspect == fitted) continue;
        const float nearest = ClientConst::ORTHOGRAPHICSIZE_DEFAULT / aspect,
                    furthest = std::min(halfMap.y, halfMap.x * logicalAspect / aspect);
        // The first pass, with fitted at 0, starts at the nearest view; later ones keep the
        // player's zoom within the new limits.
        SetSizes(nearest, furthest, fitted == 0 ? nearest : std::clamp(camera().size(), nearest, furthest));
        fitted = aspect;
    }
}

engine::Vec2 WorldMapCameraController::ClampPosition(engine::Vec2 place, float orthographicSize) const {
    const float size = Clamped(orthographicSize);
    // On screens wider than 16:9 the map doesn't fill the width, and is centred.
    const float x = std::max(halfMap.x - size * camera().aspect(), 0.0f);
    // Where the view is taller than the map, the room to move is 0 rather than negative, which
    // would turn the range for std::clamp around.
    const float y = std::max(halfMap.y - size, 0.0f);
    return {std::clamp(place.x, -x, x), std::clamp(place.y, -y, y)};
}

bool WorldMapCameraController::IsInputBlocked() const {
    const WorldMapController* const map = WorldMapController::instance();
    return !map || map->worldMapStep() != WorldMapController::WorldMapStep::StandBy ||
           map->isLobbyTransiting() || runningScript.isTutorial || !Util::IsUsingMainCameraInput();
}
