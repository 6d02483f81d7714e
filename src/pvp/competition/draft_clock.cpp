/*
 * Counts down to an end time fixed by Begin, redraws the label in each update, and calls back once
 * the time has run out.
 */
#include "pvp/competition/draft_clock.h"

#include "core/client_const.h"
#include "engine/application.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/widget_util.h"

COMPONENT(DraftClock)

static double Now() { return engine::Application::instance().time().sinceStart; }

void DraftClock::Begin(Multiplay::Step step, float seconds, engine::Callback<void()> onTimeUp) {
    m_step = step;
    m_end = Now() + static_cast<double>(seconds);
    m_onTimeUp = std::move(onTimeUp);
    // The clock that began last answers remainingTime.
    s_running = this;
}
int DraftClock::remainingTime() { return s_running ? static_cast<int>(s_running->secondsLeft()) : 0; }
float DraftClock::secondsLeft() const { return static_cast<float>(std::max(m_end - Now(), 0.0)); }

void DraftClock::OnUpdate() {
    constexpr float hurry = ClientConst::competitionAlarmTime;
    constexpr engine::Color calm{0.945f, 0.839f, 0.58f}, red{1, 0.25f, 0.2f};
    // The callback doubles as the sign that the clock is running; Stop clears it.
    if (!m_onTimeUp) return;
    if (Match().IsStepComplete(m_step)) return Stop();
    const float left = secondsLeft();
    // Rounded down, so 9.999 appears as 9.99 and not as 10.00.
    Util::SetUILabel(&object(), left < hurry ? red : calm, {"{0:0.00}", std::floor(left * 100) / 100});
    if (left <= 0) engine::TakeAndCall(m_onTimeUp);
}
