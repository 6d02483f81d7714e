// The gauges of a storybook, which the player's decisions move: the ambition, which decides between routes,
// and how much a hero likes the player.
#pragma once

#include <functional>
#include <span>
#include <vector>

// A decision as the player's records hold it.
struct SavedFlag {
    int id;  // SaveFlags id
    int value;
};

struct StoryGauge {
    static bool CanBeMovedBy(int saveFlagId);  // whether any value of the flag moves any gauge

    int storybookId;
    int scenarioFlagId = 0;  // ScenarioFlags id; 0: the ambition

    // The decisions that count up to a scenario's row of the chart, those of this row only with `include`.
    // They are taken in the order of the records, up to the first of a later row. `isReachable` tells whether
    // the player can reach a scenario.
    std::vector<SavedFlag> GetSaveFlagsUntilScenario(int scenarioId, bool include,
                                                     std::span<const SavedFlag> records,
                                                     const std::function<bool(int)>& isReachable) const;
    int CalculateAmbitions(std::span<const SavedFlag> flags) const;
    // The scenario up to which decisions count for the gauge as it stands now: where the game data's list of
    // the chart first turns back to a row further up. 0: no decision counts.
    int GetCurrentScenarioId() const;
};
