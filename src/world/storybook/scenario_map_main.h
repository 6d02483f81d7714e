// The scene of a story between its battles: people talk before a picture, and then the player picks the
// fighters. The event script runs the scene.
#pragma once

#include "engine/drawing/sprite_renderer.h"
#include "engine/objects/routine.h"
#include "world/town/town_map.h"

class ScenarioMapMain : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    static ScenarioMapMain* instance() { return ms_instance; }  // null in other scenes

    // Shows the titles, the buttons and the goods; they are hidden while people talk.
    static void ShowDefaultUI(bool isOn);

    // The background picture is a town's (`isOuterMap`, a Towns id), or another one (an EventMaps id).
    void SetEventMapTexture(int mapId, bool isOuterMap);
    void ClearEventMapTexture();
    // Loads the blocked tiles and the objects of a background (EventMaps id).
    void LoadIsometricWorld(int eventMapId);

    void OnCreated() override;
    void OnStarted() override { StartRoutine(InitScenarioMap()); }
    void OnLateUpdate() override;

private:
    engine::Routine InitScenarioMap();
    void OnEventStarted() { ShowDefaultUI(false); }
    void OnEventEnded();

    static inline engine::Ref<ScenarioMapMain> ms_instance;
    engine::Ref<engine::SpriteRenderer> m_picture;
    engine::Ref<TownMap> m_townMap;
    engine::Ref<engine::Object> m_envObjects;
};
