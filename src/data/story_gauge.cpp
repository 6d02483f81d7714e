/*
 * Works out a gauge from the player's decisions. GetSaveFlagsUntilScenario picks the records that
 * count up to a scenario, and CalculateAmbitions adds what their values change to a start value.
 * GetCurrentScenarioId finds the scenario that serves as the limit.
 */
#include "data/story_gauge.h"

#include "core/client_const.h"
#include "data/tables/story.h"

namespace {

// How far each value of a flag moves the gauge.
std::array<int, 4> ChangesOf(const SaveFlag& flag) {
    return {flag.value0_Ambition, flag.value1_Ambition, flag.value2_Ambition, flag.value3_Ambition};
}

}  // namespace

bool StoryGauge::CanBeMovedBy(int saveFlagId) {
    const SaveFlag* const flag = Rows<SaveFlag>()[saveFlagId];
    return flag && ChangesOf(*flag) != std::array<int, 4>();
}

std::vector<SavedFlag> StoryGauge::GetSaveFlagsUntilScenario(
    int scenarioId, bool include, std::span<const SavedFlag> records,
    const std::function<bool(int)>& isReachable) const {
    std::vector<SavedFlag> result;
    const Scenario* const target = Rows<Scenario>()[scenarioId];
    if (!target) return result;
    for (const SavedFlag& record : records) {
        const SaveFlag* const flag = Rows<SaveFlag>()[record.id];
        const Scenario* const scenario = flag ? Rows<Scenario>()[flag->useScenarioId] : nullptr;
        if (!scenario || scenario->StorybookId != storybookId || !isReachable(scenario->id)) continue;
        if (ChangesOf(*flag) == std::array<int, 4>()) continue;
        if (scenarioFlagId > 0 && flag->scenarioFlag != scenarioFlagId) continue;
        // Records that were skipped above can't end the walk. For a target in row 5, records of
        // rows 3, 5, 6, 4 give 3 and 5 with `include`, only 3 without.
        if (scenario->chartRow > target->chartRow || (scenario->chartRow == target->chartRow && !include))
            break;
        result.push_back(record);
    }
    return result;
}

int StoryGauge::CalculateAmbitions(std::span<const SavedFlag> flags) const {
    const ScenarioFlag* const gauge = Rows<ScenarioFlag>()[scenarioFlagId];
    int sum = gauge ? gauge->startGuage : ClientConst::AMBITION_DEFAULT;
    // Unknown flags and values outside the four entries of the array add nothing.
    for (const auto& [id, value] : flags)
        if (const SaveFlag* flag = Rows<SaveFlag>()[id]; flag && value >= 0 && value <= 3)
            sum += ChangesOf(*flag)[value];
    return sum;
}

int StoryGauge::GetCurrentScenarioId() const {
    int chartRow = 0;
    for (const Scenario& scenario : Rows<Scenario>()) {
        if (scenario.StorybookId != storybookId) continue;
        // Rows 1, 2, 2, 1 give the fourth scenario, since an equal row is no step back.
        if (scenario.chartRow < chartRow) return scenario.id;
        chartRow = scenario.chartRow;
    }
    return 0;
}
