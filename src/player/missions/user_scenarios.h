// How far the player has come in the story: a record for each scenario that has opened.
#pragma once

#include "core/enums/missions.h"
#include "player/records.h"

struct Scenario;

struct UserScenario {
    using ScenarioModeLevel = EnumData::ScenarioModeLevel;

    // In one difficulty.
    struct Mode {
        int victoryGrade = 0;  // the best one, three points at most
        int playCount = 0, victoryCount = 0;
        int isLock = 0;        // 1: it can't be played; whatever isn't 0 ends the way through the chart
        bool isEnter = false;  // whether the way through the chart has led here
    };

    int id = 0;  // Scenarios id
    // By ScenarioModeLevel. The normal one can always be entered.
    std::array<Mode, 3> modes{Mode{.isEnter = true}};
    int resetCountClassic = 0;
    int clearClassic = 0;  // the victories that count in the classic mode

    void Read(const JsonObject& json);

    // Of no mode there is nothing.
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

    // What the player's decisions have made of the story that branches by ambition.
    int ambition = 16;

    // ---- What was won

    int ScenarioNormalVictoryCount() const;
    int ScenarioHardVictoryCount() const;
    int ScenarioClassicVictoryCount() const;
    int GetAchievedGradesCount(int storybookId, ScenarioModeLevel mode) const;
    int GetAllAchievedGradesCount(ScenarioModeLevel mode) const;

    // ---- What can be played

    std::vector<Pointer> GetPlayableStorybookScenarios(int storybookId) const;
    // Whether a scenario is open, and the chart leads to it; `New` goes by what the chart shows.
    bool CanPlayScenario(int scenarioId, ScenarioModeLevel modeLevel) const;
    bool CanPlayScenarioNew(int scenarioId, ScenarioModeLevel modeLevel) const;
    EnumData::ScenarioModeUI GetUIState(ScenarioModeLevel scenarioModeLevel, int scenarioId) const;
    // Whether unlocked scenarios lead from the chart's first one to this.
    bool IsAvailableRoot(int scenarioId, ScenarioModeLevel scenarioModeLevel) const;

    // Finds out anew whether the player may enter a scenario in the hard or classic mode, which opens when
    // the storybook was finished once. It goes by the save flags too.
    void SetEnterState(int scenarioId, ScenarioModeLevel modeLevel);
    void SetEnterStates();

private:
    int SumGrades(ScenarioModeLevel mode, const std::function<bool(const Scenario&)>& counts) const;
    bool CanEnter(const UserScenario& scenario, ScenarioModeLevel modeLevel) const;
    std::unordered_set<int> ReachableFrom(const Scenario& root, ScenarioModeLevel modeLevel) const;

    // The scenarios that can be reached, by storybook and mode; made when they are first asked for.
    mutable std::map<std::pair<int, ScenarioModeLevel>, std::unordered_set<int>> m_reachable;
    mutable std::pair<int, int> m_reachableVersion;
};

namespace Util {

// Whether the player's decisions leave a scenario open.
bool IsAvailableScenario(int scenarioId, EnumData::ScenarioModeLevel scenarioModeLevel);
bool CheckAmbitionZORVIK(const Scenario& scenario);
// Where the device keeps the scenario that was played last, of the storybook and in the mode that are chosen.
std::string GetLastPlayScenarioSaveKey();

}  // namespace Util
