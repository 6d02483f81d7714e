// Controls the first scene: the client opens with it, and every restart comes back to it.
#pragma once

#include "engine/objects/object.h"

class Entrance : public engine::Component {
public:
    // Chooses the size to draw in: of those that the screens are made for, the one whose shape is the
    // closest.
    static engine::Vec2 ChooseResolution(engine::Vec2 screen);

    void OnCreated() override;
    void OnStarted() override { StartRoutine(EnterLogin()); }
    void OnApplicationFocus(bool hasFocus) override;

private:
    engine::Routine EnterLogin();
};
