// The phone's back key, which keyboards call Escape. The newest listener answers it.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class BackButtonManager : public engine::Component {
public:
    using Listener = engine::Callback<void()>;

    // The manager of the first scene, which outlives it; none before that scene has run.
    static BackButtonManager* instance() { return ms_instance; }

    void AddBackButtonListener(Listener listener) { m_listeners.push_back(std::move(listener)); }
    void RemoveBackButtonListener(const Listener& listener);
    // Removes all listeners, and switches the key on and unlocks it.
    void Clear();

    bool useBackButton = true;
    bool showLockMessage = false;  // set while an effect is playing: the key does nothing
    bool useEndingBanner = true;   // without a listener, the key asks whether to leave the game

    void OnCreated() override;
    void OnLateUpdate() override;

private:
    static inline engine::Ref<BackButtonManager> ms_instance;
    std::vector<Listener> m_listeners;  // the newest last
};

// Sits beside a button, which the back key presses while the button is shown.
class BackButton : public engine::Component {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void Execute() { object().Send("OnClick"); }  // does whatever a tap on the button does
};

// Sits beside a state machine, to which the back key sends the event "ON BACK BUTTON".
class BackButtonStateMachineEvent : public engine::Component {
public:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnBackButton();
};
