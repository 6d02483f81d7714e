#pragma once

#include "battle/units/unit_data.h"
#include "script/event_scenario.h"

// Other commands are through with the unit, or it has gone.
inline engine::Routine UntilFree(engine::Ref<const UnitData> unit) {
    while (unit && EventScenario::instance().GetOngoingCmd(*unit)) co_await engine::NextFrame();
}

// Somebody who comes while the computer plays that side has acted already.
void EnterTurn(UnitData& unit);

// Nobody reads what is said: the player hurries, or the game plays one battle after the other.
bool IsUnheard();
