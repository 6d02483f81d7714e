/*
 * Show pauses the battle clock, listens for the back button and adds an entry to the input queue;
 * Close takes these back, and runs from the back button or when a touch ends.
 */
#include "battle/popup_game_pause.h"

#include "battle/time_controller.h"
#include "core/back_button.h"
#include "engine/application.h"
#include "ui/input_state.h"

COMPONENT(PopupGamePause)

void PopupGamePause::Show() {
    BackButtonManager* const back = BackButtonManager::instance();
    if (back) back->AddBackButtonListener({this, &PopupGamePause::Close});
    TimeController& clock = TimeController::instance();
    // Must be read before Pause changes it: Close resumes the clock only when this is false, so a
    // pause that began elsewhere outlasts this screen.
    m_wasPaused = clock.paused();
    clock.Pause();
    object().SetActive(true);
    Util::AddInputQueue(Util::InputPriority::GamePaused, false);
    if (back) back->useBackButton = true;
}

void PopupGamePause::OnUpdate() {
    for (const engine::Touch& touch : engine::Application::instance().input().touches())
        if (touch.phase == engine::TouchPhase::ended) return Close();
}

void PopupGamePause::Close() {
    if (!m_wasPaused && TimeController::hasInstance()) TimeController::instance().Resume();
    object().SetActive(false);
    Util::RemoveInputQueue(Util::InputPriority::GamePaused);
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->RemoveBackButtonListener({this, &PopupGamePause::Close});
}
