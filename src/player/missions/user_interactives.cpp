/*
 * Answers questions about the player's progress in storybooks, where each record belongs to one
 * storybook in one mode. The lookups go through GetInteractive and cope with a missing record. For
 * ambition, the saved flags of a record are handed to StoryGauge, which does the counting, while
 * UserScenarios tells which scenarios are open.
 */
#include "player/missions/user_interactives.h"

#include "data/story_gauge.h"
#include "data/tables/story.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserInteractives)

using EnumData::ScenarioModeLevel;

// Both parts of the key must match, since the same storybook has separate progress in each mode.
const UserInteractives::Pointer& UserInteractives::GetInteractive(int storybookId,
                                                                  ScenarioModeLevel scenarioModeLevel) const {
    return First([&](const UserInteractive& interactive) {
        return interactive.storybookId == storybookId && interactive.modeLevel == scenarioModeLevel;
    });
}
int UserInteractives::GetCurScenarioId(int storybookId, ScenarioModeLevel scenarioModeLevel) const {
    const Pointer& interactive = GetInteractive(storybookId, scenarioModeLevel);
    // 0 stands for a storybook without a record in this mode.
    return interactive ? interactive->curScenarioId : 0;
}
// nullopt means that there is no record or that the flag isn't in it, so callers can tell this
// from a saved 0.
std::optional<int> UserInteractives::GetInteractiveSaveflag(int storybookId,
                                                            ScenarioModeLevel scenarioModeLevel,
                                                            int saveFlagId) const {
    const Pointer& interactive = GetInteractive(storybookId, scenarioModeLevel);
    const int* const value = interactive ? interactive->saveFlags.Find(saveFlagId) : nullptr;
    return value ? std::optional(*value) : std::nullopt;
}
// Goes from the scenario to its storybook's record and looks there for a flag that belongs to this
// scenario. The flag only has to be present; its value doesn't matter, so a saved 0 counts as
// used.
bool UserInteractives::IsUsedSaveFlag(int scenarioId, ScenarioModeLevel scenarioModeLevel) const {
    const Scenario* const scenario = Rows<Scenario>()[scenarioId];
    const Pointer& interactive = GetInteractive(scenario ? scenario->StorybookId : 0, scenarioModeLevel);
    return interactive && std::ranges::any_of(Rows<SaveFlag>(), [&](const SaveFlag& row) {
               return row.scenarioFlag != 0 && row.useScenarioId == scenarioId &&
                      interactive->saveFlags.ContainsKey(row.id);
           });
}

// Copies the saved flags into the form that the gauge takes. Without a record the list stays empty
// and the gauge still calculates. The callback ties the path through the scenarios to the given
// mode, so the same storybook can give different results in two modes.
int UserInteractives::GetAmbition(int scenarioId, bool include, int storybookId, int scenarioFlagId,
                                  ScenarioModeLevel scenarioModeLevel) const {
    std::vector<SavedFlag> records;
    if (const Pointer& interactive = GetInteractive(storybookId, scenarioModeLevel))
        for (const auto& [id, value] : interactive->saveFlags) records.push_back({id, value});
    const StoryGauge gauge{storybookId, scenarioFlagId};
    return gauge.CalculateAmbitions(gauge.GetSaveFlagsUntilScenario(
        scenarioId, include, records,
        [&](int scenario) { return Mine().scenarios->IsAvailableRoot(scenario, scenarioModeLevel); }));
}
int UserInteractives::GetCurrentAmbition(int storybookId, int scenarioFlagId,
                                         ScenarioModeLevel scenarioModeLevel) const {
    // Passes true for include, so the current scenario's own flags are asked for too.
    return GetAmbition(StoryGauge{storybookId}.GetCurrentScenarioId(), true, storybookId, scenarioFlagId,
                       scenarioModeLevel);
}
