/*
 * Counts timers down by the real time between updates and calls back those that run out. Removal
 * only marks a timer; OnUpdate walks the list by index, lets Elapse handle each place, and erases
 * the marked ones after the walk, so places stay valid while callbacks run.
 */
#include "core/central_timer.h"

#include "engine/application.h"

void CentralTimer::AddTimer(float term, Callback callback, int repeatCount) {
    m_timers.push_back({std::move(callback), term, term, repeatCount});
}

void CentralTimer::RemoveTimer(const Callback& callback) {
    if (Timer* const timer = Find(callback)) timer->ended = true;
}

void CentralTimer::RefreshTimer(float duration, const Callback& callback) {
    if (Timer* const timer = Find(callback)) timer->term = timer->remaining = duration;
}

void CentralTimer::HoldTimer(const Callback& callback, bool hold) {
    if (Timer* const timer = Find(callback)) timer->hold = hold;
}

CentralTimer::Timer* CentralTimer::Find(const Callback& callback) {
    for (Timer& timer : std::views::reverse(m_timers))
        if (!timer.ended && timer.callback == callback) return &timer;
    return nullptr;
}

// Without this the first update would count all the time since the start.
void CentralTimer::OnCreated() { m_lastTick = engine::Application::instance().time().sinceStart; }

void CentralTimer::OnUpdate() {
    const double now = engine::Application::instance().time().sinceStart;
    const float seconds = static_cast<float>(now - std::exchange(m_lastTick, now));
    // timers that a callback adds wait for the next tick
    for (std::size_t i = m_timers.size(); i-- > 0;) Elapse(i, seconds);
    std::erase_if(m_timers, [](const Timer& timer) { return timer.ended; });
}

void CentralTimer::Elapse(std::size_t index, float seconds) {
    Timer& timer = m_timers[index];
    if (timer.ended || timer.hold) return;
    timer.remaining = std::max(0.0f, timer.remaining - seconds);
    if (timer.remaining > 0 || timer.repeats == 0) return;
    // With a period of 1, a tick of 2.5 seconds calls back once and then waits a full second.
    timer.remaining = timer.term;  // the time beyond the period isn't carried over
    if (timer.repeats > 0) --timer.repeats;
    const Callback callback = timer.callback;
    engine::Guard("timer", [&] { callback(); });  // the callback may add timers, and so move this one
    // Looks the timer up by index again, since the reference may dangle after the callback.
    if (callback.IsOrphaned() || m_timers[index].repeats == 0) m_timers[index].ended = true;
}
