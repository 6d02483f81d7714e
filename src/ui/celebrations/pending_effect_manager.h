// Shows celebrations that cover the screen, one at a time. Their causes register them; the code that leaves
// the screen free for them calls CallEffect. Code that must not go on below a celebration waits:
//
//     co_await engine::While([] { return PendingEffectManager::IsOn(); });
#pragma once

#include <deque>

#include "core/singleton.h"
#include "engine/objects/callback.h"

class PendingEffectManager : public Singleton<PendingEffectManager> {
public:
    // The callback creates and shows an effect, and gives its object. It should be an operation, not a
    // lambda, since only equal operations are recognised as one call.
    using EffectCallAction = engine::Callback<engine::Object*()>;

    static bool IsOn() { return HasInstance() && instance().isOn(); }
    bool isOn() const { return m_currEffect && !m_effectCalls.empty(); }
    // Adds a call behind all others that wait, or before them. CallEffect starts it.
    void RegisterEffectCall(const EffectCallAction& effectCall, bool atFirst = false);
    void CallEffect();
    // Ends the effect on show and starts the next one. An effect that goes with its scene before this call is
    // shown again.
    void CallNext();

private:
    std::deque<EffectCallAction> m_effectCalls;  // waiting calls, behind that of the effect on show
    engine::Ref<engine::Object> m_currEffect;
};
