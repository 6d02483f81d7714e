#include "core/battle/running_battle.h"

#include "core/battle/random_generater.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/zorvik_load_indicator.h"

using Zorvik::UnitSide;

// A match draws from the list of its record, which has come already. Without a loading screen the old battle
// map still stands, and resets these values when it goes.
static const bool endsWithTheScene = Steps<SceneStep>::Fill(SceneStep::forgetBattle, [] {
    const bool isMatch = TheBattle().isMultiplayMode() && ZorvikLoadIndicator::ActiveSceneName == "BattleMap";
    if (isMatch || LoadedSceneCheckUtil::isBattleMap()) return;
    runningBattle = {};
    RandomGenerater::ClearList();
});

bool RunningBattle::isEntrust() const { return entrustTurn || entrustBattle || TheBattle().isArenaMode(); }

bool RunningBattle::isUserMode() const {
    const bool isOwnTurn = currentTurnOwner == UnitSide::OWN;
    if (!isAllControlMode && !isOwnTurn) return false;
    return !isEntrust() || (!isOwnTurn && TheBattle().isMultiplayMode());
}

bool RunningBattle::fastforward() const {
    const SceneDataPipe& battle = TheBattle();
    if (battle.isMultiplayMode()) return runningMatch.isContinuedBattle;
    return isFastforwardOn && !isUserMode() && !(battle.isArenaMode() && currentTurn < 0);
}
