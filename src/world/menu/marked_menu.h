// A menu whose buttons are marked where something waits for the player.
#pragma once

#include "engine/objects/object.h"

class MarkedMenu : public engine::Component {
public:
    // Call it when something new may wait for the player, or no longer does. The menus look once, in the next
    // frame, as one reply can raise many events.
    static void UpdateAlarms() { ++s_changes; }

    void OnStarted() override;
    void OnEnabled() override { UpdateAlarms(); }
    void OnUpdate() override;
    void OnDestroyed() override;

protected:
    static bool IsMarkedShop();
    virtual void ShowAlarms() const = 0;

private:
    void Listen(bool isOn);
    void OnChange() { UpdateAlarms(); }
    void LookAgain();

    static inline int s_changes = 0;
    int m_shown = -1;  // the changes that the marks show
};
