/*
 * Runs the world map: it sets up the towns and battle fields, places the camera, and switches
 * between the lobby and the map. OnStarted fills the map and has DoPostProcess started once the
 * loading screen is gone. SetWorldMapStep enters the steps: GetWorldMapInfo reports the last
 * battle to the server and shows the outcome, and StandBy clears that battle, after which the
 * camera can take input. The methods that show or hide parts of the map go by whether the lobby is
 * on and how far the camera is zoomed out. The acting town, field and instance come from
 * WorldMapControlFlow.
 */
#include "world/map/world_map_controller.h"

#include "core/back_button.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/bgm_player.h"
#include "core/looks/sounds_lib.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/instances.h"
#include "data/tables/towns.h"
#include "engine/drawing/camera.h"
#include "guild/guild_manager.h"
#include "guild/guild_panel_main.h"
#include "guild/guild_popup_create.h"
#include "modes/raids/raid_manager.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/land/user_states.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "pvp/history/panel_history.h"
#include "ui/navigation/tutorial_ui_controller.h"
#include "ui/ui_components.h"
#include "ui/widgets/goods/top_goods_info.h"
#include "world/areainfo/panel_area_info.h"
#include "world/lobby/zorvik_lobby.h"
#include "world/map/occupied_rate_ui.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_instance.h"
#include "world/menu/panel_user_info.h"
#include "world/menu/panel_world_map_main.h"
#include "world/nation/popup_get_state.h"
#include "world/town/popup_town_info_list.h"

using EnumData::BattleMode;

static constexpr float nearestSize = ClientConst::ORTHOGRAPHICSIZE_DEFAULT;  // of the camera

void WorldMapController::Describe(engine::ComponentClass& type) {
    type.Field("towns", &WorldMapController::m_Towns);
    type.Field("instances", &WorldMapController::m_Instances);
    type.Field("battleFields", &WorldMapController::m_battleFields);
    type.Field("clouds", &WorldMapController::m_Clouds);
    type.Field("openRegionButtons", &WorldMapController::m_OpenRegionBtns);
    type.Field("environments", &WorldMapController::m_WorldMapEnvironments);
    type.Field("occupyInfo", &WorldMapController::m_OccupyInfo);
    type.Field("lobby", &WorldMapController::m_lobby);
}
COMPONENT(WorldMapController)

// ---- Lifetime

void WorldMapController::OnCreated() { ms_instance = this; }

void WorldMapController::OnEnabled() {
    if (auto* const camera = WorldMapCameraController::instance())
        camera->zoomStepChanged.Add({this, &WorldMapController::ZoomStepChanged});
    // The event tells only of changes, so the present zoom step is applied once by hand.
    UpdateWorldMapElementByZoomStep();
    Mine().info->deserializeCallback.Add({this, &WorldMapController::UpdateOpenRegionBtn});
}
void WorldMapController::OnDisabled() {
    if (auto* const camera = WorldMapCameraController::instance())
        camera->zoomStepChanged.Remove({this, &WorldMapController::ZoomStepChanged});
    // Both callbacks added in OnEnabled are removed here, or a disabled map would go on being
    // called.
    Mine().info->deserializeCallback.Remove({this, &WorldMapController::UpdateOpenRegionBtn});
}
void WorldMapController::OnDestroyed() {
    ms_wasLeftOnMap = m_step != WorldMapStep::Lobby;
    if (BackButtonManager* const back = BackButtonManager::instance()) back->useEndingBanner = false;
    PluginManager::SetPlacementPending(false);  // the player can leave before the greetings are over
    PluginManager::UnloadPlacmentContents("PackageList");
}

void WorldMapController::OnStarted() {
    WorldMapControlFlow::instance().OnRefreshTown.Add({this, &WorldMapController::RefreshTown});
    AllocateOpenRegionBtns();
    BGMPlayer::instance().Play(SoundsLib::GetAudioClip("BGM/Track01"), true);

    std::map<int, bool> revealed;  // by Clouds id
    const auto& towns = Rows<Town>();
    for (const int id : Util::GetTowns(EnumData::OccupyType::ALL)) {
        const int cloud = towns[id] ? towns[id]->cloud : 0;
        // An entry is added only for a cloud not met before, so a cloud is checked, and gets its
        // button, once. With towns 11 and 12 both in cloud 3, the second reads the stored answer.
        // A town without a row counts as cloud 0.
        const auto [known, isNew] = revealed.try_emplace(cloud);
        if (isNew) {
            known->second = Util::IsValidCloud(cloud);
            if (known->second) SetOpenRegionBtn(cloud);
        }
        if (known->second) AllocateTown(id);
    }
    WorldMapInstance::CoverTowns(false);
    AllocateBattleField();

    if (OpensWithLobby()) m_lobby->Await();
    // DoPostProcess starts from the callback given here, so this belongs after the towns and
    // battle fields have been set up.
    ZorvikLoadIndicator::instance().DestroyLoadingUI({this, [this] { StartRoutine(DoPostProcess()); }});
    SceneDataPipe& battle = TheBattle();
    if (battle.autoInstanceProcessType == EnumData::AutoInstanceType::Normal)
        battle.SetBattleMode(BattleMode::Siege);
    PlaceCamera();
}

// The camera begins where the player has acted last, or at the capital.
void WorldMapController::PlaceCamera() {
    WorldMapControlFlow& acting = WorldMapControlFlow::instance();
    // The field is used once and reset, while the town stays, because others still need it, for
    // instance WonTown after a siege. With field 4 and town 12 the place is 4 now, and 12 the next
    // time if no new field is set.
    const int field = std::exchange(acting.controlBattleFieldId, 0);
    const int place = field >= 1                  ? field
                      : acting.controlTownId >= 1 ? acting.controlTownId
                                                  : Mine().towns->GetCapitalTownId();
    const auto* const camera = WorldMapCameraController::instance();
    // Without a marker the camera stays where it is. Otherwise its depth is kept and the position
    // is clamped, so a town near the edge may not end up in the centre.
    if (const engine::Object* const marker = GetTownObj(place); marker && camera)
        camera->object().SetPosition(
            {camera->ClampPosition(marker->position().xy()), camera->object().position().z});
}

// Markers are drawn larger when the camera is far away, and their names more so, to be told apart.
void WorldMapController::OnUpdate() {
    const engine::Camera* const camera = engine::Camera::Main();
    int count = 0;
    for (const auto& markers : {m_Towns, m_Instances, m_battleFields})
        count += markers ? markers->childCount() : 0;
    // The root softens the growth, and the lower bound of 1 keeps markers from shrinking: a camera
    // at 4 times the nearest size gives scale 2.
    const float scale = camera ? std::sqrt(std::max(camera->size() / nearestSize, 1.0f)) : 1;
    // Markers are rescaled only when the pair differs from the one of the last frame. The count
    // belongs to it so that markers added later get the scale too, even if the camera stands
    // still.
    if (std::exchange(m_scaled, {scale, count}) != std::pair(scale, count)) ScaleMarkers(scale);
}
void WorldMapController::ScaleMarkers(float scale) {
    for (const auto& markers : {m_Towns, m_Instances, m_battleFields})
        for (int i = 0; markers && i < markers->childCount(); ++i) {
            engine::Object& marker = *markers->Child(i);
            marker.SetLocalScale({scale, scale});
            engine::Object* const name = marker.Find("Name");
            if (!name) continue;
            // As scale is a root, this is reached at about 2.1 times the nearest camera size (1.45
            // squared is 2.1025).
            constexpr float crowded = 1.45f;  // above this scale only towns show their names
            // The name lies inside the marker and so takes both scales: at marker scale 2 it gets
            // 1.41 of its own, about 2.83 in all.
            const float ofName = std::sqrt(scale);
            name->SetLocalScale({ofName, ofName});
            name->SetActive(markers == m_Towns || scale < crowded);
        }
}

// ---- Steps

void WorldMapController::SetWorldMapStep(WorldMapStep step) {
    m_step = step;
    ToggleWorldMapUI(step != WorldMapStep::Lobby);
    switch (step) {
        case WorldMapStep::Lobby:
            if (m_lobby) m_lobby->UpdateLobby();
            PanelHistory::Close();
            break;
        case WorldMapStep::GetWorldMapInfo:
            StartRoutine(GetWorldMapInfo());
            break;
        case WorldMapStep::StandBy:
            WorldMapStandBy();
            break;
    }
}

bool WorldMapController::isOnWorldMapDisplay() const {
    return m_step == WorldMapStep::GetWorldMapInfo || isLobbyTransiting();
}

void WorldMapController::WorldMapStandBy() {
    isMovingCameraByClickTown = false;
    // Once these are cleared, WonTown and LastInstance find nothing, so a win isn't told twice.
    // Standing by before GetWorldMapInfo has read them would lose the result.
    TheBattle().lastBattleMode = BattleMode::None;
    TheBattle().lastBattleResult = EnumData::BattleResult::NONE;
    OnWorldMapStandby.Raise();
}

// The instance whose battle the player comes back from; null after other battles.
static const Instance* LastInstance() {
    const SceneDataPipe& battle = TheBattle();
    const int id = WorldMapControlFlow::instance().controlInstanceId;
    return battle.lastBattleMode == BattleMode::Instance ? Rows<Instance>()[id] : nullptr;
}
static bool DidWinLastBattle() {
    // The last scene is tested too, so a win counts only when the player comes straight from the
    // battle.
    return LoadedSceneCheckUtil::lastLoadedScene == "BattleMap" && TheBattle().isWin();
}

// The town that the last battle has won, or one of a conquered state whose reward waits; 0: none. Also sets
// lastConqueredState, the state whose conquest is to be told.
int WorldMapController::TownOfLastBattle() {
    const int town = WonTown();
    UserStates& states = *Mine().states;
    if (town != 0) {
        const auto& state = states.GetStateWithTownID(town);
        if (state && state->isConquered) states.lastConqueredState = state->stateId;
        return town;
    }
    const int waiting = states.GetStateIdForNotReceivedConquerReward();
    if (waiting < 1) return 0;
    states.lastConqueredState = waiting;
    return states[waiting] ? states[waiting]->GetAnyConqueredTownId() : 0;
}

// The town that the player has won by a siege, or in an instance that stood in the town's place; 0: none.
int WorldMapController::WonTown() {
    if (!DidWinLastBattle()) return 0;
    // Coming from an instance with the Override entry and town 12 gives 12; any other entry gives
    // 0, even after a win.
    if (const Instance* const instance = LastInstance())
        return instance->entry == ToInt(EnumData::InstanceEntry::Override) ? instance->town : 0;
    return TheBattle().lastBattleMode == BattleMode::Siege ? ActingTownId() : 0;
}

engine::Routine WorldMapController::GetWorldMapInfo() {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/state/requestWorldmapInfo", {{"lastTownId", TownOfLastBattle()}});
    // News that can't be read don't keep the rest of the map away.
    engine::Guard("the map's news", [&] {
        // This return leaves only the guarded block, so ShowInstance and ShowBattleField still run
        // after a refused request.
        if (!reply.success()) return;
        const bool isConquered =
            reply.body().Get("allConquered", false) || reply.body().Get("stateConquered", false);
        if (isConquered || Mine().states->didLostState())
            PopupGetState::ShowPopup(RewardInfo::Deserialize(reply.body().Object("rewardSet")));
        const Instance* const instance = DidWinLastBattle() ? LastInstance() : nullptr;
        const bool wasBoss = instance && instance->type == Instance::boss;
        // At most one of the two ids passed on is set: a won siege of town 12 gives (12, 0), a
        // beaten boss in instance 7 gives (0, 7). Once the conquest effect has been shown, the
        // town is 0 as well.
        const int town = wasBoss || m_didShowConcqueredEffect ? 0 : WonTown();
        StartRoutine(ShowBattleResult(town, wasBoss ? instance->id : 0));
        RaidManager::instance().StartRoutine(RaidManager::instance().RequestGetRaidAwakenInfos());
        if (UIComponents::instance().IsActiveInHierarchy("TownInfoList")) PopupTownInfoList::RefreshUI();
    });
    ShowInstance(true);
    ShowBattleField();
}

void WorldMapController::AutoShowHistoryPanel() {
    if (isLobbyOn()) {
        // Setting the step directly leaves out the lobby's refresh and the closing of the history
        // that SetWorldMapStep would add.
        m_step = WorldMapStep::Lobby;
        return;
    }
    const UIComponents& screens = UIComponents::instance();
    const auto isOpen = [&](const char* name) { return screens.IsActiveInHierarchy(name); };
    // The history opens by itself once. If a popup or the tutorial holds it back, the flag stays
    // unset and the next call tries again.
    if (ms_autoShowHistory || isOpen("GetState") || isOpen("PopupRiotOccurred") ||
        !TutorialUIController::DidFinishTutorial()) {
        PanelUserInfo::Toggle(!isOpen("TownList"));
        if (isOpen("Tooltip_AreaInfo")) PanelWorldMapMain::Toggle(true);
    } else {
        ms_autoShowHistory = true;
        PanelHistory::Show();
    }
    SetWorldMapStep(WorldMapStep::StandBy);
}

// ---- Visible parts of the map

static bool IsZoomedIn() {
    const auto* const camera = WorldMapCameraController::instance();
    return !camera || camera->zoomStep() < 2;
}
static void Show(engine::Object* object, bool isShown) {
    if (object) object->SetActive(isShown);
}

bool WorldMapController::isLobbyOn() const { return m_lobby && m_lobby->isLobbyOn(); }
bool WorldMapController::isLobbyTransiting() const { return m_lobby && m_lobby->isTransiting(); }
bool WorldMapController::isGuildLobbyOn() const { return GuildPanelMain::isVisible(); }

void WorldMapController::ToggleWorldMapUI(bool isWorldMapStep) {
    // the list of towns lies over these buttons, and may be open since the last visit
    PanelWorldMapMain::ToggleWorldmapUI(!UIComponents::instance().IsActiveInHierarchy("TownList"));
    if (m_OccupyInfo) m_OccupyInfo->UpdateUI();
    Show(m_OpenRegionBtns, isWorldMapStep && IsZoomedIn());
}

void WorldMapController::UpdateWorldMapElementByZoomStep() {
    // Only the region buttons depend on the zoom; the other parts here are simply switched on,
    // which brings them back after ToggleAllUI has hidden them.
    Show(m_OpenRegionBtns, IsZoomedIn());
    Show(m_Clouds, true);
    Show(m_WorldMapEnvironments, true);
    Show(m_Towns, true);
}

void WorldMapController::ToggleAllUI(bool active) {
    // The children are switched rather than the object itself, so the map stays enabled and keeps
    // its callbacks. The parts listed below are switched through their own references, wherever
    // they lie in the scene.
    for (int i = 0; i < object().childCount(); ++i) object().Child(i)->SetActive(active);
    for (engine::Object* const part :
         {m_Towns.get(), m_Instances.get(), m_battleFields.get(), m_Clouds.get(), m_OpenRegionBtns.get(),
          m_WorldMapEnvironments.get(), m_OccupyInfo ? &m_OccupyInfo->object() : nullptr})
        Show(part, active);
}

void WorldMapController::ToggleAllUIOnToggleUnitTree(bool active) {
    PanelWorldMapMain::SetVisibleAllUI(active);
    TopGoodsInfo::Show();  // the unit tree shows other goods than the map
    ToggleAllUI(active && !isLobbyOn());
    // ToggleAllUI shows the region buttons at any zoom, so the zoom step must be applied after it.
    if (active && !isLobbyOn()) UpdateWorldMapElementByZoomStep();
}

void WorldMapController::SwitchMode() {
    // The label goes by the state before the switch: true on the way into the lobby, false on the
    // way out.
    PanelWorldMapMain::UpdateTitleLabel(!isLobbyOn());
    if (!isLobbyOn()) return SetWorldMapStep(WorldMapStep::Lobby);
    m_lobby->CloseLobby();
    ToggleAllUI(true);
    UpdateWorldMapElementByZoomStep();
}

void WorldMapController::ToggleTacticMap() {
    m_isTacticMapMode = !m_isTacticMapMode;
    UpdateWorldMapElementByZoomStep();
}

// The region buttons hide beside a screen that covers the map. After it the panel of the acting town opens
// again.
void WorldMapController::UpdateRegionButtons(bool turnOn, bool forcing, bool mayShow, bool opensAreaInfo) {
    const bool isInstance = TheBattle().isInstanceMode();
    if (!isInstance && turnOn) PanelAreaInfo::ClosePopup();
    // With forcing, the area panel isn't opened again; in instance mode it is neither closed nor
    // opened.
    if (!isInstance && !turnOn && !forcing && opensAreaInfo) PanelAreaInfo::Show(ActingTownId());
    Show(m_OpenRegionBtns, !turnOn && mayShow && !isLobbyOn() && IsZoomedIn());
}

void WorldMapController::ShowBattleDeckUI(bool turnOn, bool forcing) {
    UIComponents& screens = UIComponents::instance();
    if (!isGuildLobbyOn()) {
        PanelWorldMapMain::SetActive(!turnOn);
        TopGoodsInfo::Show();
    }
    UpdateRegionButtons(turnOn, forcing, !isGuildLobbyOn(), !screens.IsActiveInHierarchy("TownInfoList"));
    PanelUserInfo::Toggle(!turnOn && !isGuildLobbyOn());
    if (!forcing && screens.IsExist("TownInfoList"))
        screens.Item("TownInfoList")->Send("AdjustPanelDepth", turnOn);
    // Turning off only restores what lies around the deck; the deck itself isn't closed here.
    if (!turnOn) return;
    engine::Object* const deck = screens.Item("Battle_Deck");
    if (auto* const panel = deck ? deck->Get<PanelSelfRegister2UIComponentsBehaviour>() : nullptr)
        panel->ShowPanel();
}

void WorldMapController::ShowGuildMain(bool turnOn, bool forcing) {
    // A player without a guild gets the popup for creating or joining one instead, and nothing on
    // the map is hidden. Membership isn't tested when turning off, so the map also comes back
    // after the player has left a guild.
    if (turnOn && !GuildManager::isGuildMember()) return GuildPopupCreateJoin::Show();
    PanelWorldMapMain::SetActive(!turnOn);
    UIComponents::instance().SetVisible("MiniMission", !turnOn);
    TopGoodsInfo::Show();
    UpdateRegionButtons(turnOn, forcing, true, true);
    PanelUserInfo::Toggle(!turnOn);
    if (turnOn)
        GuildPanelMain::Show();
    else
        GuildPanelMain::Hide();
}
