// Where the missions of a battle are told without being asked for, on the screen of story battles and
// instances, and before them.
#pragma once

#include "core/battle/running_battle.h"
#include "ui/self_registering.h"

// "Missions": while others move, or nobody. It makes way for what the player does.
class LabelMissions : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass&) {}

    void OnStarted() override;
    void OnDestroyed() override;
    void OnUpdate() override;

private:
    void UpdateMissionUI() { m_isOld = true; }
    void OnStatusChangedHandler(ControlStatus);

    bool m_isOld = true;
};

// "Missions_ScenarioMenu"
class LabelMissionsScenarioMenu : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass&) {}
    static void Toggle(bool isOn);

    void OnEnabled() override;
};
