// What happens between the logo and the world map. A step ends by naming the next, which must be one of those
// that its row allows. That is a nested call: what follows runs up to its first wait before the step itself
// goes on.
//
//     GameFlowController::instance().DoLogic(GameFlow::NodeType::GFShowCI);
#pragma once

#include <map>

#include "core/enum.h"
#include "core/singleton.h"

namespace GameFlow {

ENUM(NodeType, NONE, GFShowCI, GFShowLoginUI, GFOnLogin, GFShowTerm, GFTermAgreed, GFCheckIsMinor,
     GFSelectClientSizeVer, GFCheckNetworkState, GFShowNetworkError, GFSetNationName, GFCheckBillingPurchases,
     GFCheckTutorial, GFTutorialRun, GFShowMovie, GFCheckNeed2StartFirstBattle, GFStartFirstBattle,
     GFProcessBackgroundPatch, GFCheckPatchNeeds, GFSuggestWIFIConnection, GFProcessPatch,
     GFCheckRaidAwakenInfoApplied, GFCheckSavedGameExist, GFConfirmLoadGame, GFShowSaveExpired,
     GFReadyToShowNotice, GFShowNotice, GFConfirmContinueMultiplay, GFCheckWorldbossInfoApplied,
     GFApplicationQuit)
ENUM(LastGameMode, None, Scenario, Strategy)

}  // namespace GameFlow

class GameFlowController : public Singleton<GameFlowController> {
public:
    // Runs a step. What it still waits for since an earlier time is dropped.
    void DoLogic(GameFlow::NodeType nodeType);
    GameFlow::NodeType lastGameFlow = GameFlow::NodeType::GFApplicationQuit;  // the step that began last

    // What the reply to the login has told.
    bool userCreated = false;
    bool minorAgreed = false;

    // What the player did last, also before the client was started.
    static GameFlow::LastGameMode lastGameMode();
    static void SetLastGameMode(GameFlow::LastGameMode mode);

    void OnCreated() override;

private:
    void OnSceneLoaded(const std::string& scene);

    std::map<GameFlow::NodeType, engine::RoutineHandle> m_steps;
};
