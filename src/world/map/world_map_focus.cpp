// The town that the player has chosen on the world map: the camera goes there, it blinks, and its taxes come
// in.
#include "core/enums/screens.h"
#include "core/prefabs_lib.h"
#include "core/scene_data_pipe.h"
#include "core/scene_util.h"
#include "core/sounds_lib.h"
#include "engine/pointers.h"
#include "engine/renderer.h"
#include "engine/sound.h"
#include "engine/tween.h"
#include "net/http_request.h"
#include "player/common_missions_distribution.h"
#include "player/my_user_data.h"
#include "player/user_common_missions.h"
#include "player/user_info.h"
#include "player/user_towns.h"
#include "ui/application_popups.h"
#include "ui/effects.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "world/areainfo/panel_area_info.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"

using EnumData::GoodsType;

namespace {

constexpr float focusTime = 0.5f;
// What is told of a place stands beside it.
constexpr engine::Vec2 besideInfo{2.5f, 0.2f};

int& ActingTownId() { return WorldMapControlFlow::instance().controlTownId; }
std::shared_ptr<UserTown> ActingTown() { return (*MyUserData::instance().towns)[ActingTownId()]; }

void SetShine(const engine::Object& marker, float alpha) {
    if (auto* const picture = Util::GetSpecificComponent<engine::Renderer>(&marker, "Img"))
        picture->overrides.Set("_StatusColor", engine::Color{1, 1, 1, alpha});
}

}  // namespace

void WorldMapController::LeadCameraTo(engine::Vec2 place, int zoomStep) {
    if (auto* const camera = WorldMapCameraController::instance())
        camera->ZoomAndMoveCamera(place, zoomStep, focusTime);
    isMovingCameraByClickTown = true;
}

void WorldMapController::ClickTown(const engine::Object& townObj, int townId, int desireZoomStep) {
    const auto* const camera = WorldMapCameraController::instance();
    if (engine::Pointers::Current().IsOverUI() || (camera && camera->isPanning()) ||
        UIComponents::instance().IsActiveInHierarchy("SearchHire"))
        return;
    ActingTownId() = townId;
    LeadCameraTo(townObj.position().xy() + engine::Vec2{besideInfo.x, 0}, desireZoomStep);
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Siege);
    FocusTown(ActingTown().get());
}

void WorldMapController::ClickTown(const engine::Object& townObj, int townId) {
    ActingTownId() = townId;
    const auto town = ActingTown();
    const bool isOwn = town && town->IsOwnCastle() && town->uid == MyUserData::instance().info->uid;
    LeadCameraTo(townObj.position().xy() + (isOwn ? engine::Vec2() : besideInfo), 1);
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Siege);
    FocusTown(town.get());
}

void WorldMapController::ClickBattleField(const engine::Object& marker, int battleFieldId, bool isShowPanel) {
    LeadCameraTo(marker.position().xy() + besideInfo, 1);
    if (isShowPanel) PanelAreaInfo::ShowBattleField(battleFieldId);
}

void WorldMapController::FocusTown(const UserTown* town) {
    if (town && town->isUnderAttack())
        return PanelPopupCenterText::Show(
            Util::GetTownInvadedMessage(town->townStatus(), TimeSpan::FromSeconds(town->remainSec())), 1);
    PanelAreaInfo::Show(town ? town->id : ActingTownId());
    BlinkTown();
}

void WorldMapController::BlinkTown() {
    UnfocusTown();
    m_FocusedTownObj = GetTownObj(ActingTownId());
    if (!m_FocusedTownObj)
        return engine::LogError(
            "FocusedTownObj is null. no value in "
            "m_id2TownObj[WorldMapControlFlow.instance.controlTownId]");
    const auto blink = [this](float degrees) {
        constexpr float strongest = 0.3f, halfTurn = 180;
        if (m_FocusedTownObj)
            SetShine(*m_FocusedTownObj, std::sin(degrees * std::numbers::pi_v<float> / halfTurn) * strongest);
    };
    engine::Tween::ValueTo(
        object(), 0.0f, 180.0f,
        {.name = m_FocusedTownObj->name(), .loopType = engine::LoopType::loop, .onUpdate = {this, blink}});
}

void WorldMapController::UnfocusTown() {
    if (!m_FocusedTownObj) return;
    engine::Tween::StopByName(object(), m_FocusedTownObj->name());
    SetShine(*m_FocusedTownObj, 0);
    m_FocusedTownObj = nullptr;
}

void WorldMapController::MoveCameraToFocusedTown(int townId, float time) {
    PanelAreaInfo::ClosePopup();
    auto* const camera = WorldMapCameraController::instance();
    if (const engine::Object* const marker = GetTownObj(townId); marker && camera)
        camera->ZoomAndMoveCamera(marker->position().xy(), 1, time);
}

void WorldMapController::GoTargetTown(int targetTownId, float time) {
    if (!GetTownObj(targetTownId)) return;
    UnfocusTown();
    MoveCameraToFocusedTown(targetTownId, time);
    ActingTownId() = targetTownId;
    BlinkTown();
}
void WorldMapController::GoMyCapital() {
    GoTargetTown(MyUserData::instance().towns->GetCapitalTownId(), focusTime);
}

// ---- Taxes

void WorldMapController::HarvestTownGoods() {
    const MyUserData& player = MyUserData::instance();
    if (player.info->food() >= player.GetUserMaxFood() && player.info->silver() >= player.GetUserMaxSilver())
        return PanelPopupCenterText::Show("군량과 은전이 가득 차서 수거가 불가능합니다", 1);
    const auto town = ActingTown();
    if (town &&
        (town->GetHarvestAmount(GoodsType::Food) >= 1 || town->GetHarvestAmount(GoodsType::Silver) >= 1))
        StartRoutine(Harvest(town->id));
}

engine::Routine WorldMapController::Harvest(int townId) {
    const Reply reply = co_await HttpRequest::SendAndWait("/town/harvestTown", {{"townid", townId}});
    if (!reply.success()) co_return;
    MyUserData& player = MyUserData::instance();
    if (reply.body().Get("townInvaded", false)) {
        const auto attack = player.towns->DeserializeMatchUp(reply.body().Object("matchUp"));
        if (!attack) co_return;
        Util::ShowTownInvadedPopup(attack->townStatus, TimeSpan::FromSeconds(attack->remainSec()),
                                   [](EnumData::townStatusType status) {
                                       if (status == EnumData::townStatusType::fallen)
                                           PanelAreaInfo::ClosePopup();
                                   });
        co_return;
    }
    player.towns->RemoveMatchUp(townId);
    engine::SoundManager::PlaySE(SoundsLib::m_audioclip_unit_levup());
    player.commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::COLLECT_TAXES, 0, 1);
    CommonMissionsDistribution::CheckMissions();
    StartRoutine(ShowHarvestEffect(reply.body().Get("addFood", 0), reply.body().Get("addSilver", 0)));
    if (UIComponents::instance().IsExist("TownList"))
        UIComponents::instance().Item("TownList")->Send("UpdateTown", townId);
    UpdateTaxIcons(GetTownObj(townId));
}

// The more, the larger.
engine::Routine WorldMapController::ShowHarvestEffect(int addFood, int addSilver) {
    std::vector<engine::Ref<engine::Object>> effects;
    const auto show = [&](int amount, GoodsType type, auto small, auto medium, auto large) {
        if (amount <= 0) return;
        effects.push_back(Util::InstantiateOnTopGoods(amount >= 3000  ? large()
                                                      : amount >= 500 ? medium()
                                                                      : small(),
                                                      type));
    };
    using namespace PrefabsLib;
    show(addFood, GoodsType::Food, m_harvest_food1, m_harvest_food2, m_harvest_food3);
    show(addSilver, GoodsType::Silver, m_harvest_silver1, m_harvest_silver2, m_harvest_silver3);
    PanelAreaInfo::RefreshUI();
    co_await engine::Seconds(1);
    for (const auto& effect : effects)
        if (effect) effect->Destroy();
}

// ---- Attacks that the player has given up

static engine::Routine TellExpiredMatchUp(int townId) {
    co_await HttpRequest::SendAndWait("/strategy/removeMatchUp", {{"townId", townId}});
}
void WorldMapController::RemoveMatchUp(int townId) { StartRoutine(TellExpiredMatchUp(townId)); }
