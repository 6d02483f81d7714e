// Sets a battle's scene up: its map, its weather, its units, and in the end the turn flow.
#pragma once

#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class MapBorder;

class BattleMapController : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    static BattleMapController* instance() { return ms_instance; }  // none outside of battles

    // Shows the field alone, with whatever stands on it. Battles do this by themselves; the scene "Recon", in
    // which players look at a map before a battle, asks for it. False without a map's file: the field is
    // empty.
    bool ShowMap(int mapId);
    void StartBattle();  // called when the script's opening has run
    void OnBackButton();
    // Asks whether a damaged save may be sent to the developers, then restarts the client.
    static engine::Routine TellBrokenSave();

    engine::Ref<MapBorder> mapBorder;
    engine::Ref<engine::Object> picture;  // of the ground
    engine::Ref<engine::Object> world;    // holds what is shown on the map, once that is loaded

    void OnEnabled() override;
    void OnDisabled() override;
    void OnStarted() override;
    void OnDestroyed() override;
    void OnApplicationPause(bool paused) override;

private:
    engine::Routine Begin();
    engine::Routine Load();
    engine::RoutineOf<bool> Prepare();  // false when the player has to be told why there is no battle
    engine::Routine TellFailure();
    engine::Routine HandOver();
    void SetBattleMapTexture(int mapId);

    static inline engine::Ref<BattleMapController> ms_instance;
};
