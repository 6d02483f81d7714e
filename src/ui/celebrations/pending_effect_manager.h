// Celebrations that cover the screen, one at a time. Whoever knows of a cause registers the effect; whoever
// leaves the screen free for it calls CallEffect; who must not go on below one waits:
//
//     co_await engine::While([] { return PendingEffectManager::IsOn(); });
#pragma once

#include <deque>

#include "core/singleton.h"
#include "engine/objects/callback.h"

class PendingEffectManager : public Singleton<PendingEffectManager> {
public:
    // Makes and shows an effect, and answers its object. Give an operation, not a lambda: an equal call that
    // waits already is not added again.
    using EffectCallAction = engine::Callback<engine::Object*()>;

    static bool IsOn() { return HasInstance() && instance().isOn(); }
    bool isOn() const { return m_currEffect && !m_effectCalls.empty(); }
    // At the end, or before all others that wait. It starts nothing.
    void RegisterEffectCall(const EffectCallAction& effectCall, bool atFirst = false);
    void CallEffect();
    // The effect on show tells that the player has seen it. One that goes with its scene before that is shown
    // again.
    void CallNext();

private:
    std::deque<EffectCallAction> m_effectCalls;  // the first is the one on show
    engine::Ref<engine::Object> m_currEffect;
};
