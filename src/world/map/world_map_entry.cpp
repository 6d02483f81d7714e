// What happens when the world map is seen again, until it takes its first step.
#include "core/back_button.h"
#include "core/loaded_scene_check_util.h"
#include "core/tutorial_util.h"
#include "world/lobby/zorvik_lobby.h"
#include "world/map/world_map_controller.h"
#include "world/menu/panel_world_map_main.h"

engine::Routine WorldMapController::DoPostProcess() {
    NOT_BUILT("what greets the player on the world map");
    const std::string& last = LoadedSceneCheckUtil::lastLoadedScene;
    const bool isReturn = last == "Town" || last == "Recon" ||
                          (last == "BattleMap" && TutorialUtil::DidCompleteTutorialBattle());
    const bool hasLobby = m_lobby != nullptr;
    SetWorldMapStep(hasLobby && (ZorvikLobby::Controller::forcedLobby || !isReturn)
                        ? WorldMapStep::Lobby
                        : WorldMapStep::GetWorldMapInfo);
    if (BackButtonManager* const back = BackButtonManager::instance()) back->useEndingBanner = true;
    co_await engine::Until(PanelWorldMapMain::GetActive);
    TutorialUtil::RunTutorialCheckingScript(TutorialUtil::TutorialType::WorldMap);
}
