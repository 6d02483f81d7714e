// The steps between the logo and the world map. A step ends by naming the next one, which must be among the
// followers in its row. DoLogic is a nested call: the next step runs up to its first wait before the step
// that called it goes on.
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

}  // namespace GameFlow

class GameFlowController : public Singleton<GameFlowController> {
public:
    // Runs a step. If the same step is still waiting since an earlier call, that run is dropped.
    void DoLogic(GameFlow::NodeType nodeType);
    GameFlow::NodeType lastGameFlow = GameFlow::NodeType::GFApplicationQuit;  // the step that began last

    // Facts about the player from the reply to the login.
    bool userCreated = false;
    bool minorAgreed = false;

    void OnCreated() override;

private:
    void OnSceneLoaded(const std::string& scene);

    std::map<GameFlow::NodeType, engine::RoutineHandle> m_steps;
};
