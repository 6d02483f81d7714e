// Carries the settings of the coming battle into its scene, and the outcome back out.
#pragma once

#include <unordered_set>

#include "core/enums/battle.h"
#include "core/enums/missions.h"
#include "core/singleton.h"
#include "engine/callback.h"

class SceneDataPipe : public Singleton<SceneDataPipe> {
public:
    EnumData::BattleMode battleMode() const { return m_battleMode; }
    void SetBattleMode(EnumData::BattleMode mode);
    engine::Event<> OnBattleModeChanged;
    bool isScenarioMode() const { return m_battleMode == EnumData::BattleMode::Scenario; }
    bool isMultiplayMode() const;

    int battlemapID = 0;
    int tutorialId = 0;  // the step that is played (TutorialFlows)
    EnumData::ScenarioModeLevel scenarioModeLevel = EnumData::ScenarioModeLevel::Normal;
    // Research that the classic scenario shuts off.
    std::unordered_set<int> techIDsToRestrict;
    bool CanUseTech(int techId) const;

private:
    EnumData::BattleMode m_battleMode = EnumData::BattleMode::Scenario;
};
