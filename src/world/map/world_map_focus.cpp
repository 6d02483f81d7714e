// The town that the player has chosen on the world map: the camera goes there, the town blinks, and its taxes
// come in.
#include "core/battle/scene_data_pipe.h"
#include "core/scene_util.h"
#include "engine/drawing/renderer.h"
#include "engine/objects/tween.h"
#include "net/http_request.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "ui/application_popups.h"
#include "ui/click_handler.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "world/areainfo/panel_area_info.h"
#include "world/map/harvest_town.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"

using EnumData::GoodsType;

namespace {

// Taps, screens that choose a town and the jump to the capital share this time, so the camera
// moves at one pace for all of them.
constexpr float focusTime = 0.5f;
// The camera aims beside the place, to leave room for the panel about it.
constexpr engine::Vec2 besideInfo{2.5f, 0.2f};

// Does nothing for a marker without a renderer named "Img". The color is white, and only its alpha
// decides how strongly the marker shines.
void SetShine(const engine::Object& marker, float alpha) {
    if (auto* const picture = Util::GetSpecificComponent<engine::Renderer>(&marker, "Img"))
        picture->overrides.Set("_StatusColor", engine::Color{1, 1, 1, alpha});
}

}  // namespace

void WorldMapController::LeadCameraTo(engine::Vec2 place, int zoomStep) {
    if (auto* const camera = WorldMapCameraController::instance())
        camera->ZoomAndMoveCamera(place, zoomStep, focusTime);
    // The flag is raised even when there is no camera to move, so news will not lead the view away
    // from the player's choice.
    isMovingCameraByClickTown = true;
}

void WorldMapController::ClickTown(const engine::Object& townObj, int townId, int desireZoomStep) {
    const auto* const camera = WorldMapCameraController::instance();
    // A tap is dropped while something covers the map, the camera is being dragged or the hiring
    // search is open. Nothing has changed at this point, so the earlier choice stays.
    if (Util::IsClickCovered() || (camera && camera->isPanning()) ||
        UIComponents::instance().IsActiveInHierarchy("SearchHire"))
        return;
    // Must come first: ActingTown() below, and later BlinkTown, find the town through this id.
    ActingTownId() = townId;
    // Only x is shifted here: a marker at (10, 4) sends the camera to (12.5, 4), while the other
    // overload sends it to (12.5, 4.2).
    LeadCameraTo(townObj.position().xy() + engine::Vec2{besideInfo.x, 0}, desireZoomStep);
    TheBattle().SetBattleMode(EnumData::BattleMode::Siege);
    FocusTown(ActingTown().get());
}

void WorldMapController::ClickTown(const engine::Object& townObj, int townId) {
    ActingTownId() = townId;
    LeadCameraTo(townObj.position().xy() + besideInfo, 1);
    TheBattle().SetBattleMode(EnumData::BattleMode::Siege);
    FocusTown(ActingTown().get());
}

void WorldMapController::ClickBattleField(const engine::Object& marker, int battleFieldId, bool isShowPanel) {
    LeadCameraTo(marker.position().xy() + besideInfo, 1);
    if (isShowPanel) PanelAreaInfo::ShowBattleField(battleFieldId);
}

// A town under attack gets only a message with the time that remains: no panel opens and nothing
// blinks, though the camera is already on its way. Without a town the panel opens for the acting
// id, so callers set that id beforehand.
void WorldMapController::FocusTown(const UserTown* town) {
    if (town && town->isUnderAttack())
        return PanelPopupCenterText::Show(
            Util::GetTownInvadedMessage(town->townStatus(), TimeSpan::FromSeconds(town->remainSec())), 1);
    PanelAreaInfo::Show(town ? town->id : ActingTownId());
    BlinkTown();
}

void WorldMapController::BlinkTown() {
    // Ends the previous blinking while m_FocusedTownObj still names it; after the next line its
    // tween could no longer be found.
    UnfocusTown();
    m_FocusedTownObj = GetTownObj(ActingTownId());
    if (!m_FocusedTownObj)
        return engine::LogError(
            "FocusedTownObj is null. no value in "
            "m_id2TownObj[WorldMapControlFlow.instance.controlTownId]");
    // Half a sine wave: alpha is 0 at 0 degrees, 0.15 at 30, 0.3 at 90 and 0 again at 180, so the
    // loop restarts without a jump.
    const auto blink = [this](float degrees) {
        constexpr float strongest = 0.3f, halfTurn = 180;
        if (m_FocusedTownObj)
            SetShine(*m_FocusedTownObj, std::sin(degrees * std::numbers::pi_v<float> / halfTurn) * strongest);
    };
    // The tween carries the marker's name, and UnfocusTown stops it by that name, so a marker must
    // not be renamed while it blinks.
    engine::Tween::ValueTo(
        object(), 0.0f, 180.0f,
        {.name = m_FocusedTownObj->name(), .loopType = engine::LoopType::loop, .onUpdate = {this, blink}});
}

// The tween stops before the shine is cleared, or its next step could light the marker again. The
// reference goes last, since both steps need it.
void WorldMapController::UnfocusTown() {
    if (!m_FocusedTownObj) return;
    engine::Tween::StopByName(object(), m_FocusedTownObj->name());
    SetShine(*m_FocusedTownObj, 0);
    m_FocusedTownObj = nullptr;
}

// The panel closes even if the town has no marker. With no panel to leave room for, the camera
// aims at the marker itself.
void WorldMapController::MoveCameraToFocusedTown(int townId, float time) {
    PanelAreaInfo::ClosePopup();
    auto* const camera = WorldMapCameraController::instance();
    if (const engine::Object* const marker = GetTownObj(townId); marker && camera)
        camera->ZoomAndMoveCamera(marker->position().xy(), 1, time);
}

// Without a marker the call changes nothing, and the old town goes on blinking. The acting id is
// set before BlinkTown, which reads it.
void WorldMapController::GoTargetTown(int targetTownId, float time) {
    if (!GetTownObj(targetTownId)) return;
    UnfocusTown();
    MoveCameraToFocusedTown(targetTownId, time);
    ActingTownId() = targetTownId;
    BlinkTown();
}
void WorldMapController::GoMyCapital() { GoTargetTown(Mine().towns->GetCapitalTownId(), focusTime); }

// ---- Taxes

void WorldMapController::HarvestTownGoods(int townId) {
    // With full stores the player is told so, and no request starts.
    if (!Harvest::TellStoresAreFull()) StartRoutine(HarvestTown(townId));
}

// An empty result ends the routine before any screen is refreshed. A fallen town closes the panel
// about it.
engine::Routine WorldMapController::HarvestTown(int townId) {
    const auto taxes = co_await Harvest::CollectTown(townId, [](EnumData::townStatusType status) {
        if (status == EnumData::townStatusType::fallen) PanelAreaInfo::ClosePopup();
    });
    if (!taxes) co_return;
    if (UIComponents::instance().IsExist("TownList"))
        UIComponents::instance().Item("TownList")->Send("UpdateTown", townId);
    UpdateTaxIcons(GetTownObj(townId));
    PanelAreaInfo::RefreshUI();
    Harvest::ShowOnTopGoods(*taxes);
}

// ---- Attacks that the player has given up

static engine::Routine TellExpiredMatchUp(int townId) {
    // The reply is not looked at, so a failed request changes nothing here.
    co_await HttpRequest::SendAndWait("/strategy/removeMatchUp", {{"townId", townId}});
}
void WorldMapController::RemoveMatchUp(int townId) { StartRoutine(TellExpiredMatchUp(townId)); }
