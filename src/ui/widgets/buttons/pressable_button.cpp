/*
 * Notes when a press begins and, after a short delay, calls OnPressedLogic from the frame update
 * at a fixed interval, with a step count that doubles the longer the press lasts.
 */
#include "ui/widgets/buttons/pressable_button.h"

#include "core/client_const.h"
#include "engine/application.h"

COMPONENT(PressableButton)

void PressableButton::Describe(engine::ComponentClass& type) {
    type.Operation("OnPress", &PressableButton::OnPress);
}

void PressableButton::OnPress(bool isPressed) {
    if (std::exchange(m_pressing, isPressed) != isPressed && isPressed)
        m_firstPressedTime = engine::Application::instance().time().sinceStart;
}

void PressableButton::OnUpdate() {
    if (!m_pressing) return;
    const engine::Time& time = engine::Application::instance().time();
    const double held = time.sinceStart - m_firstPressedTime;
    using namespace ClientConst;
    if (held <= m_pressableBtnActivateTimeGap) return;

    constexpr float interval = m_pressableLogicElapsingTime;
    m_logicCallElapsedTime += time.unscaledDelta;
    if (m_logicCallElapsedTime < interval) return;
    m_logicCallElapsedTime -= interval;
    constexpr double step = m_pressableBtnFastStepTime;
    // One step at first; later, held / step = 2.5 gives 3 doublings, so 8 steps. The cap of 20
    // keeps the shift within the range of int.
    const int doublings = held < step ? 0 : std::min(static_cast<int>(held / step) + 1, 20);
    OnPressedLogic(1 << doublings);
}
