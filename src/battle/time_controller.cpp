#include "battle/time_controller.h"

#include "core/zorvik_load_indicator.h"
#include "engine/application.h"

COMPONENT(RecoverTimeScale)

static const bool resetsWithTheScene = Steps<SceneStep>::Fill(SceneStep::resetBattleClock, [] {
    if (TimeController::hasInstance()) TimeController::instance().SetTimeScale(1);
});

void TimeController::SetTimeScale(float scale) {
    m_timeScale = scale;
    engine::Time& time = engine::Application::instance().time();
    time.scale = m_paused ? 0 : m_held.value_or(scale);
    constexpr float step = 0.03f;
    time.fixedStep = time.scale > 0 ? step * time.scale : step;
}

void TimeController::SetPaused(bool paused) {
    if (m_paused == paused) return;
    m_paused = paused;
    SetTimeScale(m_timeScale);
}

void TimeController::SetHoldTimeScale(bool hold) {
    if (hold) {
        m_held = m_timeScale;
    } else {
        m_held.reset();
        SetTimeScale(m_timeScale);
    }
}

void TimeController::OnDestroyed() {
    m_paused = false;
    m_held.reset();
    SetTimeScale(1);
}

void RecoverTimeScale::OnDisabled() {
    if (TimeController::hasInstance()) TimeController::instance().SetTimeScale(timeScale);
}
