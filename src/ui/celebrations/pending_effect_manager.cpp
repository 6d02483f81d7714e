/*
 * Works through a queue of effect calls whose front entry stays in place while its effect is on
 * show and is taken off only by CallNext.
 */
#include "ui/celebrations/pending_effect_manager.h"

COMPONENT(PendingEffectManager)

void PendingEffectManager::RegisterEffectCall(const EffectCallAction& effectCall, bool atFirst) {
    if (std::ranges::count(m_effectCalls, effectCall) > 0) return;
    // During a show the front entry belongs to the current effect and is what CallNext pops, so a
    // call put first goes in at index 1.
    const auto place = !atFirst ? m_effectCalls.end() : m_effectCalls.begin() + (isOn() ? 1 : 0);
    m_effectCalls.insert(place, effectCall);
}

void PendingEffectManager::CallEffect() {
    while (!m_currEffect && !m_effectCalls.empty()) {
        const EffectCallAction call = m_effectCalls.front();
        engine::Guard("effect", [&] { m_currEffect = call(); });
        if (!m_currEffect) m_effectCalls.pop_front();  // a call without an effect must not hold up the others
    }
}

void PendingEffectManager::CallNext() {
    m_currEffect = nullptr;
    if (m_effectCalls.empty()) return;
    m_effectCalls.pop_front();
    CallEffect();
}
