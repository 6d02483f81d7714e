// Leads to a scenario in the chart of its storybook. A story that can't be read in the player's language is
// refused with a message.
#pragma once

#include "core/enums/missions.h"

namespace Util {

void GoToScenario(int scenarioId, EnumData::ScenarioModeLevel modeLevel);

}  // namespace Util
