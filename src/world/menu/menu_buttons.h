// The buttons for the store and the management on screens before a battle, marked while something waits
// there.
#pragma once

#include "engine/objects/object.h"

class MenuButtons : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnStarted() override { Listen(true); }
    void OnUpdate() override;
    void OnDestroyed() override { Listen(false); }

private:
    void Listen(bool isOn);
    void UpdateAlarms() { m_areAlarmsStale = true; }
    void ShowStore();
    void ShowManagement();

    bool m_areAlarmsStale = true;  // alarms are checked once a frame, as one reply can raise many events
};
