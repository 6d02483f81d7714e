// Buttons over a running story: the player hurries through it, or lets it go on without taps. Buttons that
// the player has folded up stay so the next time.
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

// Hides these buttons while a story waits for a touch: that can't be skipped, and other buttons may stand in
// their place.
class WithoutRemoteControl {
public:
    WithoutRemoteControl();
    ~WithoutRemoteControl();
    WithoutRemoteControl(const WithoutRemoteControl&) = delete;

private:
    engine::Ref<engine::Object> m_control;
};
