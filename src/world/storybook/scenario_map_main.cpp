/*
 * Runs the scene of a story: it prepares the battle's data, starts the event script and shows the
 * background. OnStarted launches InitScenarioMap, which either runs the script or, without one,
 * shows the menu over a default picture. While events run, OnEventStarted hides the menu, and
 * OnEventEnded decides whether it comes back. The place, the next scene and the menu's state come
 * from the shared runningScript. LoadIsometricWorld has to follow SetEventMapTexture, which clears
 * the blocked tiles and objects of the background before it.
 */
#include "world/storybook/scenario_map_main.h"

#include "battle/field/map_files.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/resource_manager.h"
#include "core/texts/format.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/battle_maps.h"
#include "data/tables/towns.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/drawing/camera.h"
#include "engine/widgets/panel.h"
#include "player/missions/user_scenarios.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "social/missions/label_missions.h"
#include "ui/construction.h"
#include "ui/widgets/goods/top_goods_info.h"
#include "world/storybook/scenario_lobby.h"

COMPONENT(ScenarioMapMain)

void ScenarioMapMain::Describe(engine::ComponentClass& type) {
    type.Field("picture", &ScenarioMapMain::m_picture);
}

void ScenarioMapMain::OnCreated() {
    ms_instance = this;
    const auto& grid = CoordinateSystem::eventmap;
    GeoMan::instance().SetEventMap({grid.m_mapMaxAreaX, grid.m_mapMaxAreaY});
}

void ScenarioMapMain::ShowDefaultUI(bool isOn) {
    ScenarioTitle::SetSubTitle(runningScript.place);
    ScenarioTitle::Toggle(isOn);
    ScenarioButtons::Toggle(isOn);
    LabelMissionsScenarioMenu::Toggle(isOn && !TheBattle().isRelationMode());
    isOn ? TopGoodsInfo::Show() : TopGoodsInfo::Hide();
}

engine::Routine ScenarioMapMain::InitScenarioMap() {
    // The wait of a frame gives the scene's other components time to start, since the title and
    // the buttons are looked up by name.
    co_await engine::NextFrame();
    ShowDefaultUI(false);
    EventScenario& script = EventScenario::instance();
    // The handlers are added before Run, so the first start of the loop isn't missed.
    script.OnEventLoopStarted.Add({this, &ScenarioMapMain::OnEventStarted});
    script.OnEventLoopEnded.Add({this, &ScenarioMapMain::OnEventEnded});

    SceneDataPipe& battle = TheBattle();
    int battleMapId = 0;
    std::string scriptName;
    battle.GetScriptData(battleMapId, scriptName, runningScript.place);
    battle.battlemapID = battleMapId;
    if (battle.scenarioId > 0) engine::Stored().SetInt(Util::GetLastPlayScenarioSaveKey(), battle.scenarioId);
    const BattleMap* const map = Rows<BattleMap>()[battleMapId];
    if (map) ScenarioTitle::SetMainTitle(map->mapTitle);

    battle.ClearInfo(false);
    EventScenes ofBattle;
    // The battle map's script is only searched for its units here; the script that runs in this
    // scene is the one imported below.
    if (map && XmlImporter::Import(map->eventScript, ofBattle)) {
        EventScenario::ExtractForcedAndBannedUnit(ofBattle);
        EventScenario::ExtractSpawInfo(ofBattle, 0);
    }
    // This import leaves its scenes in EventScenario, where Run finds them. The branch doesn't
    // take down the loading screen; OnEventEnded does that when the loop ends.
    if (!scriptName.empty() && XmlImporter::Import(scriptName)) {
        EventScenario::ExtractForcedAndBannedUnit(script.scenes());
        script.Run();
        co_return;
    }
    // With no script to play, no event would bring up the menu or remove the loading screen, so
    // both are done here.
    constexpr int field = 4100015;
    SetEventMapTexture(field, false);
    ShowDefaultUI(true);
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
}

void ScenarioMapMain::OnEventEnded() {
    const bool isLeaving = ZorvikLoadIndicator::instance().isLoading() && runningScript.nextSceneName != "";
    // A main script that has stopped without being over is waiting for the player, so the menu
    // must be shown. It stays hidden if another scene is already loading.
    const bool isPaused = !runningScript.isRunningMain && !EventScenario::instance().isMainOver;
    ShowDefaultUI(!isLeaving && (isPaused || runningScript.isMenuOn));
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
}

// ---- The background

static constexpr engine::Vec2 pictureSize{12.8f, 7.2f};

void ScenarioMapMain::SetEventMapTexture(int mapId, bool isOuterMap) {
    // The old background goes first, so a town's map and a picture are never shown together. An
    // outer map without a Towns row is looked up among the EventMaps instead.
    ClearEventMapTexture();
    const Town* const town = isOuterMap ? Rows<Town>()[mapId] : nullptr;
    if (town) {
        // There are prefabs for sizes 1 to 3 only: grade 5 gives TownSample_03, and grade 0 gives
        // TownSample_01.
        const int size = std::clamp(town->grade, 1, 3);
        m_townMap = Util::InstantiateOn<TownMap>(
            PrefabsLib::GetPrefab("Prefabs/Town/TownSample_0" + std::to_string(size)), nullptr,
            {.targetName = "EventTownMap"});
        if (!m_townMap) return;
        // the map is drawn behind people
        m_townMap->object().Add<engine::Panel>()->SetSortingLayer("BackgroundMap");
        m_townMap->InitTownMap(mapId);
        return;
    }
    const EventMap* const map = Rows<EventMap>()[mapId];
    if (!m_picture || !map) return;
    m_picture->SetSprite(SpritesLib::GetEventMapImage(mapId));
    m_picture->flipX = map->isFlip > 0;
    m_picture->object().SetActive(true);
}

// The background picture fills screens of every shape. People walk only in its middle, which is always
// visible.
void ScenarioMapMain::OnLateUpdate() {
    const engine::Camera* const camera = engine::Camera::Main();
    if (!m_picture || !camera) return;
    const engine::Rect view = camera->View();
    // The larger ratio makes the picture cover the view in both directions. A view of 16 by 7.2
    // gives 1.25 and 1, so the picture becomes 16 by 9 and 0.9 is cut off above and below. Doing
    // this every frame follows changes of the view.
    m_picture->stretchedSize =
        pictureSize * std::max(view.width / pictureSize.x, view.height / pictureSize.y);
}

void ScenarioMapMain::LoadIsometricWorld(int eventMapId) {
    const auto text =
        ResourceManager::instance().LoadResource<std::string>(Format("Map/EventMap_{0}.xml", eventMapId));
    if (!text) return;
    const EventMapFile file = ReadEventMap(*text);
    GeoMan::instance().SetEventNonMovableTiles(file.cannotMovableTiles);
    // All objects share one parent, so ClearEventMapTexture can remove them by destroying it.
    m_envObjects = engine::Stage::Current().Create("EventMapEnvObjs");
    for (const auto& [name, position] : file.mapEnvs)
        if (engine::Object* const object = Util::InstantiateOn(
                name.empty() ? nullptr : PrefabsLib::GetEventMapEnvObjPrefab(name), m_envObjects))
            object->SetPosition(position);
}

void ScenarioMapMain::ClearEventMapTexture() {
    if (m_townMap) m_townMap->object().Destroy();
    if (m_envObjects) m_envObjects->Destroy();
    GeoMan::instance().SetEventNonMovableTiles({});
    // The picture is only hidden, because SetEventMapTexture uses the same one again.
    if (m_picture) m_picture->object().SetActive(false);
}
