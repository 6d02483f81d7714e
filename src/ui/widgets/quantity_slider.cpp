/*
 * Turns drags, button steps and typed numbers into one whole number within the range that Set
 * prepares. Steps and typed numbers go through Choose, which rounds them, to Settle, whose value
 * the sounds of later drags are compared with; drags store their value directly. Show then writes
 * the number and raises OnChanged. The value is stored before the slider moves, so that OnDragged
 * can tell the player's moves from those made here.
 */
#include "ui/widgets/quantity_slider.h"

#include "core/looks/sounds_lib.h"
#include "core/rounding.h"
#include "core/texts/number_util.h"
#include "engine/application.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/pressable_button.h"

// Stands beside the field's TextInput: what is typed after a tap replaces the number, which shows through
// until then, and it counts when the field is left.
class NumberField : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) { type.Operation("OnSelect", &NumberField::OnSelect); }

private:
    void OnSelect(bool selected) {
        auto* const input = object().Get<engine::TextInput>();
        if (!input) return;
        if (!selected) return input->Submit();
        // The number must go to the placeholder before the text is cleared, or the placeholder
        // would be empty too.
        input->SetPlaceholder(input->value());
        input->SetValue("");
    }
};

COMPONENT(QuantitySlider)
COMPONENT(NumberField)

void QuantitySlider::Describe(engine::ComponentClass& type) {
    type.Field("slider", &QuantitySlider::m_slider);
    type.Field("minLabel", &QuantitySlider::m_minLabel);
    type.Field("maxLabel", &QuantitySlider::m_maxLabel);
    type.Field("valueLabel", &QuantitySlider::m_valueLabel);
    type.Field("input", &QuantitySlider::m_input);
    type.Field("minusButton", &QuantitySlider::m_minusButton);
    type.Field("plusButton", &QuantitySlider::m_plusButton);
    type.Field("reachedMark", &QuantitySlider::m_reachedMark);
    type.Field("limitMark", &QuantitySlider::m_limitMark);
    type.Operation("StepDown", &QuantitySlider::StepDown);
    type.Operation("StepUp", &QuantitySlider::StepUp);
    type.Operation("OnDragged", &QuantitySlider::OnDragged);
    type.Operation("OnSubmitted", &QuantitySlider::OnSubmitted);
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
                // direction is copied, as it is gone once repeat returns. 3 steps on the minus
                // button become Step(-3).
                this, [=, this](int steps) { Step(direction * steps); }};
    };
    repeat(m_minusButton, -1);
    repeat(m_plusButton, 1);
}

void QuantitySlider::Set(Range range) {
    // A max below min is raised to it: 5 and 3 give 5 and 5. The scale is widened to hold the
    // whole choice, the limits are drawn into the choice, and a step of at least 1 keeps Clamp
    // from dividing by zero.
    const int min = std::max(0, range.min), max = std::max(min, range.max);
    m_range = {min,
               max,
               range.value,
               std::max(1, range.step),
               std::clamp(range.scaleMin, 0, min),
               std::max(range.scaleMax, max),
               std::clamp(range.limit, min, max),
               std::clamp(range.dragMax, min, max)};
    if (m_minLabel) m_minLabel->SetKey(Util::Commify(m_range.scaleMin));
    if (m_maxLabel) m_maxLabel->SetKey(Util::Commify(m_range.scaleMax));
    Util::SetObjectVisible(m_reachedMark, m_range.scaleMin < min);
    Util::SetObjectVisible(m_limitMark, m_range.limit < m_range.scaleMax);
    Util::SetUIGauge(m_reachedMark, PlaceOf(min));
    Util::SetUIGauge(m_limitMark, PlaceOf(m_range.limit));
    // Only the ends bind the first value, not the step: 37 stays 37 with a step of 10.
    Settle(std::clamp(range.value, min, max));
}

float QuantitySlider::PlaceOf(int value) const {
    const int length = m_range.scaleMax - m_range.scaleMin;
    return length > 0 ? static_cast<float>(static_cast<double>(value - m_range.scaleMin) / length) : 0;
}

int QuantitySlider::Clamp(std::int64_t value) const {
    const int step = m_range.step;
    // With a step of 10 and a choice from 1 to 95, 47 becomes 50, while 96 becomes 100 and then
    // 95. So both ends can be reached though they are no multiples.
    const std::int64_t nearest = (value + step / 2) / step * step;
    return static_cast<int>(std::clamp<std::int64_t>(nearest, m_range.min, m_range.max));
}

void QuantitySlider::Step(int steps) {
    if (m_input) OnSubmitted();  // the field is left only when the button is released
    const int before = m_range.value;
    // Counted in 64 bits, so that many steps near the top of an int don't overflow before Clamp
    // limits them.
    Choose(before + std::int64_t{steps} * m_range.step);
    PlayChange(m_range.value - before);
}

void QuantitySlider::Settle(int value) {
    m_range.value = m_settledValue = value;
    if (m_slider) m_slider->SetValue(PlaceOf(m_range.value));
    Show();
}

// A text that is no number changes nothing.
void QuantitySlider::OnSubmitted() {
    Choose(text::Parse<std::int64_t>(text::Trim(m_input->value())).value_or(m_range.value));
}

void QuantitySlider::OnDragged() {
    // the slider was moved by Show, not by the player
    if (m_slider->value() == PlaceOf(m_range.value)) return;
    const double length = m_range.scaleMax - m_range.scaleMin;
    const int value =
        std::min(Clamp(m_range.scaleMin + RoundToInt(m_slider->value() * length)), m_range.dragMax);
    const int before = std::exchange(m_range.value, value);
    m_slider->SetValue(PlaceOf(value));  // moves the slider to the nearest value that can be chosen
    if (value == before) return;
    Show();

    const double now = engine::Application::instance().time().sinceStart;
    // At most one sound in 0.05 seconds, as a fast drag passes many values.
    if (now - m_lastSoundTime < 0.05) return;
    m_lastSoundTime = now;
    // Compared with the last settled value, not the last dragged one: after 50, a drag to 70 and
    // back to 60 still sounds higher.
    PlayChange(value - m_settledValue);
}

void QuantitySlider::Show() {
    if (m_valueLabel) m_valueLabel->SetKey(Util::Commify(m_range.value));
    if (m_input) m_input->SetValue(std::to_string(m_range.value));
    OnChanged(m_range.value);
}
