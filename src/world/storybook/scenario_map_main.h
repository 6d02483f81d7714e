// The scene of the story between its battles: people talk before a picture, and then the player picks who
// fights. The event script leads it.
#pragma once

#include "engine/drawing/sprite_renderer.h"
#include "engine/objects/routine.h"
#include "world/town/town_map.h"

class ScenarioMapMain : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    static ScenarioMapMain* instance() { return ms_instance; }  // none in other scenes

    // The titles, the buttons and the goods, which make room while people talk.
    static void ShowDefaultUI(bool isOn);

    // The picture behind all: that of a town (Towns id), or another one (EventMaps id).
    void SetEventMapTexture(int mapId, bool isOuterMap);
    void ClearEventMapTexture();
    // The tiles on which people of the story walk, and what stands among them; an EventMaps id.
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
