// Leads the world map's scene: what stands on it, and the steps from its opening until the player can act.
//
// After a return the map asks the server for news, shows them, and then takes touches (StandBy).
#pragma once

#include "core/enum.h"
#include "core/of_player.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

namespace engine {
class Renderer;
}
namespace ZorvikLobby {
class Controller;
}
class OccupiedReteUI;
class Reply;
class UserTown;

class WorldMapController : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    static WorldMapController* instance() { return ms_instance; }  // null outside of the world map's scene

    // ---- The steps of the map (world_map_controller.cpp)

    CLASS_ENUM(WorldMapStep, Lobby, GetWorldMapInfo, StandBy)
    WorldMapStep worldMapStep() const { return m_step; }
    void SetWorldMapStep(WorldMapStep step);
    engine::Event<> OnWorldMapStandby;
    bool isOnWorldMapDisplay() const;  // scripts wait until the map is visible
    // Call it when all news are shown: the history of attacks opens, once in a run, and the player can act.
    void AutoShowHistoryPanel();

    // ---- Screens that cover the map

    bool OpensWithLobby() const;  // whether the scene opens with the hall this time
    bool isLobbyOn() const;
    bool isLobbyTransiting() const;
    bool isGuildLobbyOn() const;
    void SwitchMode();  // switches between the hall and the map
    void ShowBattleDeckUI(bool turnOn, bool forcing);
    void ShowGuildMain(bool turnOn, bool forcing);
    void ToggleAllUI(bool active);
    void ToggleAllUIOnToggleUnitTree(bool active);
    // The tactic map is an overview of who holds how much of the land.
    bool isTacticMapMode() const { return m_isTacticMapMode; }
    void ToggleTacticMap();

    // ---- Towns and the clouds over them (world_map_towns.cpp)

    // The marker of a town or a battle field: their ids never coincide.
    engine::Object* GetTownObj(int id) const;
    void AllocateTown(int townId);  // replaces the town's marker, if it has one
    void UpdateTownObj(engine::Object* townObj, int townId);
    static void DyeTownColor(engine::Renderer& renderer, engine::Color color);
    static constexpr engine::Color ownTownColor{1, 0, 0}, enemyTownColor{24 / 255.f, 135 / 255.f, 1},
        npcTownColor{140 / 255.f, 215 / 255.f, 1};
    void SetCapitalMarker(int befTownId, int aftTownId);
    void UpdateTaxIcons(engine::Object* townObj);
    void UpdateAllTownTaxIcons();
    void FocusCloud(int cloudId);  // asks whether to pay for opening the cloud
    void UnfocusCloud() { m_focusedCloudId = 0; }

    // ---- The town that the player has chosen (world_map_focus.cpp)

    // The first overload is for taps on a town's marker, the second for other screens that choose a town.
    void ClickTown(const engine::Object& townObj, int townId, int desireZoomStep);
    void ClickTown(const engine::Object& townObj, int townId);
    void FocusTown(const UserTown* town);
    void UnfocusTown();
    void MoveCameraToFocusedTown(int townId, float time = 0.5f);
    void GoTargetTown(int targetTownId, float time);
    void GoMyCapital();
    void HarvestTownGoods(int townId);
    void RemoveMatchUp(int townId);

    // ---- Instances, battle fields, and what the last battle has changed (world_map_news.cpp)

    void ShowInstance(bool willFocusTown);
    void ShowInstanceResult(bool willFocusTown, bool waitWorldMapUIActive);
    void ShowBattleField();
    void ClickBattleField(const engine::Object& marker, int battleFieldId, bool isShowPanel);
    engine::Object* instances() const { return m_Instances; }
    engine::Object* towns() const { return m_Towns; }
    // The camera has been led to a place since the map was last ready, so news don't lead it elsewhere.
    bool isMovingCameraByClickTown = false;

    void OnCreated() override;
    void OnEnabled() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    static bool IsReturn();
    engine::Routine DoPostProcess();
    engine::Routine GetWorldMapInfo();
    static int WonTown();
    static int TownOfLastBattle();
    void WorldMapStandBy();
    void ToggleWorldMapUI(bool isWorldMapStep);
    void UpdateWorldMapElementByZoomStep();
    void ZoomStepChanged(int) { UpdateWorldMapElementByZoomStep(); }
    void UpdateRegionButtons(bool turnOn, bool forcing, bool mayShow, bool opensAreaInfo);
    void PlaceCamera();
    void ScaleMarkers(float scale);
    void RefreshTown();

    void AllocateOpenRegionBtns();
    void UpdateOpenRegionBtn();
    void UpdateOpenRegionBtnColor();
    void SetOpenRegionBtn(int cloudId);
    engine::Routine OpenRegion(int cloudId);
    void OpenCloudSmooth(int cloudId);
    void ShowAttackMark(engine::Object& townObj, bool isShown);

    void BlinkTown();
    void LeadCameraTo(engine::Vec2 place, int zoomStep);
    engine::Routine HarvestTown(int townId);

    void AllocateBattleField();
    engine::Routine CheckInstances(bool willFocusTown);
    engine::Routine UpdateInstances(bool willFocusTown, bool waitWorldMapUIActive);
    engine::Routine RefreshBattleFields();
    engine::Routine ShowBattleResult(int townId, int instId);
    engine::Routine ShowSiegeWinEffect(int townId);
    void ShowTownLostEffect();

    static inline engine::Ref<WorldMapController> ms_instance;
    static inline OfPlayer<bool> ms_autoShowHistory;  // the history of attacks has opened in this run
    static inline OfPlayer<bool> ms_wasLeftOnMap;  // the scene was last left from the map, not from the hall

    // Objects of the scene; clouds and the buttons on them are named by the cloud's id.
    engine::Ref<engine::Object> m_Towns, m_Instances, m_battleFields, m_Clouds, m_OpenRegionBtns,
        m_WorldMapEnvironments;
    engine::Ref<OccupiedReteUI> m_OccupyInfo;
    engine::Ref<ZorvikLobby::Controller> m_lobby;

    std::unordered_map<int, engine::Ref<engine::Object>> m_id2TownObj;
    engine::Ref<engine::Object> m_FocusedTownObj;  // the blinking town
    int m_focusedCloudId = 0;                      // the cloud that the player is asked to open
    WorldMapStep m_step = WorldMapStep::Lobby;
    bool m_didShowConcqueredEffect = false;
    bool m_isTacticMapMode = false;
    std::pair<float, int> m_scaled;  // the scale of the markers, and how many have it
};
