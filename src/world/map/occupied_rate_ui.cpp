/*
 * Compares the towns that the player holds with the whole town table, for the world and for one
 * selected state. The camera's zoom step decides which of the two panels is visible. A tap on a
 * StateCollider moves the camera and hands its state to OccupiedReteUI, which it finds through the
 * UI root. A new selection and a change of the zoom step both end in UpdateUI, which sets texts
 * and visibility afresh.
 */
#include "world/map/occupied_rate_ui.h"

#include "core/battle/coordinate_system.h"
#include "core/looks/color_util.h"
#include "core/texts/localized_text.h"
#include "data/tables/towns.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "ui/click_handler.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_controller.h"

COMPONENT(OccupiedReteUI)

void OccupiedReteUI::OnEnabled() {
    if (auto* const camera = WorldMapCameraController::instance())
        camera->zoomStepChanged.Add({this, &OccupiedReteUI::ZoomStepChanged});
}
void OccupiedReteUI::OnDisabled() {
    // Removal names the same object and method as the addition in OnEnabled, so the camera stops
    // calling a disabled component.
    if (auto* const camera = WorldMapCameraController::instance())
        camera->zoomStepChanged.Remove({this, &OccupiedReteUI::ZoomStepChanged});
}

void OccupiedReteUI::ZoomStepChanged(int zoomStep) {
    // The last zoom step drops the selection. After zooming back, the state's panel stays hidden
    // until a state is selected again.
    if (zoomStep == WorldMapCameraController::ZOOM_MAX_STEP) m_selectedState = 0;
    UpdateUI();
}
void OccupiedReteUI::SetSelectedState(int stateId) {
    m_selectedState = stateId;
    UpdateUI();
}

static LocalizedText RateText(std::size_t mine, int all) {
    // The test keeps an empty table from causing a division by zero. For 3 of 40 towns the rate is
    // 0.075, shown as 7.5% (3/40개).
    const float rate = all > 0 ? static_cast<float>(mine) / static_cast<float>(all) : 0;
    return {"{0:#0.#%} ({1}/{2}개)", rate, mine, all};
}

void OccupiedReteUI::UpdateUI() {
    const UserTowns& known = *Mine().towns;
    const auto* const camera = WorldMapCameraController::instance();
    // Without a camera the step counts as 1, at which neither panel is visible.
    const int zoomStep = camera ? camera->zoomStep() : 1;
    const State* const state = Rows<State>()[m_selectedState];

    Util::SetUILabel(object().Find("world/rate"), RateText(known.GetMyTownIDs().size(), Rows<Town>().size()));
    // With no state selected the old texts stay in place, which does no harm as the state's panel
    // is hidden below.
    if (state) {
        // All towns of the state count here, including those that the player's data doesn't hold.
        const int all = static_cast<int>(
            Rows<Town>().Where([&](const Town& town) { return town.state == m_selectedState; }).size());
        Util::SetUILabel(object().Find("state/rate"),
                         RateText(known.GetMyTownIDs(m_selectedState).size(), all));
        Util::SetUILabel(object().Find("state/name"), state->name);
        Util::SetUISpriteColor(object().Find("state/bg"), ParseUtil::ParseRGBColor(state->forceColor));
    }

    const WorldMapController* const map = WorldMapController::instance();
    const bool isOverview = map && !map->isLobbyOn();
    // The steps exclude each other, so at most one panel is visible: the state's at 2 and 3, the
    // world's at 4. Both are hidden while the lobby is on or the map is missing.
    Util::SetObjectVisible(object().Find("state"), isOverview && state && (zoomStep == 2 || zoomStep == 3));
    Util::SetObjectVisible(object().Find("world"), isOverview && zoomStep == 4);
}

// ---- States

void StateCollider::Describe(engine::ComponentClass& type) {
    type.Operation("OnPointerClick", &StateCollider::OnPointerClick);
}
COMPONENT(StateCollider)

void StateCollider::OnStarted() { SetStateID(text::Parse<int>(object().name()).value_or(0)); }
void StateCollider::SetStateID(int stateID) {
    // Field and name are kept equal. An object whose name isn't a number is therefore renamed to 0
    // by OnStarted.
    m_stateID = stateID;
    object().SetName(std::to_string(stateID));
}

void StateCollider::OnPointerClick(int) {
    auto* const camera = WorldMapCameraController::instance();
    // Taps that belong to a pan of the camera, or that are covered, aren't meant for the state.
    if (!camera || camera->isPanning() || Util::IsClickCovered()) return;
    const State* const state = Rows<State>()[m_stateID];
    if (!state) return;
    // The state's cloud supplies the target in map pixels, which are converted to a position for
    // the camera. Without a cloud the camera stays, but the state is still selected below.
    if (const Cloud* const cloud = Rows<Cloud>()[state->cloud]) {
        const engine::Vec2 pixel{static_cast<float>(cloud->posX), static_cast<float>(cloud->posY)};
        camera->ZoomAndMoveCamera(Util::GetScreenPosByPixelPos(pixel).xy(), 2, 0.5f);
    }
    const engine::Object* const overlay = Util::GetUIObjectOnRoot("World_OccupInfo");
    if (auto* const rate = overlay ? overlay->Get<OccupiedReteUI>() : nullptr)
        rate->SetSelectedState(m_stateID);
}
