#include "world/storybook/scenario_map_main.h"

#include "battle/field/map_files.h"
#include "core/coordinate_system.h"
#include "core/format.h"
#include "core/prefabs_lib.h"
#include "core/resource_manager.h"
#include "core/running_script.h"
#include "core/scene_data_pipe.h"
#include "core/sprites_lib.h"
#include "core/zorvik_load_indicator.h"
#include "data/permanent_data.h"
#include "data/tables/battle_maps.h"
#include "data/tables/towns.h"
#include "engine/application.h"
#include "engine/preferences.h"
#include "engine/widgets/widget.h"
#include "player/user_scenarios.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "social/missions/label_missions.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/top_goods_info.h"
#include "world/storybook/scenario_lobby.h"

COMPONENT(ScenarioMapMain)

void ScenarioMapMain::ShowDefaultUI(bool isOn) {
    ScenarioTitle::Toggle(isOn);
    ScenarioButtons::Toggle(isOn);
    LabelMissionsScenarioMenu::Toggle(isOn && SceneDataPipe::instance().battleMode() !=
                                                  EnumData::BattleMode::Relation);
    isOn ? TopGoodsInfo::Show() : TopGoodsInfo::Hide();
}

engine::Routine ScenarioMapMain::InitScenarioMap() {
    co_await engine::NextFrame();
    ShowDefaultUI(false);
    EventScenario& script = EventScenario::instance();
    script.OnEventLoopStarted.Add({this, &ScenarioMapMain::OnEventStarted});
    script.OnEventLoopEnded.Add({this, &ScenarioMapMain::OnEventEnded});

    SceneDataPipe& battle = SceneDataPipe::instance();
    int battleMapId = 0;
    std::string scriptName, placeName;
    battle.GetScriptData(battleMapId, scriptName, placeName);
    battle.battlemapID = battleMapId;
    if (battle.scenarioId > 0)
        engine::Application::instance().preferences().SetInt(Util::GetLastPlayScenarioSaveKey(),
                                                             battle.scenarioId);
    const BattleMap* const map = PermanentData::instance().battleMaps[battleMapId];
    if (map) ScenarioTitle::SetMainTitle(map->mapTitle);
    ScenarioTitle::SetSubTitle(placeName);

    battle.ClearInfo(false);
    EventScenes ofBattle;
    if (map && XmlImporter::Import(map->eventScript, ofBattle)) {
        EventScenario::ExtractForcedAndBannedUnit(ofBattle);
        EventScenario::ExtractSpawInfo(ofBattle, 0);
    }
    if (!scriptName.empty() && XmlImporter::Import(scriptName)) {
        EventScenario::ExtractForcedAndBannedUnit(script.scenes());
        script.Run();
        co_return;
    }
    constexpr int field = 4100015;
    SetEventMapTexture(field, false);
    ShowDefaultUI(true);
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
}

void ScenarioMapMain::OnEventEnded() {
    const bool isLeaving = ZorvikLoadIndicator::instance().isLoading() && runningScript.nextSceneName != "";
    ShowDefaultUI(!isLeaving && runningScript.isMenuOn);
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
}

// ---- The picture

void ScenarioMapMain::SetEventMapTexture(int mapId, bool isOuterMap) {
    ClearEventMapTexture();
    if (isOuterMap) {
        const Town* const town = PermanentData::instance().towns[mapId];
        m_townMap = Util::InstantiateOn(
            PrefabsLib::GetPrefab("Prefabs/Town/TownSample_0" +
                                  std::to_string(std::clamp(town ? town->grade : 1, 1, 3))),
            &object(), {.targetName = "EventTownMap"});
        if (m_townMap) return;
    }
    const EventMap* const map = PermanentData::instance().eventMaps[mapId];
    engine::Object* const picture = object().Find("Picture");
    if (!picture) return;
    Util::SetUITexture(picture, isOuterMap ? SpritesLib::GetTownBGImage(mapId)
                                           : SpritesLib::GetTexture(SpritesLib::GetEventMapPath(mapId)));
    picture->SetLocalScale({map && map->isFlip > 0 ? -1.0f : 1.0f, 1});
    picture->SetActive(true);
}

void ScenarioMapMain::LoadIsometricWorld(int eventMapId) {
    const auto text =
        ResourceManager::instance().LoadResource<std::string>(Format("Map/EventMap_{0}.xml", eventMapId));
    if (!text) return;
    const EventMapFile file = ReadEventMap(*text);
    const auto& grid = CoordinateSystem::eventmap;
    GeoMan::instance().SetEventMap({grid.m_mapMaxAreaX, grid.m_mapMaxAreaY});
    GeoMan::instance().SetEventNonMovableTiles(file.cannotMovableTiles);
    engine::Stage& stage = engine::Stage::Current();
    m_envObjects = stage.Create("EventMapEnvObjs");
    for (const auto& [name, position] : file.mapEnvs)
        if (engine::Object* const object = Util::InstantiateOn(
                name.empty() ? nullptr : PrefabsLib::GetEventMapEnvObjPrefab(name), m_envObjects))
            object->SetPosition(position);
}

void ScenarioMapMain::ClearEventMapTexture() {
    if (m_townMap) m_townMap->Destroy();
    if (m_envObjects) m_envObjects->Destroy();
    if (GeoMan::hasInstance()) GeoMan::instance().SetEventNonMovableTiles({});
    Util::SetObjectVisible(object().Find("Picture"), false);
}
