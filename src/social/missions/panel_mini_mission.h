// The next things to do, always in sight on the world map: an epic mission and one of the day, or two of the
// day.
#pragma once

#include "ui/self_registering.h"

class ZorvikButton;

// The object "MiniMission".
class PanelMiniMission : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass&) {}

    void OnCreated() override { Listen(true); }
    void OnDestroyed() override { Listen(false); }
    void OnUpdate() override;

private:
    void Listen(bool isOn);
    void OnUpdateMissions() { m_isOld = true; }

    bool m_isOld = true;
};

// A page with the same missions, and with those of the running or chosen battle.
class PanelMainMissions : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnTabChanged(ZorvikButton& tab);
    void ShowCommonMissions();
};
