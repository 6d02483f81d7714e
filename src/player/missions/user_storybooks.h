// The storybooks that a player owns, and the way through each of them.
#pragma once

#include "core/enums/missions.h"
#include "player/records.h"

struct Storybook;

struct UserStorybook {
    using ScenarioModeLevel = EnumData::ScenarioModeLevel;

    int id = 0;  // Storybooks id

    void Read(const JsonObject& json) { json.Read("storybook_id", id); }

    const Storybook* data() const;  // its row, or none
    bool CanUseModeLevel(ScenarioModeLevel modeLevel) const;

    // What the player has won in it. Each scenario but the endings has three missions.
    int GetTotalMissionCount() const;
    int GetMissionCompletedCount(ScenarioModeLevel modeLevel) const;
    float GetAchievementRate(ScenarioModeLevel modeLevel) const;  // in percent
    bool IsCleared(ScenarioModeLevel modeLevel) const;
    int GetPlayCount(ScenarioModeLevel modeLevel) const;

    // Of the scenarios that the player has reached and not won, the one nearest to the beginning, or to the
    // end; 0 when there is none.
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
    // Some need heroes, or the end of another storybook.
    bool CanEnter(int storybookId) const;
    bool CanPassNeedUnitsCondition(int storybookId) const;
    bool CanPassPreStorybookClrearCondition(int storybookId) const;

    // A storybook is new to the player who plays here until it was bought, or seen on this device.
    bool IsNew(int storybookId) const;
    int NewCount() const;
    void SetIsNewAll();  // they have all been seen now
    // Where the device keeps when a player has played one last.
    static std::string GetPrefsKeyString_StorybookRecentPlayed(std::uint64_t userId, int storybookId);

    // The chart of a storybook as the game data has it: its scenarios, the first one (0 without one), and
    // those that lead to an ending.
    static const std::vector<int>& GetScenarioIdsInStorybook(int storybookId);
    static int GetFirstScenarioIdInStorybook(int storybookId);
    static const std::vector<int>& GetLastScenarioIdInStorybook(int storybookId);
};
