// The heroes whom the player must have for a story's stage: those who join there, or whom the story is about.
#pragma once

#include <string>
#include <vector>

namespace NeedUnitCondChecker {

using Units = std::vector<int>;  // Units ids, each once

Units GetNeedUnitIdsFromScenario(int scenarioId);
Units GetNeedUnitIdsFromStorybook(int storybookId);
Units GetNeedUnitIdsFromBattlemap(int battleMapId);

Units GetMissingUnitIds(Units needed);
inline bool CheckScenarioNeedUnitCondition(int scenarioId) {
    return GetMissingUnitIds(GetNeedUnitIdsFromScenario(scenarioId)).empty();
}
std::string GetNames(const Units& unitIds);  // in the player's language

}  // namespace NeedUnitCondChecker
