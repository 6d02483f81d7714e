// Labels that tell the missions of a battle by themselves: on the screen of story battles and instances, and
// before them.
#pragma once

#include "core/battle/running_battle.h"
#include "ui/self_registering.h"

// The object "Missions". It shows while others move or nobody does, and hides while the player acts.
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

// The object "Missions_ScenarioMenu".
class LabelMissionsScenarioMenu : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass&) {}
    static void Toggle(bool isOn);

    void OnEnabled() override;
};
