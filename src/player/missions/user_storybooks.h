// The storybooks that a player owns, and the player's progress in each.
#pragma once

#include "core/enums/missions.h"
#include "player/records.h"

struct Storybook;

struct UserStorybook {
    using ScenarioModeLevel = EnumData::ScenarioModeLevel;

    int id = 0;  // Storybooks id

    void Read(const JsonObject& json) { json.Read("storybook_id", id); }

    const Storybook* data() const;  // null for an unknown id
    bool CanUseModeLevel(ScenarioModeLevel modeLevel) const;

    // The progress in the storybook's missions: each scenario has three, except endings.
    int GetTotalMissionCount() const;
    int GetMissionCompletedCount(ScenarioModeLevel modeLevel) const;
    float GetAchievementRate(ScenarioModeLevel modeLevel) const;  // in percent
    bool IsCleared(ScenarioModeLevel modeLevel) const;
    int GetPlayCount(ScenarioModeLevel modeLevel) const;

    // The first or the last scenario in the chart that the player can play and has no seal of; 0 when there
    // is none.
    int GetFirstNotClearedScenarioId(ScenarioModeLevel modeLevel) const;
    int GetLastNotClearedScenarioId(ScenarioModeLevel modeLevel) const;

private:
    std::vector<const struct Scenario*> NotCleared(ScenarioModeLevel modeLevel) const;
};

class UserStorybooks : public Records<UserStorybook, int> {
public:
    using ScenarioModeLevel = EnumData::ScenarioModeLevel;

    UserStorybooks() : Records("storybooks", "storybook_id") {}

    bool IsCleared(int storybookId, ScenarioModeLevel modeLevel) const {
        return (*this)[storybookId] && (*this)[storybookId]->IsCleared(modeLevel);
    }
    // Whether the player may enter a storybook: some need heroes, or another storybook to be finished.
    bool CanEnter(int storybookId) const;
    bool CanPassNeedUnitsCondition(int storybookId) const;
    bool CanPassPreStorybookClrearCondition(int storybookId) const;

    // Whether the player neither owns the storybook nor has seen it on this device.
    bool IsNew(int storybookId) const;
    int NewCount() const;
    void SetIsNewAll();  // marks all storybooks as seen
    // The preferences key for the time at which a player last played the storybook.
    static std::string GetPrefsKeyString_StorybookRecentPlayed(std::uint64_t userId, int storybookId);

    // The storybook's chart in the game data: all scenarios, the first scenario (0 without one), and the
    // scenarios that lead to an ending.
    static const std::vector<int>& GetScenarioIdsInStorybook(int storybookId);
    static int GetFirstScenarioIdInStorybook(int storybookId);
    static const std::vector<int>& GetLastScenarioIdInStorybook(int storybookId);
};
