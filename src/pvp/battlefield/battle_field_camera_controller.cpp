/*
 * Moves a unit's figure onto a layer of its own and back, and switches the second camera on while
 * there is such a figure.
 */
#include "pvp/battlefield/battle_field_camera_controller.h"

#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "engine/drawing/camera.h"

COMPONENT(BattleFieldCameraController)

void BattleFieldCameraController::Show(const UnitData* unit) {
    const engine::Camera* const map = engine::Camera::Main();
    auto* const above = map ? map->object().GetInChildren<BattleFieldCameraController>(true) : nullptr;
    engine::Object* const figure = unit && unit->figure ? &unit->figure->object() : nullptr;
    if (!above || above->m_shown == figure) return;
    if (above->m_shown) above->m_shown->SetLayer({});
    if (figure) figure->SetLayer("BattleField");
    above->m_shown = figure;
    above->object().SetActive(figure != nullptr);
    // Takes over the zoom at once, so the camera is not drawn with a stale size in the frame in
    // which it is switched on.
    above->OnLateUpdate();
}

void BattleFieldCameraController::OnLateUpdate() {
    const engine::Camera* const map = engine::Camera::Main();
    if (auto* const own = object().Get<engine::Camera>(); own && map && own != map) own->SetSize(map->size());
}
