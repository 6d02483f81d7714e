#include "core/battle/running_battle.h"

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"

using Zorvik::UnitSide;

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
