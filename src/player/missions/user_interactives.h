// Storybooks whose story follows the player's decisions. There is a record of the decisions, and of the
// player's place in the chart, for each storybook and mode.
#pragma once

#include "core/enums/missions.h"
#include "player/records.h"

struct SavedFlag;

struct UserInteractive {
    std::uint64_t srl = 0, userId = 0;
    int storybookId = 0;
    EnumData::ScenarioModeLevel modeLevel = EnumData::ScenarioModeLevel::Normal;
    Dictionary<int, int> saveFlags;  // the player's decisions: SaveFlags id to value
    int curScenarioId = 0;           // 0: the player hasn't started

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("user_id", userId);
        json.Read("storybook_id", storybookId);
        json.Read("mode_level", modeLevel);
        json.Read("cur_scenario_id", curScenarioId);
        if (!json.Find("info")) return;
        saveFlags.Clear();
        for (const JsonObject flag : json.Array("info")) saveFlags[flag.Get("id", 0)] = flag.Get("value", 0);
    }
};

class UserInteractives : public Records<UserInteractive> {
public:
    using ScenarioModeLevel = EnumData::ScenarioModeLevel;

    UserInteractives() : Records("interactives") {}

    const Pointer& GetInteractive(int storybookId, ScenarioModeLevel scenarioModeLevel) const;
    int GetCurScenarioId(int storybookId, ScenarioModeLevel scenarioModeLevel) const;
    // The value of a decision; none when the player hasn't decided yet.
    std::optional<int> GetInteractiveSaveflag(int storybookId, ScenarioModeLevel scenarioModeLevel,
                                              int saveFlagId) const;
    int GetInteractiveSaveflagValue(int storybookId, ScenarioModeLevel scenarioModeLevel,
                                    int saveFlagId) const {
        return GetInteractiveSaveflag(storybookId, scenarioModeLevel, saveFlagId).value_or(0);
    }
    // Whether the player has made a decision in this scenario that moves a gauge.
    bool IsUsedSaveFlag(int scenarioId, ScenarioModeLevel scenarioModeLevel) const;

    // Values of the storybook's gauges; for the parameters see UserSaveFlags.
    int GetAmbition(int scenarioId, bool include, int storybookId, int scenarioFlagId,
                    ScenarioModeLevel scenarioModeLevel) const;
    int GetCurrentAmbition(int storybookId, int scenarioFlagId, ScenarioModeLevel scenarioModeLevel) const;
};
