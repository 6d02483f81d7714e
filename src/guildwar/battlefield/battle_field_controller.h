// Leads the scene of a guild war: the land and all that moves on it, the player's orders, and the news.
// Panels read here what they show, and pass on what the player orders:
//
//     if (auto* const field = GuildWarBattleFieldController::Field())
//         field->onSelectionChanged.Add({this, &Panel::Refresh});
#pragma once

#include <map>

#include "engine/objects/routine.h"
#include "guildwar/battlefield/battle_field_manager.h"

class GuildWarBattleFieldTileMap;

class GuildWarBattleFieldController : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    // None outside of the guild war's scene.
    static GuildWarBattleFieldController* instance() { return ms_instance; }
    // The state of selections, targets and orders; none without a world.
    static GuildWar::GuildWarBattleFieldManager* Field();

    // ---- Orders from panels

    // Carries out what corps can do besides their functions. The player is asked before a corps is dismissed,
    // and which weapon a corps shall have.
    void StartCorpsCustomFunction(GuildWar::ECorpsCustomActionType type, int key = 0);
    // Lets the player choose where a new corps stands. The camera shows the first place for it; each call of
    // ShowNextCreatePosition shows the next.
    void ShowCreateCorpsPosition(const GuildWar::GuildWarBattleFieldManager::NewCorps& corps);
    void ShowNextCreatePosition();
    // Waits until an order of GuildWar::Manager is answered, and tells whether it was carried out. If it
    // wasn't, the player has read why.
    engine::RoutineOf<bool> Await(int requestIndex);

    void MoveCamera(GuildWar::TileKey tile);
    // `place` is on the minimap, whose sides lie at -1 and 1.
    void OnMinimapClicked(engine::Vec2 place);
    void OnMinimapDragging(engine::Vec2 place);
    void GoToWorldMap();

    // ---- Data for panels

    GuildWarBattleFieldTileMap& tileMap() const { return *m_tileMap; }
    // A member of the player's guild has set a ping.
    engine::Event<const GuildWarPing&, GuildWar::TileKey> onPing;
    bool CorpsToggleValue = true;  // whether names are shown over corps and buildings

    void OnCreated() override { ms_instance = this; }
    void OnStarted() override;
    void OnLateUpdate() override;
    void OnDestroyed() override;

private:
    void OnClickBack() { StartRoutine(Leave()); }
    engine::Routine Leave();
    void OnCorpsDetailToggleChange();
    void MoveCameraInitPos();
    void UpdateWorldStatus();
    void OnResponse(int requestIndex, const std::string& refusal);
    void OnShutOut(const std::string& why);
    void OnDirectionPing(const GuildWar::DirectionPing& ping);

    engine::Routine Dismiss();
    engine::Routine MountSiegeWeapon();
    engine::Routine DismountSiegeWeapon();

    static inline engine::Ref<GuildWarBattleFieldController> ms_instance;
    engine::Ref<GuildWarBattleFieldTileMap> m_tileMap;
    std::unique_ptr<GuildWar::GuildWarBattleFieldManager> m_field;
    std::vector<GuildWar::TileKey> m_createPlaces;  // the place that the camera shows stands last
    std::map<int, std::optional<bool>> m_answers;   // orders that a routine waits for
    bool m_popupFinished = false;                   // the player has been told that the war is over
};
