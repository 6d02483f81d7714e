// The player's progress in the story, with a record for each scenario that has opened.
#pragma once

#include "core/enums/missions.h"
#include "player/records.h"

struct Scenario;

struct UserScenario {
    using ScenarioModeLevel = EnumData::ScenarioModeLevel;

    // The progress in one difficulty.
    struct Mode {
        int victoryGrade = 0;  // the best grade, at most 3
        int playCount = 0, victoryCount = 0;
        // 1: the scenario can't be played; any value but 0 also blocks the way through the chart
        int isLock = 0;
        bool isEnter = false;  // the player's way through the chart has reached the scenario
    };

    int id = 0;  // Scenarios id
    // The index is the ScenarioModeLevel. The normal mode can always be entered.
    std::array<Mode, 3> modes{Mode{.isEnter = true}};
    int resetCountClassic = 0;
    int clearClassic = 0;  // the number of victories in the classic mode

    void Read(const JsonObject& json);

    // An unknown mode has an empty record.
    const Mode& operator[](ScenarioModeLevel modeLevel) const;
    int GetVictoryGrade(ScenarioModeLevel modeLevel) const { return (*this)[modeLevel].victoryGrade; }
    int GetVictoryCount(ScenarioModeLevel modeLevel) const {
        return modeLevel == ScenarioModeLevel::Classic ? clearClassic : (*this)[modeLevel].victoryCount;
    }
    bool GetLockedState(ScenarioModeLevel modeLevel) const { return (*this)[modeLevel].isLock == 1; }
    bool GetEnterState(ScenarioModeLevel modeLevel) const { return (*this)[modeLevel].isEnter; }
};

class UserScenarios : public Records<UserScenario, int> {
public:
    using ScenarioModeLevel = EnumData::ScenarioModeLevel;

    UserScenarios() : Records("scenarios", "scenario_id") {}
    void Deserialize(const JsonObject& myData);

    // The ambition that the player's decisions have led to, in the story that branches by it.
    int ambition = 16;

    // ---- Victories

    int ScenarioNormalVictoryCount() const;
    int ScenarioHardVictoryCount() const;
    int ScenarioClassicVictoryCount() const;
    int GetAchievedGradesCount(int storybookId, ScenarioModeLevel mode) const;
    int GetAllAchievedGradesCount(ScenarioModeLevel mode) const;

    // ---- Playable scenarios

    std::vector<Pointer> GetPlayableStorybookScenarios(int storybookId) const;
    // Whether a scenario is open and its mode can be entered. CanPlayScenarioNew also asks whether the chart
    // shows it as playable.
    bool CanPlayScenario(int scenarioId, ScenarioModeLevel modeLevel) const;
    bool CanPlayScenarioNew(int scenarioId, ScenarioModeLevel modeLevel) const;
    EnumData::ScenarioModeUI GetUIState(ScenarioModeLevel scenarioModeLevel, int scenarioId) const;
    // Whether unlocked scenarios lead from the chart's first scenario to this one.
    bool IsAvailableRoot(int scenarioId, ScenarioModeLevel scenarioModeLevel) const;

    // Updates whether the player may enter a scenario in the hard or classic mode, which open when the
    // storybook was finished once. Call this after save flags have changed, too.
    void SetEnterState(int scenarioId, ScenarioModeLevel modeLevel);
    void SetEnterStates();

private:
    int SumGrades(ScenarioModeLevel mode, const std::function<bool(const Scenario&)>& counts) const;
    bool CanEnter(const UserScenario& scenario, ScenarioModeLevel modeLevel) const;
    std::unordered_set<int> ReachableFrom(const Scenario& root, ScenarioModeLevel modeLevel) const;

    // Reachable scenarios by storybook and mode, computed when they are first asked for.
    mutable std::map<std::pair<int, ScenarioModeLevel>, std::unordered_set<int>> m_reachable;
    mutable std::pair<int, int> m_reachableVersion;
};

namespace Util {

// Whether the player's decisions leave the scenario open.
bool IsAvailableScenario(int scenarioId, EnumData::ScenarioModeLevel scenarioModeLevel);
bool CheckAmbitionZORVIK(const Scenario& scenario);
// The preferences key for the scenario that was played last, in the chosen storybook and mode.
std::string GetLastPlayScenarioSaveKey();
// The preferences key for the story that was left in the middle: "{scenario}_{scenes that were played}".
std::string GetScenarioSaveKey();

}  // namespace Util
