// Over a story that is told: the player hurries through it, or lets it go on without taps. Who doesn't need
// that folds it up, and finds it so the next time.
#pragma once

#include "ui/self_registering.h"

class ToggleButtonUI;

class EventRemoteControl : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnCreated() override;

private:
    void Update();
    void Fold(bool isFolded);
    ToggleButtonUI& Switch(const char* name) const;
};
