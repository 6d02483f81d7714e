#include "ui/widgets/buttons/pressable_button.h"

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
    if (held <= 0.45) return;

    constexpr float interval = 0.08f;
    m_logicCallElapsedTime += time.unscaledDelta;
    if (m_logicCallElapsedTime < interval) return;
    m_logicCallElapsedTime -= interval;
    const int doublings = held < 1.5 ? 0 : std::min(static_cast<int>(held / 1.5) + 1, 20);
    OnPressedLogic(1 << doublings);
}
