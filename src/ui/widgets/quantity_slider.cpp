#include "ui/widgets/quantity_slider.h"

#include "core/rounding.h"
#include "core/sounds_lib.h"
#include "engine/application.h"
#include "ui/widgets/pressable_button.h"

COMPONENT(QuantitySlider)

void QuantitySlider::Describe(engine::ComponentClass& type) {
    type.Field("slider", &QuantitySlider::m_slider);
    type.Field("minLabel", &QuantitySlider::m_minLabel);
    type.Field("maxLabel", &QuantitySlider::m_maxLabel);
    type.Field("valueLabel", &QuantitySlider::m_valueLabel);
    type.Field("minusButton", &QuantitySlider::m_minusButton);
    type.Field("plusButton", &QuantitySlider::m_plusButton);
    type.Operation("StepDown", &QuantitySlider::StepDown);
    type.Operation("StepUp", &QuantitySlider::StepUp);
    type.Operation("OnDragged", &QuantitySlider::OnDragged);
}

static void PlayChange(int change) {
    if (change != 0)
        engine::SoundManager::PlaySE(change < 0 ? SoundsLib::m_audioclip_tooltip()
                                                : SoundsLib::m_audioclip_confirm());
}

void QuantitySlider::OnCreated() {
    const auto repeat = [this](engine::Object* button, int direction) {
        if (button)
            button->GetOrAdd<PressableButton>()->OnPressedLogic = {
                this, [=, this](int steps) { Step(direction * steps); }};
    };
    repeat(m_minusButton, -1);
    repeat(m_plusButton, 1);
}

void QuantitySlider::Set(Range range) {
    m_range = {std::max(0, range.min), std::max(1, range.max), range.value, std::max(1, range.step)};
    if (m_minLabel) m_minLabel->SetKey(std::to_string(m_range.min));
    if (m_maxLabel) m_maxLabel->SetKey(std::to_string(m_range.max));
    Choose(range.value);
}

int QuantitySlider::Clamp(int value) const {
    const int step = m_range.step;
    return std::max(m_range.min, std::min(m_range.max, (value + step / 2) / step * step));
}

void QuantitySlider::Step(int steps) {
    const int before = m_range.value;
    Choose(before + steps * m_range.step);
    PlayChange(m_range.value - before);
}

void QuantitySlider::Choose(int value) {
    m_range.value = m_settledValue = Clamp(value);
    if (m_slider) m_slider->SetValue(static_cast<float>(m_range.value) / static_cast<float>(m_range.max));
    Show();
}

void QuantitySlider::OnDragged() {
    const int value = Clamp(RoundToInt(m_slider->value() * static_cast<float>(m_range.max)));
    if (value == m_range.value) return;
    m_range.value = value;
    Show();

    const double now = engine::Application::instance().time().sinceStart;
    if (now - m_lastSoundTime < 0.05) return;
    m_lastSoundTime = now;
    PlayChange(value - m_settledValue);
}

void QuantitySlider::Show() {
    if (m_valueLabel) m_valueLabel->SetKey(std::to_string(m_range.value));
    OnChanged(m_range.value);
}
