/*
 * Works out how fast game time runs from the pace asked for, a hold and a pause. The other methods
 * change one of these and mostly end in SetTimeScale, which alone writes to the engine's clock and
 * tells the listeners.
 */
#include "battle/time_controller.h"

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/features.h"
#include "core/zorvik_load_indicator.h"
#include "engine/application.h"
#include "ui/show_info_msg.h"

COMPONENT(RecoverTimeScale)

static const bool resetsWithTheScene = Steps<SceneStep>::Fill(SceneStep::resetBattleClock, [] {
    if (TimeController::hasInstance()) TimeController::instance().SetTimeScale(1);
});

void TimeController::SetTimeScale(float scale) {
    m_timeScale = scale;
    engine::Time& time = engine::Application::instance().time();
    // A pause beats a hold, and a hold beats the request: 4 asked for during a hold at 2 runs at
    // 2, or at 0 when paused. The request stays in m_timeScale for later.
    time.scale = m_paused ? 0 : m_held.value_or(scale);
    constexpr float step = 0.03f;
    // The fixed step grows with the scale, 0.12 at 4, but stays 0.03 in a pause so that it never
    // becomes zero.
    time.fixedStep = time.scale > 0 ? step * time.scale : step;
    OnTimeScaleChanged.Raise();
}

// ---- The player's pace

static bool IsAllowed(int step) {
    if (TheBattle().isMultiplayMode())
        return !runningMatch.isReplayBattle || step <= ClientConst::competitionFastStep;
    // Speed 2 needs no research. Values of 0 and 3 allow steps 0 to 2.
    const int researched =
        std::max(Features::Manager::GetValue(2501014), Features::Manager::GetValue(2501015));
    return TimeController::SpeedOf(step) <= static_cast<float>(std::max(researched, 2));
}

void TimeController::SetSpeed(int step) {
    m_fastStep = std::clamp(step, 0, fastestStep);
    const bool catchesUp = runningMatch.isContinuedBattle || runningMatch.isLoadingBattleForWatching;
    if (TheBattle().isMultiplayMode() && catchesUp)
        return SetTimeScale(ClientConst::competitionContinueTimeScale);
    if (!IsAllowed(m_fastStep)) m_fastStep = 0;
    SetTimeScale(SpeedOf(m_fastStep));
}

void TimeController::ToggleSpeed() {
    SetSpeed((m_fastStep + 1) % (fastestStep + 1));
    ShowInfoMsg::On(object(), {"{0} 배속", SpeedOf(m_fastStep)}, 1);
}

void TimeController::UpdateFastBtnClickedCount(int count) {
    // Stops at the last step instead of wrapping, and leaves the clock alone until SetSpeed runs.
    m_fastStep = std::clamp(m_fastStep + count - 1, 0, fastestStep);
}

// ---- Pauses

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
    // Both must be cleared first, or the 1 below would not reach the engine's clock.
    m_paused = false;
    m_held.reset();
    SetTimeScale(1);
}

void RecoverTimeScale::OnDisabled() {
    if (TimeController::hasInstance()) TimeController::instance().SetTimeScale(timeScale);
}
